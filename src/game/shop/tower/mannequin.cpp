/*
 * Dresses a mannequin and lets the player try on its outfit. The type and id of an element give an
 * asset path, and the design tables are searched by that path, both for dressing at the start and
 * for an interaction. Each piece gets the container as its parent, through which it can shape the
 * body and bend the feet. An interaction hands the designs to the player's preview and, inside a
 * shop, to the tower's basket.
 */
#include "game/shop/tower/mannequin.h"

#include "core/config.h"
#include "core/sound_triggers.h"
#include "engine/scene_object.h"
#include "engine/text_format.h"
#include "engine/world/skinned_mesh.h"
#include "game/data/model/costume_models.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/shop/tower/world_object_zund_tower.h"

namespace Game {

// The id appears twice: id 12 with the sub path "Top" gives "/Player/Costume/12/SKM_chara_Top_12"
// between the remote path and the extension.
std::string MannequinCostumeObjectContainer::CostumeObjectElement::GetPath(TypeDesign::CostumeType type, int id) {
  return Engine::Format("{0}/Player/Costume/{1}/SKM_chara_{2}_{1}{3}", Tavi::Config::Catalog::RemotePath, id,
                        CharacterCostumeDesign::GetSubPath(type), TemplateExtension);
}

std::vector<DesignPtr<CharacterCostumeDesign>> MannequinCostumeObjectContainer::Get() const {
  std::vector<DesignPtr<CharacterCostumeDesign>> designs;
  for (auto& element : elements)
    if (auto design = DesignManager::GetCostumeDesignByAssetPath(element.GetAssetPath())) designs.push_back(design);
  return designs;
}

Engine::SkinnedMesh* MannequinCostumeObjectContainer::Body() const { return Object().GetInTree<Engine::SkinnedMesh>(); }

void MannequinCostumeObjectContainer::OnStart() {
  if (!rootBone || !Body()) return;
  // The body gets its bones before any piece is created, since the pieces are built on the same
  // root bone and body.
  Body()->SetBones(*rootBone);
  for (std::size_t i = 0; i < elements.size(); ++i) Dress(i);
}

void MannequinCostumeObjectContainer::Dress(std::size_t index) {
  auto design = DesignManager::GetCostumeDesignByAssetPath(elements[index].GetAssetPath());
  if (!design) return;
  // The piece arrives through a subscription, perhaps later, so the lambda keeps the index and
  // stores the piece in its element then. A null piece leaves the element as it was.
  CharacterCostumeObject::Create(design, Object(), this, *rootBone, *Body())
      .Subscribe([this, index](CharacterCostumeObject* piece) {
        if (!piece) return;
        elements[index].CostumeObject = *piece;
        piece->Show(true);
      })
      .AddTo(this);
}

// Counts the requests, so that one piece can't undo another's. Two requests make 2 and the weight
// 60; after one is withdrawn, 1 remains and so does the 60; at 0 the weight returns to 0.
void MannequinCostumeObjectContainer::SetChestMorph(bool isChestMorph) {
  chestMolphOffset += isChestMorph ? 1 : -1;
  if (auto* body = Body()) body->SetBlendShapeWeight(1, chestMolphOffset > 0 ? 60 : 0);
}

// Turns the feet from their present angles, so repeated calls add up. A foot that isn't found is
// skipped.
void MannequinCostumeObjectContainer::AddShoesOffset(float, const Engine::Vector3& angleOffset) {
  for (auto* name : {"Bip001 L Foot", "Bip001 R Foot"})
    if (auto* foot = Object().Find(name))
      foot->SetLocalRotation(Engine::Quaternion::FromEuler(foot->LocalEuler() + angleOffset));
}

void MannequinObject::DoInteraction() {
  auto* tower = WorldObjectZundTower::Current();
  auto* container = Object().Get<MannequinCostumeObjectContainer>();
  if (!tower || !container) return;
  Tavi::SoundTrigger::PlayOf(Object());
  auto designs = container->Get();
  ModelManager::Instance().GetUserModel().CostumeEquipPreviewModel->Equip(designs);
  int area = tower->ChangedEnteredShopId.Value();
  if (!WorldObjectZundTower::IsShopEntered(area)) return;
  // Outside a shop the outfit is only tried on. Inside, pieces without goods for this area are
  // passed over.
  for (auto& design : designs)
    if (auto goods = DesignManager::GetCostumeKioskDesign(TypeDesign::KioskShopAreaType(area), design))
      tower->CostumeShoppingBasket.Add(goods);
}

}  // namespace Game
