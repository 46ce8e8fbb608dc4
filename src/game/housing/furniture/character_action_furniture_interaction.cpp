/*
 * Plays a character's use of a piece of furniture, timed by the lengths of its clips. Execute
 * finds the piece and loads the clips, Begin schedules movement, height, props and animation from
 * them, and Exit takes all of that back. Each step subtracts the time already elapsed, so an
 * action can be joined midway. Only this phone's player is moved and loses the controls; for other
 * characters just the animation, the height and the props run.
 */
#include "game/housing/furniture/character_action_furniture_interaction.h"

#include <algorithm>

#include "core/constant.h"
#include "engine/assets/assets.h"
#include "engine/random.h"
#include "engine/tween.h"
#include "game/character/character_controller_base.h"
#include "game/character/character_movement_default.h"
#include "game/character/character_object_default.h"
#include "game/housing/furniture/character_action_object_furniture.h"
#include "game/housing/furniture/furniture_editing_manager.h"
#include "game/housing/furniture/furniture_object.h"

namespace Game {

using Engine::AnimationClip;
using Engine::Observable;
using Engine::SceneObject;
using Engine::Unit;
using Engine::Vector3;
using Names = Tavi::Constant::CharacterAnimator;

// Indexed by AnimationClipType, so the order here must match that enum.
static const char* const slots[] = {"Furniture_Enter",        "Furniture_Start",       "Furniture_Playing",
                                    "Furniture_End",          "Furniture_Exit",        "Furniture_SpecialIdle0",
                                    "Furniture_SpecialIdle1", "Furniture_SpecialIdle2"};

CharacterActionFurnitureInteraction::~CharacterActionFurnitureInteraction() {
  // An infinite elapsed time is past the delay, so the prop goes back at once instead of waiting
  // on a timer. After Exit the list is empty, and nothing happens here.
  for (auto& prop : attachObjects)
    if (prop) prop->Detach(INFINITY);
}

// ---------- getting on ----------

void CharacterActionFurnitureInteraction::Execute(float, float elapsed, SceneObject* target) {
  auto* storage = FurnitureEditingManager::Instance().furnitureObjectStorage();
  auto* piece = storage ? storage->TryGetFurniture(id) : nullptr;
  auto* point = piece ? piece->Object().GetInTree<CharacterActionObjectFurniture>() : nullptr;
  if (!point) return;
  // The piece may disappear while its clips load, so the point is held weakly and checked again
  // before use.
  auto begin = [=, this, point = Engine::Ref(*point), target = Engine::Ref<SceneObject>(target)] {
    if (point) Begin(*point, elapsed, target);
  };
  disposables.Own(LoadCharacterAnimation(*point, piece->Design()).Subscribe(begin));
}

Observable<Unit> CharacterActionFurnitureInteraction::LoadCharacterAnimation(
    const CharacterActionObjectFurniture& point, const FurnitureDesign& design) {
  std::vector<std::string> keys{design.GetEnterAnimationPath(), point.startAnimation, point.idleAnimation,
                                point.endAnimation, design.GetExitAnimationPath()};
  keys.insert(keys.end(), point.IdleClampAnimations.begin(), point.IdleClampAnimations.end());
  // Makes exactly one key per clip type, because the results are copied into an array of that
  // size. With two special idles there are seven keys, and an empty one is added; a fourth special
  // idle would be cut off.
  keys.resize(Max);
  using Clip = std::shared_ptr<const AnimationClip>;
  std::vector<Observable<Clip>> loads;
  for (auto& key : keys)
    loads.push_back(key.empty() ? Observable<Clip>::Return({}) : Engine::Assets::Load<AnimationClip>(key));
  // The results keep the order of the keys, so a position in the list is also the clip type. An
  // empty key gives a null clip.
  return Engine::WhenAll(loads).Map([this](const std::vector<Clip>& loaded) {
    std::ranges::copy(loaded, clips.begin());
    for (int type = Enter; type < Max; ++type) Animator().Override(slots[type], clips[std::size_t(type)]);
    return Unit();
  });
}

void CharacterActionFurnitureInteraction::Begin(const CharacterActionObjectFurniture& point, float elapsed,
                                                const Engine::Ref<SceneObject>& target) {
  // With an Enter clip of 1 s and a Start clip of 0.5 s, these are 1 and 1.5. At 1.2 s elapsed,
  // the furniture's tween starts 0.2 s in, and the props follow in 0.3 s.
  float enter = LengthOf(Enter, Enter), untilPlaying = LengthOf(Enter, Start);
  isLoop = point.isLoopAnimation;
  if (IsOwn()) {
    // Exit moves the character and returns the controls only if this is set. An action that ends
    // before its clips have loaded therefore leaves the character where they are.
    isHeld = true;
    Movement().Controller()->UseInput(UseInputType::NoUpdate);
    Movement().ChangeLayerGhost();
    if (target) MoveCharacter(target->Position(), target->Rotation().Euler().y, enter - elapsed);
  }
  AnimateHeightOffset(point.HeightOffset, enter, elapsed);

  auto& piece = *point.Object().GetInParents<FurnitureObject>();
  auto isGone = [piece = Engine::Ref(piece)] { return !piece; };
  // Looks five times a second whether the piece still exists, and asks just once.
  disposables.Own(Engine::Every(0.2).Filter(isGone).First().Subscribe([this] { AskToEnd(); }));
  furnitureAnimation = piece.Object().Get<FurnitureActionTween>();
  attachObjects.clear();
  for (auto* prop : piece.Object().GetAllInTree<FurnitureAttachObject>()) attachObjects.emplace_back(prop);
  disposables.Must(enter - elapsed, [=, this] {
    if (furnitureAnimation) furnitureAnimation->Play(std::max(elapsed - enter, 0.f));
  });
  disposables.Must(untilPlaying - elapsed, [=, this] {
    for (auto& prop : attachObjects)
      if (prop) prop->Attach(Parent().Object(), std::max(elapsed - untilPlaying, 0.f));
  });

  PlaySpecialIdles(int(point.IdleClampAnimations.size()), untilPlaying);
  Animator().SetTrigger(Names::Action);
  Animator().SetInteger(Names::ActionType, int(type));
  Animator().SetInteger(Names::ActionTargetId, 0);
  Animator().SetBool(Names::ClampAnimation, !isLoop);
  // A looping action runs through Enter and Start, which leaves the animator on the step after
  // them, Playing. Otherwise Playing is part of the tween, whose end then ends the action.
  AnimateAction(elapsed, Enter, isLoop ? Start : Playing);
}

// ---------- clips, one after the other ----------

float CharacterActionFurnitureInteraction::LengthOf(int from, int to) const {
  // Both ends count, and a slot without a clip adds nothing.
  float sum = 0;
  for (int type = from; type <= to; ++type)
    if (auto& clip = clips[std::size_t(type)]) sum += clip->length;
  return sum;
}

void CharacterActionFurnitureInteraction::AnimateAction(float elapsed, int from, int to) {
  float length = LengthOf(from, to);
  auto show = [=, this](float share) { ShowStep(share * length, from, to); };
  disposables.Own(Engine::Tween(length, Engine::EasingType::Linear, elapsed).Subscribe(show, nullptr, [this] {
    if (!isLoop) AskToEnd();
  }));
}

// Shows the clip that is due at `time`, at the right moment of it. When all are over, the step is one past the last.
void CharacterActionFurnitureInteraction::ShowStep(float time, int from, int to) {
  int step = from;
  float length = LengthOf(step, step);
  // With clips of 1, 0.5 and 2 s from Enter on, a time of 1.7 gives the step Playing with 0.2 s
  // left, a motion time of 0.1. A missing clip has length 0 and is passed over, which also keeps
  // the division below from having a zero divisor.
  while (step <= to && time >= length) {
    time -= length;
    ++step;
    length = LengthOf(step, step);
  }
  Animator().SetInteger(Names::ActionStep, step);
  if (step <= to) Animator().SetFloat(Names::ActionMotionTime, time / length);
}

void CharacterActionFurnitureInteraction::AskToEnd() {
  // The tween of the exit clips can also end up here. By then another action may be current, and
  // that one must not be ended.
  if (IsOwn() && Parent().Action().CurrentAction().Value() == type) Parent().Action().AskToEnd();
}

// Plays a special clip now and then, but only after the usual one has been played through.
void CharacterActionFurnitureInteraction::PlaySpecialIdles(int count, float delay) {
  constexpr float pause = 3;
  if (!count) return;
  auto play = [=, this, tracked = std::make_shared<float>(0)] {
    // Drops a trigger that the animator has not used since the last round, so that it can't fire
    // late.
    Animator().ResetTrigger(Names::SpecialIdleAction);
    Animator().SetInteger(Names::SpecialIdleActionType, Engine::Random::Current().Range(0, count));
    bool isUsual = Animator().CurrentClip() == clips[Playing] && !Animator().IsFading();
    float time = isUsual ? Animator().NormalizedTime() : 0;
    // Compares with the clip's time at the last roll. For a clip of 5 s, checked every 3 s, the
    // times are 0.6, 1.2, 1.8 and 2.4, so the second and the fourth check roll. While another clip
    // plays or fades, the count restarts from 0.
    if (isUsual && time - *tracked < 1) return;
    if (isUsual && Engine::Random::Current().Range(0, 3) == 0) Animator().SetTrigger(Names::SpecialIdleAction);
    *tracked = time;
  };
  disposables.Own(Engine::After(delay).FlatMap([] { return Engine::Every(pause); }).Subscribe(play));
}

// ---------- place and height ----------

void CharacterActionFurnitureInteraction::MoveCharacter(const Vector3& position, float yaw, float rest) {
  float before = Movement().Object().Rotation().Euler().y;
  float goal = before - yaw > 180 ? yaw + 360 : yaw;
  if (rest > 0) GlideTo(position, goal, rest);
  // Sets the exact place and yaw at the end, also when no time was left to glide.
  disposables.Must(rest, [=, this] {
    Movement().MoveSimpleByPosition(position);
    Movement().SetRotation(Engine::Quaternion::FromEuler({0, yaw, 0}));
  });
}

void CharacterActionFurnitureInteraction::AnimateHeightOffset(float height, float duration, float elapsed) {
  if (height == heightOffset) return;
  if (elapsed < duration)
    disposables.Own(Engine::Tween(duration, Engine::EasingType::Linear, elapsed)
                        .Subscribe([=, this, before = heightOffset](float share) {
                          SetHeightOffset(Engine::Lerp(before, height, share));
                        }));
  disposables.Must(duration - elapsed, [=, this] { SetHeightOffset(height); });
}

void CharacterActionFurnitureInteraction::SetHeightOffset(float height) {
  // The pivot takes only increases, so just the difference is passed on. Going from 0.2 to 0.5
  // adds 0.3, and a later return to 0 takes off the whole 0.5.
  Parent().IncreaseGroundPivotHeightOffset(height - std::exchange(heightOffset, height));
}

// ---------- getting off ----------

void CharacterActionFurnitureInteraction::Exit(float duration, float elapsed) {
  float length = LengthOf(End, LeaveClip);
  if (std::exchange(isHeld, false)) {
    auto& back = FurnitureEditingManager::Instance().CachedPosition;
    MoveCharacter(back, Movement().Object().Rotation().Euler().y, length - elapsed);
    // Layer and controls come back together with the end of the move, so that the player can't
    // walk off during the exit clips.
    disposables.Must(length - elapsed, [this] {
      Movement().RecoverLayer();
      Movement().Controller()->UseInput(UseInputType::Yes);
    });
  }
  AnimateHeightOffset(0, duration, elapsed);
  Animator().SetInteger(Names::ActionType, int(Type::None));
  if (length > elapsed) {
    AnimateAction(elapsed, End, LeaveClip);
    // Brings the step past LeaveClip even if the tween is cut short. Without exit clips, or when
    // their time is over, the idle trigger below does the job.
    disposables.Must(length - elapsed, [=, this] { ShowStep(length, End, LeaveClip); });
  } else {
    Animator().SetTrigger(Names::Idle);
  }
  if (furnitureAnimation) furnitureAnimation->PlayBack(elapsed);
  for (auto& prop : attachObjects)
    if (prop) prop->Detach(elapsed);
  // Props may still be waiting for their delay. Left in the list, they would be detached at once
  // by the destructor.
  attachObjects.clear();
}

}  // namespace Game
