// Races as the server runs them: who drives, who waits, and who is sent home.
#include <gtest/gtest.h>

#include <algorithm>
#include <limits>

#include "net/packet_extension.h"
#include "net/schema/character.h"
#include "net/schema/connection.h"
#include "net/schema/social.h"
#include "rules/design/type_design.h"
#include "server/client.h"
#include "server/clock.h"
#include "server/features/people.h"
#include "server/features/racing_track.h"

using namespace Server;
using Tavi::PacketBuilder;

namespace {

// Plays whole races on a local server by sending the packets of the cars and advancing the clock
// by hand. A client from Ask is still waiting, so time may have to pass before Follow can lead it
// to the grid, where it becomes a second client: the car. Report then tells the server where that
// car is. Results come by chat and the notice to go home comes to the car, so TwoBeforeTheGoal
// keeps clients for both.
struct Racing : testing::Test {
  // Lets a player ask for a race with this number of cars. `Follow` leads them to the grid.
  std::shared_ptr<Client> Ask(const std::string& name, int cars) {
    auto client = Client::Enter(server, name);
    client->Do([=](PacketBuilder& builder) {
      // The modes for one to six cars follow each other, so six cars are Solo_1 + 5.
      int mode = int(Game::TypeDesign::MatchingMode::Solo_1) + cars - 1;
      return Packet::CreateMatchingRequestClient(builder, Packet::MatchingContentsType::Racing, mode, -1);
    });
    return client;
  }
  std::shared_ptr<Client> Follow(Client& client) {
    auto answer = client.Hear<Packet::MatchingRequestServer>();
    // Ends the test with a reason, where a missing answer would otherwise be read.
    if (!answer) throw std::logic_error("no race has been formed");
    return client.Follow(server, *answer->ConnectInfo());
  }

  // Lets players drive for a while, each at their own speed. Returns how far the server's drivers are then from a car
  // with the speed `from`.
  std::vector<float> Distances(const std::vector<std::pair<Client*, float>>& players, float from) {
    constexpr float duration = 45;
    std::map<int, Engine::Vector3> cars;
    // The seconds from -4 to 0 are the countdown, during which the cars are reported at the start
    // of the track. At 45 seconds, a car with speed 62 is at 2790.
    for (float second = -4; second <= duration; ++second) {
      for (auto& [car, speed] : players) Report(*car, track.At(speed * std::max(second, 0.f)).position);
      server.Time().Advance(1);
      // One listener is enough, as it hears of all the server's drivers. Later moves replace
      // earlier ones, so the last position of each is left.
      for (auto& move : players.front().first->HearAll<Packet::MoveServerNotify>())
        cars[move->UserIndex()] = Tavi::PacketExtension::ToVector3(*move->Position());
    }
    // Other players are heard of too, but only the server's drivers are to be measured.
    for (auto& [car, speed] : players) cars.erase(car->UserIndex());
    std::vector<float> distances;
    // The way is negative for a driver who is behind, and here only the distance counts.
    for (auto& [user, at] : cars) distances.push_back(std::abs(track.Way(from * duration, at)));
    return distances;
  }
  // The time is that of the client: when the car was at this position, not when the server hears
  // of it.
  static void Report(Client& car, const Engine::Vector3& position, std::int64_t time = 0) {
    auto at = Tavi::PacketExtension::CreatePacketVector3(position);
    car.Do([&](PacketBuilder& builder) {
      Packet::Vector3 velocity;
      Packet::Vector4 ahead(0, 0, 0, 1);
      return Packet::CreateMoveClientNotify(builder, car.UserIndex(), time, &at, false, &velocity, &ahead, 1);
    });
  }

  // Ann and Bob in a race of two, shortly before the goal.
  struct TwoBeforeTheGoal {
    explicit TwoBeforeTheGoal(Racing& race) {
      auto ann = race.Ask("ann", 2), bob = race.Ask("bob", 2);
      annsCar = race.Follow(*ann), bobsCar = race.Follow(*bob);
      // Lets the countdown pass, so that the race is on when the cars begin to move.
      race.server.Time().Advance(4);
      // The chat is a world of its own, so Ann needs a second client there, with the same account.
      annsChat = std::make_shared<Client>(race.server.Chat(), Accounts::Ticket{race.server.Users().Login("ann"), {}});
      race.server.Chat().Join(annsChat);
      // Leads both cars along the track in steps and stops short of the goal, so neither has
      // finished yet.
      for (float way = 500; way < race.track.Goal(); way += 500)
        for (auto& car : {annsCar, bobsCar}) Report(*car, race.track.At(way).position);
    }
    // The result that Ann was sent last. Empty if there was none since the last call.
    std::string AnnReads() {
      auto result = annsChat->Hear<Packet::UserChatNotifyServer>();
      return result ? result->Message()->str() : "";
    }
    std::shared_ptr<Client> annsCar, bobsCar, annsChat;
  };

