/*
 * Plays a client against a test server and checks what the player notices when the connection is
 * slow, silent, lost or refused. A connection test first calls Connect, which leaves the world
 * unverified, or Enter, which gets it verified. It then gives the server orders inside server.Do
 * and lets time go by with player.Pass, player.Frame or WaitUntil until replies, losses or errors
 * arrive. The shared state tells the result: overlays for blocked input, popups for the errors
 * shown, as one text. The last two tests need no connection and check how bodies and vectors are
 * read back.
 */
#include <chrono>

#include "core/debugger.h"
#include "engine/clock.h"
#include "engine/ticks.h"
#include "net/chatting_packet_handler.h"
#include "net/connection_fixture.h"
#include "net/packet_extension.h"
#include "net/schema/packet.h"

using namespace Tavi;
using Packet::PacketCode;

namespace {

constexpr auto Chatting = ConnectionType::Chatting;

auto UserInfo(PacketBuilder& builder) { return Packet::CreateUserInfoClient(builder); }
auto Action(PacketBuilder& builder) {
  return Packet::CreateCharacterActionClient(builder, Packet::CharacterActionType::Sit, 7);
}
auto ActAndWait() { return PacketHandler::Send<Packet::CharacterActionServer>(ConnectionType::World, Action); }

}  // namespace

// Before verification, an ordinary request is turned down during Subscribe itself, without a frame
// passing, while the request for user info gets its reply.
TEST_F(ConnectionTest, TheHandshakeOpensTheWayForAllPackets) {
  Connect();
  ASSERT_TRUE(chat);
  EXPECT_EQ(chat->Port, server.Chat().Port());

  std::string error;
  auto early = ActAndWait().Subscribe([] { FAIL(); }, [&](auto e) { error = Engine::TextOf(e); });
  EXPECT_EQ(error, "The connnection is not verified: World CharacterActionClient");
  EXPECT_EQ(overlays, 0);

  std::shared_ptr<const Packet::UserInfoServer> info;
  auto request =
      PacketHandler::Send<Packet::UserInfoServer>(World, UserInfo).Subscribe([&](auto& reply) { info = reply; });
  EXPECT_EQ(overlays, 1);
  ASSERT_TRUE(player.WaitUntil([&] { return info != nullptr; }));
  EXPECT_EQ(overlays, 0);
  EXPECT_EQ(info->ContentsPosition(), -1);

  auto verify = PacketHandler::UserConnectDoneClient(World).Subscribe();
  ASSERT_TRUE(player.WaitUntil([&] { return Connections().IsVerified(World); }));
  auto now = std::chrono::system_clock::now().time_since_epoch() / std::chrono::milliseconds(1);
  EXPECT_NEAR(double(serverTime.CurrentTimeMilliSec()), double(now), 5000);
}

// The server is silent when the request goes out, so the answer can't arrive before the connection
// drops. It has to come after the reconnection, without the caller asking again.
TEST_F(ConnectionTest, ARequestInFlightSurvivesALostConnection) {
  Enter();
  int answers = 0, changes = 0;
  auto changed = Connections().Changed.Observe().Skip(1).Subscribe([&] { ++changes; });
  server.Do([&] { server.World().orders.isSilent = true; });
  // Adds up results instead of counting replies: 1 stands for a single reply whose Result is 1,
  // and a second such reply would make it 2.
  auto request = ActAndWait().Subscribe([&](auto& reply) { answers += reply->Result(); });
  player.Frame();
  DropWorld();
  // One overlay belongs to the waiting request, the other to the reconnection.
  EXPECT_EQ(overlays, 2);
  server.Do([&] { server.World().orders.isSilent = false; });
  ASSERT_TRUE(player.WaitUntil([&] { return answers == 1 && overlays == 0; }));
  ASSERT_TRUE(player.WaitUntil([&] { return changes == 1; }));
  EXPECT_EQ(popups, "");
}

