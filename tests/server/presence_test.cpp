// What players in the same place learn about each other.
#include "server/features/presence.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "net/schema/character.h"
#include "server/client.h"
#include "server/clock.h"
#include "server/looks.h"
#include "server/purse.h"

using namespace Server;
using Packet::CharacterActionType;
using Tavi::PacketBuilder;

namespace {

// Lets several clients enter one server and checks what each hears when another arrives, acts,
// moves or leaves. Action and Move prepare packets, MayAct returns whether the server allowed an
// action, and ActionSeen tells what a client learned from the last arrival notice it took. Notices
// wait in a client until Hear takes them, and Hear gives nothing if there are none. The order in
// which players enter and hear therefore decides what a test sees, and time passes only when a
// test advances it.
struct PresenceTest : testing::Test {
  static auto Action(CharacterActionType type, std::int64_t target = 0) {
    // Copies its values, because the function it returns is called after this one has ended.
    return [=](PacketBuilder& builder) { return Packet::CreateCharacterActionClient(builder, type, target); };
  }
  static bool MayAct(Client& who, CharacterActionType type, std::int64_t target = 0) {
    return who.Ask<Packet::CharacterActionServer>(Action(type, target))->Result();
  }
  static auto Move(int user, float x) {
    return [=](PacketBuilder& builder) {
      Packet::Vector3 position(x, 0, 0), velocity;
      Packet::Vector4 rotation(0, 0, 0, 1);
      return Packet::CreateMoveClientNotify(builder, user, 0, &position, false, &velocity, &rotation);
    };
  }
  static CharacterActionType ActionSeen(Client& by) {
    auto seen = by.Hear<Packet::MoveInServerNotify>();
    // The -1 keeps a missing notice apart from None, which is what a player without an action
    // shows.
    return seen ? seen->ActionType() : CharacterActionType(-1);
  }

  LocalServer server{"content/remote"};
};

}  // namespace

TEST_F(PresenceTest, NewArrivalsSeeWhatOthersAreDoing) {
  server.Do([&] {
    auto ann = Client::Enter(server, "ann"), bob = Client::Enter(server, "bob");
    auto seen = ann->Hear<Packet::MoveInServerNotify>();
    ASSERT_TRUE(seen);
    EXPECT_EQ(seen->UserIndex(), bob->UserIndex());
    EXPECT_EQ(seen->CostumeList()->size(), ClothesOf(*bob->Owner(), {}).size());
    EXPECT_TRUE(MayAct(*ann, CharacterActionType::Sit, 7));
    EXPECT_EQ(bob->Hear<Packet::CharacterActionServerNotify>()->TargetIndex(), 7);
    // Bob has to go before Cleo comes, so that Ann is the only player Cleo is shown.
    bob->Leave();
    EXPECT_EQ(ann->Hear<Packet::MoveOutServerNotify>()->UserIndex(), bob->UserIndex());
    server.Time().Advance(2);
    seen = Client::Enter(server, "cleo")->Hear<Packet::MoveInServerNotify>();
    EXPECT_EQ(seen->ActionType(), CharacterActionType::Sit);
    EXPECT_EQ(seen->ActionTargetIndex(), 7);
    // Ann has been sitting for the two seconds since, and a newcomer is told so in milliseconds.
    EXPECT_EQ(seen->ActionElapsedMsec(), 2000);
  });
}

TEST_F(PresenceTest, ASeatIsForOnePlayerAndFreeWhenTheyLeave) {
  server.Do([&] {
    auto ann = Client::Enter(server, "ann"), bob = Client::Enter(server, "bob");
    EXPECT_TRUE(MayAct(*ann, CharacterActionType::Sit, 7));
    EXPECT_FALSE(MayAct(*bob, CharacterActionType::Sit, 7));
    EXPECT_TRUE(MayAct(*bob, CharacterActionType::Sit, 8));
    EXPECT_FALSE(MayAct(*bob, CharacterActionType::SocialAction, 1)) << "on a seat";
    // Takes the notice of Ann sitting down, so that the next one is about her leaving.
    bob->Hear<Packet::CharacterActionServerNotify>();
    ann->Leave();
    EXPECT_EQ(bob->Hear<Packet::CharacterActionServerNotify>()->Type(), CharacterActionType::None);
    // Bob gets up from seat 8 before he takes seat 7, which Ann's leaving has freed.
    EXPECT_TRUE(MayAct(*bob, CharacterActionType::None));
    EXPECT_TRUE(MayAct(*bob, CharacterActionType::Sit, 7));

    // Getting up was allowed a moment ago. This order refuses the next packet of that kind,
    // whatever it asks for.
    server.World().orders.refuseNext = Tavi::PacketCodeOf<Packet::CharacterActionClient>();
    EXPECT_FALSE(MayAct(*bob, CharacterActionType::None)) << "by order";
  });
}

