/*
 * Lets the player look at vehicles, turn them by swiping and buy one. Set fills the list and
 * selects the first goods, and Select updates the buy button, the mark in the list and the
 * preview. OnUIHide drops the preview and the selection, which the next Set relies on.
 */
#include "game/shop/tower/ui_zund_tower_vehicle_shop.h"

#include "core/constant.h"
#include "core/transform_ex.h"
#include "engine/camera.h"
#include "engine/scene_object.h"
#include "game/data/model/crafting_storage_model.h"
#include "game/data/model/item_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/vehicle_storage_model.h"
#include "game/screens/ui_manager_extension.h"
#include "game/shop/button_buy.h"
#include "game/shop/tower/shop_requests.h"
#include "ui/ui_ids.h"

namespace Game {

Tavi::ScreenId UIZundTowerVehicleShop::GetId() const { return Tavi::UIUserType::VehicleShop; }

void UIZundTowerVehicleShop::OnStart() {
  UIUser::OnStart();
  UIManagerExtension::UseEmptyCamera(*this);
  // This camera only shows the vehicle. Otherwise, the hall would appear as a speck in a corner.
  if (auto* camera = Object().GetInTree<Engine::Camera>()) camera->cullingMask = 1u << Tavi::Constant::Layer::Preview();
  panelSwipe->DragDelta()
      .Subscribe([this](const Engine::Vector2& delta) {
        // Only the horizontal part of the swipe counts. With a rotateSpeed of 0.5, a delta.x of 10
        // gives an angle of -5. The turn is multiplied from the left, so it goes around the
        // parent's upright axis, whatever the rotation so far.
        auto turn = Engine::Quaternion::FromEuler({0, -delta.x * rotateSpeed, 0});
        if (previewPositionRoot) previewPositionRoot->SetLocalRotation(turn * previewPositionRoot->LocalRotation());
      })
      .AddTo(this);
  buttonBuy->Clicked().Subscribe([this] { ShowBuyConfirm(selectedGoods); }).AddTo(this);
  scrollView = Object().GetInTree<ScrollViewVehicleShop>();
  if (!scrollView || !scrollView->View) return;
  scrollView->View->OnClickAsObservable()
      .Subscribe([this](const Tavi::ElementPtr& element) { Select(static_cast<VehicleShopElement&>(*element).Design); })
      .AddTo(this);
}

void UIZundTowerVehicleShop::Set() {
  constexpr int first = 1;
  if (!scrollView) return;
  scrollView->Set();
  if (auto goods = DesignManager::GetVehicleShopGoods(first); goods && goods->Design) Select(goods);
}

void UIZundTowerVehicleShop::Select(const Goods& design) {
  // Stands before the early return, so that tapping the selected vehicle again brings the button
  // up to date.
  buttonBuy->SetInteractable(IsPurchasable(*design) && ModelManager::Instance().Vehicles().HasEnoughSpace(1));
  if (design == selectedGoods) return;
  if (scrollView && scrollView->View) scrollView->View->SelectById(VehicleShopElement(design).GetIdentifier(), true);
  CreatePreview(design->Design);
  selectedGoods = design;
}

// A player can have only one of each vehicle, and one that is still being made counts.
bool UIZundTowerVehicleShop::IsPurchasable(const VehicleShopGoodsDesign& design) const {
  auto& models = ModelManager::Instance();
  int vehicle = design.Design->Id;
  return models.Items().HasEnough(design.Price) && !models.Vehicles().Contains(vehicle) &&
         !models.Crafts().IsMaking(vehicle);
}

void UIZundTowerVehicleShop::CreatePreview(const DesignPtr<VehicleDesign>& design) {
  disposable = VehicleObjectBase::Create(design).Subscribe([this](VehicleObjectBase* vehicle) {
    // The old vehicle is kept until the new one is here, so the player doesn't look at an empty
    // place in between.
    ReleasePreview();
    auto& position = vehicle->Design->Type == VehicleType::JetPack ? jetPackPosition : boardPosition;
    vehicle->Object().SetParent(position.Get());
    Tavi::TransformEx::SetIdentityLocal(vehicle->Object());
    // The camera set up in OnStart shows just this layer, so the child objects of the vehicle need
    // it too.
    vehicle->Object().SetLayerOfTree(Tavi::Constant::Layer::Preview());
    preview = *vehicle;
  });
}

void UIZundTowerVehicleShop::ReleasePreview() {
  if (preview) preview->Object().Destroy();
  preview = nullptr;
}

// Forgets the selected vehicle, so that the next visit begins with the first one.
void UIZundTowerVehicleShop::OnUIHide() {
  // Goes first, so that a vehicle still on its way can't turn up after the release.
  disposable.Dispose();
  ReleasePreview();
  // If the old goods stayed selected, Select would return early for them and create no preview.
  selectedGoods = nullptr;
}

void UIZundTowerVehicleShop::ShowBuyConfirm(const Goods& design) {
  // The callback copies the pointer, since `design` refers to selectedGoods, which may change
  // before the purchase is confirmed.
  if (design)
    UIBuyConfirm::Ask(GetString("ui_vehicleshop_buy_message"), {design->Price},
                      [design] { return PacketHandlerWorld::VehicleShopBuyClient(design); });
}

}  // namespace Game
