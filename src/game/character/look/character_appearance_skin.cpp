/*
 * Colours the skin of a body by giving its materials a light colour and a shadow colour derived
 * from it.
 */
#include "game/character/look/character_appearance_skin.h"

#include "core/constant.h"
#include "core/value_ex.h"
#include "engine/world/skinned_mesh.h"

namespace Game {

CharacterAppearanceSkin::CharacterAppearanceSkin(Engine::SkinnedMesh* renderer) : renderer(renderer) {}

void CharacterAppearanceSkin::SetColor(const Engine::Color& color) {
  using Property = Tavi::Constant::Shader::Property;
  if (!renderer) return;
  // For hue 50, saturation 30 and value 90, the offsets give a shadow of 11, 70 and 80.
  auto shadow = Tavi::ValueEx::AddColorHSV(color, ColorOffsetMinH, ColorOffsetMinS, ColorOffsetMinV);
  // Body and face are separate materials and need the same colours, or a seam would show.
  for (auto slot : {PlayerBody, PlayerFace}) {
    auto& material = renderer->WritableMaterial(slot);
    material.SetColor(Property::CharacterSkinColorMin, shadow);
    material.SetColor(Property::CharacterSkinColorMax, color);
  }
}

}  // namespace Game
