// What newcomers are shown, and the first quests.
#include <algorithm>

#include "net/schema/connection.h"
#include "net/schema/social.h"
#include "server/features/features.h"
#include "server/local_server.h"
#include "server/room.h"

namespace Server {

using Tavi::PacketBuilder;

namespace {

struct Quests : Engine::Record {
  FIELDS(Engine::Record, tutorialsDone, quests)

  struct Quest : Engine::Record {
    FIELDS(Engine::Record, id, count, isRewarded)
    int id = 0, count = 0;
    bool isRewarded = false;
  };
  std::vector<int> tutorialsDone;
  std::vector<Quest> quests = {{{}, 1}, {{}, 2}, {{}, 3}};
};

LocalServer::InfoFields Tell(Account& account, PacketBuilder& builder) {
  auto& kept = account.Of<Quests>();
  std::vector<Packet::BeginningQuestInfo> quests;
  for (auto& quest : kept.quests) quests.emplace_back(quest.id, quest.count, quest.isRewarded);
  auto tutorialList = builder.CreateVector(kept.tutorialsDone);
  auto questList = builder.CreateVectorOfStructs(quests);
  return [=](Packet::UserInfoServerBuilder& info) {
    info.add_TutorialDoneList(tutorialList);
    info.add_BeginningQuestInfo(questList);
  };
}

}  // namespace

void AddQuests(LocalServer& server) {
  server.OnUserInfo(Tell);
  server.World().On<Packet::TutorialDoneClient>([](Session& session, auto& done) {
    auto& tutorials = session.Owner()->Of<Quests>().tutorialsDone;
    if (std::ranges::find(tutorials, done.TutorialIndex()) == tutorials.end())
      tutorials.push_back(done.TutorialIndex());
    session.Send([](PacketBuilder& builder) { return Packet::CreateTutorialDoneServer(builder); });
  });
  server.World().On<Packet::BeginningQuestRewardClient>([](Session& session, auto& claim) {
    for (auto& quest : session.Owner()->Of<Quests>().quests) quest.isRewarded |= quest.id == claim.QuestIndex();
    session.Send([](PacketBuilder& builder) { return Packet::CreateBeginningQuestRewardServer(builder); });
  });
}

}  // namespace Server
