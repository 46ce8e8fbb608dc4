/*
 * Shows the clothes of an area in lists by category and lets the player try them on. A tap changes
 * the preview model and puts the piece in the tower's basket. Whether a piece counts as worn
 * depends on the preview, the player's own clothes and the basket together.
 */
#include "game/shop/tower/ui_zund_tower_kiosk.h"

#include "game/data/model/contents_models.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/screens/ui_manager_extension.h"
#include "game/shop/tower/world_object_zund_tower.h"

namespace Game {

void UIZundTowerKiosk::OnStart() {
  UIUser::OnStart();
  UIManagerExtension::UseEmptyCamera(*this);
  for (auto* list : Object().GetAllInTree<ScrollViewZundTowerKiosk>()) {
    // The order of the lists in the tree decides their categories: the first gets 0, the second 1.
    // A list without a view takes up a number too.
    list->Init(CostumeCategory(scrollviews.size()));
    scrollviews.emplace_back(list);
    if (!list->View) continue;
    list->View->OnClickAsObservable()
        .Subscribe(
            [this](const Tavi::ElementPtr& element) { Try(static_cast<ZundTowerKioskElement&>(*element).Design); })
        .AddTo(this);
  }
}

void UIZundTowerKiosk::Set(int shopId) {
  panelCharacterPreview->CreatePlayerPreview(CharacterObjectBase::TemplateType::Preview,
                                             CharacterObjectBase::AnimatorType::PreviewIdle,
                                             CharacterObjectBase::Preview | CharacterObjectBase::RestoreAfterUnequip);
  for (auto& list : scrollviews) list->Set(shopId);
}

void UIZundTowerKiosk::Try(const ShoppingBasketCostume::Goods& goods) {
  auto* tower = WorldObjectZundTower::Current();
  if (!tower) return;
  auto& tried = *ModelManager::Instance().GetUserModel().CostumeEquipPreviewModel;
  // Has to be asked before the Add below. A piece of their own that the player wears counts as
  // worn at the first tap and is taken off. Once it is in the basket, IsActiveCostume is false for
  // it, so the next tap puts it on.
  if (IsEquipTarget(goods->CostumeDesign))
    tried.Unequip({goods->CostumeDesign});
  else
    tried.Equip({goods->CostumeDesign});
  tower->CostumeShoppingBasket.Add(goods);
}

bool UIZundTowerKiosk::IsEquipTarget(const DesignPtr<CharacterCostumeDesign>& design) const {
  auto& user = ModelManager::Instance().GetUserModel();
  if (user.CostumeEquipPreviewModel->Get(design->Type) == design) return true;
  auto worn = user.ContentsStorageModel->Get()->CostumeEquipModel.Get(design->Type);
  return worn && worn->Design == design && IsActiveCostume(*worn);
}

bool UIZundTowerKiosk::IsActiveCostume(const CharacterCostumeModel& model) const {
  auto* tower = WorldObjectZundTower::Current();
  return tower && !tower->CostumeShoppingBasket.Any(
                      [&](auto& goods) { return goods.CostumeDesign->IsSameSlot(model.Design->Type); });
}

}  // namespace Game
