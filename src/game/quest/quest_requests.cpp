/*
 * Sends tutorial and quest requests over the World connection and brings the local models up to
 * date. The models change in the Map step, when the server has answered, so a failed request
 * leaves them as they were and is logged. Subscribers get their value after the models have
 * changed.
 */
#include "game/quest/quest_requests.h"

#include "core/debugger.h"
#include "game/data/model/item_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/quest_models.h"
#include "net/packet_handler.h"
#include "net/schema/social.h"

namespace Game {

Engine::Observable<Engine::Unit> PacketHandlerWorld::TutorialDoneClient(int id) {
  auto build = [=](Tavi::PacketBuilder& builder) { return Packet::CreateTutorialDoneClient(builder, id); };
  return Tavi::PacketHandler::Send<Packet::TutorialDoneServer>(Tavi::ConnectionType::World, build)
      .Map([=](const auto&) {
        ModelManager::Instance().Tutorials().Complete(id);
        return Engine::Unit();
      })
      .TapError(Tavi::LogError);
}

// The server's answer doesn't name the reward, so it is looked up in the design tables.
static void Reward(int id) {
  auto& store = ModelManager::Instance();
  // An id without a design adds no items, but the quest is still marked as complete below.
  if (auto design = DesignManager::GetBeginningQuestDesign(id)) store.Items().IncreaseCount(design->Reward);
  if (auto* quests = store.BeginningQuests()) quests->Complete(id);
  // This comes last, so that listeners find the items and the quest already updated.
  store.MissionBeginningQuestDone.OnNext({});
}

Engine::Observable<Engine::Unit> PacketHandlerWorld::BeginningQuestRewardClient(int id) {
  auto build = [=](Tavi::PacketBuilder& builder) { return Packet::CreateBeginningQuestRewardClient(builder, id); };
  return Tavi::PacketHandler::Send<Packet::BeginningQuestRewardServer>(Tavi::ConnectionType::World, build)
      .Map([=](const auto&) {
        Reward(id);
        return Engine::Unit();
      })
      .TapError(Tavi::LogError);
}

}  // namespace Game