// Two losses in a row show that a session which was resumed once can be resumed again: OnLost runs
// twice, yet there is still one session. With reconnection refused, it must be gone 13 seconds
// later.
TEST_F(ConnectionTest, ReconnectingInTimeKeepsTheSessionEachTime) {
  Enter();
  int losses = 0;
  server.Do([&] { server.World().OnLost([&](auto&) { ++losses; }); });
  for (int i = 0; i < 2; ++i) {
    DropWorld();
    ASSERT_TRUE(player.WaitUntil([&] { return Connections().IsVerified(World); }));
    server.Pass(3);
  }
  EXPECT_EQ(losses, 2);
  server.Do([&] { EXPECT_EQ(server.World().Sessions().size(), 1u); });
  server.Do([&] { server.World().orders.refusesReconnection = true; });
  DropWorld();
  server.Pass(13);
  server.Do([&] { EXPECT_TRUE(server.World().Sessions().empty()); });
}

TEST_F(ConnectionTest, SilenceIsBrokenByHeartBeatsAndEndsInReconnection) {
  Enter();
  auto client = Connections().Get(World);
  int written = client->LastWriteSequence;
  player.Pass(0.9);
  EXPECT_EQ(client->LastWriteSequence, written);
  ASSERT_TRUE(player.WaitUntil([&] { return client->LastWriteSequence > written; }));

  server.Do([&] { server.World().orders.isSilent = true; });
  player.Pass(0.1);  // until earlier packets have arrived
  ASSERT_TRUE(player.WaitUntil([&] { return !Connections().IsVerified(World); }, 3.5));
  server.Do([&] { server.World().orders.isSilent = false; });  // before the client tries to reconnect
  ASSERT_TRUE(player.WaitUntil([&] { return Connections().IsVerified(World) && overlays == 0; }));
}

TEST_F(ConnectionTest, AnIdleConnectionStaysOpen) {
  Enter();
  int losses = 0;
  // Looks at every frame, since a short loss followed by a reconnection would go unnoticed in a
  // check at the end.
  auto watching = Engine::EveryFrame().Subscribe([&] { losses += !Connections().IsVerified(World); });
  player.Pass(10);
  EXPECT_EQ(losses, 0);
}

// A server that receives everything but never answers must not keep the player waiting for ever.
TEST_F(ConnectionTest, EachStepOfTheWayInTimesOut) {
  // Checks one step: an overlay while it waits, no error after 9.5 seconds, and no overlay after
  // 10.5. The error is returned for the caller to compare, so a step that still hangs shows up as
  // an empty text.
  auto fails = [&](auto request) {
    std::string error;
    auto waiting = request.Subscribe([] { FAIL(); }, [&](auto e) { error = Engine::TextOf(e); });
    EXPECT_GT(overlays, 0);
    player.Pass(9.5);
    EXPECT_EQ(error, "");
    player.Pass(1);
    EXPECT_EQ(overlays, 0);
    return error;
  };
  Connect();
  server.Do([&] { server.World().orders.isSilent = true; });
  EXPECT_EQ(fails(PacketHandler::UserConnectVerifyClient(World, "")),
            "The server doesn't answer UserConnectVerifyClient");
  EXPECT_NE(fails(PacketHandler::Send<Packet::UserInfoServer>(World, UserInfo)), "");
  EXPECT_NE(fails(PacketHandler::UserConnectDoneClient(World)), "");
}

TEST_F(ConnectionTest, ASilentReconnectionEndsInAnError) {
  Enter();
  server.Do([&] { server.World().orders.isSilent = true; });
  DropWorld();
  player.Pass(9);
  EXPECT_EQ(popups, "");
  EXPECT_TRUE(player.WaitUntil([&] { return popups == "network2 "; }, 5)) << popups;
  EXPECT_EQ(overlays, 0);
}

// Ignore holds for one request: the second is answered without any change to the server. The limit
// lies between 19 and 21 seconds, and passing it costs only the request, since the connection
// stays verified and no popup appears.
TEST_F(ConnectionTest, ARequestWithoutAnAnswerCanBeMadeAgain) {
  Enter();
  Ignore(PacketCode::CharacterActionClient);
  std::string result;
  auto act = [&] {
    result = "waiting";
    return ActAndWait().Subscribe([&] { result = "answered"; }, [&](auto e) { result = Engine::TextOf(e); });
  };
  auto request = act();
  player.Pass(19);
  EXPECT_EQ(result, "waiting");
  player.Pass(2);
  EXPECT_EQ(result, "The server doesn't answer CharacterActionClient");
  EXPECT_TRUE(Analysis::IsKnownMessage(result)) << "the player is asked nothing";
  EXPECT_EQ(overlays, 0);
  EXPECT_TRUE(Connections().IsVerified(World));
  request = act();
  EXPECT_TRUE(player.WaitUntil([&] { return result == "answered"; }));
  EXPECT_EQ(popups, "");
}

