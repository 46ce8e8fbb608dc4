#include "game/housing/furniture/character_action_object_furniture.h"

#include <stdexcept>

#include "engine/bodies/collider_base.h"
#include "engine/timers.h"
#include "game/character/character_object_default.h"
#include "game/housing/furniture/furniture_editing_manager.h"
#include "game/housing/furniture/furniture_object.h"
#include "game/housing/rooms/room_world.h"

namespace Game {

using Engine::SceneObject;

// ---------- the place ----------

void CharacterActionObjectFurniture::OnStart() {
  furnitureObject = Object().GetInParents<FurnitureObject>();
  cachedCollider = Object().Get<Engine::ColliderBase>();
  FurnitureEditingManager::Instance()
      .IsFurnitureEditingMode
      .Subscribe([this](bool isEditing) {
        if (cachedCollider) cachedCollider->SetEnabled(!isEditing);
      })
      .AddTo(this);
}

void CharacterActionObjectFurniture::DoInteraction() {
  if (furnitureObject && furnitureObject->locatedModel())
    Act(Packet::CharacterActionType::InteractionFurniture, m_characterPivot ? *m_characterPivot : Object(),
        furnitureObject->model()->Serial);
}

// Remembers where the player will get up. That is usually here. From a bed, they go back to where they came from, since
// there may be a wall on the other side. So they do if something stands here, such as a table.
void CharacterActionObjectFurniture::DoInteractionPost() {
  auto* player = Player();
  bool isBed = furnitureObject->Design().AnimationType == TypeDesign::FurnitureAnimationType::JumpBed;
  bool goesBack = player && (isBed || !RoomWorld::IsFree(Object().Position()));
  FurnitureEditingManager::Instance().CachedPosition = (goesBack ? player->Object() : Object()).Position();
}

// ---------- what its user holds ----------

void FurnitureAttachObject::OnCreate() {
  parentOrigin = Object().Parent();
  origin = {Object().LocalPosition(), Object().LocalRotation()};
}

static const char* BoneOf(FurnitureAttachObject::Hand hand) {
  switch (hand) {
    case FurnitureAttachObject::Hand::Catch_R_Ball:
      return "ball_catch_R";
    case FurnitureAttachObject::Hand::RightHand:
      return "Bip001 R Hand";
    case FurnitureAttachObject::Hand::LeftHand:
      return "Bip001 L Hand";
    case FurnitureAttachObject::Hand::CH_socket_01:
      return "CH_socket_01";
  }
  throw std::invalid_argument("Invalid Hand Position");
}

void FurnitureAttachObject::Attach(SceneObject& character, float elapsedTimeSec) {
  auto attach = [this, holder = Engine::Ref(character)] {
    if (holder) AttachToTarget(*holder);
  };
  disposable.Dispose();
  if (elapsedTimeSec >= delayAttach) return attach();
  disposable = Engine::After(delayAttach - elapsedTimeSec).Subscribe(attach);
}

void FurnitureAttachObject::AttachToTarget(SceneObject& character) {
  auto* bone = character.Find(BoneOf(m_hand));
  if (!bone) return;
  Object().SetParent(bone, false);
  Object().SetLocalPosition({});
  Object().SetLocalRotation({});
}

void FurnitureAttachObject::Detach(float elapsedTimeSec) {
  disposable.Dispose();
  if (elapsedTimeSec >= delayDetach) return DetachFromTarget();
  disposable = Engine::After(delayDetach - elapsedTimeSec).Subscribe([this] { DetachFromTarget(); });
}

// If the piece has been destroyed meanwhile, this part goes, too.
void FurnitureAttachObject::DetachFromTarget() {
  if (!parentOrigin) return Object().Destroy();
  Object().SetParent(parentOrigin, false);
  Object().SetLocalPosition(origin.position);
  Object().SetLocalRotation(origin.rotation);
}

}  // namespace Game
