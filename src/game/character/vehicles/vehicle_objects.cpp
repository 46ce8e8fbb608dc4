/*
 * Ties a board and a jet pack to the character that rides them. Ride makes the connection: the
 * board takes over bones and the height of the shoes, and the pack remembers its rider for
 * OnLateUpdate, which does nothing until then. Getting on and off changes the board's size but
 * plays an action on the pack's animator, and each vehicle keeps both directions in one
 * subscription.
 */
#include "game/character/vehicles/vehicle_objects.h"

#include <algorithm>

#include "core/constant.h"
#include "core/renderer_ex.h"
#include "core/transform_ex.h"
#include "engine/scene_object.h"
#include "engine/tween.h"
#include "engine/world/skinned_mesh.h"
#include "game/character/action_animation.h"
#include "game/character/character_object_default.h"
#include "game/character/look/character_costume.h"

namespace Game {

using Engine::Quaternion, Engine::Vector3;

// ---------- the board ----------

void VehicleObjectHoverBoard::Ride(CharacterObjectDefault& rider) {
  auto* mesh = Object().GetInTree<Engine::SkinnedMesh>();
  if (mesh && rider.BodyRenderer()) Tavi::RendererEx::SetBones(*mesh, *rider.BodyRootBone(), *rider.BodyRenderer());
  auto* costume = rider.Costume();
  if (!costume) return;
  // In high heels, the soles are lower than the character's position.
  costume->ChangedShoesOffset.Observe()
      .Subscribe([this, costume] { Tavi::TransformEx::SetLocalPositionY(Object(), -costume->ShoesHeightOffset()); })
      .AddTo(this);
}

Quaternion VehicleObjectHoverBoard::CalculateRotation(const Vector3& forward, const Vector3& normal,
                                                      float deltaTime) const {
  auto look = Quaternion::LookRotation(forward);
  // A zero normal gives no direction to tilt towards, so the board is treated as standing on level
  // ground.
  auto ground = normal == Vector3() ? Vector3::Up() : normal;
  auto tilted = (Quaternion::FromTo(look * Vector3::Up(), ground) * look).Euler();
  // Setting the last angle to 0 drops the sideways lean, so the board follows a slope up and down
  // but doesn't roll.
  auto target = Quaternion::FromEuler({tilted.x, tilted.y, 0});
  // The interpolation itself has no limit, so the clamp keeps a long frame from turning past the
  // target. A speed of 10 and a frame of 0.2 seconds would give 2, and become 1.
  return Engine::SlerpUnclamped(Object().Rotation(), target,
                                std::clamp(VehicleDesign::GetSlopeRotationSpeed() * deltaTime, 0.0f, 1.0f));
}

void VehicleObjectHoverBoard::AnimationEnter(float duration, float elapsedTimeSec) {
  Grow(0.5f, true, duration, elapsedTimeSec);
}

void VehicleObjectHoverBoard::AnimationExit(float duration, float elapsedTimeSec) {
  Grow(1.47f, false, duration, elapsedTimeSec);
}

void VehicleObjectHoverBoard::Grow(float at, bool comes, float duration, float elapsedTimeSec) {
  constexpr float moment = 0.15f;
  // The easing must be linear, because the callback turns the rate back into seconds by
  // multiplying it with the duration.
  growing.Follow(Engine::Tween(duration, Engine::EasingType::Linear, elapsedTimeSec), [=, this](float rate) {
    // `at` is the middle of the change, not its start. For 0.5, the board is at nothing until
    // 0.425 seconds, at half size at 0.5 and full from 0.575. The duration has to last 0.075
    // seconds beyond `at`, or the final size isn't reached.
    float passed = Engine::Clamp01((rate * duration - at) / moment + 0.5f), size = comes ? passed : 1 - passed;
    Object().SetLocalScale({size, size, size});
  });
}

// ---------- the jet pack ----------

void VehicleObjectJetPack::Ride(CharacterObjectDefault& newRider) {
  rider = newRider;
  if (animator) animator->SetController(DesignManager::GetPlayerAnimatorController(CharacterAnimatorType::Default));
}

void VehicleObjectJetPack::AnimationEnter(float duration, float elapsedTimeSec) {
  // Reads Design, so the vehicle must have it by now, as it does when it comes from Create.
  if (animator)
    motion = ActionAnimation::Enter(*animator, Packet::CharacterActionType::Vehicle, int(Design->Type), duration,
                                    elapsedTimeSec);
}

void VehicleObjectJetPack::AnimationExit(float duration, float elapsedTimeSec) {
  if (animator) motion = ActionAnimation::Exit(*animator, duration, elapsedTimeSec);
}

void VehicleObjectJetPack::OnLateUpdate() {
  using Names = Tavi::Constant::CharacterAnimator;
  if (!rider || !animator) return;
  animator->SetFloat(Names::AnimIDSpeed, rider->Animator()->GetFloat(Names::AnimIDSpeed));
  animator->SetInteger(Names::AnimIDMoveState, rider->Animator()->GetInteger(Names::AnimIDMoveState));
  // Widens the straps with the chest, also when the rider chooses another build on the way.
  auto* spine = Object().Find(Tavi::Constant::CharacterBone::CharacterSpine);
  auto* costume = rider->Costume();
  // A body value of 0 keeps the normal size, and 50 gives a scale of 1.11 by 1 by 1.14.
  if (spine && costume)
    spine->SetLocalScale(Engine::Lerp(Vector3::One(), Vector3(1.22f, 1, 1.28f), float(costume->BodyValue()) / 100));
}

}  // namespace Game