// On a slow connection, what the server tells about other players can fill the line for long, and each answer waits
// behind it.
TEST_F(ConnectionTest, ARequestOnlyFailsOnceTheServerHasHadTimeToAnswer) {
  // Larger than the longest run of the loop, 2 * 120 = 240 seconds, so that case never gets to
  // report the request as read.
  constexpr double never = 1000;
  // patience is the expected time until the request fails: 20 seconds if the server reads it at
  // once or doesn't tell, 45 if it reads it after 40, thus about 5 seconds later, and 120 if it
  // never does.
  struct {
    const char* server;
    double readsAfter;
    bool tellsWhatItHasRead;
    double patience;
  } cases[] = {{"reads at once", 0, true, 20},
               {"reads late", 40, true, 45},
               {"reads nothing", never, true, 120},
               {"doesn't tell what it has read", 0, false, 20}};
  for (auto& each : cases) {
    Enter();
    // Keeps the server from sending frames of its own, whose sequence numbers would clash with
    // those made by hand below.
    server.Do([&] { server.World().orders.isSilent = true; });
    auto client = Connections().Get(World);
    // The request gets the next number, before + 1. Reporting before as read means that the
    // request is still on its way, reporting before + 1 that it has arrived.
    int before = client->LastWriteSequence;
    bool failed = false;
    auto request = ActAndWait().Subscribe([] { FAIL(); }, [&](auto) { failed = true; });
    double since = Engine::Clock::Current().RealTime(), seconds = 0;
    for (; !failed && seconds < 2 * each.patience; seconds = Engine::Clock::Current().RealTime() - since) {
      int read = seconds < each.readsAfter ? before : before + 1;
      auto heartBeat = BuildPacket([](PacketBuilder& builder) { return Packet::CreateUserHeartBeatServer(builder); });
      server.Do([&] {
        // Each frame takes the number after the last one the client has read, because a gap would
        // make it drop the connection. Coming every half second, the heart beats keep the
        // connection from looking silent while the request waits.
        server.World().Sessions()[0]->Connection()->Send(
            Server::Encode({client->LastReadSequence + 1, each.tellsWhatItHasRead ? read : 0, heartBeat}));
      });
      player.Pass(0.5);
    }
    EXPECT_NEAR(seconds, each.patience, 1) << "if the server " << each.server;
    EXPECT_TRUE(Connections().IsVerified(World));
    server.Do([&] { server.World().orders.isSilent = false; });
  }
}

// Such as the picture on which somebody has drawn for long, for those who begin to watch.
TEST_F(ConnectionTest, ALongFrameMayTakeItsTime) {
  Enter();
  auto client = Connections().Get(World);
  int sequence = client->LastReadSequence + 1;
  auto packet = BuildPacket([](PacketBuilder& builder) { return Packet::CreateUserHeartBeatServer(builder); });
  packet.resize(5000);
  auto frame = Server::Encode({sequence, 0, packet});
  server.Do([&] { server.World().orders.isSilent = true; });
  // Sends up to 1000 bytes every 2 seconds. A frame of 5000 bytes would take 10 seconds that way,
  // far longer than the silence which otherwise ends a connection, so parts of a frame have to
  // count as a sign of life.
  for (auto part = frame.begin(); part != frame.end();) {
    auto end = part + std::min<std::ptrdiff_t>(1000, frame.end() - part);
    server.Do([&] { server.World().Sessions()[0]->Connection()->Send({part, end}); });
    part = end;
    player.Pass(2);
    ASSERT_TRUE(Connections().IsVerified(World));
  }
  EXPECT_EQ(client->LastReadSequence, sequence);
}

