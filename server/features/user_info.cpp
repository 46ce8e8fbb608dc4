// What belongs to a player.
#include "net/schema/connection.h"
#include "net/schema/social.h"
#include "server/features/features.h"
#include "server/local_server.h"
#include "server/room.h"

namespace Server {

using Tavi::PacketBuilder;

void AddUserInfo(LocalServer& server) {
  server.World().On<Packet::UserInfoClient>([](Session& session, auto&) {
    session.Send([&](PacketBuilder& builder) {
      constexpr int gold = 101, gem = 201, noPosition = -1;
      const Packet::ItemInfo items[] = {{gold, 5000}, {gem, 100}};
      auto& done = session.Owner()->tutorialsDone;
      auto name = builder.CreateString(session.Owner()->name);
      auto tutorials = builder.CreateVector(std::vector(done.begin(), done.end()));
      std::vector<Packet::BeginningQuestInfo> quests;
      for (auto& [id, quest] : session.Owner()->quests) quests.emplace_back(id, quest.count, quest.isRewarded);
      auto questList = builder.CreateVectorOfStructs(quests);
      auto itemList = builder.CreateVectorOfStructs(items, std::size(items));
      std::vector<int> worn;
      for (auto& look : session.Owner()->looks) worn.push_back(look.AppearanceIndex());
      auto looks = builder.CreateVector(worn);
      auto ownedLooks = builder.CreateVectorOfStructs(session.Owner()->looks);
      Packet::UserInfoServerBuilder info(builder);
      info.add_Name(name);
      info.add_ContentsPosition(noPosition);
      info.add_AppearanceList(looks);
      info.add_AppearanceInventoryList(ownedLooks);
      info.add_ItemList(itemList);
      info.add_TutorialDoneList(tutorials);
      info.add_BeginningQuestInfo(questList);
      return info.Finish();
    });
  });
  server.World().On<Packet::TutorialDoneClient>([](Session& session, auto& done) {
    session.Owner()->tutorialsDone.insert(done.TutorialIndex());
    session.Send([](PacketBuilder& builder) { return Packet::CreateTutorialDoneServer(builder); });
  });
  server.World().On<Packet::BeginningQuestRewardClient>([](Session& session, auto& claim) {
    session.Owner()->quests[claim.QuestIndex()].isRewarded = true;
    session.Send([](PacketBuilder& builder) { return Packet::CreateBeginningQuestRewardServer(builder); });
  });
}

}  // namespace Server
