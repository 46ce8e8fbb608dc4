/*
 * Places a name above a character and a marker on the ground below a target. The base class reads
 * the name once in OnStart and enables the text while the name is activated and MayShow agrees.
 * The default name narrows MayShow by the player's setting and moves with each camera update,
 * while the marker looks for the ground in OnLateUpdate.
 */
#include "game/character/user_name_object.h"

#include <algorithm>

#include "core/constant.h"
#include "core/game_setting.h"
#include "engine/bodies/physics.h"
#include "engine/camera.h"
#include "engine/render/rich_text.h"
#include "engine/rig/virtual_camera.h"
#include "engine/scene_object.h"
#include "engine/world/world_text.h"
#include "game/character/character_object_base.h"
#include "game/data/model/user_model.h"
#include "game/world/world_manager.h"
#include "game/world/world_object.h"

namespace Game {

using Engine::Vector3;

void UserNameObjectBase::ActivateUserName(bool value) {
  isActivated = value;
  UpdateVisibility();
}

void UserNameObjectBase::UpdateVisibility() {
  // The two conditions stay separate, so a change of the setting can't bring back a name that
  // ActivateUserName has switched off.
  if (textUserName) textUserName->SetEnabled(isActivated && MayShow());
}

void UserNameObjectBase::OnStart() {
  auto* character = Object().GetInParents<CharacterObjectBase>();
  hasUserName = character && character->Model() && !character->Model()->UserName.empty();
  UpdateVisibility();
  if (hasUserName && textUserName) textUserName->text = Engine::WithoutTags(character->Model()->UserNameEllipsis());
}

bool UserNameObjectDefault::MayShow() const {
  using enum Tavi::UserNameVisibilityType;
  auto visibility = Tavi::GameSetting::Instance().UserNameVisibility.Value();
  // With ShowMineOnly, the own name matches, while the others compare with HideMineOnly and stay
  // hidden. With HideMineOnly it is the other way round.
  return HasUserName() && (visibility == ShowAll || visibility == (isMine ? ShowMineOnly : HideMineOnly));
}

void UserNameObjectDefault::OnStart() {
  UserNameObjectBase::OnStart();
  if (!HasUserName() || !textUserName) return;
  auto* world = WorldManager::Instance().CurrentWorld();
  auto& character = *Object().GetInParents<CharacterObjectBase>();
  // Has to be known before the subscription to the setting below, because MayShow depends on it.
  isMine = world && world->GetPlayer() == &character;
  head = character.Object().Find("Bip001 Head");
  textUserName->color = isMine ? colorMine : colorOthers;
  Tavi::GameSetting::Instance().UserNameVisibility.Subscribe([this] { UpdateVisibility(); }).AddTo(this);
  Engine::CameraRig::Current()
      .CameraUpdated()
      .Subscribe([this](Engine::Camera* camera) {
        if (camera) Place(*camera);
      })
      .AddTo(this);
}

void UserNameObjectDefault::Place(const Engine::Camera& camera) {
  constexpr float towardsCamera = 0.5f, aboveNeck = 0.75f;
  auto place = Object().Position() + Vector3(0, offsetY, 0);
  // For a character at height 0 with the default offset of 2, a head at 1.6 puts the name at 2.35,
  // while a head at 1 leaves it at 2.
  if (head) place.y = std::max(place.y, head->Position().y + aboveNeck);  // sitting lowers the name more than the head
  if (pivot) pivot->SetPosition(place + (camera.Object().Position() - place).Normalized() * towardsCamera);
}

void PlayerMarkerObject::OnLateUpdate() {
  constexpr float depth = 10, lift = 0.05f;
  if (!target || !markerObject) return;
  auto from = target->Position() + Vector3(0, offset, 0);
  auto mask = ~(1u << Tavi::Constant::Layer::Character());
  // With the default values, the sphere's lowest point starts 0.1 above the target's position, so
  // it begins clear of flat ground there.
  auto hit = Engine::Physics::World().SphereCast({from, Vector3(0, -1, 0)}, radius, depth, {mask, false});
  markerObject->SetActive(hit.has_value());
  // The sphere can touch an edge beside the target, so only the height comes from the hit and the
  // marker stays centred.
  if (hit) markerObject->SetPosition({from.x, hit->point.y + lift, from.z});
}

}  // namespace Game
