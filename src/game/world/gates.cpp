#include "game/world/gates.h"

#include "core/constant.h"
#include "core/value_ex.h"
#include "engine/scene_object.h"
#include "engine/timers.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/housing/furniture/furniture_editing_manager.h"
#include "game/screens/ui_manager_extension.h"
#include "game/world/world_manager.h"
#include "rules/design/design_table.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace Game {

using Engine::Vector3;
using Packet::ServerTypeEnum;

bool IsPlayer(const Engine::ColliderBase* collider) {
  return collider && collider->Object().Tag() == Tavi::Constant::Tag::Player;
}

// A player who jumps in a gate enters it several times while the next world is being prepared. Another request to leave
// would break that off, and the server would refuse it.
static bool IsLeaving() {
  auto& worlds = WorldManager::Instance();
  return worlds.IsChangingWorld() || !worlds.CurrentWorld();
}

// Players who come out together stand side by side, all within the opening of the fence around a house.
Vector3 GateEnterBaseObject::Outside() const {
  constexpr int places = 5;
  constexpr float apart = 0.5f;
  int place = ModelManager::Instance().GetUserModel().UserIdx % places - places / 2;
  return exit->Position() + exit->Right() * (float(place) * apart);
}

void GateEnterBaseObject::OnTriggerEnter(Engine::ColliderBase* other) {
  if (!IsPlayer(other) || IsLeaving()) return;
  if (collider && exit) {
    auto away = Tavi::ValueEx::SetZeroY(exit->Position() - collider->Bounds().Center());
    WorldManager::Instance().SetLastPlayerPoint(Outside(),
                                                Engine::SignedAngle(Vector3::Forward(), away, Vector3::Up()));
  }
  Enter();
}

void GateZundTowerObject::Enter() { WorldManager::Instance().ChangeWorld(ServerTypeEnum::ZundTowerServer, -1); }

void GateExitBaseObject::OnTriggerEnter(Engine::ColliderBase* other) {
  if (IsPlayer(other) && !IsLeaving()) Exit();
}

void GateCityObject::Exit() { WorldManager::Instance().ChangeWorld(ServerTypeEnum::WorldServer, 0); }

// ---------- the exit of a house ----------

static void AskForTheCity(Engine::Component& gate) {
  Tavi::UIManager::Instance()
      .ShowPopupYesOrNo("", GetString("ui_house_out_message"))
      .Subscribe([](bool yes) {
        if (yes) WorldManager::Instance().ChangeWorld(ServerTypeEnum::WorldServer, 0);
      })
      .AddTo(&gate);
}

void GateCityFromHouse::Exit() {
  constexpr double hesitation = 0.2;
  if (FurnitureEditingManager::Instance().IsFurnitureEditingMode.Value()) return;
  asking = Engine::After(hesitation).Subscribe([this] { AskForTheCity(*this); });
}

void GateCityFromHouse::OnTriggerExit(Engine::ColliderBase* other) {
  if (IsPlayer(other)) asking.Dispose();
}

// ---------- contents ----------

void GateContentsZoneObject::OnTriggerEnter(Engine::ColliderBase* other) {
  if (!IsPlayer(other)) return;
  UIManagerExtension::Instance().SelectedContentsType.Set(target);
  // Doesn't cover another screen. The player has a button to open this one later.
  if (!Tavi::UIManager::Instance().IsStacked().Value()) UIManagerExtension::ShowContentsEnter(target);
}

void GateContentsZoneObject::OnTriggerExit(Engine::ColliderBase* other) {
  if (!IsPlayer(other)) return;
  UIManagerExtension::Instance().SelectedContentsType.Set(std::nullopt);
  Tavi::UIManager::Instance().Close(Tavi::UIUserType::ContentsEnterPopup);
}

}  // namespace Game