// Neither the time without a connection counts, nor what came before it: afterwards, the answer is sent again.
TEST_F(ConnectionTest, APhoneThatWasAwayWaitsForItsAnswer) {
  // The ignored answer is held back until AnswerIgnored. Before that, the four waits of 19 to 19.7
  // seconds come to 77.4, far beyond the limit of about 20, so the request only survives if each
  // reconnection starts its time anew.
  Enter();
  Ignore(PacketCode::CharacterActionClient);
  int answers = 0;
  auto request = ActAndWait().Subscribe([&] { ++answers; }, [](auto) { FAIL(); });
  for (int naps = 0; naps < 2; ++naps) {
    player.Pass(19.7);
    player.Frame(60);
    ASSERT_TRUE(player.WaitUntil([&] { return !Connections().IsVerified(World); }, 1));
  }
  player.Pass(19);
  server.Do([&] { server.World().SetReachable(false); });
  player.Pass(8);
  server.Do([&] { server.World().SetReachable(true); });
  player.Pass(19);
  server.Do([&] { server.World().AnswerIgnored(); });
  EXPECT_TRUE(player.WaitUntil([&] { return answers == 1; }));
  EXPECT_EQ(popups, "");
}

// Answers don't say which request they belong to. One that comes too late is taken for that of the next request. Once
// there is one too many, phone and server may know different things.
TEST_F(ConnectionTest, AnAnswerThatComesAfterAllRestartsTheGame) {
  auto ask = [](PacketCode code) {
    return code == PacketCode::UserInfoClient ? PacketHandler::Send<Packet::UserInfoServer>(World, UserInfo).AsUnit()
                                              : ActAndWait().AsUnit();
  };
  // Without a second request, the late answer is itself the surplus one, and the popup comes at
  // once. With one, the late answer is taken as its reply, and the surplus only shows when the
  // second request's own answer arrives. For UserInfoClient, no popup is expected in either case.
  for (bool asksAgain : {false, true})
    for (auto [code, popup] :
         {std::pair{PacketCode::CharacterActionClient, "unknown100 "}, {PacketCode::UserInfoClient, ""}}) {
      popups.clear();
      Enter();
      Ignore(code);
      auto request = ask(code).Subscribe([] { FAIL(); }, [](auto) {});
      player.Pass(21);
      int answers = 0;
      if (asksAgain) {
        // Holds back the answer to the second request by a second, so that the late one overtakes
        // it.
        server.Do([&] { server.World().orders.delay = 1; });
        request = ask(code).Subscribe([&] { ++answers; });
        player.Pass(0.5);
      }
      server.Do([&] {
        server.World().orders.delay = 0;
        server.World().AnswerIgnored();
      });
      player.Pass(0.1);
      EXPECT_EQ(answers, int(asksAgain));
      EXPECT_EQ(popups, asksAgain ? "" : popup);
      server.Pass(1);
      player.Pass(0.1);
      EXPECT_EQ(popups, popup) << Packet::EnumNamePacketCode(code);
    }
}

TEST_F(ConnectionTest, FindingOthersMayTakeAnyTimeButLeavingForAnotherWorldMayNot) {
  Enter();
  // Serves as handler for both values and errors. The failed move must therefore be reported by
  // the popup alone, without its own error handler being called.
  auto nothing = [](auto&&...) { FAIL(); };
  Ignore(PacketCode::MatchingRequestClient);
  auto search = PacketHandler::SendNoBlocking<Packet::MatchingRequestServer>(World, [](PacketBuilder& builder) {
                  return Packet::CreateMatchingRequestClient(builder);
                }).Subscribe(nothing, nothing);
  player.Pass(60);
  EXPECT_EQ(popups, "");
  Ignore(PacketCode::ServerMoveClient);
  auto move = PacketHandler::Send<Packet::ServerMoveServer>(World, [](PacketBuilder& builder) {
                return Packet::CreateServerMoveClient(builder);
              }).Subscribe(nothing, nothing);
  player.Pass(21);
  EXPECT_EQ(popups, "unknown103 ");
  EXPECT_EQ(overlays, 0);
}

// In a lift, or between Wi-Fi and mobile data, each attempt to connect fails at once.
TEST_F(ConnectionTest, SomeSecondsWithoutANetworkAreSurvived) {
  Enter();
  for (double seconds : {3, 12}) {
    server.Do([&] { server.World().SetReachable(false); });
    ASSERT_TRUE(player.WaitUntil([&] { return !Connections().IsVerified(World); }));
    player.Pass(seconds);
    server.Do([&] { server.World().SetReachable(true); });
    if (seconds < 10) {
      ASSERT_TRUE(player.WaitUntil([&] { return Connections().IsVerified(World); }));
      EXPECT_EQ(popups, "");
    }
  }
  EXPECT_EQ(popups, "network2 ");
  EXPECT_EQ(overlays, 0);
}

