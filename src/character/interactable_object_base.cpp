/*
 * Offers an interaction while the player is inside an object's trigger, and carries it out once
 * the server agrees. Other colliders are ignored on entering and leaving. Act sends the request;
 * only an accepted one clears the icons, plays the sound and goes on to DoInteractionPost.
 */
#include "character/interactable_object_base.h"

#include "core/sound_triggers.h"
#include "data/model/model_manager.h"
#include "engine/scene_object.h"
#include "flow/world/gates.h"
#include "flow/world/presence.h"

namespace Game {

static const InteractionIconModel& Icons() { return ModelManager::Instance().InteractionIcons; }

void InteractableObjectBase::OnTriggerEnter(Engine::ColliderBase* other) {
  if (IsPlayer(other)) DoWhenPlayerEnterTrigger();
}

void InteractableObjectBase::OnTriggerExit(Engine::ColliderBase* other) {
  if (IsPlayer(other)) DoWhenPlayerExitTrigger();
}

void InteractableObjectBase::OnDestroy() {
  // Takes away an icon that would otherwise point to a destroyed object, but only while the models
  // still exist.
  if (ModelManager::IsInstantiated()) Icons().Hide(this);
}

void InteractableObjectBase::DoWhenPlayerEnterTrigger() { Icons().Show(this); }
void InteractableObjectBase::DoWhenPlayerExitTrigger() { Icons().Hide(this); }

void InteractableObjectBase::Act(Packet::CharacterActionType action, Engine::SceneObject& target,
                                 std::int64_t targetId) {
  // Bound to this object, so an answer that arrives after its end isn't acted on.
  PacketHandlerWorld::CharacterActionClient(action, &target, targetId)
      .Subscribe([this](bool accepted) {
        if (!accepted) return;
        Icons().Clear();
        Tavi::SoundTrigger::PlayOf(Object());
        DoInteractionPost();
      })
      .AddTo(this);
}

CharacterActionObject::Type CharacterActionObject::GetInteractionType() const {
  bool isSeat = type == Packet::CharacterActionType::Sit || type == Packet::CharacterActionType::SitBeautyShop;
  return isSeat ? Type::Chair : Type::None;
}

}  // namespace Game
