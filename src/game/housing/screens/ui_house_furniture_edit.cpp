/*
 * Runs the screen on which the player furnishes a room. Showing it begins an editing session in
 * FurnitureEditingManager and hiding it ends that session. Taps and choices from the lists become
 * calls to the editor, which keeps the pieces and the selection; its signals come back here to
 * refresh the price, the count and the back button. A piece that collides or is being moved blocks
 * both leaving and buying.
 */
#include "game/housing/screens/ui_house_furniture_edit.h"

#include "core/constant.h"
#include "engine/bodies/collider_base.h"
#include "engine/camera.h"
#include "engine/text_format.h"
#include "game/housing/furniture/furniture_drag_object.h"
#include "game/housing/furniture/furniture_editing_manager.h"
#include "game/housing/furniture/furniture_object.h"
#include "game/housing/screens/ui_house_furniture_buy_confirm.h"
#include "game/screens/ui_manager_extension.h"
#include "rules/design/design_table.h"
#include "ui/ui_manager.h"

namespace Game {

using Engine::Physics;
using Layer = Tavi::Constant::Layer;

static FurnitureEditingManager& Editor() { return FurnitureEditingManager::Instance(); }

void UIHouseFurnitureEdit::OnUIShow() { Editor().BeginEditing(); }
void UIHouseFurnitureEdit::OnUIHide() { Editor().EndEditing(); }

void UIHouseFurnitureEdit::OnStart() {
  UIUser::OnStart();
  UseInputAction("Assets/Local/Input/Walk.json");
  // Both ways back go through ClickBack, so neither gets round the check for a piece that can't
  // stay.
  SetCustomBackButtonHandler([this] { ClickBack(); });
  buttonBack->Clicked().Subscribe([this] { ClickBack(); }).AddTo(this);
  panelClick->InputClick().Subscribe([this](Engine::Vector2 point) { OnTap(point); }).AddTo(this);
  // Collisions and finger input both decide whether the player may leave, so a change in either
  // one runs the same update.
  Editor().DragObject().ChangedColliding.Observe().Subscribe([this] { OnSelectionMoved(); }).AddTo(this);
  panelEditing->IsInputting().Subscribe([this] { OnSelectionMoved(); }).AddTo(this);
  // The first value is skipped, so that the panel doesn't slide just because the screen starts.
  m_toggleSlide->OnValueChangedAsObservable()
      .Skip(1)
      .Subscribe([this](bool on) { on ? m_tweenSlide->Play() : m_tweenSlide->PlayBack(); })
      .AddTo(this);
  // Nothing is skipped here, unlike for the slide toggle: the tab that is on at the start has to
  // set its title and list too.
  for (std::size_t i = 0; i < m_tabs.size(); ++i)
    m_tabs[i]
        ->OnValueChangedAsObservable()
        .Subscribe([=, this](bool on) {
          if (on) SetTitle(int(i));
        })
        .AddTo(this);

  m_panelInventory->Chosen()
      .Subscribe([this](const Tavi::ElementPtr& element) {
        // An inventory element can stand for several pieces, and the first of them is placed. The
        // cast relies on this panel handing out inventory elements only.
        if (HasRoomForMore())
          Editor().CreateFromInventory(static_cast<FurnitureInventoryElement&>(*element).Models.front());
      })
      .AddTo(this);
  m_panelShop->Chosen()
      .Subscribe([this](const Tavi::ElementPtr& element) {
        // A shop piece is made from its design, as there is no owned model to take. It is held to
        // the same limit as the player's own furniture.
        if (HasRoomForMore()) Editor().CreateFromShop(static_cast<FurnitureShopElement&>(*element).design);
      })
      .AddTo(this);
  m_buttonBuy->SetWithoutPrice().Subscribe([this] { Buy(); }).AddTo(this);
  auto* storage = Editor().furnitureObjectStorage();
  // Without a storage there is no basket to observe. Whatever is added below this line is skipped
  // in that case too.
  if (!storage) return;
  Editor()
      .ChangedFurnitureStorage.Observe()
      .Merge(storage->changedFurnitureBasket.Observe())
      .Merge(Editor().DragObject().ChangedSelection.Observe())
      .Subscribe([this] { ShowCount(); })
      .AddTo(this);
}

void UIHouseFurnitureEdit::SetTitle(int tab) {
  // Tab 0 is the inventory and tab 1 the shop. The title keys and the icons use the same index,
  // and at() throws if a tab has no key.
  m_panelInventory->Object().SetActive(tab == 0);
  m_panelShop->Object().SetActive(tab == 1);
  if (m_titleIconSelector) m_titleIconSelector->Set(tab);
  m_textTitle->SetText(GetString(m_titleKeys.at(std::size_t(tab))));
}

// The price is shown as long as there are pieces to buy in the room.
void UIHouseFurnitureEdit::ShowCount() {
  auto prices = Editor().furnitureObjectStorage()->CalcTotalFurniturePrice();
  m_buttonBuy->Object().SetActive(!prices.empty());
  m_buttonBuy->SetPanelPrices(prices);
  m_textFurnitureLimit->SetText(Engine::Format(
      GetString("ui_house_furniture_limit"), Editor().furnitureObjectStorage()->GetCount(), Editor().FurnitureLimit()));
}

bool UIHouseFurnitureEdit::HasRoomForMore() {
  auto* storage = Editor().furnitureObjectStorage();
  // With a limit of 50, a room with 49 pieces takes one more and a room with 50 doesn't. A missing
  // storage is refused with the same message.
  if (storage && storage->GetCount() < Editor().FurnitureLimit()) return true;
  UIManagerExtension::ShowToast("", GetString("ui_house_furniture_limit_message"));
  return false;
}

// The player can't leave while the selected piece can't stay where it is.
void UIHouseFurnitureEdit::OnSelectionMoved() {
  // The message depends on the collision alone, while the back button is also disabled as long as
  // the finger moves the piece.
  panelMessageCanNotPlace->SetActive(Editor().DragObject().IsColliding());
  buttonBack->SetInteractable(MayLetGo());
}

bool UIHouseFurnitureEdit::MayLetGo() const {
  return !Editor().DragObject().IsColliding() && !panelEditing->IsInputting().Value();
}

void UIHouseFurnitureEdit::ClickBack() {
  if (MayLetGo()) Editor().EndFurnitureEditing();
}

void UIHouseFurnitureEdit::Buy() {
  // The buy button isn't disabled in this state, so the player is told why nothing happens.
  if (!MayLetGo()) return Tavi::ComponentEx::ShowPopupNotice(*this, "", GetString("ui_house_furniture_error_message"));
  if (!Editor().furnitureObjectStorage()->IsFurnitureBuyBasketEmpty())
    buying.Follow(UIHouseFurnitureBuyConfirm::Show());
}

// Like the wall, a hanging piece is invisible from behind, unless the player is moving it.
static bool IsSeen(const FurnitureObject& piece, const Engine::Ray& ray) {
  // The up direction of a hanging piece points away from the wall, so a negative product means
  // that the ray meets its front. With up at (0, 0, 1), a ray along (0, 0, -1) gives -1 and the
  // piece is seen; a ray along (0, 0, 1) gives 1 and it is passed over.
  bool hangs = piece.Design().InstallType == TypeDesign::FurnitureInstallType::Wall;
  return !hangs || &piece == Editor().DragObject().Held() || Engine::Dot(ray.direction, piece.Object().Up()) < 0;
}

// Taps go through invisible pieces, and through the invisible collider that keeps the place in front of the door free.
static FurnitureObject* PieceAt(const Engine::Ray& ray) {
  // Each layer number becomes one bit of the mask, so layer 3 would add 8.
  Engine::QueryFilter filter{.layers =
                                 1u << Layer::BuildingWall() | 1u << Layer::BuildingFloor() | 1u << Layer::Furniture()};
  // The first hit that counts decides, which relies on the hits coming in order from near to far.
  for (auto& hit : Physics::World().RaycastAll(ray, Engine::Unlimited, filter)) {
    auto* collider = Physics::ComponentOf(*hit.collider);
    auto* piece = collider ? collider->Object().GetInParents<FurnitureObject>() : nullptr;
    // A visible piece is returned. A wall or floor ends the search with null, so a piece behind it
    // can't be picked. A collider on the furniture layer that belongs to no piece is passed over,
    // and so is a hit without a component.
    if (piece ? IsSeen(*piece, ray) : collider && collider->Object().Layer() != Layer::Furniture()) return piece;
  }
  return nullptr;
}

void UIHouseFurnitureEdit::OnTap(Engine::Vector2 point) {
  auto& drag = Editor().DragObject();
  auto* camera = Engine::Camera::Main();
  // While the held piece collides it can't be put down, so a tap must not move the selection
  // elsewhere.
  if (drag.IsColliding() || !camera) return;
  auto* piece = PieceAt(camera->ScreenPointToRay(point));
  if (piece && piece == drag.Held()) return;
  // The held piece is placed before another is selected. A tap on a wall, on the floor or on
  // nothing stops here, so it only puts the piece down.
  if (drag.Held()) Editor().PlaceFurniture();
  if (piece) Editor().Select(*piece);
}

}  // namespace Game