// This happens if a gateway works, but the server behind it is down.
TEST_F(ConnectionTest, AConnectionThatClosesEachTimeEndsInAnError) {
  Enter();
  server.Do([&] { server.World().orders.hangsUp = true; });
  DropWorld();
  // Each attempt gets a connection and loses it again. Such short successes mustn't start the time
  // for giving up anew, or no popup would come within 15 seconds.
  EXPECT_TRUE(player.WaitUntil([&] { return !popups.empty(); }, 15));
  EXPECT_EQ(popups, "network2 ");
}

// Closing ends the pending attempt through the third callback: a value would fail the test, and
// without the callback the wait would run out. The client mustn't turn out to be connected after
// all.
TEST_F(ConnectionTest, AConnectionClosedWhileConnectingStaysClosed) {
  Connect();
  bool ended = false;
  auto opening = Connections().Connect(Chatting, *chat).Subscribe([] { FAIL(); }, nullptr, [&] { ended = true; });
  Connections().CloseAll();
  ASSERT_TRUE(player.WaitUntil([&] { return ended; }));
  EXPECT_FALSE(Connections().Get(Chatting)->IsConnected());
}

// Heart beats start only with verification: for 5 seconds the client writes nothing and doesn't
// take the server's silence for a loss. The held answer can still complete the handshake
// afterwards.
TEST_F(ConnectionTest, AnUnverifiedConnectionMayBeSilent) {
  Connect();
  server.Do([&] { server.World().orders.ignoreNext = int(PacketCode::UserConnectDoneClient); });
  auto verify = PacketHandler::UserConnectDoneClient(World).Subscribe();
  // ignoreNext goes back to 0 once the server has swallowed the packet. Waiting for that makes
  // sure the packet is written before LastWriteSequence is noted.
  ASSERT_TRUE(player.WaitUntil([&] {
    bool ignored = false;
    server.Do([&] { ignored = !server.World().orders.ignoreNext; });
    return ignored;
  }));
  auto client = Connections().Get(World);
  int written = client->LastWriteSequence;
  player.Pass(5);
  EXPECT_EQ(client->LastWriteSequence, written);
  EXPECT_TRUE(client->IsConnected());
  player.Frame(60);  // the phone slept, which doesn't count as waiting
  server.Do([&] { server.World().AnswerIgnored(); });
  ASSERT_TRUE(player.WaitUntil([&] { return Connections().IsVerified(World); }));
}

TEST_F(ConnectionTest, ARefusedReconnectionGivesInputBack) {
  Enter();
  // Silent at first, so that the request is still open when the connection drops. The silence is
  // lifted afterwards because the refusal has to reach the client.
  server.Do([&] {
    server.World().orders.isSilent = true;
    server.World().orders.refusesReconnection = true;
  });
  auto waiting = ActAndWait().Subscribe();
  DropWorld();
  server.Do([&] { server.World().orders.isSilent = false; });
  ASSERT_TRUE(player.WaitUntil([&] { return !popups.empty(); }));
  EXPECT_EQ(popups, "auth ");
  EXPECT_EQ(overlays, 0);
}

TEST_F(ConnectionTest, AWorldThatIsGoneEndsInAnErrorWithoutAMomentOfInput) {
  Enter();
  auto waiting = ActAndWait().Subscribe();
  player.server.reset();
  ASSERT_TRUE(player.WaitUntil([&] { return !Connections().IsVerified(World); }));
  ASSERT_TRUE(player.WaitUntil([&] {
    // Runs each time the condition is checked: until the popup is there, an overlay must block
    // input. A gap between the request's overlay and that of the reconnection would fail here.
    EXPECT_TRUE(overlays > 0 || !popups.empty());
    return !popups.empty();
  }));
  EXPECT_EQ(popups, "network2 ");
  EXPECT_EQ(overlays, 0);
}

