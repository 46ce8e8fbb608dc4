#include "character/character_object_default.h"

#include "character/character_movement_base.h"
#include "character/figure.h"
#include "core/constant.h"
#include "core/value_ex.h"
#include "data/model/user_model.h"
#include "engine/scene_object.h"

namespace Game {

// Everybody has clothes in colours of their own.
static FigureColors ColorsOf(const UserModel& user) {
  static constexpr int tops[] = {0xFF7A59, 0x2F6BFF, 0x2FB28A, 0xFFC845, 0x8A5BC2, 0xE0507A, 0x35A7C8};
  static constexpr int bottoms[] = {0x2F4170, 0x4A4A55, 0x6B4F3A, 0x33584E};
  FigureColors colors;
  colors.hair = Engine::Color::FromHex(0x5A3B28);
  colors.skin = Engine::Color::FromHex(0xF4C9A4);
  for (auto& look : user.AppearanceEquipModel.Get()) {
    if (look->Design->Type == TypeDesign::AppearanceType::Hair) colors.hair = look->Color;
    if (look->Design->Type == TypeDesign::AppearanceType::Skin) colors.skin = look->Color;
  }
  colors.top = Engine::Color::FromHex(tops[std::size_t(user.UserIdx) % std::size(tops)]);
  colors.bottoms = Engine::Color::FromHex(bottoms[std::size_t(user.UserIdx) % std::size(bottoms)]);
  colors.shoes = Engine::Color::FromHex(0xFFFFFF);
  return colors;
}

void CharacterObjectDefault::OnCreate() {
  CharacterObjectBase::OnCreate();
  action = Object().GetOrAdd<CharacterAction>();
  figure = Object().GetInTree<Figure>();
}

void CharacterObjectDefault::Init(std::shared_ptr<UserModel> newModel, AnimatorType animatorType, int previewType) {
  CharacterObjectBase::Init(std::move(newModel), animatorType, previewType);
  if (previewType & Preview) Object().SetLayerOfTree(Tavi::Constant::Layer::Preview());
  if (figure) figure->SetColors(ColorsOf(*model));
}

void CharacterObjectDefault::OnLateUpdate() {
  if (!figure || !GetMovement()) return;
  auto doing = action->CurrentAction().Value();
  bool sits = doing == CharacterAction::Type::Sit || doing == CharacterAction::Type::SitBeautyShop;
  figure->SetPose(sits ? FigurePosture::Sit : FigurePosture::Stand);
  figure->SetSpeed(Tavi::ValueEx::SetZeroY(GetMovement()->Velocity).Length());
  figure->SetState(GetMovement()->CurrentMoveState());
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
