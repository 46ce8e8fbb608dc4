/*
 * Draws the cells of a house as pooled tiles and turns touches into edits of the house's sets:
 * cells to buy or, in management mode, cells to hide or show. OnPointerDown fixes in
 * isCheckerActivating whether the gesture picks or drops cells, and taps and held fingers then
 * apply that choice. The input code does not touch the tiles' marks: the tiles watch their cell
 * and the house and redraw themselves. Set has to come first, since without a house no cell is
 * found.
 */
#include "game/housing/screens/panel_house_expansion_map.h"

#include <algorithm>

#include "engine/rect_transform.h"
#include "ui/list/scroll_rect_custom.h"
#include "ui/widgets/touch_panels.h"

namespace Game {

using Engine::Vector2;
using Engine::Vector3;

// ---------- cells ----------

void PanelHouseExpansionMapElement::Set(const CellModel& cell, const HouseModel& house) {
  // A new subscription replaces the old one, so a reused tile stops following its former cell. The
  // callback keeps references to the cell and the house until OnDeallocated ends it.
  following = cell.changed.Observe()
                  .Merge(house.changedTileManageType.Observe())
                  .Merge(house.changed.Observe())
                  .Subscribe([this, &cell, &house] { Show(cell, house); });
}

void PanelHouseExpansionMapElement::Show(const CellModel& cell, const HouseModel& house) {
  bool isManaging = house.cellManageType() == CellManageType::Management;
  imageOwned->SetActive(cell.isDefaultType || cell.isOwn());
  imageBasket->SetActive(!isManaging && house.cellsToExpand.Contains(cell));
  imageCannotChange->SetActive(isManaging && cell.isDefaultType);
  imageHidden->SetActive(house.IsCellHiddenFromTileMap(cell));
}

// ---------- the map ----------

void PanelHouseExpansionMap::OnStart() {
  pool->Object().SetActive(false);
  panelMessage->SetActive(false);
  Object().GetOrAdd<Tavi::OnPanelClick>().InputClick().Subscribe([this](Vector2 point) { Tap(point); }).AddTo(this);
  Object()
      .GetOrAdd<Tavi::OnPanelSwipe>()
      .DragPosition()
      .Subscribe([this](Vector2 point) {
        if (isMultiSelect) InputMultipleCell(point);
      })
      .AddTo(this);
  Object()
      .GetOrAdd<Tavi::OnPanelPinch>()
      .Pinch()
      .Subscribe([this](const Tavi::OnPanelPinch::Change& change) { Zoom(change.second); })
      .AddTo(this);
}

void PanelHouseExpansionMap::Set(HouseModel& newHouse) {
  Clear();
  house = &newHouse;
  auto size = house->GetHouseSize();
  // One tile more than the size in each direction: a size.x of 9 with tiles of 44 gives 10 * 44 =
  // 440.
  grid->SetSize({tileSize * float(size.x + 1), tileSize * float(size.y + 1)});
  grid->SetAnchoredPosition({});
  for (auto& cell : house->GetCells()) {
    auto& tile = pool->Allocate(&grid->Object(), false, false);
    tile.Object().SetLocalPosition({tileSize * float(cell->position.x), tileSize * float(cell->position.y)});
    tile.Set(*cell, *house);
    tiles.push_back(tile);
  }
}

void PanelHouseExpansionMap::Clear() {
  for (auto& tile : tiles)
    if (tile) tile->Deallocate();
  tiles.clear();
}

const CellModel* PanelHouseExpansionMap::GetTileModelByInputPosition(Vector2 point) const {
  auto local = grid->Object().ToLocal(point) / tileSize;
  // Rounding lets a cell reach half a tile to both sides of its position: with tiles of 44, a
  // local x of 100 gives 2.27 and so cell 2. Before Set the result is null, and callers stop there
  // before they use the house.
  return house ? house->TryGetCell({Engine::RoundToInt(local.x), Engine::RoundToInt(local.y)}) : nullptr;
}

void PanelHouseExpansionMap::Zoom(float change) {
  float scale = std::clamp(grid->Object().LocalScale().x + change * pinchSpeed, zoomScaleMin, zoomScaleMax);
  grid->Object().SetLocalScale(Vector3::One() * scale);
}

void PanelHouseExpansionMap::ShowTileErrorMessage() {
  panelMessage->SetActive(true);
  // A further error replaces the running timer, so the message stays for the full duration again.
  message = Engine::After(messageDuration).Subscribe([this] { panelMessage->SetActive(false); });
}

// ---------- input ----------

void PanelHouseExpansionMap::OnPointerDown(Engine::PointerEvent& event) {
  pressing.Dispose();
  fingers.push_back(event.id);
  auto* cell = GetTileModelByInputPosition(event.position);
  if (fingers.size() > 1 || !cell) return;
  // The first cell decides for the whole gesture: if it is already picked, the gesture drops
  // cells. A second finger returns above, so a pinch neither changes this choice nor starts
  // painting.
  isCheckerActivating = !(IsManaging() ? house->IsCellHiddenFromTileMap(*cell) : house->cellsToExpand.Contains(*cell));
  // OnBeginDrag and OnPointerUp dispose this timer, so a finger that moves or lifts sooner does
  // not paint.
  pressing = Engine::After(multiSelectThreshold).Subscribe([this, at = event.position] { BeginPainting(at); });
}

void PanelHouseExpansionMap::BeginPainting(Vector2 point) {
  isMultiSelect = true;
  scrollRect->SetEnabled(false);
  InputMultipleCell(point);
}

void PanelHouseExpansionMap::OnPointerUp(Engine::PointerEvent& event) {
  pressing.Dispose();
  std::erase(fingers, event.id);
  isMultiSelect = false;
  scrollRect->SetEnabled(true);
}

void PanelHouseExpansionMap::Tap(Vector2 point) {
  if (auto* cell = GetTileModelByInputPosition(point)) IsManaging() ? TapToHide(*cell) : TapToBuy(*cell);
}

void PanelHouseExpansionMap::TapToBuy(const CellModel& cell) {
  if (!isCheckerActivating) return RemoveTileFromBuy(cell);
  if (!house->IsConnected(cell)) ShowTileErrorMessage();
  AddTileToBuy(cell);
}

void PanelHouseExpansionMap::TapToHide(const CellModel& cell) {
  if (!cell.isOwn()) return;
  if (!house->CanChangeVisibility(&cell)) return ShowTileErrorMessage();
  SetHidden(cell, isCheckerActivating);
}

void PanelHouseExpansionMap::InputMultipleCell(Vector2 point) {
  auto* cell = GetTileModelByInputPosition(point);
  if (!cell) return;
  if (!IsManaging())
    isCheckerActivating ? AddTileToBuy(*cell) : RemoveTileFromBuy(*cell);
  else if (cell->isOwn() && house->CanChangeVisibility(cell))
    SetHidden(*cell, isCheckerActivating);
}

void PanelHouseExpansionMap::AddTileToBuy(const CellModel& cell) {
  if (house->CanBuy(&cell)) house->cellsToExpand.Add(cell);
}
void PanelHouseExpansionMap::RemoveTileFromBuy(const CellModel& cell) {
  if (house->CanRemoveFromBasket(cell)) house->cellsToExpand.Remove(cell);
}

void PanelHouseExpansionMap::SetHidden(const CellModel& cell, bool hidden) {
  // The two sets hold only differences from the present state. A hidden cell that shall be shown
  // is added to cellsToActivate; if it shall stay hidden after all, it is just removed from there,
  // and cellsToHide is not touched.
  auto& picked = cell.isHide() ? house->cellsToActivate : house->cellsToHide;
  hidden == cell.isHide() ? picked.Remove(cell) : picked.Add(cell);
}

}  // namespace Game
