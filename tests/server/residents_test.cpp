// The people who live in the city, and are played by the server.
#include <gtest/gtest.h>

#include <set>

#include "net/schema/character.h"
#include "server/client.h"
#include "server/clock.h"

using namespace Server;
using Packet::CharacterActionType;

TEST(Residents, AreInTheCityWithALonePlayer) {
  LocalServer server("content/remote");
  server.Populate();
  server.Do([&] {
    auto ann = Client::Enter(server, "ann");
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
    for (int second = 0; second < 300; ++second) {
      server.Time().Advance(1);
      for (auto& action : ann->HearAll<Packet::CharacterActionServerNotify>())
        if (action->Type() == CharacterActionType::Sit) sitting.insert(action->UserIndex());
      for (auto& style : ann->HearAll<Packet::CharacterStyleChangeServerNotify>()) dressed.insert(style->UserIndex());
      for (auto& move : ann->HearAll<Packet::MoveServerNotify>()) {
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
    ann->HearAll<Packet::CharacterActionServerNotify>();
    constexpr int wave = 1, cheer = 3;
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
    EXPECT_EQ(std::set(who.begin(), who.end()).size(), 4u);
    EXPECT_TRUE(answers(cheer).empty());
  });
}
