// How the server brings players together for a race or a match.
#include "server/features/queue.h"

#include <gtest/gtest.h>

#include "net/schema/connection.h"
#include "server/client.h"
#include "server/clock.h"

using namespace Server;
using Tavi::PacketBuilder;

namespace {

// Registers a made-up race with the queue and checks who is brought together, when, and in which
// seats. The mode is simply the number of seats. Wish asks for a race, GivesUp takes the wish
// back, and Follow goes where the answer leads. A lineup is added to begun only when the first of
// its players arrives at the place, not when the queue has found them, so tests must follow an
// answer before they look at it.
struct QueueTest : testing::Test {
  static constexpr auto Racing = Packet::MatchingContentsType::Racing;

  QueueTest() {
    server.Do([this] {
      // Whoever wants to play alone is served at once, while all others wait up to five seconds
      // for company.
      server.Get<Queue>().Add(Racing, {.type = Packet::ContentsType::Racing,
                                       .patience = [](int mode) { return mode == 1 ? 0 : 5; },
                                       .seats =
                                           [](int mode) {
                                             std::vector<Queue::Contents::Seat> seats;
                                             // Four seats become {0, 0}, {1, 1}, {2, 0} and {3,
                                             // 1}, so the second number alternates.
                                             for (int i = 0; i < mode; ++i) seats.push_back({i, i % 2});
                                             return seats;
                                           },
                                       .begin = [this](Place, const Lineup& lineup, int) { begun.push_back(lineup); }});
    });
  }
  static auto Wish(int mode, int position = -1) {
    return [=](PacketBuilder& builder) { return Packet::CreateMatchingRequestClient(builder, Racing, mode, position); };
  }
  // Lets the client go where the queue sends it, and returns that place.
  Place Follow(Client& client) {
    auto answer = client.Hear<Packet::MatchingRequestServer>();
    // Without an answer there is nowhere to go, and the place stays empty.
    return answer ? client.Follow(server, *answer->ConnectInfo())->Where() : Place();
  }
  static bool GivesUp(Client& client) {
    return client
        .Ask<Packet::MatchingWaitingCancelServer>(
            [](PacketBuilder& builder) { return Packet::CreateMatchingWaitingCancelClient(builder); })
        ->Result();
  }

  LocalServer server{"content/remote"};
  std::vector<Lineup> begun;
};

}  // namespace

TEST_F(QueueTest, PlayersWhoAskInTimePlayTogetherAndFreeSeatsAreFilled) {
  server.Do([&] {
    auto ann = Client::Enter(server, "ann"), bob = Client::Enter(server, "bob");
    ann->Do(Wish(4, 2));
    server.Time().Advance(4);
    EXPECT_TRUE(begun.empty());
    // Bob joins after four of the five seconds. He does not make Ann wait longer: one more second
    // and the race is formed.
    bob->Do(Wish(4, 2));
    server.Time().Advance(1);
    EXPECT_FALSE(GivesUp(*ann)) << "all are found";
    auto place = Follow(*ann);
    // It was the arrival of Ann that began the race, without waiting for Bob.
    ASSERT_EQ(begun.size(), 1u);
    auto& lineup = begun.front();
    ASSERT_EQ(lineup.size(), 4u);
    EXPECT_EQ(lineup[0].role.position, 2);
    // Both wanted position 2. Ann asked first, and Bob gets the first free one.
    EXPECT_EQ(lineup[1].role.position, 0) << "the wish was taken";
    std::set<int> users, positions;
    for (auto& player : lineup) {
      users.insert(player.account->userIndex);
      positions.insert(player.role.position);
      // The seats that no player asked for are filled and marked as played by the server.
      EXPECT_EQ(player.isPlayed, player.account != ann->Owner() && player.account != bob->Owner());
    }
    EXPECT_EQ(users.size(), 4u);
    EXPECT_EQ(positions.size(), 4u);
    EXPECT_EQ(place.type, Packet::ServerTypeEnum::ContentsServer);
    EXPECT_EQ(place, Follow(*bob));
    // Bob comes to the same place, and his arrival must not begin the race again.
    EXPECT_EQ(begun.size(), 1u);
  });
}

TEST_F(QueueTest, NobodyWaitsForPlayersWhoHaveCancelledOrLeft) {
  server.Do([&] {
    auto ann = Client::Enter(server, "ann"), bob = Client::Enter(server, "bob"), cleo = Client::Enter(server, "cleo");
    ann->Do(Wish(4));
    bob->Do(Wish(4));
    EXPECT_TRUE(GivesUp(*ann));
    bob->Leave();
    // Twice the usual patience, so a forgotten wish would have been answered by now.
    server.Time().Advance(10);
    EXPECT_FALSE(ann->Hear<Packet::MatchingRequestServer>());

    // No time passes from here on. A race for one is formed at once, and so is one for two as soon
    // as the second player asks.
    ann->Do(Wish(1));
    EXPECT_TRUE(ann->Hear<Packet::MatchingRequestServer>()) << "whoever plays alone waits for nobody";
    ann->Do(Wish(2));
    cleo->Do(Wish(2));
    EXPECT_TRUE(ann->Hear<Packet::MatchingRequestServer>()) << "all are there";
  });
}

TEST_F(QueueTest, KeepsThePlaceOfASleepingPhoneForADay) {
  server.Do([&] {
    auto arrivesAfter = [&](double seconds) {
      auto ann = Client::Enter(server, "ann");
      ann->Do(Wish(1));
      server.Time().Advance(seconds);
      // Nothing has begun before the arrival, so afterwards the list tells about this round alone.
      begun.clear();
      auto door = ann->Hear<Packet::MatchingRequestServer>();
      bool isSentHome = ann->Follow(server, *door->ConnectInfo())->Hear<Packet::ServerMoveServerNotify>() != nullptr;
      // Exactly one of the two must happen: the race begins, or the player is sent home.
      EXPECT_NE(isSentHome, begun.size() == 1);
      return !isSentHome;
    };
    constexpr double hour = 3600;
    EXPECT_TRUE(arrivesAfter(8 * hour));
    EXPECT_FALSE(arrivesAfter(25 * hour));
  });
}
