/*
 * Runs a TcpClient against a frame listener in the same process and checks numbering,
 * acknowledgement, resending and delivery of packets. Frames from the client are stored by the
 * listener's callback under a mutex and taken out by Arrived, while Send answers with sequence and
 * ack numbers that each test picks by hand. What the client delivers ends up as words in the
 * handler's `seen`, whose order the tests compare. A test has to let the client write and wait for
 * that frame before it sends, because the listener learns its peer from an incoming frame.
 */
#include "net/tcp_client.h"

#include <gtest/gtest.h>

#include <mutex>

#include "engine/log.h"
#include "server/frame_listener.h"
#include "server/io_thread.h"
#include "support/player.h"

using namespace Tavi;

namespace {

// Packets of these tests are a code and a letter; code 9 is the reply to a reconnection, code 7 a push.
std::vector<std::uint8_t> Packet(int code, char letter) {
  // Four zero bytes come first, so the code is at index 4 and the letter at index 5, where Handler
  // and Arrived read them: Packet(7, 'x') is 0, 0, 0, 0, 7, 'x'.
  return {0, 0, 0, 0, std::uint8_t(code), std::uint8_t(letter)};
}

struct Handler : ITcpClientHandler {
  void OnConnect() override { seen += "connect "; }
  bool IsReconnectPacket(const Payload& payload) override { return payload.Bytes()[4] == 9; }
  bool OnPacket(const Payload& payload, std::optional<int>& code) override {
    // The code is set even when the packet isn't a push. Returning false then leaves the packet to
    // whoever waits for that code, so a reply with code 3 never shows up in `seen`.
    code = payload.Bytes()[4];
    if (code != 7) return false;
    seen += std::string("push ") + char(payload.Bytes()[5]) + " ";
    // The rest is asked for in the middle of a delivery, so it has to hold back packets that have
    // already arrived. `resting` must be set before a push with the letter R.
    if (payload.Bytes()[5] == 'R') resting->RestUntilNextFrame();
    return true;
  }
  void OnClose(bool silently) override { seen += silently ? "closed " : "lost "; }
  std::string seen;
  TcpClient* resting = nullptr;
};

struct TcpClientTest : testing::Test {
  // The members are initialised in the order of their declaration, not of this list: `io` must
  // exist before the listener, and the listener before the client, which asks it for its port.
  TcpClientTest()
      : listener(io, 0,
                 {[this](auto& from, Server::Frame frame) {
                    std::lock_guard lock(mutex);
                    // The peer is replaced with every frame. After a reconnection, Send therefore
                    // uses the new connection only once the client has written something on it.
                    peer = from;
                    frames.push_back(std::move(frame));
                  },
                  [](auto&) {}}),
        handler(std::make_shared<Handler>()),
        client(std::make_shared<TcpClient>("localhost", listener.Port(), handler)) {
    Engine::Log::SetEnabled(false);
    Connect();
  }
  ~TcpClientTest() override {
    // The listener's callback uses the mutex, the frames and the peer, so the thread is stopped
    // before any of them is destroyed.
    io.Stop();
    Engine::Log::SetEnabled(true);
  }

  void Connect() {
    bool done = false;
    client->Connect(10).Subscribe([&] { done = true; });
    EXPECT_TRUE(player.WaitUntil([&] { return done; }));
  }
  // Waits until `count` frames have arrived, and returns "sequence/ack/letter" for each.
  std::string Arrived(std::size_t count) {
    std::string text;
    constexpr double longEnough = 600;  // megabytes take their time on a busy machine
    player.WaitUntil(
        [&] {
          std::lock_guard lock(mutex);
          return frames.size() >= count;
        },
        longEnough);
    std::lock_guard lock(mutex);
    // The exchange leaves the list empty, so the next call counts only frames that come later.
    // Each payload needs at least six bytes for its letter to be read.
    for (auto& frame : std::exchange(frames, {}))
      text += std::to_string(frame.sequence) + "/" + std::to_string(frame.ack) + "/" + char(frame.payload[5]) + " ";
    return text;
  }
  void Send(int sequence, int ack, std::vector<std::uint8_t> payload) {
    io.Do([&] { peer->Send(Server::Encode({sequence, ack, std::move(payload)})); });
  }
  // Searches everything seen since the start of the test, so the text must not have occurred
  // earlier.
  bool Sees(const std::string& text) {
    return player.WaitUntil([&] { return handler->seen.find(text) != std::string::npos; });
  }

  Player player;
  std::mutex mutex;
  std::vector<Server::Frame> frames;
  Server::IoThread io;
  std::shared_ptr<Server::Peer> peer;
  Server::FrameListener listener;
  std::shared_ptr<Handler> handler;
  std::shared_ptr<TcpClient> client;
};

}  // namespace

