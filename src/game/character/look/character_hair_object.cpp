/*
 * Loads a hair model, hangs it on a character's body and binds its mesh to the body's bones, so
 * that it follows the skeleton. Both of its shader colours come from one hair colour.
 */
#include "game/character/look/character_hair_object.h"

#include "core/constant.h"
#include "core/renderer_ex.h"
#include "core/value_ex.h"
#include "engine/assets/assets.h"
#include "engine/scene_object.h"
#include "engine/template.h"
#include "engine/world/skinned_mesh.h"
#include "game/character/character_object_default.h"

namespace Game {

Engine::Observable<CharacterHairObject*> CharacterHairObject::Create(const CharacterAppearanceDesign& design,
                                                                     const Engine::Color& color,
                                                                     CharacterObjectDefault& parent) {
  // The colour is copied, but the character is held by reference and has to exist until the load
  // ends.
  return Engine::Assets::Load<Engine::Template>(design.GetPath()).Map([color, &parent](const auto& content) {
    auto& hair = content->Instantiate(parent.BodyAttachedRoot()).template Add<CharacterHairObject>();
    hair.original = content;
    // The mesh has to be found before SetColor is called, which does nothing without one.
    hair.renderer = hair.Object().template GetInTree<Engine::SkinnedMesh>();
    if (hair.renderer) Tavi::RendererEx::SetBones(*hair.renderer, *parent.BodyRootBone(), *parent.BodyRenderer());
    hair.SetColor(color);
    return &hair;
  });
}

void CharacterHairObject::SetColor(const Engine::Color& color) {
  using Property = Tavi::Constant::Shader::Property;
  if (!renderer) return;
  auto& material = renderer->WritableMaterial();
  // Hair with hue 200, saturation 40 and value 90 gets shadows with hue 161, saturation 72 and
  // value 40.
  material.SetColor(Property::CharacterHairColorMin,
                    Tavi::ValueEx::AddColorHSV(color, ColorOffsetMinH, ColorOffsetMinS, ColorOffsetMinV));
  material.SetColor(Property::CharacterHairColorMax, color);
}

}  // namespace Game
