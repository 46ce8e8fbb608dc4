/*
 * Dresses a character in three groups of clothes: what the user wears, what is being tried on, and
 * default pieces for slots left open. Dress loads them in that order, because each group depends
 * on what the earlier ones show, and a change in the models starts it again. When a piece is shown
 * or hidden, it calls back here to cut parts of the body, flatten the chest or raise the
 * character. These effects are running sums, so each one must be taken back with the same values.
 * `wearer` carries the build and material values that clothes put on later also need.
 */
#include "game/character/look/character_costume.h"

#include <set>
#include <stdexcept>

#include "core/constant.h"
#include "engine/scene_object.h"
#include "engine/text_format.h"
#include "engine/ticks.h"
#include "engine/world/skinned_mesh.h"
#include "game/character/character_object_default.h"
#include "game/character/look/character_appearance.h"
#include "game/data/design/design_manager.h"
#include "game/data/model/user_model.h"

namespace Game {

using Engine::Observable, Engine::Unit, Engine::Vector3;

// An index of the body's blend shapes.
static constexpr int ChestShape = 1;

// ---------- dressing ----------

void CharacterCostume::Init(CharacterObjectDefault& newParent, std::shared_ptr<UserModel> model, int newPreviewType) {
  parent = newParent;
  user = std::move(model);
  previewType = newPreviewType;
  contents = user->ContentsStorageModel->Get();
  tried = previewType & CharacterObjectBase::Preview ? user->CostumeEquipPreviewModel.get() : nullptr;
  // The three containers were built on `wearer` before Init ran, so its fields must be filled
  // before the first Dress.
  wearer.parent = this;
  wearer.attachedRoot = parent->BodyAttachedRoot();
  wearer.rootBone = parent->BodyRootBone();
  wearer.body = parent->BodyRenderer();
  // Without these parts of the body nothing can be attached, so the character is neither dressed
  // nor subscribed to changes.
  if (!wearer.attachedRoot || !wearer.rootBone || !wearer.body) return;
  InitCostumes();
  ObserveEquipModel();
}

void CharacterCostume::InitCostumes() {
  // Hides the body until its clothes are loaded, so that nobody is seen undressed.
  parent->SetActiveBody(false);
  dressing = Dress()
                 .Finally([shown = parent] {
                   if (shown) shown->SetActiveBody(true);
                 })
                 .Subscribe();
}

void CharacterCostume::ObserveEquipModel() {
  // A new run replaces one that is still loading. That is why it ignores which item changed and
  // goes by the whole state of the models.
  auto dressAgain = [this] { dressing = Dress().Subscribe(); };
  contents->CostumeEquipModel.EquipChanged().Subscribe(dressAgain).AddTo(this);
  if (!tried) return;
  tried->EquipChanged().Subscribe(dressAgain).AddTo(this);
  tried->ClearChanged().Subscribe(dressAgain).AddTo(this);
}

Observable<Unit> CharacterCostume::Dress() {
  // The later steps are wrapped in lambdas so that they look at what is shown only after the step
  // before has finished.
  return equip.Create(EquippedDesigns(), PieceLayer()).Then([this] { return CreatePreviews(); }).Then([this] {
    return CreateDefaults();
  });
}

CharacterCostume::Designs CharacterCostume::EquippedDesigns() const {
  Designs designs;
  for (auto& costume : contents->CostumeEquipModel.Get()) designs.push_back(costume->Design);
  // Only the local list loses the pieces that hang on the head. The user's model keeps them.
  if (previewType & CharacterObjectBase::BareHead)
    std::erase_if(designs, [](auto& design) {
      return CharacterCostumeDesign::GetParentName(design->Type) == Tavi::Constant::CharacterBone::CharacterHead;
    });
  return designs;
}

int CharacterCostume::PieceLayer() const {
  return previewType & CharacterObjectBase::Preview ? Tavi::Constant::Layer::Preview() : 0;
}

Observable<Unit> CharacterCostume::CreatePreviews() {
  if (!tried) return Observable<Unit>::Return({});
  return preview.Create(tried->Get(), PieceLayer()).Tap([this] {
    // The user's own clothes are hidden only once the tried ones are loaded, so no gap shows in
    // between. With RestoreAfterUnequip, a piece gives way just while a tried one takes its slot.
    // Otherwise the preview model names the types to hide.
    equip.Activate([this](auto& piece) {
      if (previewType & CharacterObjectBase::RestoreAfterUnequip) return !preview.HasSameSlotTypeCostume(*piece.Design);
      return !tried->GetHiddenTypes().contains(piece.Design->Type);
    });
  });
}

Observable<Unit> CharacterCostume::CreateDefaults() {
  auto designs = DesignManager::GetDefaultCostumeDesigns();
  // The test for null must come first, as the rest dereferences the design. Outside a preview,
  // covered defaults are dropped here and never loaded.
  std::erase_if(designs, [&](auto& design) { return !design || (!tried && !IsDefaultCostumeEnable(*design)); });
  return defaults.Create(designs, PieceLayer()).Tap([this] {
    defaults.Activate([this](auto& piece) { return IsDefaultCostumeEnable(*piece.Design); });
    // Comes last, because it depends on which pieces of all three groups are shown in the end.
    TuckHair();
  });
}

void CharacterCostume::TuckHair() {
  using Type = TypeDesign::CostumeType;
  auto* look = parent->Appearance();
  if (!look) return;
  std::set<Type> worn;
  ForEach([&](auto& piece) {
    if (piece.IsShown()) worn.insert(piece.Design->Type);
  });
  // `contains` becomes 1 or 0. The appearance remembers the value, so hair that is still loading
  // gets it too.
  look->SetMaterialProperty(Engine::IdOf("_HairCUT"), worn.contains(Type::Head));
  look->SetMaterialProperty(Engine::IdOf("_HairBackCUT"), worn.contains(Type::Back));
}

bool CharacterCostume::IsDefaultCostumeEnable(const CharacterCostumeDesign& design) const {
  // A hidden piece doesn't cover its slot. If a preview hides the user's shoes and no tried piece
  // takes that slot, the default for it appears.
  auto covers = [&](auto& piece) { return piece.IsShown() && design.IsSameSlot(piece.Design->Type); };
  return !equip.Any(covers) && !preview.Any(covers);
}

// ---------- all pieces ----------

void CharacterCostume::ForEach(const std::function<void(CharacterCostumeObject&)>& action) const {
  for (auto* pieces : {&equip, &defaults, &preview}) pieces->ForEach(action);
}

void CharacterCostume::SetMaterialProperty(Engine::NameId property, float value) {
  wearer.materialProperties[property] = value;
  ForEach([&](auto& piece) { piece.SetMaterialProperty(property, value); });
}

void CharacterCostume::SetBodyMorph(int value) {
  wearer.build = float(value);
  ForEach([&](auto& piece) { piece.SetBlendShape(wearer.build); });
}

void CharacterCostume::EnableRenderers(bool enable) {
  if (wearer.body) wearer.body->SetEnabled(enable);
  for (auto* pieces : {&equip, &defaults}) pieces->ForEach([&](auto& piece) { piece.EnableRenderers(enable); });
}

// ---------- what clothes do to the body ----------

static float DefaultCut(ICharacterCostumeObjectParent::BodyAlphaPropertyType type) {
  // The value of a region that no clothes touch. The foot rests at 1, the others at 0.
  return type == ICharacterCostumeObjectParent::BodyAlphaPropertyType::Foot ? 1 : 0;
}

// Adds the distance between `value` and the region's resting value, so that several pieces can act
// on one region. Two pieces with 0.3 and 0.2 on the waist give 0.5.
void CharacterCostume::InscreaseBodyAlpha(BodyAlphaPropertyType type, float value) {
  using Property = Tavi::Constant::Shader::Property;
  // Indexed by the value of the enum, so both must keep the same order.
  static constexpr Engine::NameId properties[] = {Property::CharacterWaistCut, Property::CharacterFootCut,
                                                  Property::CharacterShoulderCut, Property::CharacterElbowCut,
                                                  Property::CharacterHandCut};
  // A negative value turns into a huge unsigned one and is caught here as well.
  if (std::size_t(type) >= std::size(properties))
    throw std::invalid_argument(Engine::Format("Invalid BodyAlphaPropertyType {0}", int(type)));
  // The resting value is stored only on first use. Later calls find the sum that has built up.
  auto& cut = alphaCutValues.try_emplace(type, DefaultCut(type)).first->second;
  cut += value - DefaultCut(type);
  if (wearer.body) wearer.body->WritableMaterial().SetFloat(properties[std::size_t(type)], cut);
}

void CharacterCostume::DecreaseBodyAlpha(BodyAlphaPropertyType type, float value) {
  // Mirrors `value` around the resting value, which reverses the sign of what is added. Socks with
  // 0.4 add 0.4 - 1 = -0.6 and bring the foot to 0.4. Taking them off passes 2 - 0.4 = 1.6, which
  // adds 0.6 and returns it to 1.
  InscreaseBodyAlpha(type, 2 * DefaultCut(type) - value);
}

void CharacterCostume::SetChestMorph(bool isChestMorph) {
  // A count, so that the old and the new piece may overlap in either order during a change. A
  // piece that doesn't flatten the chest counts -1 and cancels one that does.
  chestMorphOffset += isChestMorph ? 1 : -1;
  if (wearer.body) wearer.body->SetBlendShapeWeight(ChestShape, chestMorphOffset > 0 ? 60 : 0);
}

void CharacterCostume::AddShoesOffset(float height, const Vector3& angle) {
  heightOffset += height;
  shoesAngleOffset += angle;
  // The tilt runs in each frame only while there is an angle. Flat shoes leave nothing subscribed.
  tiltingAnkles.Dispose();
  if (shoesAngleOffset != Vector3())
    tiltingAnkles = Engine::EveryTick(Engine::Tick::LateUpdate).Subscribe([this] {
      // The animator writes a new pose in each frame, so the angle doesn't add up.
      for (auto& ankle : ankles)
        if (ankle) ankle->SetLocalRotation(Engine::Quaternion::FromEuler(ankle->LocalEuler() + shoesAngleOffset));
    });
  // Sent after both sums are updated, so that listeners read the new height.
  ChangedShoesOffset.OnNext();
}

}  // namespace Game
