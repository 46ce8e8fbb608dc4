// Who comes to a match, and who doesn't.
#include <gtest/gtest.h>

#include "net/schema/connection.h"
#include "server/client.h"
#include "server/clock.h"
#include "server/features/people.h"

using namespace Server;

// Ann never follows the invitation. Her court takes five free people to make six, and has to give
// them back once the wait is over, although no player ever came.
TEST(Courts, NobodyWaitsForEverOnACourtWithoutPlayers) {
  LocalServer server("content/remote");
  server.Do([&] {
    auto& people = server.Get<People>();
    // Counted before she asks, so the test doesn't depend on how many people there are.
    auto free = people.Free().size();
    auto ann = Client::Enter(server, "ann");
    ann->Do([](Tavi::PacketBuilder& builder) {
      constexpr int threeAgainstThree = 5;
      return Packet::CreateMatchingRequestClient(builder, Packet::MatchingContentsType::Basketball, threeAgainstThree);
    });
    server.Time().Advance(4);
    EXPECT_TRUE(ann->Hear<Packet::MatchingRequestServer>());
    EXPECT_EQ(people.Free().size(), free - 5);
    server.Time().Advance(20);
    EXPECT_EQ(people.Free().size(), free);
    EXPECT_EQ(ann->Where(), Place()) << "who stayed in the city is left there";
  });
}