TEST_F(ConnectionTest, LossDuringAWorldChangeEndsInAnError) {
  Enter();
  isChangingWorld = true;
  server.Do([&] { server.World().orders.isSilent = true; });
  auto waiting = ActAndWait().Subscribe();
  EXPECT_EQ(overlays, 1);
  DropWorld();
  // Nothing is waited for after DropWorld: during a world change, the loss is an error at once
  // instead of the start of a reconnection.
  EXPECT_EQ(popups, "network101 ");
  EXPECT_EQ(overlays, 0) << "a cancelled request gives its overlay back";
}

// Players may look at another app while the server searches for a match.
TEST_F(ConnectionTest, APhoneThatSleepsDuringAWorldChangeKeepsItsConnection) {
  Enter();
  isChangingWorld = true;
  // Outside a world change, a sleep of 60 seconds costs the connection, as
  // APhoneThatWasAwayWaitsForItsAnswer shows. Here, neither a short nor a long one may.
  for (double asleep : {2.5, 20.0}) {
    player.Pass(0.95);  // a server that has nothing to say is silent
    player.Frame(asleep);
    player.Pass(5);
    EXPECT_TRUE(Connections().IsVerified(World)) << "after " << asleep << " s";
    EXPECT_EQ(popups, "");
  }
  server.Do([&] { server.World().orders.isSilent = true; });
  player.Frame(20);
  EXPECT_TRUE(player.WaitUntil([&] { return popups == "network101 "; }, 5)) << "the server has gone meanwhile";
}

// The lost frame leaves a gap in the sequence numbers, which the client sees when the next frame
// arrives. It drops the connection, and the reconnection brings the answer after all, counted
// once.
TEST_F(ConnectionTest, AFrameThatIsMissingComesAfterTheReconnection) {
  Enter();
  server.Do([&] { server.World().Sessions()[0]->LoseNext(); });
  int answers = 0;
  auto request = ActAndWait().Subscribe([&] { ++answers; });
  ASSERT_TRUE(player.WaitUntil([&] { return !Connections().IsVerified(World); })) << "the next one shows the gap";
  EXPECT_EQ(answers, 0);
  ASSERT_TRUE(player.WaitUntil([&] { return Connections().IsVerified(World) && answers == 1; }));
}

TEST_F(ConnectionTest, AServerCanThrowPlayersOut) {
  for (auto [code, popup] :
       {std::pair{Packet::PacketErrorCode::None, "server102 "}, {Packet::PacketErrorCode::ReconnectFail, "auth "}}) {
    popups.clear();
    Enter();
    server.Do([&, code = code] {
      server.World().Sessions()[0]->Send(
          [&](PacketBuilder& builder) { return Packet::CreateUserErrorCloseServerNotify(builder, code); });
    });
    ASSERT_TRUE(player.WaitUntil([&] { return !popups.empty(); }));
    EXPECT_EQ(popups, popup);
    EXPECT_FALSE(Connections().IsVerified(World));
  }
}

TEST_F(ConnectionTest, DamagedPacketsAreCountedAndNoRequestWaitsForThem) {
  Enter();
  std::string error;
  server.Do([&] { server.World().orders.ignoreNext = int(PacketCode::UserInfoClient); });
  auto request = PacketHandler::Send<Packet::UserInfoServer>(World, UserInfo)
                     .Subscribe([] { FAIL(); }, [&](auto e) { error = Engine::TextOf(e); });
  server.Do([&] {
    auto& session = *server.World().Sessions()[0];
    session.SendPayload({1, 2, 3, 4, 5, 6, 7, 8});
    // The right code, but a number where the name should be.
    auto wrong = BuildPacket([](PacketBuilder& builder) { return Packet::CreateUserHeartBeatClient(builder, 12345); });
    // Overwrites the code in the finished bytes: the packet now claims to be a UserInfoServer but
    // still holds the body of a heart beat. The request waiting for that code gets an error
    // instead of a reply.
    flatbuffers::GetMutableRoot<flatbuffers::Table>(wrong.data())
        ->SetField<std::uint8_t>(Packet::PacketBase::VT_BODY_TYPE, std::uint8_t(PacketCode::UserInfoServer), 0);
    session.SendPayload(wrong);
  });
  ASSERT_TRUE(player.WaitUntil([&] { return !error.empty(); }));
  EXPECT_EQ(overlays, 0);
  // If damaged packets weren't counted, the next frame would look like a gap and cost the
  // connection.
  EXPECT_TRUE(Connections().IsVerified(World));
  bool answered = false;
  request = ActAndWait().Subscribe([&] { answered = true; });
  ASSERT_TRUE(player.WaitUntil([&] { return answered; }));
}

