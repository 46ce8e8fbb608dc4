#pragma once
#include "engine/bodies/trigger_handler.h"
#include "game/data/model/interaction_icon_model.h"
#include "net/schema/types.h"

namespace Game {

// Something that the player can use by walking up to it: its icon shows while they stand in the trigger beside it. What
// one sits on or gets into has that trigger on the layer "Furniture": who uses it leaves the trigger, and getting up
// enters it again, so that the icon comes back.
class InteractableObjectBase : public Engine::Component, public Engine::TriggerHandler, public IInteractableObject {
 public:
  FIELDS(Engine::Component, iconPivot)

  Engine::SceneObject* GetIconPivot() override { return iconPivot; }
  Engine::SceneObject& GetSceneObject() override { return Object(); }

  void OnTriggerEnter(Engine::ColliderBase* other) final;
  void OnTriggerExit(Engine::ColliderBase* other) final;
  void OnDestroy() override;

 protected:
  virtual void DoWhenPlayerEnterTrigger();
  virtual void DoWhenPlayerExitTrigger();
  // Asks the server for an action. Once the player has begun it, the icons go, and the sound beside this plays.
  void Act(Packet::CharacterActionType action, Engine::SceneObject& target, std::int64_t targetId);
  virtual void DoInteractionPost() {}

 private:
  Engine::Ref<Engine::SceneObject> iconPivot;
};

// A seat. The player's feet go where it is.
class CharacterActionObject : public InteractableObjectBase {
 public:
  FIELDS(InteractableObjectBase, type, targetId)

  int TargetId() const { return targetId; }
  Type GetInteractionType() const override;
  void DoInteraction() override { Act(type, Object(), targetId); }

 private:
  Packet::CharacterActionType type = Packet::CharacterActionType::Sit;
  int targetId = 0;
};

}  // namespace Game
