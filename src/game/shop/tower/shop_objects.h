// The objects that players walk up to in the shop tower.
#pragma once
#include "game/character/interactable_object_base.h"

namespace Engine {
class MeshRenderer;
}

namespace Game {

// The floor of one area of the tower. A player who leaves it no longer wears what they have tried on.
class ZundTowerCostumeShopObject : public Engine::Component, public Engine::TriggerHandler {
 public:
  FIELDS(Engine::Component, shopId)
  void OnTriggerEnter(Engine::ColliderBase* other) override;
  void OnTriggerExit(Engine::ColliderBase* other) override;

 private:
  int shopId = 0;
};

// Hides the meshes of its object while that stands between the camera and the player, who may be looking at clothes
// that they try on.
class NeverCoversPlayer : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void OnCreate() override;

 private:
  bool CoversPlayer(const Engine::Vector3& eye) const;
  bool isHidden = false;
};

// Sells the clothes of an area. Its display is lit while the player stands in front of it.
class KioskObject : public InteractableObjectBase {
 public:
  FIELDS(InteractableObjectBase, shopId, display, duration)
  Type GetInteractionType() const override { return Type::CostumeKiosk; }
  void DoInteraction() override;
  void OnStart() override;

 protected:
  void DoWhenPlayerEnterTrigger() override;
  void DoWhenPlayerExitTrigger() override;

 private:
  void PlayDisplayAnimation(float from, float to);
  void SetBrightness(float value) const;

  int shopId = 0;
  Engine::Ref<Engine::MeshRenderer> display;
  float duration = 0.05f;
  Engine::SerialSubscription disposable;
};

class VehicleShopKioskObject : public InteractableObjectBase {
 public:
  FIELDS(InteractableObjectBase)
  Type GetInteractionType() const override { return Type::VehicleShopKiosk; }
  void DoInteraction() override;
};

// The seat in the beauty shop. Asks the player who has sat down whether they want a new look.
class CharacterActionSitBeautyShopObject : public CharacterActionObject {
 public:
  FIELDS(CharacterActionObject, delaySec)

 protected:
  void DoInteractionPost() override;

 private:
  void Ask();
  float delaySec = 0.8f;
};

}  // namespace Game
