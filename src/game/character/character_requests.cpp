/*
 * Sends the player's changes of looks and clothes to the world server, and applies those that the
 * server announces for others. The player's own models change in the step that handles the reply,
 * so a failed request leaves both the worn and the tried-on things as they were. For others, a
 * handler finds the character by its index in the current world and writes straight into its
 * model.
 */
#include "game/character/character_requests.h"

#include <algorithm>

#include "core/debugger.h"
#include "core/value_ex.h"
#include "engine/log.h"
#include "engine/text_format.h"
#include "game/character/character_object_base.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/world/world_manager.h"
#include "game/world/world_object.h"
#include "net/packet_handler.h"
#include "net/packet_lists.h"
#include "net/push_handlers.h"
#include "net/schema/character.h"

namespace Game {

using Engine::Observable, Engine::Unit;
using Tavi::PacketBuilder, Tavi::PacketHandler;

static constexpr auto World = Tavi::ConnectionType::World;

// ---------- the player ----------

Observable<std::shared_ptr<const Packet::CharacterCreateServer>> PacketHandlerWorld::CharacterCreateClient(
    const std::vector<AppearancePtr>& modelList, const std::string& name) {
  // Refers to the parameters without copying them, so it may run only during this call. The list
  // and the name go into the builder before the packet that refers to them.
  auto build = [&](PacketBuilder& builder) {
    std::vector<Packet::AppearancePacketInfo> list;
    for (auto& model : modelList) list.emplace_back(model->Design->Id, Tavi::ValueEx::ColorToDecimal(model->Color));
    auto looks = Tavi::CreateStructList(builder, list);
    return Packet::CreateCharacterCreateClient(builder, looks, builder.CreateString(name));
  };
  return PacketHandler::Send<Packet::CharacterCreateServer>(World, build).TapError(Tavi::LogError);
}

// Unlike at creation, just the ids are sent, without the colours.
Observable<Unit> PacketHandlerWorld::CharacterAppearanceChangeClient(const std::vector<AppearancePtr>& modelList) {
  auto build = [&](PacketBuilder& builder) {
    std::vector<int> ids;
    for (auto& model : modelList) ids.push_back(model->Design->Id);
    return Packet::CreateCharacterAppearanceChangeClientDirect(builder, &ids);
  };
  // The list is copied into the callback, because the caller's may be gone by the time the reply
  // arrives.
  return PacketHandler::Send<Packet::CharacterAppearanceChangeServer>(World, build)
      .Map([modelList](const auto&) {
        auto& user = ModelManager::Instance().GetUserModel();
        user.AppearanceEquipPreviewModel->Clear();
        user.AppearanceEquipModel.Equip(modelList);
        return Unit();
      })
      .TapError(Tavi::LogError);
}

Observable<Unit> PacketHandlerWorld::CharacterStyleChangeClient(
    const std::vector<DesignPtr<CharacterCostumeDesign>>& costumeDesigns) {
  auto& user = ModelManager::Instance().GetUserModel();
  CostumeList costumes;
  // The packet names costumes by serial, which only an owned costume has here. Of three designs
  // with one not owned, two are sent. If none is owned, the request still goes out with an empty
  // list.
  for (auto& design : costumeDesigns) {
    if (auto owned = ModelManager::Instance().Costumes().Get(design))
      costumes.push_back(owned);
    else
      Tavi::Debugger::Error(Tavi::LogCategory::Default, Engine::Format("costume {0} isn't owned", design->Id));
  }
  auto build = [&](PacketBuilder& builder) {
    std::vector<std::int64_t> serials;
    for (auto& costume : costumes) serials.push_back(costume->Serial);
    auto [contents, position] = user.ContentsStorageModel->Current();
    return Packet::CreateCharacterStyleChangeClientDirect(builder, contents, int(position), &serials);
  };
  return PacketHandler::Send<Packet::CharacterStyleChangeServer>(World, build)
      .Map([costumes](const auto&) {
        auto& dressed = ModelManager::Instance().GetUserModel();
        dressed.CostumeEquipPreviewModel->Clear();
        dressed.ContentsStorageModel->Get()->CostumeEquipModel.Equip(costumes);
        // The cast to a reference throws if the storage is of another kind, so the player's own
        // model has to hold this one.
        dynamic_cast<CharacterContentsStorageModelMine&>(*dressed.ContentsStorageModel).EquipSended();
        return Unit();
      })
      .TapError(Tavi::LogError);
}

// Per slot, a tried costume beats a worn one. With hat A and shoes B on and an owned hat C being
// tried, the result is B, C.
std::vector<DesignPtr<CharacterCostumeDesign>> PacketHandlerWorld::CalcEquipList() {
  auto& user = ModelManager::Instance().GetUserModel();
  auto tried = user.CostumeEquipPreviewModel->Get();
  // Has to happen before the slots are compared. Otherwise a hat that isn't owned would push out
  // the worn one and then be missing itself. `tried` is a copy, so the preview keeps it.
  std::erase_if(tried, [](auto& design) { return !ModelManager::Instance().Costumes().IsOwned(design); });
  std::vector<DesignPtr<CharacterCostumeDesign>> list;
  for (auto& worn : user.ContentsStorageModel->Get()->CostumeEquipModel.Get())
    if (std::ranges::none_of(tried, [&](auto& design) { return worn->Design->IsSameSlot(design->Type); }))
      list.push_back(worn->Design);
  list.insert(list.end(), tried.begin(), tried.end());
  return list;
}

// ---------- others ----------

// Null if the player has left.
static UserModel* Find(int userIndex) {
  // There may be no world at the moment, which ends in the same warning. The character keeps
  // ownership of the model, so the pointer is for immediate use.
  auto* world = WorldManager::Instance().CurrentWorld();
  auto* character = world ? world->GetCharacter(userIndex) : nullptr;
  if (character) return character->Model().get();
  Engine::Log::Warning(Engine::Format("user {0} has new looks, but isn't here", userIndex));
  return nullptr;
}

void HandleLooks() {
  Tavi::OnPush<Packet::CharacterAppearanceChangeServerNotify>([](auto& packet) {
    if (auto* user = Find(packet->UserIndex())) user->AppearanceEquipModel.Equip(packet->AppearanceList());
  });
  // Costumes of others are built from the packet, not looked up among those the player owns. They
  // go into the contents that are current in that user's model.
  Tavi::OnPush<Packet::CharacterStyleChangeServerNotify>([](auto& packet) {
    if (auto* user = Find(packet->UserIndex()))
      user->ContentsStorageModel->Get()->CostumeEquipModel.Equip(MakeCostumes(packet->CostumeList()));
  });
}

}  // namespace Game
