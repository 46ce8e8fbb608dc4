// The people who live in the city, and are played by the server.
#include <gtest/gtest.h>

#include <optional>
#include <set>

#include "engine/random.h"
#include "net/schema/character.h"
#include "server/client.h"
#include "server/clock.h"
#include "server/features/people.h"
#include "server/features/presence.h"

using namespace Server;
using Packet::CharacterActionType;

// A populated LocalServer has its clock moved by hand, and the residents are judged by what
// clients are told or by what the server's features answer. The first two tests let one client
// listen and sort the packets it has heard. The others share a helper that seeds the random
// numbers, puts players around the middle and samples four residents at fixed steps of simulated
// time. In each test the server is populated first, and clients arrive and time passes inside Do.
// Minutes of city life are thus played without waiting for a real clock.
TEST(Residents, AreInTheCityWithALonePlayer) {
  LocalServer server("content/remote");
  server.Populate();
  server.Do([&] {
    auto ann = Client::Enter(server, "ann");
    // A look is the pair of appearance and costume lists. The set drops equal pairs, so five
    // entries from five people mean that no two look the same.
    std::set<std::pair<std::vector<int>, std::vector<int>>> looks;
    auto people = ann->HearAll<Packet::MoveInServerNotify>();
    ASSERT_EQ(people.size(), 5u);
    for (auto& person : people) {
      std::vector<int> appearance, clothes(person->CostumeList()->begin(), person->CostumeList()->end());
      for (auto* look : *person->AppearanceList()) appearance.push_back(look->AppearanceIndex());
      looks.emplace(appearance, clothes);
    }
    EXPECT_EQ(looks.size(), 5u) << "everybody looks different";

    std::set<int> sitting, dressed;
    float closest = 100, furthest = 0;
    // Three hundred steps of one second make five minutes. The sets hold user indices, so somebody
    // who sits down twice still counts once.
    for (int second = 0; second < 300; ++second) {
      server.Time().Advance(1);
      for (auto& action : ann->HearAll<Packet::CharacterActionServerNotify>())
        if (action->Type() == CharacterActionType::Sit) sitting.insert(action->UserIndex());
      for (auto& style : ann->HearAll<Packet::CharacterStyleChangeServerNotify>()) dressed.insert(style->UserIndex());
      for (auto& move : ann->HearAll<Packet::MoveServerNotify>()) {
        // Height is left out, so this is the distance along the ground from the origin: x 3 and z
        // 4 give 5.
        float distance = std::hypot(move->Position()->X(), move->Position()->Z());
        closest = std::min(closest, distance);
        furthest = std::max(furthest, distance);
      }
    }
    EXPECT_GE(sitting.size(), 2u);
    EXPECT_GE(dressed.size(), 2u);
    EXPECT_GT(closest, 4) << "not through the fountain";
    EXPECT_LT(furthest, 10);
  });
}

TEST(Residents, WaveBack) {
  LocalServer server("content/remote");
  server.Populate();
  server.Do([&] {
    auto ann = Client::Enter(server, "ann");
    server.Time().Advance(20);
    // The result is dropped on purpose: what people did in the first 20 seconds must not be taken
    // for an answer to the wave.
    ann->HearAll<Packet::CharacterActionServerNotify>();
    constexpr int wave = 1, cheer = 3;
    // Sends one motion as ann, lets a minute pass and returns who made the same motion. For a
    // social action the motion is found in TargetIndex. The multiset keeps repeats, so somebody
    // who answers twice appears twice.
    auto answers = [&](int motion) {
      ann->Do([=](auto& builder) {
        return Packet::CreateCharacterActionClient(builder, CharacterActionType::SocialAction, motion);
      });
      server.Time().Advance(60);
      std::multiset<int> who;
      for (auto& action : ann->HearAll<Packet::CharacterActionServerNotify>())
        if (action->Type() == CharacterActionType::SocialAction && action->TargetIndex() == motion)
          who.insert(action->UserIndex());
      return who;
    };
    auto who = answers(wave);
    EXPECT_EQ(who.size(), 4u) << "once each, also who sat";
    // Four answers from four different people: together with the size above, this rules out that
    // one waved twice while another didn't.
    EXPECT_EQ(std::set(who.begin(), who.end()).size(), 4u);
    EXPECT_TRUE(answers(cheer).empty());
  });
}

namespace {

using Engine::Vector3;

// The residents among players who stand around the fountain. Distances are from its middle.
class Square {
 public:
  Square() : server("content/remote") {
    // Seeded before Populate, so that what is drawn from this generator from then on repeats from
    // run to run.
    server.Do([] { Engine::Random::Current().SetSeed(1); });
    server.Populate();
  }

