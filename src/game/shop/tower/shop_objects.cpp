/*
 * Lets the tower's objects react to the player. Shop areas record the entered shop in the tower,
 * where a mannequin's interaction reads it. Kiosks light up their display while the player is near
 * and open a shop screen on interaction. Furniture disappears while it stands between the camera
 * and the player. The beauty shop's seat waits, asks, and opens its screen only after a yes.
 */
#include "game/shop/tower/shop_objects.h"

#include <algorithm>
#include <utility>

#include "core/constant.h"
#include "engine/bodies/physics.h"
#include "engine/camera.h"
#include "engine/rig/virtual_camera.h"
#include "engine/timers.h"
#include "engine/tween.h"
#include "engine/world/mesh_renderer.h"
#include "engine/world/skinned_mesh.h"
#include "game/character/character_object_default.h"
#include "game/data/model/costume_models.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/shop/tower/ui_zund_tower_beauty_shop.h"
#include "game/shop/tower/ui_zund_tower_kiosk.h"
#include "game/shop/tower/ui_zund_tower_vehicle_shop.h"
#include "game/shop/tower/world_object_zund_tower.h"
#include "game/world/gates.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace Game {

using Tavi::UIManager, Tavi::UIUserType;

void ZundTowerCostumeShopObject::OnTriggerEnter(Engine::ColliderBase* other) {
  if (auto* tower = WorldObjectZundTower::Current(); tower && IsPlayer(other)) tower->ChangedEnteredShopId.Set(shopId);
}

void ZundTowerCostumeShopObject::OnTriggerExit(Engine::ColliderBase* other) {
  auto* tower = WorldObjectZundTower::Current();
  if (!tower || !IsPlayer(other)) return;
  // Leaving resets the shop to 0 and ends the trying on of clothes. The basket isn't touched here.
  tower->ChangedEnteredShopId.Set(0);
  ModelManager::Instance().GetUserModel().CostumeEquipPreviewModel->Clear();
}

void NeverCoversPlayer::OnCreate() {
  Engine::CameraRig::Current()
      .CameraUpdated()
      .Subscribe([this](Engine::Camera* camera) {
        bool covers = CoversPlayer(camera->Object().Position());
        // Skips the meshes only if the object was visible and stays so. While it covers the player
        // they are disabled on each update, and the first update after that enables them again.
        if (!std::exchange(isHidden, covers) && !covers) return;
        for (auto* mesh : Object().GetAllInTree<Engine::MeshRenderer>()) mesh->SetEnabled(!covers);
        for (auto* mesh : Object().GetAllInTree<Engine::SkinnedMesh>()) mesh->SetEnabled(!covers);
      })
      .AddTo(this);
}

bool NeverCoversPlayer::CoversPlayer(const Engine::Vector3& eye) const {
  auto* player = Player();
  if (!player) return false;
  // Aims at a point one unit above the player's position, so that the ray doesn't start at the
  // feet. If the camera is 4 units from there, the ray ends after 4, and furniture behind the
  // camera doesn't count.
  auto chest = player->Object().Position() + Engine::Vector3::Up(), way = eye - chest;
  Engine::QueryFilter furniture{.layers = 1u << Tavi::Constant::Layer::Furniture(), .triggers = false};
  // Takes all hits, not just the nearest, because another piece of furniture may stand in front of
  // this one.
  auto hits = Engine::Physics::World().RaycastAll({chest, way.Normalized()}, way.Length(), furniture);
  return std::ranges::any_of(hits, [&](auto& hit) {
    auto* collider = Engine::Physics::ComponentOf(*hit.collider);
    return collider && collider->Object().IsDescendantOf(Object());
  });
}

// ---------- kiosks ----------

void KioskObject::OnStart() { SetBrightness(0); }

void KioskObject::SetBrightness(float value) const {
  using Property = Tavi::Constant::Shader::Property;
  if (display) display->WritableMaterial().SetFloat(Property::ZundTowerKioskDisplayAlpha, value);
}

void KioskObject::PlayDisplayAnimation(float from, float to) {
  // Blends linearly: from 1 to 0, a progress of 0.25 gives a brightness of 0.75.
  disposable =
      Engine::Tween(duration).Subscribe([=, this](float progress) { SetBrightness(from + (to - from) * progress); });
}

void KioskObject::DoWhenPlayerEnterTrigger() {
  InteractableObjectBase::DoWhenPlayerEnterTrigger();
  PlayDisplayAnimation(0, 1);
}

void KioskObject::DoWhenPlayerExitTrigger() {
  InteractableObjectBase::DoWhenPlayerExitTrigger();
  PlayDisplayAnimation(1, 0);
}

void KioskObject::DoInteraction() {
  // Set follows Push because the screen has to exist before it can be told which shop's goods to
  // show.
  UIManager::Instance().Push(UIUserType::ZundTowerKiosk, true).Get<UIZundTowerKiosk>()->Set(shopId);
}

void VehicleShopKioskObject::DoInteraction() {
  UIManager::Instance().Push(UIUserType::VehicleShop, true).Get<UIZundTowerVehicleShop>()->Set();
}

// ---------- the beauty shop ----------

void CharacterActionSitBeautyShopObject::DoInteractionPost() {
  // Tied to this object, so no question is asked if the object goes away during the delay.
  Engine::After(delaySec).Subscribe([this] { Ask(); }).AddTo(this);
}

void CharacterActionSitBeautyShopObject::Ask() {
  auto* player = Player();
  // The player may have stood up during the delay, so the action is checked again before asking.
  bool sits = player && player->Action().CurrentAction().Value() == Packet::CharacterActionType::SitBeautyShop;
  if (!sits) return;
  UIManager::Instance()
      .ShowPopupYesOrNo("", GetString("ui_beautyshop_message1"))
      .Subscribe([](bool yes) {
        // A no just closes the question and opens nothing.
        if (yes) UIManager::Instance().Push(UIUserType::ZundTowerBeautyShop, true).Get<UIZundTowerBeautyShop>()->Set();
      })
      .AddTo(this);
}

}  // namespace Game
