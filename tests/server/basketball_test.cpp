// Basketball matches with players who come late, or leave.
#include "net/schema/basketball.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "net/schema/basketball_action.h"
#include "net/schema/character.h"
#include "net/schema/connection.h"
#include "rules/design/type_design.h"
#include "server/client.h"
#include "server/clock.h"
#include "server/features/basketball.h"
#include "server/features/basketball_referee.h"
#include "support/draws.h"

using namespace Server;
using Tavi::PacketBuilder;

namespace {

// Each test runs inside server.Do and moves the server's clock by hand. A player queues with Ask,
// waits 3 seconds for the match, then enters with Follow; Connect followed later by Arrive splits
// that step, to hold a client in the loading phase.
struct Basketball : testing::Test {
  // In seconds. After Patience a match has begun without those who are late; after LongestPlay
  // another play has begun.
  static constexpr double Patience = 20, LongestPlay = 35;

  // Enters the queue from the city.
  std::shared_ptr<Client> Ask(const std::string& name) {
    auto client = Client::Enter(server, name);
    client->Do([](PacketBuilder& builder) {
      int mode = int(Game::TypeDesign::MatchingMode::Team_3on3);
      return Packet::CreateMatchingRequestClient(builder, Packet::MatchingContentsType::Basketball, mode, -1);
    });
    return client;
  }
  std::shared_ptr<Client> Follow(Client& client) {
    // Hear removes the packet it returns, so the invitation can be used once per client, and the
    // clock must have moved far enough for it to exist.
    return client.Follow(server, *client.Hear<Packet::MatchingRequestServer>()->ConnectInfo());
  }
  // Connects to the match, where the client still has to load.
  std::shared_ptr<Client> Connect(Client& client) {
    auto door = client.Hear<Packet::MatchingRequestServer>()->ConnectInfo()->AccessToken()->str();
    // Unlike Follow, this joins the world without arriving, and the client in the city stays.
    auto loading = std::make_shared<Client>(server.World(), *server.Users().Find(door));
    server.World().Join(loading);
    return loading;
  }
  static void Arrive(Client& client) {
    client.Do([](PacketBuilder& builder) {
      Packet::Vector3 position;
      Packet::Vector4 ahead(0, 0, 0, 1);
      return Packet::CreateUserInitPositionClientNotify(builder, &position, &ahead);
    });
    client.Do(Packet::CreateUserConnectDoneClient);
  }
  // FlatBuffers gives null for a list that was left out, which counts as empty.
  static bool IsIn(const flatbuffers::Vector<int>* users, int user) {
    return users && std::ranges::count(*users, user) > 0;
  }
  // Whether the client controls that user, besides its own player, in the latest play.
  static bool Controls(Client& client, int user) {
    // Takes in the resets heard since the last call and judges only the newest; false as well if
    // none came.
    auto play = client.Hear<Packet::BasketballPlayResetServerNotify>();
    return play && std::ranges::any_of(*play->BotList(), [&](auto* bots) {
             return bots->UserIndex() == client.UserIndex() && IsIn(bots->TargetList(), user);
           });
  }

  // Whether the server accepts what the client reports about that user.
  static bool PlaysFor(Client& client, int user) {
    // Requests a pass in that user's name. The server passes an accepted request on to the client
    // too, so hearing nothing means it was refused.
    return client.Ask<Packet::BasketballPassRequestServerNotify>([=](PacketBuilder& builder) {
      return Packet::CreateBasketballPassRequestClientNotify(builder, user);
    }) != nullptr;
  }

  void Shoot(Client& client, bool misses) {
    LetTheDrawSucceed();
    client.Do([&](PacketBuilder& builder) {
      constexpr int fromTheLine = 1, milliseconds = 1000;
      Packet::Vector3 place;
      return Packet::CreateBasketballShootClientNotify(builder, client.UserIndex(), &place, fromTheLine, milliseconds,
                                                       &place, 0, 0, 0, misses, BasketballReferee::Nobody);
    });
    // Gets past the 1000 milliseconds that the packet gives the shot.
    server.Time().Advance(2.5);
  }

  LocalServer server{"content/remote"};
};

}  // namespace

TEST_F(Basketball, OthersPlayForWhoIsLateUntilTheNextPlayAfterTheyCome) {
  enum { AtTheMatchButLoading, InTheCity, Offline };
  for (auto meanwhile : {AtTheMatchButLoading, InTheCity, Offline})
    server.Do([&] {
      SCOPED_TRACE(meanwhile);
      auto ann = Ask("ann"), bob = Ask("bob");
      server.Time().Advance(3);
      ann = Follow(*ann);
      // Connect takes bob's invitation out of his packets, so this case goes on with `loading`. In
      // the other two it stays unread until Follow, even after he has left.
      auto loading = meanwhile == AtTheMatchButLoading ? Connect(*bob) : nullptr;
      if (meanwhile == Offline) bob->Leave();
      server.Time().Advance(Patience);
      int user = bob->UserIndex();
      auto starts = ann->HearAll<Packet::BasketballInitServerNotify>();
      ASSERT_EQ(starts.size(), 1u);
      EXPECT_TRUE(IsIn(starts[0]->HomeTeam(), user));
      EXPECT_EQ(starts[0]->HomeTeam()->size() + starts[0]->AwayTeam()->size(), 6u);
      auto seen = ann->HearAll<Packet::MoveInServerNotify>();
      // Ann sees him move in just once, whether he is loading or not there at all.
      EXPECT_EQ(std::ranges::count(seen, user, [](auto& who) { return who->UserIndex(); }), 1);
      EXPECT_TRUE(Controls(*ann, user));

      server.Time().Advance(5);
      if (loading)
        Arrive(*(bob = loading));
      else
        bob = Follow(*bob);
      auto start = bob->Hear<Packet::BasketballInitServerNotify>();
      ASSERT_TRUE(start);
      EXPECT_TRUE(start->ReEnter());
      EXPECT_EQ(bob->HearAll<Packet::MoveInServerNotify>().size(), 5u);
      // Bob is back, but the running play stays as it was dealt: ann keeps him until the next
      // reset.
      EXPECT_TRUE(PlaysFor(*ann, user));
      server.Time().Advance(LongestPlay);
      EXPECT_FALSE(Controls(*ann, user));
      EXPECT_FALSE(PlaysFor(*ann, user));
    });
}