TEST_F(PresenceTest, OnlyOwnVehiclesCanBeRidden) {
  server.Do([&] {
    auto ann = Client::Enter(server, "ann");
    EXPECT_FALSE(MayAct(*ann, CharacterActionType::Vehicle, 3));
    // The vehicle's number is also its item in the purse, so having the item is what allows the
    // ride.
    ann->Owner()->Of<Purse>().Give(3);
    EXPECT_TRUE(MayAct(*ann, CharacterActionType::Vehicle, 3));
    auto info = ann->Ask<Packet::UserInfoServer>(Packet::CreateUserInfoClient);
    EXPECT_TRUE(std::count(info->VehicleList()->begin(), info->VehicleList()->end(), 3))
        << "the game is told what it may ride";
  });
}

TEST_F(PresenceTest, AGestureEndsWithTheFirstStepOrByItself) {
  server.Do([&] {
    auto ann = Client::Enter(server, "ann");
    // Bob enters anew with every call, so he sees what Ann is doing at that moment and not an
    // older notice.
    auto seenNow = [&] { return ActionSeen(*Client::Enter(server, "bob")); };
    EXPECT_TRUE(MayAct(*ann, CharacterActionType::SocialAction, 3));
    EXPECT_EQ(seenNow(), CharacterActionType::SocialAction);
    // Eleven seconds are longer than the gesture lasts.
    server.Time().Advance(11);
    EXPECT_EQ(seenNow(), CharacterActionType::None);
    EXPECT_TRUE(MayAct(*ann, CharacterActionType::SocialAction, 3));
    // No time passes here, so it is the step alone that ends the gesture.
    ann->Do(Move(ann->UserIndex(), 1));
    EXPECT_EQ(seenNow(), CharacterActionType::None);
  });
}

TEST_F(PresenceTest, ClientsMayOnlyReportMovesOfPlayersTheyControl) {
  server.Do([&] {
    auto ann = Client::Enter(server, "ann"), bob = Client::Enter(server, "bob"), bot = Client::Enter(server, "bot");
    auto seen = [&] {
      auto move = bob->Hear<Packet::MoveServerNotify>();
      // Bob is the witness. A 0 means that he was told of no move, as no player has that number.
      return move ? move->UserIndex() : 0;
    };
    ann->Do(Move(ann->UserIndex(), 1));
    EXPECT_EQ(seen(), ann->UserIndex());
    // A position that is no number must not reach the other players.
    ann->Do(Move(ann->UserIndex(), std::nanf("")));
    EXPECT_EQ(seen(), 0);
    ann->Do(Move(bot->UserIndex(), 1));
    EXPECT_EQ(seen(), 0);
    // Puts the bot into the hands of Ann's client. The same report that was ignored before is now
    // passed on under the bot's number.
    server.Get<Presence>().Give(bot->UserIndex(), ann.get());
    ann->Do(Move(bot->UserIndex(), 1));
    EXPECT_EQ(seen(), bot->UserIndex());
  });
}

TEST_F(PresenceTest, APlaceDecidesWhenAndWhereItsPlayersAreSeen) {
  server.Do([&] {
    auto& presence = server.Get<Presence>();
    Way race{{Packet::ServerTypeEnum::ContentsServer, 1}};
    // The rules are set before anyone enters, because they decide whether an arrival is shown at
    // once.
    presence.SetRules(race.place, {.showsAtOnce = false, .keepsLeavers = true});
    auto ann = Client::Enter(server, "ann", race), bob = Client::Enter(server, "bob", race);
    EXPECT_FALSE(bob->Hear<Packet::MoveInServerNotify>());
    // Ann is moved while she is still hidden, so Bob first sees her at 5 and not where she came
    // in.
    presence.Put(ann->UserIndex(), {{5, 0, 0}, 90});
    presence.Show(race.place);
    EXPECT_EQ(bob->Hear<Packet::MoveInServerNotify>()->Position()->X(), 5);
    ann->Leave();
    EXPECT_FALSE(bob->Hear<Packet::MoveOutServerNotify>());
    presence.ShowTo(*bob);
    EXPECT_EQ(bob->Hear<Packet::MoveInServerNotify>()->UserIndex(), ann->UserIndex()) << "still on the court";
    // Leaving did not remove Ann from this place. Closing it does, so there is nobody left to
    // show.
    presence.Close(race.place);
    presence.ShowTo(*bob);
    EXPECT_FALSE(bob->Hear<Packet::MoveInServerNotify>());
  });
}