TEST_F(TcpClientTest, FramesAreNumberedAndAcknowledged) {
  client->Write(Packet(1, 'a'));
  client->Write(Packet(1, 'b'));
  EXPECT_EQ(Arrived(2), "1/0/a 2/0/b ");
  std::string answer;
  client->WriteAndWait(Packet(1, 'c'), 3).Subscribe([&](const Payload& reply) { answer = char(reply.Bytes()[5]); });
  EXPECT_EQ(Arrived(1), "3/0/c ");
  Send(1, 3, Packet(7, 'x'));
  Send(2, 3, Packet(3, 'y'));
  EXPECT_TRUE(player.WaitUntil([&] { return answer == "y"; }));
  EXPECT_EQ(handler->seen, "connect push x ");
  client->Write(Packet(1, 'd'));
  // The sequence goes on at 4, and the ack is 2 because both the push and the reply have been
  // received.
  EXPECT_EQ(Arrived(1), "4/2/d ");
}

TEST_F(TcpClientTest, AGapClosesTheConnectionAndReconnectingResendsWhatIsMissing) {
  for (char letter : {'a', 'b', 'c'}) client->Write(Packet(1, letter));
  Arrived(3);
  Send(1, 1, Packet(7, 'x'));
  // Number 3 after 1 leaves out 2, so the client gives up the connection. The ack 3 in this frame
  // doesn't count either: packet c is still there to be resent below.
  Send(3, 3, Packet(7, 'z'));
  EXPECT_TRUE(Sees("lost"));
  EXPECT_FALSE(client->IsConnected());
  client->Write(Packet(1, 'n'));  // lost: there is no connection
  Connect();
  // A packet written with `true` stays out of the numbering: it goes out as 1, and the next
  // ordinary packet still gets 4.
  client->Write(Packet(8, 'r'), true);
  EXPECT_EQ(Arrived(1), "1/1/r ");
  Send(77, 2, Packet(9, 'k'));  // the number of such a reply is ignored
  // The server says it has everything up to 2, so only c is sent again. It keeps its old header,
  // 3/0, although x has been received since.
  client->RewriteSavedWritePacket(2);
  client->Write(Packet(1, 'd'));
  EXPECT_EQ(Arrived(2), "3/0/c 4/1/d ");
  // Number 2 is accepted as the successor of 1, which shows that neither 77 nor the refused 3 was
  // taken as the last number received.
  Send(2, 4, Packet(7, 'y'));
  EXPECT_TRUE(Sees("push y"));
}

// The connection's own thread learns about the loss before the last answer is read.
TEST_F(TcpClientTest, ARequestCausedByTheLastAnswerIsSentAfterReconnecting) {
  std::string next;
  client->WriteAndWait(Packet(1, 'a'), 3)
      .Then([this](const Payload&) { return client->WriteAndWait(Packet(1, 'b'), 4); })
      .Subscribe([&](const Payload& reply) { next = char(reply.Bytes()[5]); },
                 [&](std::exception_ptr error) { next = Engine::TextOf(error); });
  Arrived(1);
  Send(1, 1, Packet(3, 'x'));
  // Settling before and after the close puts both the answer and the loss in place before the
  // player runs its next frame.
  io.Settle();
  io.Do([&] { peer->Close(); });
  Engine::TcpSocket::Settle();
  ASSERT_TRUE(Sees("lost"));
  // Request b is neither answered nor failed. It was numbered 2 and saved although the connection
  // had gone, so it can be resent below.
  EXPECT_EQ(next, "");
  Connect();
  client->RewriteSavedWritePacket(1);
  EXPECT_EQ(Arrived(1), "2/0/b ");
  Send(2, 2, Packet(4, 'y'));
  EXPECT_TRUE(player.WaitUntil([&] { return next == "y"; })) << next;
}

TEST_F(TcpClientTest, PacketsAfterMuchWorkWaitForTheNextFrameUnlessTheConnectionIsLost) {
  handler->resting = client.get();
  client->Write(Packet(1, 'a'));
  Arrived(1);
  // Joins the frames into a single send, so they arrive together. The numbers count up from
  // `from`: "aRb" uses 1 to 3, and the next call starts at 4.
  auto sendAll = [&](int from, const std::string& letters) {
    std::vector<std::uint8_t> all;
    for (char letter : letters) {
      auto frame = Server::Encode({from++, 1, Packet(7, letter)});
      all.insert(all.end(), frame.begin(), frame.end());
    }
    io.Do([&] { peer->Send(all); });
    io.Settle();
    Engine::TcpSocket::Settle();
  };
  sendAll(1, "aRb");
  ASSERT_TRUE(Sees("push R"));
  EXPECT_EQ(handler->seen, "connect push a push R ");
  player.Frame();
  EXPECT_EQ(handler->seen, "connect push a push R push b ");
  sendAll(4, "RRc");
  io.Do([&] { peer->Close(); });
  ASSERT_TRUE(Sees("lost"));
  // Once the connection is lost, the two rests no longer hold anything back: all pushes are
  // delivered, and only then the loss.
  EXPECT_EQ(handler->seen, "connect push a push R push b push R push R push c lost ");
}

