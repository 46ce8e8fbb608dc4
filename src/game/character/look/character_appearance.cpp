/*
 * Puts a user's build, nose, skin, face and hair on a character and keeps them in step with the
 * user's models. Init equips what is already chosen, then subscribes to changes, and both ways
 * lead to Equip. From there build and nose become blend shape weights, skin is a colour, hair is a
 * separately loaded object and the rest goes to the face textures. In a preview, items being tried
 * on take the same way, and the user's own choice returns when they are dropped. Hair and each
 * face part have a subscription of their own, where a newer load replaces the one before.
 */
#include "game/character/look/character_appearance.h"

#include "core/constant.h"
#include "engine/scene_object.h"
#include "engine/world/skinned_mesh.h"
#include "game/character/character_object_default.h"
#include "game/character/look/character_costume.h"
#include "game/character/look/character_hair_object.h"
#include "game/data/model/user_model.h"

namespace Game {

using AppearanceType = TypeDesign::AppearanceType;
using Engine::Color, Engine::Observable, Engine::Unit;

// Indices of the body's blend shapes. 1 is the chest, which some clothes flatten.
enum { BuildShape = 0, NoseShape = 2 };

// The skin and face helpers keep the renderer that the body has at this moment. Before Init they
// have none, and colours or textures sent to them have no effect.
void CharacterAppearance::Init(CharacterObjectDefault& newParent, std::shared_ptr<UserModel> model, int previewType) {
  parent = newParent;
  user = std::move(model);
  isPreview = previewType & CharacterObjectBase::Preview;
  skin = CharacterAppearanceSkin(parent->BodyRenderer());
  Face = CharacterAppearanceFace(parent->BodyRenderer());
  for (auto& item : user->AppearanceEquipModel.Get()) {
    if (item->Design->Type != AppearanceType::Hair) {
      Equip(*item->Design, item->Color);
      continue;
    }
    // Hides the body until its hair is loaded, so that nobody is seen bald.
    parent->SetActiveBody(false);
    loadingHair = CreateHair(*item->Design, item->Color)
                      .Finally([shown = parent] {
                        // The callback tests its own copy of the reference, because the character
                        // may be gone by the time it runs.
                        if (shown) shown->SetActiveBody(true);
                      })
                      .Subscribe();
  }
  ObserveEquipModel();
}

void CharacterAppearance::ObserveEquipModel() {
  user->AppearanceEquipModel.EquipChanged()
      .Subscribe([this](const AppearancePtr& item) { Equip(*item->Design, item->Color); })
      .AddTo(this);
  auto* tried = isPreview ? user->AppearanceEquipPreviewModel.get() : nullptr;
  if (!tried) return;
  using Preview = CharacterAppearancePreviewModel;
  tried->EquipChanged().Subscribe([this](const Preview& item) { Equip(*item.Design, item.Color); }).AddTo(this);
  // A new colour for an item being tried on needs no load, so it goes to ChangeColor instead of
  // Equip.
  tried->ColorChanged()
      .Subscribe([this](const Preview& item) { ChangeColor(item.Design->Type, item.Color); })
      .AddTo(this);
  // Puts the user's own item back. If they have none, only hair is removed, and its load is
  // dropped first, or it would put the hair on afterwards.
  auto showOwn = [this](AppearanceType type) {
    if (auto own = user->AppearanceEquipModel.Get(type)) return Equip(*own->Design, own->Color);
    if (type != AppearanceType::Hair) return;
    loadingHair.Dispose();
    if (hairObject) hairObject->Object().Destroy();
  };
  tried->UnequipChanged().Subscribe(showOwn).AddTo(this);
  tried->ClearChanged()
      .Subscribe([=, this] {
        // showOwn can assign to `loadingFace` during this loop. The key is already there, and
        // std::map keeps its iterators valid in any case.
        for (auto& [type, load] : loadingFace) {
          if (load.IsDisposed()) continue;
          load.Dispose();
          showOwn(type);  // the player may just have bought what was still loading
        }
      })
      .AddTo(this);
}

void CharacterAppearance::Equip(const CharacterAppearanceDesign& design, const Color& color) {
  auto* body = parent->BodyRenderer();
  switch (design.Type) {
    case AppearanceType::Body:
      if (body) body->SetBlendShapeWeight(BuildShape, float(design.Value));
      // Clothes have a build shape of their own and would keep the old width if they weren't told.
      if (auto* costume = parent->Costume()) costume->SetBodyMorph(design.Value);
      break;
    case AppearanceType::Nose:
      if (body) body->SetBlendShapeWeight(NoseShape, float(design.Value));
      break;
    case AppearanceType::Hair:
      loadingHair = CreateHair(design, color).Subscribe();
      break;
    case AppearanceType::Skin:
      skin.SetColor(color);
      break;
    default:
      // A type that isn't part of the face ends here too. The face finds no part for it, so
      // nothing is loaded or coloured.
      EquipFaceParts(design, color);
  }
}

Observable<Unit> CharacterAppearance::CreateHair(const CharacterAppearanceDesign& design, const Color& color) {
  return CharacterHairObject::Create(design, color, *parent).Map([this](CharacterHairObject* hair) {
    // The old hair goes only when the new one is ready, so there is no bald moment between the
    // two.
    if (hairObject) hairObject->Object().Destroy();
    hairObject = hair;
    if (isPreview) hair->Object().SetLayerOfTree(Tavi::Constant::Layer::Preview());
    // Values that were set before this hair existed, such as the cuts for a hat or a bag, reach it
    // here.
    ApplyMaterialProperty(hair->Renderer());
    return Unit();
  });
}

void CharacterAppearance::EquipFaceParts(const CharacterAppearanceDesign& design, const Color& color) {
  // The colour waits for the textures, so that the old texture isn't seen in the new colour. Type
  // and colour are copied because `design` may be gone by then.
  loadingFace[design.Type] =
      Face.CreateTextures(design).Subscribe([this, type = design.Type, color] { Face.SetColor(type, color); });
}

void CharacterAppearance::ChangeColor(AppearanceType type, const Color& color) {
  if (type == AppearanceType::Skin)
    skin.SetColor(color);
  else if (type != AppearanceType::Hair)
    Face.SetColor(type, color);
  else if (hairObject)
    hairObject->SetColor(color);
}

void CharacterAppearance::SetMaterialProperty(Engine::NameId property, float value) {
  // Remembered for hair that loads later, and for a call before Init, when there is no body yet.
  cachedMaterialProperty[property] = value;
  ApplyMaterialProperty(parent ? parent->BodyRenderer() : nullptr);
  if (hairObject) ApplyMaterialProperty(hairObject->Renderer());
}

void CharacterAppearance::ApplyMaterialProperty(Engine::SkinnedMesh* renderer) {
  if (!renderer) return;
  for (int slot = 0; slot < renderer->MaterialCount(); ++slot)
    for (auto [property, value] : cachedMaterialProperty) renderer->WritableMaterial(slot).SetFloat(property, value);
}

void CharacterAppearance::EnableRenderers(bool enable) {
  if (hairObject && hairObject->Renderer()) hairObject->Renderer()->SetEnabled(enable);
}

void CharacterAppearance::OnDestroy() {
  // Loads are dropped before the textures are released, since a load that ended later would fill
  // the face parts again.
  loadingHair.Dispose();
  loadingFace.clear();
  Face.Clear();
}

}  // namespace Game
