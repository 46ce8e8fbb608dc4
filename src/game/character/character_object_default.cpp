/*
 * Ties together the parts of a person's body: renderer, bones, looks, clothes, face and animator.
 * OnCreate finds the components and Init hands them the model, so Init relies on OnCreate having
 * run. Later calls are passed on to whichever of the looks and clothes exist. The pose loader and
 * the camera check both hide the body through one shared counter, so neither can show it while the
 * other still wants it hidden.
 */
#include "game/character/character_object_default.h"

#include <algorithm>
#include <utility>

#include "core/asset_catalog_manager.h"
#include "core/constant.h"
#include "core/transform_ex.h"
#include "engine/animation/animator.h"
#include "engine/camera.h"
#include "engine/clock.h"
#include "engine/scene_object.h"
#include "engine/world/mesh_renderer.h"
#include "engine/world/skinned_mesh.h"
#include "game/character/character_movement_default.h"
#include "game/character/look/character_appearance.h"
#include "game/character/look/character_costume.h"
#include "game/character/look/character_face_animator.h"
#include "game/character/look/face_from_animation.h"
#include "game/character/user_name_object.h"
#include "game/character/vehicles/vehicle_object_base.h"
#include "game/data/design/design_manager.h"
#include "game/data/model/user_model.h"

namespace Game {

using Property = Tavi::Constant::Shader::Property;

// The animator and the action are added if absent, while looks, clothes and face may stay null and
// are tested before use.
void CharacterObjectDefault::OnCreate() {
  CharacterObjectBase::OnCreate();
  animator = Object().GetInTree<Engine::Animator>();
  if (!animator) animator = Object().Add<Engine::Animator>();
  action = Object().GetOrAdd<CharacterAction>();
  appearance = Object().Get<CharacterAppearance>();
  costume = Object().Get<CharacterCostume>();
  faceAnimator = Object().Get<CharacterFaceAnimator>();
  if (bodyRenderer && bodyRootBone) bodyRenderer->SetBones(*bodyRootBone);
  if (bodyRootBone) head = bodyRootBone->Find("Bip001 Head");
  auto* walks = dynamic_cast<CharacterMovementDefault*>(GetMovement());
  if (!costume || !walks) return;
  // The collider and the pivot follow the shoes: an offset of 0.1 puts the collider at -0.1 and
  // the pivot 0.1 lower. The callback holds plain pointers, so AddTo ends it together with this
  // component.
  costume->ChangedShoesOffset.Observe()
      .Subscribe([this, walks] {
        walks->SetColliderOffset({0, -costume->ShoesHeightOffset(), 0});
        UpdateGroundPivotHeight();
      })
      .AddTo(this);
}

void CharacterObjectDefault::Init(std::shared_ptr<UserModel> newModel, AnimatorType animatorType, int previewType) {
  CharacterObjectBase::Init(std::move(newModel), animatorType, previewType);
  // The type is a set of flags, so 3, which is `Preview` with `RestoreAfterUnequip`, passes this
  // test too.
  if (previewType & Preview) Object().SetLayerOfTree(Tavi::Constant::Layer::Preview());
  if (appearance) appearance->Init(*this, model, previewType);
  if (faceAnimator) {
    faceAnimator->Init(*this);
    animator->Object().GetOrAdd<FaceFromAnimation>().Init(model, appearance->Face, bodyRenderer);
  }
  if (costume) costume->Init(*this, model, previewType);
  animator->SetController(DesignManager::GetPlayerAnimatorController(animatorType));
  if (animatorType == AnimatorType::PreviewContents) LoadContentsPose();
}

void CharacterObjectDefault::LoadContentsPose() {
  auto [contents, position] = model->ContentsStorageModel->Current();
  auto path = TypeDesign::GetContentsPositionPreviewAnimationPath(contents, position, false);
  if (!Tavi::AssetCatalogManager::Instance().IsExistsAddress(path)) return;
  // Ending a load that still runs also runs its Finally, which takes back its own hide before the
  // next one is counted.
  contentsPose.Dispose();
  // Must come before the load. If the clip were there at once, the show would come first and be
  // dropped at zero, and the hide after it would leave the count at 1 for good.
  SetActiveBody(false);
  contentsPose = Engine::Assets::Load<Engine::AnimationClip>(path)
                     .Finally([shown = Engine::Ref(*this)] {
                       if (shown) shown->SetActiveBody(true);
                     })
                     .Subscribe([this](const auto& clip) { animator->Override("Idle", clip); });
}

void CharacterObjectDefault::SetActiveBody(bool active) {
  // With a pose loading and the camera near, the count is 2. When one of them ends it is 1 and the
  // body stays hidden. A surplus show at 0 is dropped, not saved up for a later hide.
  bodyInactiveReferenceCount = std::max(bodyInactiveReferenceCount + (active ? -1 : 1), 0);
  for (auto* part : {bodyRenderer ? &bodyRenderer->Object() : nullptr, bodyRootBone.Get(), bodyAttachedRoot.Get()})
    if (part) part->SetActive(bodyInactiveReferenceCount == 0);
}

// Hides the body when the camera is very near, because somebody stands in front of it, or because the player has a wall
// behind them. The head would cover the screen, or be seen from inside.
void CharacterObjectDefault::OnLateUpdate() {
  constexpr float nearest = 0.85f, aboveNeck = 0.2f;
  auto* camera = Engine::Camera::Main();
  if (!camera || !head) return;
  auto middle = head->Position() + Engine::Vector3(0, aboveNeck, 0);
  bool isNear = Engine::Distance(camera->Object().Position(), middle) < nearest;
  // Calls SetActiveBody just when the answer changes. A call in each frame would push the count
  // up, and one show could no longer undo it.
  if (isNear != std::exchange(isTooNear, isNear)) SetActiveBody(!isNear);
}

// Offsets add up, so a caller takes its own back by passing the negative value.
void CharacterObjectDefault::IncreaseGroundPivotHeightOffset(float value) {
  groundPivotHeightOffset += value;
  UpdateGroundPivotHeight();
}

// Works from the totals instead of moving the pivot by a difference, so repeated calls do no harm.
// An offset of 0.5 with shoes of 0.1 gives 0.4.
void CharacterObjectDefault::UpdateGroundPivotHeight() {
  float shoes = costume ? costume->ShoesHeightOffset() : 0;
  if (groundPivot) Tavi::TransformEx::SetLocalPositionY(*groundPivot, groundPivotHeightOffset - shoes);
}

// Not counted, unlike SetActiveBody: the last call wins.
void CharacterObjectDefault::SetupEnableRenderers(bool enable) {
  if (costume) costume->EnableRenderers(enable);
  if (appearance) appearance->EnableRenderers(enable);
  for (auto* vehicle : Object().GetAllInTree<VehicleObjectBase>())
    for (auto* renderer : vehicle->Object().GetAllInTree<Engine::MeshRenderer>()) renderer->SetEnabled(enable);
  if (auto* name = Object().GetInTree<UserNameObjectBase>(true)) name->ActivateUserName(enable);
}

void CharacterObjectDefault::SetMaterialProperty(Engine::NameId property, float value) {
  if (appearance) appearance->SetMaterialProperty(property, value);
  if (costume) costume->SetMaterialProperty(property, value);
}

// The property runs the other way round: 0 turns the gray on, 1 turns it off.
void CharacterObjectDefault::Grayscale(bool enable) { SetMaterialProperty(Property::Grayscale, enable ? 0 : 1); }

void CharacterObjectDefault::BlinkOnce() {
  SetMaterialProperty(Property::OneBlinkTime, float(Engine::Clock::Current().Time()));
}

}  // namespace Game