TEST_F(ConnectionTest, AReplyWhoseObserverThrowsGivesInputBack) {
  Enter();
  bool answered = false;
  auto request = ActAndWait().Subscribe([&] {
    answered = true;
    throw std::runtime_error("no");
  });
  EXPECT_EQ(overlays, 1);
  ASSERT_TRUE(player.WaitUntil([&] { return answered; }));
  EXPECT_EQ(overlays, 0);
  EXPECT_TRUE(Connections().IsVerified(World));
}

TEST_F(ConnectionTest, ChatComesBackByItself) {
  Enter();
  std::vector<std::string> heard;
  OnPush<Packet::UserChatNotifyServer>([&](auto& line) { heard.push_back(line->Message()->str()); });
  auto open = Connections().Connect(Chatting, *chat).Then([this] {
    return PacketHandlerChatting::UserChatConnectVerifyClient(chat->AccessToken);
  });
  auto opening = open.Subscribe();
  ASSERT_TRUE(player.WaitUntil([&] { return Connections().IsVerified(Chatting); }));
  auto say = [](const char* text) {
    return PacketHandler::SendNoBlocking<Packet::UserChatServer>(
        Chatting, [=](PacketBuilder& builder) { return Packet::CreateUserChatClientDirect(builder, text); });
  };
  auto first = say("hello").Subscribe();
  ASSERT_TRUE(player.WaitUntil([&] { return heard.size() == 1; }));

  server.Do([&] { server.Chat().DropConnections(); });
  ASSERT_TRUE(player.WaitUntil([&] { return chatReconnections == 1; }));
  // Unlike the world, the chat reconnects without blocking input.
  EXPECT_EQ(overlays, 0);
  auto second = say("again").Subscribe();
  ASSERT_TRUE(player.WaitUntil([&] { return heard.size() == 2; }));
  EXPECT_EQ(heard[1], "again");

  // If the chat server is away for longer, the client tries until it is back.
  server.Do([&] {
    server.Chat().orders.refusesReconnection = server.Chat().orders.isSilent = true;
    server.Chat().DropConnections();
  });
  // Far longer than the world is given before it ends in an error.
  player.Pass(25);
  EXPECT_EQ(chatReconnections, 1);
  server.Do([&] { server.Chat().orders = {}; });
  ASSERT_TRUE(player.WaitUntil([&] { return chatReconnections == 2; }));
  auto third = say("back").Subscribe();
  ASSERT_TRUE(player.WaitUntil([&] { return heard.size() == 3; }));
}

TEST(Packets, ABodyIsOnlyReadAsItsOwnType) {
  auto bytes = std::make_shared<const std::vector<std::uint8_t>>(BuildPacket(Action));
  Payload payload(bytes, 0);
  EXPECT_EQ(ReadPacketCode(payload), int(PacketCode::CharacterActionClient));
  EXPECT_EQ(Body<Packet::CharacterActionClient>(payload)->TargetIndex(), 7);
  EXPECT_THROW(Body<Packet::CharacterActionServer>(payload), DamagedPacket);
  // Every shorter piece, from no bytes at all to all but the last, has to be refused rather than
  // read beyond its end.
  for (std::size_t size = 0; size < bytes->size(); ++size) {
    auto cut = std::make_shared<const std::vector<std::uint8_t>>(bytes->begin(), bytes->begin() + long(size));
    EXPECT_THROW(Body<Packet::CharacterActionClient>(Payload(cut, 0)), DamagedPacket) << size;
  }
}

TEST(Packets, VectorsKeepTheOrderOfTheirValues) {
  Engine::Vector3 point{1, 2, 3};
  Engine::Quaternion turn{0.1f, 0.2f, 0.3f, 0.9f};
  EXPECT_EQ(PacketExtension::ToVector3(PacketExtension::CreatePacketVector3(point)), point);
  auto back = PacketExtension::ToQuaternion(PacketExtension::CreatePacketVector4(turn));
  EXPECT_EQ(back.w, turn.w);
  EXPECT_EQ(back.x, turn.x);
}
