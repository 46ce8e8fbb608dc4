// Sends damaged data through a real connection, then closes it. The client must survive the data, and notice the end.
#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/write.hpp>

#include "engine/app.h"
#include "engine/log.h"
#include "net/packet_handler.h"

using asio::ip::tcp;

namespace {

// Carries each fuzz input over a loopback connection into a TcpClient, with one Server and one app
// for all inputs. Send accepts the connection, runs frames until OnConnect has set isOpen, writes
// the data, closes the socket and runs frames until OnClose clears the flag. A client that misses
// the end keeps Send waiting, which shows up as a hang.
class Client : public Tavi::PacketHandler {
 public:
  Client() : PacketHandler(Tavi::ConnectionType::World) {}
  void OnConnect() override { isOpen = true; }
  void OnClose(bool) override { isOpen = false; }
  bool isOpen = false;
};

class Server {
 public:
  Server() { Engine::Log::SetEnabled(false); }

  void Send(const std::uint8_t* data, std::size_t size) {
    auto handler = std::make_shared<Client>();
    auto client = std::make_shared<Tavi::TcpClient>("127.0.0.1", acceptor.local_endpoint().port(), handler);
    auto connecting = client->Connect(10).Subscribe();
    // Starts as interrupted so that the loop below tries at least once.
    asio::error_code error = asio::error::interrupted;  // the fuzzer's timer interrupts `accept`
    tcp::socket socket(io);
    while (error == asio::error::interrupted) acceptor.accept(socket, error);
    while (!handler->isOpen) app.Frame();
    // The client may hang up before it has read everything. With an error code, write reports that
    // instead of throwing.
    asio::write(socket, asio::buffer(data, size), error);
    socket.close(error);
    while (handler->isOpen) app.Frame();
  }

 private:
  Engine::App app;
  asio::io_context io;
  tcp::acceptor acceptor{io, tcp::endpoint(asio::ip::address_v4::loopback(), 0)};
};

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  static Server server;
  server.Send(data, size);
  return 0;
}
