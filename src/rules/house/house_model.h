// The grid of a room, at home or on a floor of a building: the cells that always belong to it, those that were bought,
// and those that the player is about to change.
#pragma once
#include <array>
#include <map>
#include <memory>
#include <set>
#include <vector>

#include "core/changed_subject.h"
#include "core/vector2_int.h"
#include "rules/design/housing_design.h"

namespace Game {

using Tavi::Vector2Int;

enum class Direction { Forward, Right, Back, Left };
enum class CellManageType { Expansion, Management };

class WallModel {
 public:
  WallModel(Direction direction, Vector2Int position) : direction(direction), position(position) {}

  bool isShown() const { return shown; }
  void SetShown(bool value) { shown = value; }

  const Direction direction;
  const Vector2Int position;  // of the cell whose wall it is

 private:
  bool shown = false;
};

// A cell is two metres square. Its middle lies at (2x, 0, 2y).
class CellModel {
 public:
  CellModel(Vector2Int position, bool isDefaultType);

  bool isOwn() const { return own; }
  bool isHide() const { return hidden; }
  bool isShown() const { return isDefaultType || (own && !hidden); }
  bool CanBuy() const { return !own && !isDefaultType; }

  Vector2Int GetNeighborPosition(Direction direction) const;
  void SetOwn(bool value);
  void SetHide(bool value);
  void SetWall(Direction direction, bool shown) { walls.at(std::size_t(direction)).SetShown(shown); }

  const Vector2Int position;
  const bool isDefaultType;
  std::array<WallModel, 4> walls;
  Tavi::ChangedSubject changed;

 private:
  bool own = false, hidden = false;
};

class HouseModel {
 public:
  using Positions = std::vector<Vector2Int>;
  // In the order in which they were picked.
  using Cells = std::vector<const CellModel*>;
  using ExpansionDesigns = std::vector<DesignPtr<HouseExpansionDesign>>;

  HouseModel(DesignPtr<HouseSizeDesign> sizeDesign, const ExpansionDesigns& expansionDesigns, const Positions& hidden,
             const Positions& expanded);

  // Replaces everything that was known of the cells by what the server says. Positions outside the grid are ignored.
  void SetCells(const Positions& hidden, const Positions& expanded);

  const std::vector<std::unique_ptr<CellModel>>& GetCells() const { return cells; }
  // Null outside the grid.
  const CellModel* TryGetCell(Vector2Int position) const;
  Vector2Int GetHouseSize() const;
  int GetFurnitureLimit() const { return sizeDesign->FurnitureLimit; }
  // The number of bought cells, with the hidden ones.
  int GetCurrentExpansionCount() const;
  int GetDefaultCellCount() const;

  CellManageType cellManageType() const { return manageType; }
  void SetTileManageType(CellManageType type);
  Tavi::ChangedSubject changedTileManageType;

  // Cells that the player has picked for one of the changes below.
  class Picked {
   public:
    explicit Picked(const Tavi::ChangedSubject& changed) : changed(changed) {}
    bool Contains(const CellModel& cell) const;
    const Cells& Get() const { return cells; }
    void Add(const CellModel& cell);
    void Remove(const CellModel& cell);

   private:
    friend class HouseModel;
    Cells cells;
    const Tavi::ChangedSubject& changed;
  };
  // Fires when one of the three lists below changes.
  Tavi::ChangedSubject changed;
  Picked cellsToExpand{changed}, cellsToHide{changed}, cellsToActivate{changed};
  bool HasChangesInExpand() const { return !cellsToExpand.Get().empty(); }
  bool HasChangesInManagingTiles() const { return !cellsToHide.Get().empty() || !cellsToActivate.Get().empty(); }
  void ClearExpand();
  void ClearManagingTiles();

  // These make sure that the room stays in one piece.
  bool CanBuy(const CellModel* cell) const;
  bool IsConnected(const CellModel& cell) const;
  bool CanRemoveFromBasket(const CellModel& cell) const;
  // Whether a bought cell may be hidden, or shown again.
  bool CanChangeVisibility(const CellModel* cell) const;
  bool IsCellHiddenFromTileMap(const CellModel& cell) const;
  // Whether all shown cells are connected to the default ones.
  bool IsInOnePiece() const;

  int GetExpansionLevel(int count) const;
  // The price of the first `count` cells that are bought.
  int GetTotalExpansionPrice(TypeDesign::ItemMainType type, int count) const;
  // The price of `count` more cells than the house has.
  ItemWithCountDesign GetRequiredExpansionPrice(TypeDesign::ItemMainType type, int count) const;

 private:
  using Visited = std::set<const CellModel*>;

  void SetWalls();
  Cells NeighborsOf(const CellModel& cell) const;
  bool IsVisibleAfterEdits(const CellModel& cell) const;
  bool IsReachingToShownCell(const CellModel& cell, Visited& visited) const;
  bool IsReachingToDefaultCell(const CellModel& cell, Visited& visited) const;

  DesignPtr<HouseSizeDesign> sizeDesign;
  std::map<int, DesignPtr<HouseExpansionDesign>> expansionDesigns;
  std::vector<std::unique_ptr<CellModel>> cells;  // row by row
  CellManageType manageType = CellManageType::Expansion;
};

}  // namespace Game
