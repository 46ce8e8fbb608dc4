// The tutorials that players have seen, and the first quests.
#include "server/features/quests.h"

#include <algorithm>
#include <stdexcept>

#include "core/save_map.h"
#include "net/schema/connection.h"
#include "net/schema/social.h"
#include "rules/design/tutorial_design.h"
#include "server/features/features.h"
#include "server/local_server.h"
#include "server/purse.h"
#include "server/room.h"

namespace Server {

using Game::DesignManager::GetBeginningQuestDesigns;
using Tavi::PacketBuilder;
using MissionType = Game::TypeDesign::QuestMissionType;

namespace {

// What is kept per account. A quest moves from counting to finished when its count reaches the
// target, and to rewarded when the player collects it; after that its count is frozen.
struct Quests : Engine::Record {
  FIELDS(Engine::Record, tutorialsDone, counts, rewarded)

  std::vector<int> tutorialsDone;
  Tavi::SaveMap<int, int> counts;  // by quest
  std::vector<int> rewarded;

  int Count(int quest) const {
    auto* count = counts.Find(quest);
    // Quests that were never counted have no entry and count as 0.
    return count ? *count : 0;
  }
  bool IsRewarded(int quest) const { return std::ranges::count(rewarded, quest) > 0; }
  // Counts a mission once more in each open quest that asks for it.
  void Add(MissionType type, int param) {
    for (auto& design : GetBeginningQuestDesigns()) {
      auto& mission = design->MissionDesign;
      // Type and parameter must both match. The count stops at the target: with a target of 3 it
      // goes 2, 3, 3.
      if (mission.Type == type && mission.Param == param && !IsRewarded(design->Id))
        counts.Set(design->Id, std::min(Count(design->Id) + 1, mission.TargetCount));
    }
  }
};

LocalServer::InfoFields Tell(Account& account, PacketBuilder& builder) {
  auto& kept = account.Of<Quests>();
  std::vector<Packet::BeginningQuestInfo> quests;
  // Lists every quest, including those with a count of 0, so the client sees the whole set.
  for (auto& design : GetBeginningQuestDesigns())
    quests.emplace_back(design->Id, kept.Count(design->Id), kept.IsRewarded(design->Id));
  // Both vectors are built before the table that holds them is opened; the returned function then
  // adds the finished offsets.
  auto tutorialList = builder.CreateVector(kept.tutorialsDone);
  auto questList = builder.CreateVectorOfStructs(quests);
  return [=](Packet::UserInfoServerBuilder& info) {
    info.add_TutorialDoneList(tutorialList);
    info.add_BeginningQuestInfo(questList);
  };
}

// Gives the reward once. Throws if the quest isn't finished.
void Reward(Account& account, int quest) {
  auto& quests = account.Of<Quests>();
  auto design = Game::DesignManager::GetBeginningQuestDesign(quest);
  // A repeated request ends here without an exception, so it is answered like the first but gives
  // nothing.
  if (quests.IsRewarded(quest)) return;
  // An unknown quest has no design and is refused too. Testing that first keeps the target from
  // being read through null.
  if (!design || quests.Count(quest) < design->MissionDesign.TargetCount)
    throw std::runtime_error("that quest isn't finished");
  // Must come before Add, which skips rewarded quests. Otherwise a quest that itself asks for
  // finished quests could count its own reward.
  quests.rewarded.push_back(quest);
  // Advances open quests that ask for finished ones, if their parameter is 0.
  quests.Add(MissionType::BeginningQuestDone, 0);
  account.Of<Purse>().Give(design->Reward.ItemId, design->Reward.Count);
}

}  // namespace

void CountShopUse(Account& account, Game::TypeDesign::QuestMissionParam shop) {
  account.Of<Quests>().Add(MissionType::ShopUse, int(shop));
}

void AddQuests(LocalServer& server) {
  server.OnUserInfo(Tell);
  server.World().On<Packet::TutorialDoneClient>([](Session& session, auto& request) {
    auto& done = session.Owner()->Of<Quests>().tutorialsDone;
    // Each tutorial is kept once, however often the client reports it. The answer is the same
    // either way.
    if (std::ranges::count(done, request.TutorialIndex()) == 0) done.push_back(request.TutorialIndex());
    session.Send([](PacketBuilder& builder) { return Packet::CreateTutorialDoneServer(builder); });
  });
  server.World().On<Packet::BeginningQuestRewardClient>([](Session& session, auto& request) {
    // Throws for an unfinished quest, so the answer below is sent only when the reward has been
    // given, now or earlier.
    Reward(*session.Owner(), request.QuestIndex());
    session.Send([](PacketBuilder& builder) { return Packet::CreateBeginningQuestRewardServer(builder); });
  });
}

}  // namespace Server
