// Measures how long packets take through the whole client, compared with bare sockets that carry the same bytes.
#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/read.hpp>
#include <asio/write.hpp>
#include <stdexcept>
#include <thread>

#include "bench/floor.h"
#include "engine/log.h"
#include "net/connection_manager.h"
#include "net/packet_handler.h"
#include "net/schema/packet.h"
#include "server/local_server.h"
#include "server/room.h"
#include "support/test_app.h"

using namespace Tavi;
using asio::ip::tcp;

namespace {

// Times one request with its reply, and a burst of pushed moves, through a real client and a local
// server in the same process. Each benchmark hands AgainstFloor two functions: one works through
// the client and runs game frames until the answer has arrived, the other sends equally long
// frames over a Line. Client's constructor returns only when the connection is verified, so the
// measured work starts on a ready connection. The header length is added to each payload size, so
// that the bare sockets carry as many bytes as framed packets.
constexpr int FrameHeader = TcpClient::SizePrefixLength + TcpClient::SequencePrefixLength;

auto Action(PacketBuilder& builder) {
  return Packet::CreateCharacterActionClient(builder, Packet::CharacterActionType::Sit, 7);
}
auto ActionReply(PacketBuilder& builder) { return Packet::CreateCharacterActionServer(builder, true); }
auto Move(PacketBuilder& builder) {
  const Packet::Vector3 position(1, 2, 3);
  const Packet::Vector4 rotation(0, 0, 0, 1);
  return Packet::CreateMoveServerNotify(builder, 7, 1'000'000, &position, false, &position, &rotation, 1);
}

// A client that has entered the world of a local server.
struct Client {
  Client() {
    Engine::Log::SetEnabled(false);
    std::string token;
    server.Do([&] { token = server.Users().Issue(server.Users().Login("me"), {}); });
    ConnectionInfo info("127.0.0.1", server.World().Port(), token);
    // A chain, because each step needs the one before it: connect, present the token, then report
    // that entering is done. WaitUntil below runs the frames meanwhile.
    auto entering = ConnectionManager::Instance()
                        .Connect(ConnectionType::World, info)
                        .Then([=] { return PacketHandler::UserConnectVerifyClient(ConnectionType::World, token); })
                        .Then([] { return PacketHandler::UserConnectDoneClient(ConnectionType::World); })
                        .Subscribe();
    WaitUntil([] { return ConnectionManager::Instance().IsVerified(ConnectionType::World); });
  }

  // The game's clock hardly moves, so that no heartbeat is sent in between.
  template <class F>
  void WaitUntil(F condition) {
    while (!condition()) game.Frame(1e-9);
  }
  void Ask() {
    bool answered = false;
    // The callback writes to a local variable by reference, which holds because Ask returns only
    // after it has run.
    auto request =
        PacketHandler::SendNoBlocking<Packet::CharacterActionServer>(ConnectionType::World, Action).Subscribe([&] {
          answered = true;
        });
    WaitUntil([&] { return answered; });
  }

  TestApp game;
  Server::LocalServer server{"content/remote"};
};

struct Line {
  Line() {
    // Port 0 lets the system pick a free port. The connection completes in the listening queue, so
    // one thread can call connect first and accept afterwards.
    tcp::acceptor acceptor(io, tcp::endpoint(asio::ip::address_v4::loopback(), 0));
    near.connect(acceptor.local_endpoint());
    far = acceptor.accept();
    near.set_option(tcp::no_delay(true));
    far.set_option(tcp::no_delay(true));
  }
  asio::io_context io;
  tcp::socket near{io}, far{io};
};

void RequestAndReply(benchmark::State& state) {
  Client client;
  Line line;
  std::vector<std::uint8_t> asked(BuildPacket(Action).size() + FrameHeader);
  std::vector<std::uint8_t> answered(BuildPacket(ActionReply).size() + FrameHeader);
  // The thread gets its own copies of both buffers. At the end of the stream, read returns 0
  // bytes, which ends the loop.
  std::jthread echo([&line, request = asked, reply = answered]() mutable {
    asio::error_code error;
    while (asio::read(line.far, asio::buffer(request), error)) asio::write(line.far, asio::buffer(reply), error);
  });
  auto bare = [&] {
    asio::write(line.near, asio::buffer(asked));
    asio::read(line.near, asio::buffer(answered));
  };
  AgainstFloor(
      state, [&] { client.Ask(); }, bare);
  // Ends the read in echo. Without it, the destructor of echo, which joins the thread, would wait
  // forever.
  line.near.shutdown(tcp::socket::shutdown_both);
}
BENCHMARK(RequestAndReply)->UseManualTime()->Unit(benchmark::kMicrosecond);

// In a crowded city, about this many moves arrive within a second.
void TenThousandMoves(benchmark::State& state) {
  constexpr int Moves = 10'000;
  Client client;
  Line line;
  int seen = 0;
  OnPush<Packet::MoveServerNotify>([&](auto& packet) { seen += packet->UserIndex() == 7; });
  auto payload = BuildPacket(Move);
  std::vector<std::uint8_t> frame(payload.size() + FrameHeader), all(frame.size() * Moves);
  auto push = [&] {
    seen = 0;
    client.server.Do([&] {
      for (int i = 0; i < Moves; ++i) client.server.World().Sessions()[0]->SendPayload(payload);
    });
    client.WaitUntil([&] { return seen == Moves; });
    client.Ask();  // acknowledges the packets, so that the server forgets them
  };
  auto bare = [&] {
    // All frames together may exceed what the socket buffers hold, so a second thread writes while
    // this one reads. Writing everything first could block for good.
    std::jthread writer([&] {
      for (int i = 0; i < Moves; ++i) asio::write(line.far, asio::buffer(frame));
    });
    asio::read(line.near, asio::buffer(all));
  };
  AgainstFloor(state, push, bare);
}
BENCHMARK(TenThousandMoves)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