  LocalServer server{"content/remote"};
  RacingTrack track{"content/remote"};
  // Slightly beyond the line, so that a car reported here has finished. It is computed from the
  // track, which must therefore be declared before it.
  const Engine::Vector3 goal = track.At(track.Goal() + 0.1f).position;
};

}  // namespace

TEST(RacingTrack, HasAGridWithALaneForEachAndRoomToRollOut) {
  RacingTrack track("content/remote");
  ASSERT_EQ(track.Grid().size(), 6u);
  std::vector<float> lanes;
  for (auto& slot : track.Grid()) lanes.push_back(slot.position.x);
  // The slots need not be listed from side to side. Once they are sorted, comparing neighbours is
  // enough.
  std::ranges::sort(lanes);
  for (std::size_t i = 1; i < lanes.size(); ++i) EXPECT_GT(lanes[i] - lanes[i - 1], 2.5f);
  constexpr float rollingOut = 700, wholeRace = 4000;
  EXPECT_GT(track.Goal(), wholeRace);
  // Measured from the goal onwards to the grid, this is the road that a car has left for braking.
  EXPECT_GT(track.Way(track.Goal(), track.Grid().front().position), rollingOut);
  // From 100 back to 90 must count as about -10 and not as progress.
  EXPECT_LT(track.Way(100, track.At(90).position), -9) << "who turns back loses";
}

TEST_F(Racing, BeginsWithoutALatePlayerAndLetsThemFollow) {
  server.Do([&] {
    auto ann = Ask("ann", 3), bob = Ask("bob", 3), cleo = Ask("cleo", 3);
    auto annsCar = Follow(*ann);
    // Three players fill this race, so it was formed at once, but only Ann has come. Eleven
    // seconds after her arrival the race still waits, and after sixteen it has begun.
    server.Time().Advance(11);
    EXPECT_FALSE(annsCar->Hear<Packet::RacingInitServerNotify>());
    server.Time().Advance(5);
    auto start = annsCar->Hear<Packet::RacingInitServerNotify>();
    ASSERT_TRUE(start);
    // All three cars are listed, although two players are missing.
    EXPECT_EQ(start->PlayerList()->size(), 3u);

    auto late = Follow(*bob);
    EXPECT_EQ(late->Hear<Packet::MoveInServerNotify>()->UserIndex(), annsCar->UserIndex());
    EXPECT_EQ(annsCar->Hear<Packet::MoveInServerNotify>()->UserIndex(), late->UserIndex());
    // Bob gets a countdown of his own, while Ann, who is already driving, must not be started
    // again.
    server.Time().Advance(4);
    start = late->Hear<Packet::RacingInitServerNotify>();
    ASSERT_TRUE(start);
    EXPECT_EQ(start->PlayerList()->size(), 1u) << "only their own car starts anew";
    EXPECT_FALSE(annsCar->Hear<Packet::RacingInitServerNotify>());
    server.Time().Advance(240);
    EXPECT_TRUE(annsCar->Hear<Packet::ServerMoveServerNotify>()) << "nobody can leave by themselves";
    EXPECT_TRUE(Follow(*cleo)->Hear<Packet::ServerMoveServerNotify>()) << "the race is over";
  });
}

TEST_F(Racing, IsWonByTheFirstToFinishHoweverSlowTheirConnectionIs) {
  server.Do([&] {
    TwoBeforeTheGoal drivers(*this);
    auto isThere = server.World().Now();
    Report(*drivers.bobsCar, goal, isThere);
    server.Time().Advance(0.2);
    // This report comes 200 ms after Bob's but says that Ann was there 100 ms before him. The time
    // in the report decides, so she wins.
    Report(*drivers.annsCar, goal, isThere - 100);
    server.Time().Advance(1);
    // The reader's own line stands out. Ann logged in first and is therefore Guest1001.
    EXPECT_EQ(drivers.AnnReads(), "<b><#FFC845>1. Guest1001</color></b>\n2. Guest1002");
  });
}

