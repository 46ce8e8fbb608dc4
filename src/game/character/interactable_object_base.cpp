/*
 * Shows an icon while the player is within an object's trigger, and asks the server before an
 * interaction takes effect. Entering and leaving drive the icon; Act sends the request, and
 * completes it or explains the refusal when the answer comes.
 */
#include "game/character/interactable_object_base.h"

#include "core/localization_manager.h"
#include "core/sound_triggers.h"
#include "engine/scene_object.h"
#include "game/character/character_object_default.h"
#include "game/data/model/model_manager.h"
#include "game/screens/ui_manager_extension.h"
#include "game/world/gates.h"
#include "game/world/presence.h"

namespace Game {

static const InteractionIconModel& Icons() { return ModelManager::Instance().InteractionIcons; }

void InteractableObjectBase::OnTriggerEnter(Engine::ColliderBase* other) {
  if (IsPlayer(other)) DoWhenPlayerEnterTrigger();
}

void InteractableObjectBase::OnTriggerExit(Engine::ColliderBase* other) {
  if (IsPlayer(other)) DoWhenPlayerExitTrigger();
}

void InteractableObjectBase::OnDestroy() {
  // An object can vanish with the player still inside, and its icon must not outlast it. The check
  // avoids reaching for the models when they don't exist.
  if (ModelManager::IsInstantiated()) Icons().Hide(this);
}

void InteractableObjectBase::DoWhenPlayerEnterTrigger() { Icons().Show(this); }
void InteractableObjectBase::DoWhenPlayerExitTrigger() { Icons().Hide(this); }

// The icon also shows while somebody else uses the object, so the server may refuse.
static void SayWhyNot() {
  // The answer is just yes or no, so the reason is worked out here: a player already in an action
  // is busy, otherwise the object counts as taken.
  bool isBusy = Player() && Player()->Action().CurrentAction().Value() != Packet::CharacterActionType::None;
  auto* reason = isBusy ? "ui_whileacting_toast_warning" : "ui_interaction_taken";
  UIManagerExtension::ShowToast("", Tavi::LocalizationManager::Instance().GetString(reason));
}

void InteractableObjectBase::Act(Packet::CharacterActionType action, Engine::SceneObject& target,
                                 std::int64_t targetId) {
  // Tied to this object, because the callback uses it when the answer arrives later.
  PacketHandlerWorld::CharacterActionClient(action, &target, targetId)
      .Subscribe([this](bool accepted) {
        if (!accepted) return SayWhyNot();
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