  // Turns a point on the z axis around the vertical axis by `angle` degrees; angle 0 gives (0, 0,
  // distance). The client is kept in `players`, and its place is returned for measuring distances.
  Vector3 Stand(float angle, float distance) {
    auto place = Engine::Quaternion::FromEuler(0, angle, 0) * Vector3(0, 0, distance);
    // The name is made before the new client is in the list, so the first is "player 0" and each
    // later one gets a new number.
    players.push_back(std::make_shared<Client>(
        server.World(), Accounts::Ticket{server.Users().Login("player " + std::to_string(players.size())), {}}));
    players.back()->Arrive({place});
    return place;
  }

  // Calls `look` ten times a second with the residents' positions.
  template <class F>
  void Watch(int minutes, F look) {
    // Ten steps a second are 600 a minute, so 5 minutes make 3000 calls. Index k is the same
    // resident that IsSitting(k) asks about.
    for (int i = 0; i < minutes * 600; ++i) {
      server.Time().Advance(0.1);
      std::vector<Vector3> residents;
      for (int k = 0; k < 4; ++k) residents.push_back(server.Get<Presence>().PositionOf({}, Resident(k)));
      look(residents);
    }
  }
  bool IsSitting(int resident) {
    return server.Get<Presence>().ActionOf({}, Resident(resident)) == CharacterActionType::Sit;
  }

  LocalServer server;

 private:
  // There is no range check; the callers here pass 0 to 3.
  int Resident(int index) { return server.Get<People>().All()[std::size_t(index)]->userIndex; }
  // Declared after `server`, so the clients are destroyed before the server whose world they were
  // given.
  std::vector<std::shared_ptr<Client>> players;
};

}  // namespace

TEST(Residents, WalkAroundEachOtherAndAroundPlayers) {
  Square square;
  square.server.Do([&] {
    constexpr float touching = 0.2f;
    std::vector<Vector3> players{square.Stand(15, 6.2f), square.Stand(42, 7.3f)};  // on their path; before a bench
    float closest = 100;
    int moments = 0;
    square.Watch(20, [&](auto& residents) {
      for (auto& each : residents) {
        for (auto& player : players) closest = std::min(closest, Distance(each, player));
        // Comparing addresses counts each pair once and skips a resident paired with itself: four
        // residents make six pairs. A true condition adds 1, so `moments` sums the tenths of a
        // second in which a pair was too close.
        for (auto& other : residents) moments += &other < &each && Distance(each, other) < touching;
      }
    });
    EXPECT_GT(closest, touching);
    EXPECT_LT(moments, 10) << "tenths of a second, in 20 minutes";
  });
}

TEST(Residents, DontGetUpIntoWhoStandsBeforeThem) {
  Square square;
  square.server.Do([&] {
    std::optional<Vector3> player;
    float closest = 100;
    square.Watch(5, [&](auto& residents) {
      // The player arrives once, when resident 0 is first seen sitting. Distances count from that
      // moment on.
      if (!player && square.IsSitting(0)) player = square.Stand(42, 7.5f);
      if (player) closest = std::min(closest, Distance(residents[0], *player));
    });
    // Without this, a resident who never sat down would leave `closest` at 100 and the test would
    // pass without having tried anything.
    EXPECT_TRUE(player);
    EXPECT_GT(closest, 0.5f);
  });
}

TEST(Residents, GetThroughACrowd) {
  struct Crowd {
    float turn, nearest, furthest;
  };
  // The first crowd is two rows on opposite sides, at 0 and 180 degrees, with nine players each
  // from 4 to 8.8. The second is a ring of 16 at distance 6.2, since 360 / 22.5 is 16 and the next
  // distance, 6.8, is beyond 6.3.
  for (auto [turn, nearest, furthest] : {Crowd{180, 4, 9}, Crowd{22.5f, 6.2f, 6.3f}}) {
    Square square;
    square.server.Do([&] {
      for (float angle = 0; angle < 360; angle += turn)
        for (float distance = nearest; distance < furthest; distance += 0.6f) square.Stand(angle, distance);
      std::set<int> east, west, sat;
      square.Watch(20, [&](auto& residents) {
        for (int i = 0; i < 4; ++i) {
          (residents[std::size_t(i)].x > 1 ? east : west).insert(i);
          if (square.IsSitting(i)) sat.insert(i);
        }
      });
      // Each resident must have been on both sides of x = 1, so nobody was stuck behind the crowd
      // for the whole 20 minutes.
      EXPECT_EQ(east.size(), 4u) << turn;
      EXPECT_EQ(west.size(), 4u) << turn;
      EXPECT_EQ(sat.size(), 4u) << turn;
    });
  }
}
