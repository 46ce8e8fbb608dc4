#pragma once
#include <map>
#include <vector>

#include "core/ui_events.h"
#include "engine/canvas/pointer_event.h"
#include "rules/house/house_model.h"
#include "ui/list/scene_object_pool.h"

namespace Tavi {
class ScrollRectCustom;
}

namespace Game {

// One cell on the map, with its marks.
class PanelHouseExpansionMapElement : public Tavi::SceneObjectPool<PanelHouseExpansionMapElement> {
 public:
  FIELDS(SceneObjectPool<PanelHouseExpansionMapElement>, imageBasket, imageOwned, imageCannotChange, imageHidden)
  void Set(const CellModel& cell, const HouseModel& house);
  void OnDeallocated() override { following.Dispose(); }

 private:
  void Show(const CellModel& cell, const HouseModel& house);

  Engine::Child<Engine::SceneObject> imageBasket, imageOwned, imageCannotChange, imageHidden;
  Engine::SerialSubscription following;
};

// The grid of a room, seen from above. A tap changes one cell, a finger held down changes many, and two fingers zoom.
class PanelHouseExpansionMap : public Engine::Component,
                               public Engine::PointerDownHandler,
                               public Engine::PointerUpHandler,
                               public Engine::DragHandler,
                               public Tavi::IUIHideHandler {
 public:
  FIELDS(Engine::Component, pool, grid, scrollRect, panelMessage, tileSize, pinchSpeed, zoomScaleMax, zoomScaleMin,
         multiSelectThreshold, messageDuration)

  void Set(HouseModel& newHouse);

  void OnStart() override;
  void OnUIHide() override { Clear(); }
  void OnPointerDown(Engine::PointerEvent& event) override;
  void OnPointerUp(Engine::PointerEvent& event) override;
  void OnBeginDrag(Engine::PointerEvent&) override { pressing.Dispose(); }
  void OnDrag(Engine::PointerEvent&) override {}

 private:
  void Clear();
  const CellModel* GetTileModelByInputPosition(Engine::Vector2 point) const;
  void BeginPainting(Engine::Vector2 point);
  void Tap(Engine::Vector2 point);
  void TapToBuy(const CellModel& cell);
  void TapToHide(const CellModel& cell);
  // Treats the cell like the first one of the gesture: all of them are picked, or all are dropped.
  void InputMultipleCell(Engine::Vector2 point);
  void AddTileToBuy(const CellModel& cell);
  void RemoveTileFromBuy(const CellModel& cell);
  void SetHidden(const CellModel& cell, bool hidden);
  void Zoom(float change);
  void ShowTileErrorMessage();
  bool IsManaging() const { return house->cellManageType() == CellManageType::Management; }

  Engine::Ref<PanelHouseExpansionMapElement> pool;
  Engine::Ref<Engine::RectTransform> grid;
  Engine::Ref<Tavi::ScrollRectCustom> scrollRect;
  Engine::Ref<Engine::SceneObject> panelMessage;
  float tileSize = 44, pinchSpeed = 0.25f, zoomScaleMax = 2, zoomScaleMin = 0.5f;
  float multiSelectThreshold = 0.25f, messageDuration = 0.5f;

  HouseModel* house = nullptr;  // belongs to the world, which outlives its screens
  std::vector<Engine::Ref<PanelHouseExpansionMapElement>> tiles;
  std::vector<int> fingers;
  bool isCheckerActivating = false, isMultiSelect = false;
  Engine::SerialSubscription pressing, message;
};

}  // namespace Game
