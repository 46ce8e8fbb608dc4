/*
 * Two phones drive against each other on one server, and the tests compare where each phone shows
 * both cars. Each phone has an application of its own, and lookups such as PlayedRace::Race()
 * answer for the current one, so the helpers switch to a phone before they look and leave it
 * current. The tests then disturb the connection, the clocks, the reports or the cars themselves,
 * let time pass and check that the two views agree again. What has to happen on the server is
 * handed to it with Do.
 */
#include <gtest/gtest.h>

#include <limits>

#include "engine/bodies/rigid_body.h"
#include "engine/scene.h"
#include "game/data/model/user_model.h"
#include "game/world/world_manager.h"
#include "net/schema/character.h"
#include "server/room.h"
#include "support/race.h"
#include "support/two_players.h"

using namespace Game;
using Engine::Vector3;

namespace {

// Brings both phones into the same race of two before each test begins, and offers the ways to
// look at a car from either phone.
struct TwoDrivers : TwoPlayers {
  TwoDrivers() {
    for (auto* one : {&ann, &bob}) {
      one->app.MakeCurrent();
      WorldManager::Instance().ChangeWorldForMatch(Packet::ContentsType::Racing, -1,
                                                   int(TypeDesign::MatchingMode::Solo_2));
    }
    Until([&] { return HasStarted(ann) && HasStarted(bob); }, 30);
  }
  static bool HasStarted(PlayedGame& game) {
    game.app.MakeCurrent();
    // There is no race object at first, and it can exist before its player does, so both are asked
    // for in this order.
    return PlayedRace::Race() && PlayedRace::Race()->GetPlayer();
  }
  // The car of `driver` as the phone of `seenBy` shows it. Makes the game on that phone the current one.
  static CharacterMovementRacingCar& CarOf(PlayedGame& driver, PlayedGame& seenBy) {
    // The two phones hold different objects for the same car, and the user index links them. It is
    // read where the driver is the player, and then looked up on the other phone, or on the same
    // one if both arguments are equal.
    driver.app.MakeCurrent();
    int user = PlayedRace::Race()->GetPlayer()->Model()->UserIdx;
    seenBy.app.MakeCurrent();
    return *PlayedRace::Race()->GetCharacterIncludePlayer(user)->GetMovement<CharacterMovementRacingCar>();
  }
  Vector3 PlaceOf(PlayedGame& driver, PlayedGame& seenBy) { return CarOf(driver, seenBy).Object().Position(); }
  // Has the server send everybody a report of Ann's car that her phone never sent.
  void ReportAnn(std::int64_t time, float speed) {
    // Place and user are read before the work is handed to the server, as reading them switches
    // the current application. The place is the one Bob already sees, so the report differs from
    // the truth in its time and speed alone.
    auto place = PlaceOf(ann, bob);
    int user = CarOf(ann, bob).Parent()->Model()->UserIdx;
    bob.server.Do([&] {
      for (auto& session : bob.server.World().Sessions())
        session->Send([&](auto& builder) {
          Packet::Vector3 at(place.x, place.y, place.z), velocity(0, 0, speed);
          Packet::Vector4 ahead(0, 0, 0, 1);
          return Packet::CreateMoveServerNotify(builder, user, time, &at, false, &velocity, &ahead, 1);
        });
    });
  }
  // How far the other phone's picture of a car is from where its own driver has it. Both places
  // are returned by value, so it doesn't matter which phone is asked first.
  float Error(PlayedGame& driver, PlayedGame& other) {
    return (PlaceOf(driver, driver) - PlaceOf(driver, other)).Length();
  }
  bool AgreeAtSpeed() {
    // The speed makes delays visible: at 30 m/s, an error of 1 m is a delay of a thirtieth of a
    // second.
    constexpr float fast = 30, near = 1;
    return CarOf(ann, ann).Velocity.Length() > fast && CarOf(bob, bob).Velocity.Length() > fast &&
           Error(ann, bob) < near && Error(bob, ann) < near;
  }
};

}  // namespace