TEST_F(Racing, TheFirstSeesWhoFollowsBeforeGoingBack) {
  struct Case {
    double behind;
    bool isWaitedFor;
  };
  for (auto& [behind, isWaitedFor] : {Case{8, true}, Case{30, false}})
    server.Do([&, behind = behind, isWaitedFor = isWaitedFor] {
      TwoBeforeTheGoal drivers(*this);
      // Hearing the notice also takes it, so a second call finds only a newer one.
      auto isSentBack = [&] { return drivers.annsCar->Hear<Packet::ServerMoveServerNotify>() != nullptr; };
      Report(*drivers.annsCar, goal);
      server.Time().Advance(behind);
      // Eight seconds after finishing, Ann is still there to see Bob arrive. After thirty she has
      // been sent back without him.
      EXPECT_EQ(isSentBack(), !isWaitedFor) << behind;
      EXPECT_EQ(drivers.AnnReads(), "<b><#FFC845>1. Guest1001</color></b>");
      Report(*drivers.bobsCar, goal);
      server.Time().Advance(2);
      // If she was waiting, she goes now. If she had gone already, she must not be told a second
      // time.
      EXPECT_EQ(isSentBack(), isWaitedFor) << behind;
      constexpr double untilItFades = 3;
      // The message fades, so the result has to be sent again every three seconds, and also after
      // she has been sent back.
      for (int time = 0; time < 5; ++time) {
        EXPECT_EQ(drivers.AnnReads(), "<b><#FFC845>1. Guest1001</color></b>\n2. Guest1002");
        server.Time().Advance(untilItFades);
      }
    });
}

TEST_F(Racing, APlayerWhoIsTooSlowSeesTheResultAndIsSentBackOnce) {
  server.Do([&] {
    TwoBeforeTheGoal drivers(*this);
    auto notices = [&] { return drivers.annsCar->HearAll<Packet::ServerMoveServerNotify>().size(); };
    Report(*drivers.bobsCar, goal);
    // Those who are still driving have a minute from the first finish. Nothing happens after 59
    // seconds, and after 61 it is over.
    server.Time().Advance(59);
    EXPECT_EQ(drivers.AnnReads(), "");
    server.Time().Advance(2);
    EXPECT_EQ(notices(), 1u);
    // Ann has not finished, so she has no line in the result.
    EXPECT_EQ(drivers.AnnReads(), "1. Guest1002");
    Report(*drivers.annsCar, goal);  // the car rolls on while Ann reads the notice
    server.Time().Advance(20);
    EXPECT_EQ(notices(), 0u);
  });
}

TEST_F(Racing, FriendsWhoPressPlayTenSecondsApartRaceEachOther) {
  server.Populate();
  server.Do([&] {
    Client::Enter(server, "bob");
    auto ann = Ask("ann", 6);
    // Ann's wish must still be open after ten seconds, or Bob would be given a race without her.
    server.Time().Advance(10);
    auto bob = Ask("bob", 6);
    server.Time().Advance(5);
    auto annsCar = Follow(*ann), bobsCar = Follow(*bob);
    EXPECT_EQ(annsCar->Where(), bobsCar->Where());

    auto cleo = Ask("cleo", 6);
    // Cleo is served within five seconds, although Ann was kept waiting for ten: most of those she
    // could wait for are already racing.
    server.Time().Advance(5);
    EXPECT_TRUE(cleo->Hear<Packet::MatchingRequestServer>()) << "the others are busy";
  });
}

// Phones may fall asleep on the way to the race.
TEST_F(Racing, OnlyReservesDriversOnceAPlayerHasArrived) {
  constexpr double night = 8 * 3600;
  server.Do([&] {
    auto& people = server.Get<People>();
    auto free = people.Free().size();
    auto ann = Ask("ann", 6), bob = Ask("bob", 6), cleo = Ask("cleo", 6);
    // The race is formed early in the night, but nobody goes there. Until then it must not keep
    // any drivers from other races.
    server.Time().Advance(night);
    EXPECT_EQ(people.Free().size(), free);
    auto door = ann->Hear<Packet::MatchingRequestServer>();
    auto annsCar = ann->Follow(server, *door->ConnectInfo());
    // Six cars less the three players who asked leave three for the server's drivers, and they are
    // taken when the first player arrives.
    EXPECT_EQ(people.Free().size(), free - 3);
    server.Time().Advance(3);
    EXPECT_FALSE(annsCar->Hear<Packet::RacingInitServerNotify>()) << "others may still come";
    auto bobsCar = Follow(*bob);
    // Fifteen seconds after Ann's arrival the race begins without Cleo.
    server.Time().Advance(12);
    for (auto& car : {annsCar, bobsCar}) EXPECT_TRUE(car->Hear<Packet::RacingInitServerNotify>());

    for (auto& car : {annsCar, bobsCar}) car->Leave();
    // With no player left, the race ends soon and gives its drivers back.
    server.Time().Advance(5);
    EXPECT_EQ(people.Free().size(), free);
    EXPECT_TRUE(Follow(*cleo)->Hear<Packet::ServerMoveServerNotify>()) << "all is over";
  });
}