TEST_F(TcpClientTest, ALaterRequestForTheSameReplyEndsTheFirst) {
  std::string seen;
  auto ask = [&](char name) {
    client->WriteAndWait(Packet(1, name), 3, false, [&, name] { seen += std::string("cancelled ") + name; })
        .Subscribe([&, name] { seen += std::string("answer ") + name + " "; },
                   [&, name](std::exception_ptr) { seen += std::string("failed ") + name + " "; });
  };
  ask('a');
  ask('b');
  Arrived(2);
  Send(1, 2, Packet(3, 'x'));
  // Asking for code 3 again fails the first request at once, so the single reply belongs to b.
  EXPECT_TRUE(player.WaitUntil([&] { return seen == "failed a answer b "; })) << seen;
  ask('c');
  client->Close(true, true);
  // Closing this way calls the cancel callback and not the error handler, hence no "failed c".
  EXPECT_EQ(seen, "failed a answer b cancelled c");
}

TEST_F(TcpClientTest, InvalidSizesAndOddPiecesAreSurvived) {
  client->Write(Packet(1, 'a'));
  Arrived(1);
  auto large = Packet(7, 'l');
  large.resize(100'000);
  auto bytes = Server::Encode({1, 1, large});
  auto next = Server::Encode({2, 1, Packet(7, 'n')});
  bytes.insert(bytes.end(), next.begin(), next.end());
  io.Do([&] {
    peer->Send({bytes.begin(), bytes.begin() + 3});
    peer->Send({bytes.begin() + 3, bytes.begin() + 50'000});
    // The last piece holds the end of the first frame and the whole second one. The client has to
    // join three pieces and then split them correctly.
    peer->Send({bytes.begin() + 50'000, bytes.end()});
  });
  EXPECT_TRUE(Sees("push l push n"));
  io.Do([&] { peer->Send({0xff, 0xff, 0xff, 0xff}); });
  EXPECT_TRUE(Sees("lost"));
}

TEST_F(TcpClientTest, AFrameWithoutAPacketCountsLikeOthers) {
  client->Write(Packet(1, 'a'));
  Arrived(1);
  Send(1, 0, Packet(7, 'x'));
  // The empty frame uses up number 2. Without counting it, the client would take 3 for a gap, and
  // would not acknowledge 3 below.
  Send(2, 1, {});
  Send(3, 1, Packet(7, 'y'));
  ASSERT_TRUE(Sees("push y"));
  EXPECT_EQ(handler->seen, "connect push x push y ");
  client->Write(Packet(1, 'b'));
  EXPECT_EQ(Arrived(1), "2/3/b ");
}

TEST_F(TcpClientTest, MoreDataThanCanBeSentAtOnceArrivesInOrder) {
  auto large = Packet(1, 'a');
  large.resize(3'000'000);
  std::string expected;
  for (int i = 1; i <= 10; ++i) {
    client->Write(large);
    // A small packet after each large one would overtake it if the rest of the large one were
    // queued wrongly. The numbers run from 1/0/a to 20/0/b.
    client->Write(Packet(1, 'b'));
    expected += std::to_string(2 * i - 1) + "/0/a " + std::to_string(2 * i) + "/0/b ";
  }
  EXPECT_EQ(Arrived(20), expected);
}

TEST_F(TcpClientTest, FailuresToConnectAreReported) {
  std::string error;
  auto refused = std::make_shared<TcpClient>("127.0.0.1", 1, handler);
  refused->Connect(10).Subscribe([] {}, [&](std::exception_ptr) { error = "refused"; });
  EXPECT_TRUE(player.WaitUntil([&] { return error == "refused"; }));
  client->Close(true, false);
  // Without a connection the request fails during Subscribe, so no frame has to pass before the
  // check.
  client->WriteAndWait(Packet(1, 'x'), 3).Subscribe([] {}, [&](std::exception_ptr) { error = "disconnected"; });
  EXPECT_EQ(error, "disconnected");
}
