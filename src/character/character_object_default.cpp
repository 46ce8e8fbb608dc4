/*
 * Controls how a person looks: colours, animations, visibility, pivot height and shader effects.
 * OnCreate finds the parts that Init then uses, so it has to run first. Hiding the body and moving
 * the pivot are both kept as running totals, so each such call needs its counterpart later.
 */
#include "character/character_object_default.h"

#include <algorithm>

#include "character/figure.h"
#include "character/user_name_object.h"
#include "core/asset_catalog_manager.h"
#include "core/constant.h"
#include "data/design/design_manager.h"
#include "data/model/user_model.h"
#include "engine/animation/animator.h"
#include "engine/clock.h"
#include "engine/scene_object.h"
#include "engine/world/mesh_renderer.h"
#include "engine/world/skinned_mesh.h"

namespace Game {

using Property = Tavi::Constant::Shader::Property;

// Hair and skin as chosen, clothes in colours of their own.
static FigureColors ColorsOf(const UserModel& user) {
  // Colours from the user's index come first and remain for whatever the equipped looks below
  // don't replace.
  auto colors = FigureColors::Of(unsigned(user.UserIdx));
  for (auto& look : user.AppearanceEquipModel.Get()) {
    if (look->Design->Type == TypeDesign::AppearanceType::Hair) colors.hair = look->Color;
    if (look->Design->Type == TypeDesign::AppearanceType::Skin) colors.skin = look->Color;
  }
  return colors;
}

void CharacterObjectDefault::OnCreate() {
  CharacterObjectBase::OnCreate();
  animator = Object().GetInTree<Engine::Animator>();
  // Guarantees an animator, which Init uses unchecked; a figure may be missing, so Init asks for
  // it.
  if (!animator) animator = Object().Add<Engine::Animator>();
  action = Object().GetOrAdd<CharacterAction>();
  figure = Object().GetInTree<Figure>();
}

void CharacterObjectDefault::Init(std::shared_ptr<UserModel> newModel, AnimatorType animatorType, int previewType) {
  // The pointer is moved away here, so the lines below read `model` instead of `newModel`.
  CharacterObjectBase::Init(std::move(newModel), animatorType, previewType);
  // The type is a set of bits, of which only this one matters for the layer.
  if (previewType & Preview) Object().SetLayerOfTree(Tavi::Constant::Layer::Preview());
  if (figure) figure->SetColors(ColorsOf(*model));
  animator->SetController(DesignManager::GetPlayerAnimatorController(animatorType));
  if (animatorType == AnimatorType::PreviewContents) LoadContentsPose();
}

void CharacterObjectDefault::LoadContentsPose() {
  auto [contents, position] = model->ContentsStorageModel->Current();
  auto path = TypeDesign::GetContentsPositionPreviewAnimationPath(contents, position, false);
  // Leaves before the body is hidden, since without a clip nothing would show it again.
  if (!Tavi::AssetCatalogManager::Instance().IsExistsAddress(path)) return;
  // Ends an earlier load first: its Finally gives back the count it took, before this load takes
  // its own.
  contentsPose.Dispose();
  SetActiveBody(false);
  // The body stays hidden until the load ends, well or not, so nobody sees the ordinary pose
  // first. The load may outlive the character, hence the checked reference.
  contentsPose = Engine::Assets::Load<Engine::AnimationClip>(path)
                     .Finally([shown = Engine::Ref(*this)] {
                       if (shown) shown->SetActiveBody(true);
                     })
                     .Subscribe([this](const auto& clip) { animator->Override("Idle", clip); });
}

void CharacterObjectDefault::SetActiveBody(bool active) {
  // Hidden by two, the count is 2; the first to show leaves 1 and the body hidden, the second
  // leaves 0. One show too many stays at 0.
  bodyInactiveReferenceCount = std::max(bodyInactiveReferenceCount + (active ? -1 : 1), 0);
  for (auto* part : {bodyRenderer ? &bodyRenderer->Object() : nullptr, bodyRootBone.Get(), bodyAttachedRoot.Get()})
    if (part) part->SetActive(bodyInactiveReferenceCount == 0);
}

void CharacterObjectDefault::IncreaseGroundPivotHeightOffset(float value) {
  // Summed even without a pivot. The height is then set from the total, while x and z keep their
  // values.
  groundPivotHeightOffset += value;
  if (!groundPivot) return;
  auto place = groundPivot->LocalPosition();
  place.y = groundPivotHeightOffset;
  groundPivot->SetLocalPosition(place);
}

void CharacterObjectDefault::SetupEnableRenderers(bool enable) {
  for (auto* renderer : Object().GetAllInTree<Engine::MeshRenderer>()) renderer->SetEnabled(enable);
  if (auto* name = Object().GetInTree<UserNameObjectBase>(true)) name->ActivateUserName(enable);
}

void CharacterObjectDefault::SetMaterialProperty(Engine::NameId property, float value) {
  for (auto* part : {bodyRootBone.Get(), bodyAttachedRoot.Get()})
    if (part)
      for (auto* renderer : part->GetAllInTree<Engine::MeshRenderer>())
        renderer->WritableMaterial().SetFloat(property, value);
}

// The shader's value runs the other way: 0 is grey, 1 is full colour.
void CharacterObjectDefault::Grayscale(bool enable) { SetMaterialProperty(Property::Grayscale, enable ? 0 : 1); }

void CharacterObjectDefault::BlinkOnce() {
  // Writes the present time once; nothing here has to run each frame or switch the blink off.
  SetMaterialProperty(Property::OneBlinkTime, float(Engine::Clock::Current().Time()));
}

}  // namespace Game