TEST_F(Racing, NobodyDrivesAlone) {
  constexpr float fast = 64, slow = 50, near = 150;
  for (float player : {fast, slow})
    server.Do([&] {
      auto ann = Ask("ann", 6), bob = Ask("bob", 6);
      server.Time().Advance(5);
      auto first = Follow(*ann), last = Follow(*bob);
      server.Time().Advance(3);
      Report(*last, Engine::Vector3::One() * std::numeric_limits<float>::quiet_NaN());  // must be ignored
      // After 45 seconds the players are at 2880 and 2250, which is 630 apart. No single driver
      // can be within 150 of both, so the drivers must spread out to keep each of them company.
      EXPECT_LT(std::ranges::min(Distances({{first.get(), fast}, {last.get(), slow}}, player)), near) << player;
    });
}

TEST_F(Racing, NobodyWaitsForAPlayerWhoHasLeft) {
  constexpr float speed = 62, near = 150;
  server.Do([&] {
    auto ann = Ask("ann", 6), bob = Ask("bob", 6);
    server.Time().Advance(5);
    auto car = Follow(*ann);
    // Bob reaches the grid and leaves before the start, so he counts as arrived but never drives.
    Follow(*bob)->Leave();
    server.Time().Advance(3);
    auto distances = Distances({{car.get(), speed}}, speed);
    // Six cars less two players. Bob's place is not given to another driver.
    EXPECT_EQ(distances.size(), 4u);
    // Even the farthest driver must be near Ann, so none of them has stayed behind for Bob.
    EXPECT_LT(std::ranges::max(distances), near);
  });
}

TEST_F(Racing, NeverStartsWithTwoThousandMillionCars) {
  server.Do([&] {
    auto ann = Ask("ann", 2'000'000'000);
    server.Time().Advance(10);
    EXPECT_FALSE(ann->Hear<Packet::MatchingRequestServer>());
    // The wish was neither fulfilled nor lost: it is still waiting and can be taken back.
    EXPECT_TRUE(ann->Ask<Packet::MatchingWaitingCancelServer>(Packet::CreateMatchingWaitingCancelClient)->Result());
  });
}

TEST_F(Racing, DriversFillTheGridAndWaitForNobodyForLong) {
  server.Do([&] {
    auto ann = Ask("ann", 6);
    server.Time().Advance(5);
    auto car = Follow(*ann);
    // The drivers are on the grid as soon as Ann arrives, one for each of the other five places.
    EXPECT_EQ(car->HearAll<Packet::MoveInServerNotify>().size(), 5u);
    server.Time().Advance(3);
    ASSERT_TRUE(car->Hear<Packet::RacingInitServerNotify>());

    std::map<int, float> fastest;
    for (int second = 0; second < 60; ++second) {
      server.Time().Advance(1);
      for (auto& move : car->HearAll<Packet::MoveServerNotify>()) {
        // A driver who is heard of for the first time starts with a speed of 0.
        auto& speed = fastest[move->UserIndex()];
        // Only the speed across the ground counts, so slopes do not matter.
        speed = std::max(speed, std::hypot(move->Velocity()->X(), move->Velocity()->Z()));
      }
    }
    EXPECT_EQ(fastest.size(), 5u);
    for (auto& [user, speed] : fastest) {
      // Each driver has to get going within the minute, and none may be faster than a car should
      // be.
      EXPECT_GT(speed, 40) << user;
      EXPECT_LT(speed, 91) << user;
    }
    // A minute after the first driver has finished, the race is over.
    server.Time().Advance(110);
    // Ann's car has not reported a single move, so it is the drivers' finish that ends the race
    // for her.
    EXPECT_TRUE(car->Hear<Packet::ServerMoveServerNotify>());
  });
}
