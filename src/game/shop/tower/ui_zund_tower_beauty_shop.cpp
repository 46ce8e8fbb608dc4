/*
 * Runs the screen where the player tries on a new look and pays for it. A tap on a list changes
 * two things that have to agree: the preview model, with what is tried on, and the basket, with
 * what to buy. The basket belongs to the current tower, and its `Changed` switches the buttons on
 * and off. Buying goes through a confirmation, and Restore resets both basket and preview.
 */
#include "game/shop/tower/ui_zund_tower_beauty_shop.h"

#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/screens/ui_manager_extension.h"
#include "game/shop/button_buy.h"
#include "game/shop/tower/shop_requests.h"
#include "game/shop/tower/world_object_zund_tower.h"
#include "ui/ui_manager.h"

namespace Game {

using Tavi::UIManager;

static UserModel& User() { return ModelManager::Instance().GetUserModel(); }

// The design that an element of a list shows.
template <class T>
static const DesignPtr<T>& DesignOf(const Tavi::ElementPtr& element) {
  // The cast isn't checked, so T must be the design type of the list that the element came from.
  return static_cast<GoodsElement<T>&>(*element).Design;
}

void UIZundTowerBeautyShop::OnStart() {
  UIUser::OnStart();
  UIManagerExtension::UseEmptyCamera(*this);
  SetCustomBackButtonHandler([this] { ClickButtonBack(); });
  buttonBuy->Clicked().Subscribe([this] { Buy(); }).AddTo(this);
  buttonBack->Clicked().Subscribe([this] { ClickButtonBack(); }).AddTo(this);
  buttonRestore->Clicked().Subscribe([this] { Restore(); }).AddTo(this);
  for (auto* list : Object().GetAllInTree<ScrollViewBeautyShopCharacterAppearance>()) {
    partsScrollviews.emplace_back(list);
    if (list->View)
      list->View->OnClickAsObservable()
          .Subscribe([this](const auto& element) { Try(*DesignOf<BeautyShopGoodsAppearanceDesign>(element)); })
          .AddTo(this);
  }
  for (auto* list : Object().GetAllInTree<ScrollViewBeautyShopCharacterAppearanceColor>()) {
    colorScrollviews.emplace_back(list);
    if (list->View)
      list->View->OnClickAsObservable()
          .Subscribe([this](const auto& element) { Try(DesignOf<BeautyShopGoodsColorDesign>(element)); })
          .AddTo(this);
  }
  // The basket is part of the tower, so without one there is nothing to observe.
  if (!WorldObjectZundTower::Current()) return;
  Basket()
      .Changed.Observe()
      .Subscribe([this] {
        bool isEmpty = Basket().IsBasketEmpty();
        buttonRestore->SetInteractable(!isEmpty);
        buttonBuy->SetInteractable(!isEmpty && Basket().CanBuy());
      })
      .AddTo(this);
}

ShoppingBasketBeautyShop& UIZundTowerBeautyShop::Basket() const {
  // Needs a current tower, which OnStart, Leave and ClickButtonBack check for first.
  return WorldObjectZundTower::Current()->ShoppingBasketBeautyShop;
}

void UIZundTowerBeautyShop::Set() {
  panelCharacterPreview->CreatePlayerPreview(CharacterObjectBase::TemplateType::Preview,
                                             CharacterObjectBase::AnimatorType::PreviewSitLoop,
                                             CharacterObjectBase::Preview | CharacterObjectBase::BareHead);
  for (auto& list : partsScrollviews) list->Set();
  for (auto& list : colorScrollviews) list->Set();
}

// Picking the part that the player wears takes back all changes to it.
void UIZundTowerBeautyShop::Try(const BeautyShopGoodsAppearanceDesign& goods) {
  auto& design = goods.AppearanceDesign;
  auto& tried = *User().AppearanceEquipPreviewModel;
  if (User().AppearanceEquipModel.IsEquipped(design)) {
    tried.Unequip(design->Type);
    return Basket().Remove(design->Type);
  }
  auto owned = ModelManager::Instance().Appearances().Get(design->Id);
  // A part that the player owns keeps the colour they have for it, and another one gets the colour
  // of its design. This becomes the original colour of the new element, whose picked colour is
  // null, so a colour tried earlier on this type is dropped.
  auto color = owned ? owned->Color : design->Color;
  tried.Equip(design, color);
  Basket().Add({design->Type, DesignManager::GetGoodsAppearance(goods.Id), nullptr, color});
}

void UIZundTowerBeautyShop::Try(const DesignPtr<BeautyShopGoodsColorDesign>& goods) {
  // The basket has to change first, because GetAppearanceDesign reads the outcome. For a worn
  // part, a new colour gives that part's design, while its own colour gives null, and the preview
  // is unequipped. A newly picked part gives its design in both cases.
  Basket().ChangeColor(goods);
  auto& tried = *User().AppearanceEquipPreviewModel;
  if (auto design = Basket().GetAppearanceDesign(*goods))
    tried.ChangeColor(design, goods->Color);
  else
    tried.Unequip(goods->Type);
}

void UIZundTowerBeautyShop::Buy() {
  UIBuyConfirm::Ask(GetString("ui_beautyshop_buy_message"), Basket().CalcTotalPrice(),
                    [this] { return PacketHandlerWorld::BeautyShopBuyClient(Basket()); });
}

void UIZundTowerBeautyShop::Restore() {
  Basket().Clear();
  User().AppearanceEquipPreviewModel->Restore();
}

// Takes off everything that was only tried on, even parts that the player owns.
void UIZundTowerBeautyShop::Leave() {
  if (WorldObjectZundTower::Current()) Restore();
  UIManager::Instance().Back();
}

void UIZundTowerBeautyShop::ClickButtonBack() {
  // Picked parts that the player owns don't count here, so the question only comes up if there is
  // something to pay.
  if (!WorldObjectZundTower::Current() || Basket().IsBasketEmpty()) return Leave();
  UIManager::Instance()
      .ShowPopupYesOrNo("", GetString("ui_beautyshop_message2"))
      .Subscribe([this](bool yes) {
        if (yes) Leave();
      })
      .AddTo(this);
}

}  // namespace Game
