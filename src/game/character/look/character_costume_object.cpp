/*
 * Creates pieces of clothing from loaded templates, attaches them to a body and applies their
 * effects on it. Create hands back a piece that knows its wearer, and Show then switches it on or
 * off. Each change of that state runs one of two hooks, which the kinds of clothing override to
 * cut, flatten or raise the body through the wearer's interface. The hooks of a kind must mirror
 * each other exactly, since the wearer only adds up what it is told.
 */
#include "game/character/look/character_costume_object.h"

#include "core/asset_catalog_manager.h"
#include "core/debugger.h"
#include "core/renderer_ex.h"
#include "engine/assets/assets.h"
#include "engine/scene_object.h"
#include "engine/template.h"
#include "engine/text_format.h"
#include "engine/world/skinned_mesh.h"

namespace Game {

using Engine::SceneObject, Engine::Vector3;
using Region = ICharacterCostumeObjectParent::BodyAlphaPropertyType;

// ---------- all costumes ----------

Engine::Observable<CharacterCostumeObject*> CharacterCostumeObject::Create(DesignPtr<CharacterCostumeDesign> design,
                                                                           SceneObject& parentTransform,
                                                                           ICharacterCostumeObjectParent* parentObject,
                                                                           SceneObject& rootBone,
                                                                           Engine::SkinnedMesh& bodyRenderer) {
  auto address = design->GetAssetPath();
  // A missing address is only logged, and the load is still attempted.
  if (!Tavi::AssetCatalogManager::Instance().IsExistsAddress(address))
    Tavi::Debugger::Error(Tavi::LogCategory::Default, Engine::Format("there is no costume at {0}", address));
  return Engine::Assets::Load<Engine::Template>(address).Map(
      [=, &parentTransform, &rootBone, &bodyRenderer](const auto& content) -> CharacterCostumeObject* {
        bool isRigged = CharacterCostumeDesign::IsRiggingCostume(design->Type);
        // A rigged piece hangs on the common root, since its mesh follows the skeleton. Any other
        // piece, such as a hat, hangs on one bone and moves with it.
        auto* bone = isRigged ? &parentTransform : rootBone.Find(CharacterCostumeDesign::GetParentName(design->Type));
        auto& object = content->Instantiate(bone);
        auto* piece = object.template Get<CharacterCostumeObject>();
        // A template without the component would leave a stray object on the body, so it is
        // destroyed. Callers must expect null.
        if (!piece) {
          object.Destroy();
          return nullptr;
        }
        // Clears the position and rotation stored in the template, so that the piece sits exactly
        // on its parent.
        object.SetLocalPosition({});
        object.SetLocalRotation({});
        piece->Design = design;
        piece->parentObject = parentObject;
        piece->original = content;
        // Binds the mesh to the wearer's bones in place of its own, or it wouldn't follow the
        // body's pose.
        if (piece->Renderer() && isRigged) Tavi::RendererEx::SetBones(*piece->Renderer(), rootBone, bodyRenderer);
        return piece;
      });
}

Engine::SkinnedMesh* CharacterCostumeObject::Renderer() const { return Object().GetInTree<Engine::SkinnedMesh>(); }

void CharacterCostumeObject::Show(bool value) {
  // Keeps the hooks in pairs. Without it, a second Show(true) would add the cuts of this piece
  // twice, and one Show(false) would take back only half.
  if (isShown == value) return;
  isShown = value;
  if (parentObject) value ? ExecuteWhenEquip() : ExecuteWhenUnequip();
  Object().SetActive(value);
}

void CharacterCostumeObject::TakeOff() {
  // Destroying the object alone would leave its cuts, chest count and shoe height on the wearer.
  Show(false);
  Object().Destroy();
}

void CharacterCostumeObject::EnableRenderers(bool enable) {
  if (auto* renderer = Renderer()) renderer->SetEnabled(enable);
}

void CharacterCostumeObject::SetBlendShape(float value) {
  // Shape 0 of a piece is its build. Pieces without blend shapes, such as rigid ones, are skipped.
  if (auto* renderer = Renderer(); renderer && renderer->BlendShapeCount()) renderer->SetBlendShapeWeight(0, value);
}

void CharacterCostumeObject::SetMaterialProperty(Engine::NameId property, float value) {
  if (auto* renderer = Renderer()) renderer->WritableMaterial().SetFloat(property, value);
}

// ---------- effects on the body ----------

void CharacterCostumeObjectPants::ExecuteWhenEquip() { Wearer().InscreaseBodyAlpha(Region::Waist, cutValue); }
void CharacterCostumeObjectPants::ExecuteWhenUnequip() { Wearer().DecreaseBodyAlpha(Region::Waist, cutValue); }

void CharacterCostumeObjectShirts::ExecuteWhenEquip() {
  Wearer().SetChestMorph(IsChestMorph);
  Wearer().InscreaseBodyAlpha(Region::Shoulder, shoulderCutValue);
  Wearer().InscreaseBodyAlpha(Region::Elbow, elbowCutValue);
}
void CharacterCostumeObjectShirts::ExecuteWhenUnequip() {
  // The negation takes back the count from equipping: +1 then -1 if the shirt flattens the chest,
  // -1 then +1 if not. IsChestMorph and the cut values must therefore not change while the piece
  // is worn.
  Wearer().SetChestMorph(!IsChestMorph);
  Wearer().DecreaseBodyAlpha(Region::Shoulder, shoulderCutValue);
  Wearer().DecreaseBodyAlpha(Region::Elbow, elbowCutValue);
}

void CharacterCostumeObjectOnepiece::ExecuteWhenEquip() {
  // A one-piece acts as a shirt that also cuts the waist.
  CharacterCostumeObjectShirts::ExecuteWhenEquip();
  Wearer().InscreaseBodyAlpha(Region::Waist, waistCutValue);
}
void CharacterCostumeObjectOnepiece::ExecuteWhenUnequip() {
  CharacterCostumeObjectShirts::ExecuteWhenUnequip();
  Wearer().DecreaseBodyAlpha(Region::Waist, waistCutValue);
}

// The foot rests at 1, so a `cutValue` of 1 leaves it as it is when bare, and a lower one reduces
// it.
void CharacterCostumeObjectSocks::ExecuteWhenEquip() { Wearer().InscreaseBodyAlpha(Region::Foot, cutValue); }
void CharacterCostumeObjectSocks::ExecuteWhenUnequip() { Wearer().DecreaseBodyAlpha(Region::Foot, cutValue); }

void CharacterCostumeObjectGlove::ExecuteWhenEquip() {
  // A glove that leaves the hand visible adds 0, so the hand keeps its resting value.
  Wearer().InscreaseBodyAlpha(Region::Hand, IsHandVisible ? 0 : 1);
}
void CharacterCostumeObjectGlove::ExecuteWhenUnequip() {
  Wearer().DecreaseBodyAlpha(Region::Hand, IsHandVisible ? 0 : 1);
}

Vector3 CharacterCostumeObjectShoes::AngleOffset() const {
  // High heels add 25 on the third axis and later -25. The sum is then exactly zero, which ends
  // the tilting of the ankles.
  return heelType == HeelType::HighHeel ? Vector3(0, 0, 25) : Vector3();
}
void CharacterCostumeObjectShoes::ExecuteWhenEquip() { Wearer().AddShoesOffset(height, AngleOffset()); }
void CharacterCostumeObjectShoes::ExecuteWhenUnequip() { Wearer().AddShoesOffset(-height, -AngleOffset()); }

}  // namespace Game
