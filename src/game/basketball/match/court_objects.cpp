/*
 * Shows and places what surrounds the players: goal effects, points for bots to run to, markers,
 * position icons and names. Scene objects that are set as fields may be missing, so they are
 * tested before use. A marker runs on two separate clocks: a subscription hides its icon after a
 * second, while the countdown ring is redrawn in each late update until its own timer expires.
 * Icons and names take their height from the character's bones in late updates.
 */
#include "game/basketball/match/court_objects.h"

#include <algorithm>
#include <cmath>

#include "core/camera_components.h"
#include "core/constant.h"
#include "core/value_ex.h"
#include "engine/assets/assets.h"
#include "engine/camera.h"
#include "engine/canvas/image.h"
#include "engine/random.h"
#include "engine/timers.h"
#include "engine/world/sprite_renderer.h"
#include "game/basketball/ball/ball_state_machine.h"
#include "game/basketball/basketball_character_state_machine.h"
#include "game/character/character_object_default.h"
#include "game/data/model/contents_models.h"
#include "game/data/model/user_model.h"

namespace Game {

using Engine::Quaternion, Engine::Vector3;

static void SetActive(const Engine::Ref<Engine::SceneObject>& object, bool active) {
  if (object) object->SetActive(active);
}

// ---------- the goal post ----------

void BasketBallGoalPost::OnCreate() {
  for (auto& effect : effects) SetActive(effect.Object, false);
}

void BasketBallGoalPost::PlayGoalEffect(BasketBallGoalEffect goalEffect) {
  // The last basket's effects go off first. After that, every entry of the wanted kind is shown,
  // not just the first.
  OnCreate();
  for (auto& effect : effects)
    if (effect.GoalEffect == goalEffect) SetActive(effect.Object, true);
}

// ---------- places ----------

Vector3 BasketBallPosition::GetPosition(float radius) const {
  float angle = Engine::Random::Current().Range(0.f, 360.f);
  // Turning a sideways offset about the vertical axis gives a point exactly on the circle, at the
  // height of the place, not somewhere inside it.
  return Object().Position() + Quaternion::FromEuler(0, angle, 0) * Vector3{radius, 0, 0};
}

// ---------- the marker ----------

void BasketBallMarker::OnCreate() {
  for (auto& part : {playerMarker, myTeamMarker, ballOwnerIcon}) SetActive(part, false);
  HideIcons();
  if (timerRenderer) timerRenderer->Object().SetActive(false);
}

void BasketBallMarker::HideIcons() {
  hideBallOwnerIcon = false;
  for (auto& icon : icons) SetActive(icon.Object, false);
}

void BasketBallMarker::Set(BasketBallCharacterStateMachine& newCharacter, BasketBallCharacterStateMachine& player) {
  bool isPlayer = &newCharacter == &player;
  SetActive(playerMarker, isPlayer);
  SetActive(myTeamMarker, !isPlayer && newCharacter.IsMyTeam(player));
  character = newCharacter;
}

void BasketBallMarker::OnLateUpdate() {
  constexpr float aboveHead = 0.9f;
  ShowTimerRing();
  if (!character) return;
  SetActive(ballOwnerIcon, !hideBallOwnerIcon && character->WorldInfo->Ball->IsOwned(*character));
  // Only the height comes from the head bone, so a leaning head doesn't swing the icons sideways.
  if (iconPivot && character->BoneHead())
    iconPivot->SetPosition(Tavi::ValueEx::SetY(iconPivot->Position(), character->BoneHead()->Position().y + aboveHead));
}

void BasketBallMarker::ShowIcon(IconType type) {
  constexpr float shown = 1;
  // Drops the pending hide of the previous icon. Otherwise, an icon shown 0.8 seconds after
  // another would vanish after only 0.2 seconds.
  disposablesIcon.Dispose();
  HideIcons();
  for (auto& icon : icons) {
    if (icon.Type != type || !icon.Object) continue;
    icon.Object->SetActive(true);
    hideBallOwnerIcon = true;
    disposablesIcon = Engine::After(shown).Subscribe([this] { HideIcons(); });
    break;
  }
  // Runs even if no icon of this type was found. A type without a lasting effect thereby hides a
  // ring that is still counting.
  StartTimerRing(type);
}

static float RingSeconds(BasketBallMarker::IconType type) {
  auto design = DesignManager::GetBasketBallDesign();
  using enum BasketBallMarker::IconType;
  return type == PostupKnockdown ? design->BuffPostupTimeSec
         : type == AnkleBreak    ? design->BuffAnkleBreakTimeSec
         : type == NicePass      ? design->BuffNicePassTimeSec
                                 : 0;
}

void BasketBallMarker::StartTimerRing(IconType type) {
  float seconds = RingSeconds(type);
  // An effect of 3 seconds gives 3 / 6 = 0.5 for each picture. Without a renderer the step is 0,
  // which makes ShowTimerRing return before it would use one.
  timerStep = timerRenderer ? seconds / RingPictures : 0;
  timer.SetRemainingTimeSec(seconds);
  if (timerRenderer) timerRenderer->Object().SetActive(timerStep > 0);
  ShowTimerRing();
}

void BasketBallMarker::ShowTimerRing() {
  if (timerStep <= 0) return;
  // Rounding up keeps the last picture until the very end: at 0.5 seconds a picture, 1.2 seconds
  // left show picture 3. The minimum keeps a rounding error from asking for a seventh.
  if (!timer.IsExpired())
    return timerRenderer->Set(std::min(int(std::ceil(timer.RemainingSec() / timerStep)), RingPictures));
  // Marks the ring as hidden, so that later frames return at once.
  timerStep = 0;
  timerRenderer->Object().SetActive(false);
}

// ---------- position and name ----------

void BasketBallUserPositionIcon::OnUpdate() {
  auto* owner = Object().GetInParents<CharacterObjectBase>();
  auto* renderer = Object().GetInParents<Engine::SpriteRenderer>();
  if (!owner || !owner->Model() || !renderer) return;
  auto [contents, position] = owner->Model()->ContentsStorageModel->Current();
  // The server may send the position a moment after the character has appeared.
  if (position == TypeDesign::ContentsPosition::None) return;
  // Ends the updates before loading, or each frame until the sprite arrives would start another
  // load.
  SetEnabled(false);
  Engine::Assets::Load<Engine::Sprite>(TypeDesign::GetContentsPositionIconPath(contents, position))
      .Subscribe([renderer](const auto& sprite) { renderer->SetSprite(sprite); })
      .AddTo(this);
}

void UserNameObjectBasketBall::OnStart() {
  UserNameObjectBase::OnStart();
  auto* owner = Object().GetInParents<CharacterObjectBase>();
  if (!owner) return;
  using Bone = Tavi::Constant::CharacterBone;
  // Bones that this character lacks are left out, and the average height is taken over those
  // found.
  for (auto* name : {Bone::CharacterBip, Bone::CharacterCalfRight, Bone::CharacterCalfLeft})
    if (auto* bone = owner->Object().Find(name)) bones.emplace_back(bone);
}

void UserNameObjectBasketBall::OnLateUpdate() {
  auto* camera = Engine::Camera::Main();
  if (!camera || !pivot || bones.empty()) return;
  Vector3 here = Object().Position(), way = Tavi::ValueEx::SetZeroY(camera->Object().Position() - here);
  // The offset is meant relative to the camera, so it turns with the flat direction towards it.
  // With the camera straight overhead there is no such direction, and the offset is used as it is.
  Vector3 moved = way.Length() > 1e-4f ? Quaternion::LookRotation(way) * offset : offset;
  float height = 0;
  for (auto& bone : bones)
    if (bone) height += bone->Position().y / float(bones.size());
  // With `minY` at 0.5, a player on the floor whose bones and offset give 0.3 still has the name
  // at 0.5.
  pivot->SetPosition({here.x + moved.x, std::max(minY, offset.y + height), here.z + moved.z});
}

}  // namespace Game
