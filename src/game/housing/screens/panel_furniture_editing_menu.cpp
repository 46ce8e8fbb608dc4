/*
 * Turns touches on the menu around the held piece into calls on the furniture editor, whose
 * selection decides whether the menu is shown. Without input the menu follows the piece on the
 * screen. During a drag the roles swap: the menu moves with the finger, and a ray through the menu
 * places the piece. The flag isInputting switches between the two.
 */
#include "game/housing/screens/panel_furniture_editing_menu.h"

#include <ranges>

#include "core/constant.h"
#include "engine/bodies/collider_base.h"
#include "engine/camera.h"
#include "game/housing/furniture/furniture_drag_object.h"
#include "game/housing/furniture/furniture_editing_manager.h"
#include "game/housing/furniture/furniture_object.h"

namespace Game {

using Engine::Physics;
using Engine::Vector2;
using Engine::Vector3;
using InstallType = TypeDesign::FurnitureInstallType;
using Layer = Tavi::Constant::Layer;

static FurnitureEditingManager& Editor() { return FurnitureEditingManager::Instance(); }

void PanelFurnitureEditingMenu::OnStart() {
  buttonRotateL->Clicked().Subscribe([] { Editor().DragObject().AddDirection(-1); }).AddTo(this);
  buttonRotateR->Clicked().Subscribe([] { Editor().DragObject().AddDirection(1); }).AddTo(this);
  buttonRemove->Clicked()
      .Subscribe([] {
        if (auto* piece = Editor().DragObject().Held()) Editor().Remove(*piece->model());
      })
      .AddTo(this);
  panelDrag->IsInputting.Subscribe([this] { OnInput(); }).AddTo(this);
  // OnInput needs to know that a button is being held down, which a click does not tell, so each
  // button also gets a swipe panel.
  for (auto* button : {&buttonRotateL, &buttonRotateR, &buttonRemove})
    (*button)->Object().GetOrAdd<Tavi::OnPanelSwipe>().IsInputting.Subscribe([this] { OnInput(); }).AddTo(this);
  panelDrag->DragDelta().Subscribe([this](Vector2 delta) { Drag(delta); }).AddTo(this);
  Editor().DragObject().ChangedSelection.Observe().Subscribe([this] { Show(); }).AddTo(this);
}

// While a finger drags the piece or presses a button, the other buttons are disabled.
void PanelFurnitureEditingMenu::OnInput() {
  bool isDown = panelDrag->IsInputting.Value();
  Engine::Button* pressed = nullptr;
  for (auto* button : {&buttonRotateL, &buttonRotateR, &buttonRemove})
    if ((*button)->Object().GetOrAdd<Tavi::OnPanelSwipe>().IsInputting.Value()) pressed = *button;
  // The pressed button itself stays enabled, so that its own click still counts.
  for (auto* button : {&buttonRotateL, &buttonRotateR, &buttonRemove})
    (*button)->SetInteractable(!isDown && (!pressed || pressed == *button));
  isInputting.Set(isDown || pressed);
}

void PanelFurnitureEditingMenu::Show() {
  auto* piece = Editor().DragObject().Held();
  Object().SetActive(piece);
  if (piece) m_textFurnitureName->SetText(piece->Design().FurnitureName);
}

void PanelFurnitureEditingMenu::OnLateUpdate() {
  auto* piece = Editor().DragObject().Held();
  auto* camera = Engine::Camera::Main();
  // During input Drag moves the menu itself; following the piece here would pull the menu back to
  // the piece's tile position and lose small movements.
  if (piece && camera && !isInputting.Value())
    Object().SetPosition(camera->WorldToScreen(piece->locatedModel()->position()));
}

static int LayerUnder(const FurnitureDesign& design) {
  if (design.InstallType == InstallType::Wall) return Layer::BuildingWall();
  return design.InstallType == InstallType::Floor ? Layer::BuildingFloor() : 0;
}

// Puts the piece on the floor or wall nearest to the camera. The top of a piece that can carry it comes first.
void PanelFurnitureEditingMenu::Drag(Vector2 delta) {
  auto& drag = Editor().DragObject();
  auto* camera = Engine::Camera::Main();
  if (!drag.Held() || !camera) return;
  // The ray goes through the menu's new position, not the finger's, so small deltas add up until
  // another tile is nearest.
  Object().SetPosition(Object().Position() + Vector3(delta));
  Engine::QueryFilter filter{.layers =
                                 1u << Layer::BuildingWall() | 1u << Layer::BuildingFloor() | 1u << Layer::Furniture()};
  auto ray = camera->ScreenPointToRay(Object().Position().XY());
  // A floor or wall hit overwrites the one before and the loop goes on, so the last match in this
  // reversed order stays. A piece that can carry the held one ends the loop.
  for (auto& hit : Physics::World().RaycastAll(ray, Engine::Unlimited, filter) | std::views::reverse) {
    auto* collider = Physics::ComponentOf(*hit.collider);
    if (!collider) continue;
    if (collider->Object().Layer() == LayerUnder(drag.Held()->Design())) {
      drag.SetLocation(TilePosition::Nearest(hit.point), hit.normal);
      continue;
    }
    auto* other = collider->Object().GetInParents<FurnitureObject>();
    if (!other || !drag.CanBePlacedOnOthersTop(*other)) continue;
    // The position counts as the middle of the piece's height: at y 1 with a size of 2, the top is
    // 1 + 0.5 * 2 = 2.
    float top = other->locatedModel()->position().y + 0.5f * float(other->Design().Size.y);
    drag.SetLocation(TilePosition::Nearest({hit.point.x, top, hit.point.z}), Vector3::Up());
    break;
  }
}

}  // namespace Game
