#pragma once
#include "engine/bodies/trigger_handler.h"
#include "game/data/model/interaction_icon_model.h"
#include "net/schema/types.h"

namespace Game {

// Something that the player can use by walking up to it. Its icon shows while they stand in its trigger. If they sit on
// the object or get into it, the trigger must be on the layer "Furniture", with which they don't collide in the
// meantime. So they leave the trigger, and enter it again when they get up, which brings the icon back.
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
  // Asks the server for an action. If it agrees, all icons disappear, and the sound of this object plays.
  void Act(Packet::CharacterActionType action, Engine::SceneObject& target, std::int64_t targetId);
  virtual void DoInteractionPost() {}

 private:
  Engine::Ref<Engine::SceneObject> iconPivot;
};

// A seat. Its position is where the player's feet go.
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