TEST_F(Basketball, OthersPlayForWhoHasGoneToTheCity) {
  server.Do([&] {
    auto ann = Ask("ann"), bob = Ask("bob");
    server.Time().Advance(3);
    ann = Follow(*ann);
    bob = Follow(*bob);
    EXPECT_FALSE(PlaysFor(*ann, bob->UserIndex()));
    // The client at the match never leaves; entering the city with the same account is enough.
    Client::Enter(server, "bob");
    EXPECT_TRUE(PlaysFor(*ann, bob->UserIndex()));
  });
}

TEST_F(Basketball, LetsGoOfAPlayerWhoLeavesBeforeItBegins) {
  server.Do([&] {
    auto ann = Ask("ann"), bob = Ask("bob");
    server.Time().Advance(3);
    ann = Follow(*ann);
    bob = Connect(*bob);
    bob->Do([](PacketBuilder& builder) {
      return Packet::CreateServerMoveClient(builder, Packet::ServerTypeEnum::WorldServer);
    });
    bob->Leave();
    server.Time().Advance(Patience);
    // home is where the account's next start leads. Ann's still points to the match, which shows
    // that only bob was let go.
    EXPECT_EQ(ann->Owner()->home.place, ann->Where());
    EXPECT_EQ(bob->Owner()->home.place, Place()) << "the next start leads to the city";
  });
}

TEST_F(Basketball, WaitsForWhoIsStillLoadingWhenAllOthersLeave) {
  // Ann leaves once before the wait for bob is over and once after the match has begun without
  // him.
  for (double played : {1., Patience + 1})
    server.Do([&] {
      SCOPED_TRACE(played);
      auto ann = Ask("ann"), bob = Ask("bob");
      server.Time().Advance(3);
      ann = Follow(*ann);
      bob = Connect(*bob);
      server.Time().Advance(played);
      ann->Leave();
      server.Time().Advance(Patience);
      Arrive(*bob);
      EXPECT_TRUE(bob->Hear<Packet::BasketballInitServerNotify>());
      EXPECT_FALSE(bob->Hear<Packet::ServerMoveServerNotify>());
      server.Time().Advance(LongestPlay);
      EXPECT_TRUE(Controls(*bob, ann->UserIndex()));
    });
}

TEST_F(Basketball, BeginsANewPlayWhenNobodyIsLeftToPickUpTheBall) {
  for (bool isBobThere : {false, true})
    server.Do([&] {
      SCOPED_TRACE(isBobThere);
      auto ann = Ask("ann"), bob = isBobThere ? Ask("bob") : nullptr;
      server.Time().Advance(3);
      ann = Follow(*ann);
      if (bob) bob = Follow(*bob);
      server.Time().Advance(10);
      Shoot(*ann, true);
      // Entering by her home leads back to the match as a fresh client, so the one that shot can
      // no longer fetch the ball.
      ann = Client::Enter(server, "ann", ann->Owner()->home);
      ASSERT_TRUE(ann->Hear<Packet::BasketballInitServerNotify>());
      if (bob) bob->Leave();
      server.Time().Advance(3);
      EXPECT_TRUE(ann->Hear<Packet::BasketballPlayResetServerNotify>());
      // The next round uses the same server and names, so the match is left first.
      ann->Leave();
      server.Time().Advance(1);
    });
}

TEST_F(Basketball, SendsAPlayerHomeWhoArrivesAfterItsEnd) {
  for (bool isAnnGone : {false, true})
    server.Do([&] {
      SCOPED_TRACE(isAnnGone);
      auto ann = Ask("ann"), bob = Ask("bob");
      server.Time().Advance(3);
      ann = Follow(*ann);
      bob = Connect(*bob);
      // Long enough for the match to begin while bob is still loading.
      server.Time().Advance(Patience + 10);
      Shoot(*ann, false);
      server.Time().Advance(10);
      // Ends the match by command instead of playing out its time.
      server.Get<Courts>().RefereeOf(*ann)->Obey(Packet::GmCommandType::BasketballTimeOver);
      server.Time().Advance(5);
      ASSERT_TRUE(ann->Hear<Packet::BasketballEndServerNotify>());
      if (isAnnGone) ann->Leave();
      Arrive(*bob);
      EXPECT_TRUE(bob->Hear<Packet::ServerMoveServerNotify>());
      EXPECT_FALSE(bob->Hear<Packet::BasketballInitServerNotify>()) << "there is no next play to wait for";
    });
}
