#pragma once
#include "game/character/vehicles/vehicle_object_base.h"
#include "game/shop/tower/shop_lists.h"
#include "ui/ui.h"
#include "ui/widgets/touch_panels.h"

namespace Game {

// Sells vehicles. The selected one is shown as a model, which the player can turn.
class UIZundTowerVehicleShop : public Tavi::UIUser, public Tavi::IUIHideHandler {
 public:
  FIELDS(UIUser, panelSwipe, previewPositionRoot, boardPosition, jetPackPosition, buttonBuy, rotateSpeed)
  Tavi::ScreenId GetId() const override;
  // Called each time the screen opens.
  void Set();
  void OnStart() override;
  void OnUIHide() override;

 private:
  using Goods = DesignPtr<VehicleShopGoodsDesign>;
  void Select(const Goods& design);
  bool IsPurchasable(const VehicleShopGoodsDesign& design) const;
  void CreatePreview(const DesignPtr<VehicleDesign>& design);
  void ReleasePreview();
  void ShowBuyConfirm(const Goods& design);

  Engine::Child<Tavi::OnPanelSwipe> panelSwipe;
  Engine::Ref<Engine::SceneObject> previewPositionRoot, boardPosition, jetPackPosition;
  Engine::Child<Engine::Button> buttonBuy;
  float rotateSpeed = 0.5f;  // degrees for each pixel
  Goods selectedGoods;
  Engine::Ref<VehicleObjectBase> preview;
  Engine::Ref<ScrollViewVehicleShop> scrollView;
  Engine::SerialSubscription disposable;
};

}  // namespace Game
