#include "character/character_object_default.h"

#include "core/constant.h"
#include "engine/scene_object.h"

namespace Game {

void CharacterObjectDefault::OnCreate() {
  CharacterObjectBase::OnCreate();
  action = Object().GetOrAdd<CharacterAction>();
}

void CharacterObjectDefault::Init(std::shared_ptr<UserModel> newModel, AnimatorType animatorType, int previewType) {
  CharacterObjectBase::Init(std::move(newModel), animatorType, previewType);
  if (previewType & Preview) Object().SetLayerOfTree(Tavi::Constant::Layer::Preview());
}

void CharacterObjectDefault::SetActiveBody(bool active) {
  bodyInactiveReferenceCount += active ? -1 : 1;
  if (body) body->SetActive(bodyInactiveReferenceCount <= 0);
}

void CharacterObjectDefault::IncreaseGroundPivotHeightOffset(float value) {
  groundPivotHeightOffset += value;
  if (!groundPivot) return;
  auto place = groundPivot->LocalPosition();
  place.y = groundPivotHeightOffset;
  groundPivot->SetLocalPosition(place);
}

}  // namespace Game