TEST_F(TwoDrivers, SeeEachOtherWhereTheyAre) {
  auto grid = (PlaceOf(ann, ann) - PlaceOf(bob, ann)).Length();
  EXPECT_GT(grid, 2) << "each has a place of their own";
  EXPECT_TRUE(Until([&] { return AgreeAtSpeed(); })) << Error(ann, bob) << ", " << Error(bob, ann);
  // If both showed the other car late, the leader would see a larger gap than the follower. Equal
  // gaps rule that out.
  auto gap = [&](PlayedGame& by) { return (PlaceOf(ann, by) - PlaceOf(bob, by)).Length(); };
  EXPECT_NEAR(gap(ann), gap(bob), 0.4f) << "neither sees the other further ahead";
  constexpr double hitch = 0.4;
  // The same 0.4 seconds pass on both phones, but Bob's gets them as one long frame.
  ann.Pass(hitch);
  bob.Frame(hitch);
  EXPECT_LT(Error(ann, bob), 2) << "nor far behind, after a phone has stood still for a moment";
}

TEST_F(TwoDrivers, ReadTheSameTimeAfterAPhoneHasSlept) {
  auto timeOf = [](PlayedGame& driver) {
    driver.app.MakeCurrent();
    return PlayedRace::Car().StopWatch.DeltaTime();
  };
  constexpr double asleep = 4;
  Pass(2);
  EXPECT_NEAR(timeOf(ann), timeOf(bob), 0.1);
  // Bob's phone gets the four seconds in one frame. If it cut such a frame short, his watch would
  // fall behind by far more than the tenth allowed.
  ann.Pass(asleep);
  bob.Frame(asleep);
  EXPECT_NEAR(timeOf(ann), timeOf(bob), 0.1);
}

// These are separate tests, so that each begins on the grid: nobody steers, and the first bend is near.
TEST_F(TwoDrivers, SeeEachOtherWhereTheyAreAfterALostConnection) {
  bob.server.Do([&] { bob.server.World().DropConnections(); });
  // One second lets the loss take effect before the views are compared.
  Pass(1);
  EXPECT_TRUE(Until([&] { return AgreeAtSpeed(); })) << Error(ann, bob) << ", " << Error(bob, ann);
}

TEST_F(TwoDrivers, SeeEachOtherWhereTheyAreOverASlowConnection) {
  constexpr double farAway = 0.2;
  // A car at 30 m/s covers 6 m in 0.2 seconds, so showing the last reported place isn't enough to
  // stay within 1 m.
  bob.server.Do([&] { bob.server.World().orders.delay = farAway; });
  Pass(1);
  EXPECT_TRUE(Until([&] { return AgreeAtSpeed(); })) << Error(ann, bob) << ", " << Error(bob, ann);
}

TEST_F(TwoDrivers, DontStandInsideEachOther) {
  Pass(2);
  auto& car = CarOf(ann, ann);
  // Ann is put 2.5 m beside Bob and moves towards him at 6 m/s. She takes over his forward speed,
  // so that neither gets ahead before they touch.
  car.MoveSimpleByPosition(PlaceOf(bob, ann) + Vector3(2.5f, 0, 0));
  car.Rigidbody().SetVelocity(Vector3(-6, 0, CarOf(bob, bob).Velocity.z));
  Pass(1);
  EXPECT_GT((PlaceOf(ann, ann) - PlaceOf(bob, ann)).Length(), 1.5f);
}

