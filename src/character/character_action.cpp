/*
 * Carries out what an action does to a character: input, layer, the glide to a seat and the height
 * of the pivot. Requests meet in Action, which ends pending work, sits the character down or
 * stands it up by comparing the new type with the old, and then publishes the id and type. Input,
 * layer and glide concern only the player's own character; the pivot moves for others too.
 */
#include "character/character_action.h"

#include <algorithm>

#include "character/character_controller_player.h"
#include "character/character_movement_default.h"
#include "character/character_object_default.h"
#include "engine/timers.h"
#include "engine/tween.h"

namespace Game {

using Engine::Vector3;
using Type = CharacterAction::Type;

static constexpr float SeatHeight = -0.49f, ServerDelaySec = 0.1f, LongAgo = 100'000;

static bool IsSeat(Type type) { return type == Type::Sit || type == Type::SitBeautyShop; }

float CharacterAction::GetEnterDurationTimeSec(Type type) {
  return IsSeat(type) || type == Type::PictureDrawing ? 0.5f : 0;
}
float CharacterAction::GetExitDurationTimeSec(Type type) {
  return IsSeat(type) || type == Type::PictureDrawing ? 1 : 0;
}
float CharacterAction::GetNameHeightOffset(Type type) { return IsSeat(type) ? SeatHeight : 0; }

void CharacterAction::OnCreate() { parent = Object().GetInParents<CharacterObjectDefault>(); }

bool CharacterAction::IsOwn() const {
  // Without a controller a character counts as somebody else's.
  auto* controller = parent->GetMovement()->Controller();
  return controller && controller->IsPlayer();
}

void CharacterAction::Later(float seconds, std::function<void()> action) {
  if (seconds <= 0) return action();
  // Finally runs the step when the time is up and also when pending is cleared, so it happens in
  // either case.
  pending.Own(Engine::After(seconds).Finally(std::move(action)).Subscribe());
}

void CharacterAction::Action(Type type, float elapsedTimeSec, Engine::SceneObject* target, std::int64_t id) {
  // Comes before anything else: a pivot still waiting to sink does so now, by -0.49, and StandUp's
  // +0.49 then brings the sum back to 0.
  pending.Clear();
  auto before = currentAction.Value();
  if (IsSeat(type)) SitDown(GetEnterDurationTimeSec(type), elapsedTimeSec, target);
  if (type == Type::None && IsSeat(before)) StandUp(GetExitDurationTimeSec(before));
  // Set before the action, so that those who are told of the new action already find its id.
  currentId = id;
  currentAction.Set(type);
}

void CharacterAction::ActionFromServer(Type type, float elapsedTimeSec, std::int64_t id) {
  if (elapsedTimeSec > 0) return Action(type, elapsedTimeSec, nullptr, id);
  // Subscribe, not Finally: if another action clears pending within the 0.1 seconds, this one is
  // dropped instead of being hurried.
  pending.Own(Engine::After(ServerDelaySec).Subscribe([=, this] { Action(type, 0, nullptr, id); }));
}

void CharacterAction::ActionWhenClosedSocket() {
  if (IsSeat(currentAction.Value())) Action(Type::None, LongAgo, nullptr, 0);
}

// ---------- seats ----------

void CharacterAction::SitDown(float duration, float elapsed, Engine::SceneObject* seat) {
  auto& movement = *parent->GetMovement<CharacterMovementDefault>();
  if (IsOwn()) {
    movement.Controller()->UseInput(UseInputType::NoUpdate);
    movement.ChangeLayerGhost();
    // There is no seat to go to for actions from the server; the character then sits where it is.
    if (seat) {
      auto from = movement.Object().Position(), to = seat->Position();
      float yaw = movement.Object().Rotation().Euler().y, target = seat->Rotation().Euler().y;
      pending.Own(Engine::Tween(duration).Subscribe([=, &movement](float rate) {
        movement.MoveSimpleByPosition(Engine::Lerp(from, to, rate));
        movement.SetRotation(Engine::Quaternion::FromEuler({0, Engine::Lerp(yaw, target, rate), 0}));
      }));
    }
  }
  // With 0.2 of 0.5 seconds gone the pivot sinks in 0.3; with 3 seconds gone the rest is negative
  // and it sinks at once.
  Later(duration - elapsed, [this] { parent->IncreaseGroundPivotHeightOffset(SeatHeight); });
}

void CharacterAction::StandUp(float duration) {
  if (IsOwn()) {
    auto& movement = *parent->GetMovement<CharacterMovementDefault>();
    movement.RecoverLayer();
    // The player can't walk until the exit time, 1 second for a seat, is over; the pivot below
    // rises at once.
    Later(duration, [&movement] { movement.Controller()->UseInput(UseInputType::Yes); });
  }
  parent->IncreaseGroundPivotHeightOffset(-SeatHeight);
}

}  // namespace Game
