/*
 * Calculates the angles at which two touching characters see each other, and removes a character's
 * old controller before `Bind` adds the next.
 */
#include "game/character/character_controller_base.h"

#include "core/value_ex.h"
#include "game/character/character_object_base.h"

namespace Game {

using Engine::Vector3;

// Heights are flattened to 0 first, so a character on a step above counts as if it stood on the
// same floor.
static float AngleTo(const Engine::SceneObject& from, const Engine::SceneObject& to) {
  auto way = Tavi::ValueEx::SetZeroY(to.Position()) - Tavi::ValueEx::SetZeroY(from.Position());
  return Engine::SignedAngle(Tavi::ValueEx::SetZeroY(from.Forward()), way, Vector3::Up());
}

CharacterCollisionInfo::CharacterCollisionInfo(CharacterObjectBase& me, CharacterObjectBase& other)
    : Other(other),
      AngleSigned(AngleTo(me.Object(), other.Object())),
      AngleSignedOther(AngleTo(other.Object(), me.Object())) {}

void CharacterControllerBase::Remove(CharacterMovementBase& movement) {
  // Destroyed at once, because `Bind` adds the new controller to the same object right afterwards.
  if (auto* old = movement.Object().Get<CharacterControllerBase>()) old->DestroyNow();
}

}  // namespace Game