TEST_F(TwoDrivers, DontPushEachOtherThroughTheFence) {
  constexpr float atTheFence = 18, speed = 40;
  Pass(1.5);
  // Moves a car on its own driver's phone, from where the other phone learns of it.
  auto place = [&](PlayedGame& driver, float aside) {
    auto& car = CarOf(driver, driver);
    car.MoveSimpleByPosition({aside, 0, 90});
    car.Rigidbody().SetVelocity({0, 0, speed});
  };
  place(ann, 16);
  place(bob, 12);
  // The key stays down for the rest of the test, so Bob keeps steering towards Ann, who is between
  // him and the fence.
  bob.HoldKey('d');
  Pass(1.5);
  // Without this, the test would also pass if Bob never reached Ann and nothing pushed her.
  EXPECT_GT(PlaceOf(bob, bob).x, 15) << "he pushes";
  EXPECT_LT(PlaceOf(ann, ann).x, atTheFence);
}

TEST_F(TwoDrivers, ARepeatedStartPlacesAndTimesTheSameCars) {
  ann.app.MakeCurrent();
  auto* car = PlayedRace::Race()->GetPlayer();
  // A reference to the watch of this very car. It stays valid because a repeated start keeps the
  // car, which is checked below.
  auto& record = car->GetMovement()->GetController<CharacterControllerPlayerRacingCar>()->StopWatch;
  auto startAgain = [&] {
    bob.server.Do([&] {
      // The list is wrong on purpose: Ann is in it twice, the second time with 99, and a user 5
      // written by hand comes last. There must still be two cars afterwards.
      std::vector<Packet::RacingPlayerInitInfo> slots{{car->Model()->UserIdx, 3}, {car->Model()->UserIdx, 99}, {5, 0}};
      for (auto& session : bob.server.World().Sessions())
        session->Send([&](auto& builder) { return Packet::CreateRacingInitServerNotifyDirect(builder, &slots); });
    });
  };
  // The first round interrupts a running race, the second one whose watch is paused as after the
  // goal.
  for (bool hasFinished : {false, true}) {
    Pass(3);
    Vector3 now = car->Object().Position();
    if (hasFinished) record.Pause();
    startAgain();
    EXPECT_TRUE(Until([&] { return (car->Object().Position() - now).Length() > 10; }, 2));
    ann.app.MakeCurrent();
    EXPECT_EQ(PlayedRace::Race()->GetPlayer(), car);
    EXPECT_FALSE(record.IsPaused()) << "another race";
    // Three seconds had passed before the new start, so a value below 1 means that the watch began
    // again.
    EXPECT_LT(record.DeltaTime(), 1);
    EXPECT_EQ(Engine::Scenes::Current().FindAll<CharacterObjectRacingCar>().size(), 2u);
  }
  startAgain();  // while the car is still at the start
  // The watch has to show clearly more than the half second that follows the gate, or a restart
  // there would go unnoticed.
  Pass(3);
  ann.app.MakeCurrent();
  car->GetMovement()->MoveSimpleByPosition(ann.See("GateStart").Position());
  Pass(0.5);
  ann.app.MakeCurrent();
  EXPECT_GT(record.DeltaTime(), 3) << "rolling over the start once more doesn't change the time";
}

TEST_F(TwoDrivers, AReportWithAWrongTimeMovesNobodyFar) {
  // A time of 0 lies far before the server's, so a car moved on from it at 60 m/s would land far
  // away. It may move 72 m at most.
  constexpr std::int64_t byAnotherClock = 0;
  constexpr float fast = 60;
  Pass(2);
  auto place = PlaceOf(ann, bob);
  ReportAnn(byAnotherClock, fast);
  bob.Frames(8);
  EXPECT_LT((PlaceOf(ann, bob) - place).Length(), fast * 1.2f);
}

TEST_F(TwoDrivers, AReportWithAnInvalidSpeedDoesNoHarm) {
  // The time is valid, so the speed is the one thing wrong. A NaN spreads through sums and makes
  // comparisons false, so if it got into a place, the cars would never agree again and the wait
  // would run out.
  ReportAnn(bob.server.World().Now(), std::numeric_limits<float>::quiet_NaN());
  EXPECT_TRUE(Until([&] { return AgreeAtSpeed(); }));
}
