/*
 * Holds the grid of a house's cells, with what the player owns, hides and is about to change.
 * `SetCells` takes in a new state and derives the walls from it. Purchases and changes of
 * visibility are first collected in lists of picked cells, which the checks combine with the
 * current state. Those checks walk from neighbour to neighbour, so that the house doesn't fall
 * apart into separate pieces. Prices come from the expansion designs, which are ordered by cell
 * count.
 */
#include "rules/house/house_model.h"

#include <algorithm>
#include <stdexcept>

namespace Game {

static constexpr Direction directions[] = {Direction::Forward, Direction::Right, Direction::Back, Direction::Left};

// ---------- cells ----------

CellModel::CellModel(Vector2Int position, bool isDefaultType)
    : position(position),
      isDefaultType(isDefaultType),
      walls{WallModel(Direction::Forward, position), WallModel(Direction::Right, position),
            WallModel(Direction::Back, position), WallModel(Direction::Left, position)} {}

// The result may lie outside the grid, for which `TryGetCell` gives null.
Vector2Int CellModel::GetNeighborPosition(Direction direction) const {
  switch (direction) {
    case Direction::Forward:
      return {position.x, position.y + 1};
    case Direction::Right:
      return {position.x + 1, position.y};
    case Direction::Back:
      return {position.x, position.y - 1};
    case Direction::Left:
      return {position.x - 1, position.y};
  }
  throw std::invalid_argument("Invalid Direction");
}

// Notifies even if the value is the same as before.
void CellModel::SetOwn(bool value) {
  own = value;
  changed.OnNext();
}

void CellModel::SetHide(bool value) {
  hidden = value;
  changed.OnNext();
}

// ---------- the grid ----------

HouseModel::HouseModel(DesignPtr<HouseSizeDesign> design, const ExpansionDesigns& expansions, const Positions& hidden,
                       const Positions& expanded)
    : sizeDesign(std::move(design)) {
  for (auto& expansion : expansions) expansionDesigns.emplace(expansion->ExpansionCount, expansion);
  // Both ends are included. `TryGetCell` computes its index from this order, row by row with x
  // running fastest.
  for (int y = sizeDesign->YStartPosition; y <= sizeDesign->YEndPosition; ++y)
    for (int x = sizeDesign->XStartPosition; x <= sizeDesign->XEndPosition; ++x)
      cells.push_back(std::make_unique<CellModel>(Vector2Int{x, y}, sizeDesign->IsDefaultPosition(x, y)));
  SetCells(hidden, expanded);
}

// Replaces the whole state: a cell that is in neither list is set to not owned and not hidden.
// Positions outside the grid have no effect.
void HouseModel::SetCells(const Positions& hidden, const Positions& expanded) {
  for (auto& cell : cells) {
    cell->SetOwn(std::ranges::count(expanded, cell->position));
    cell->SetHide(std::ranges::count(hidden, cell->position));
  }
  // Has to come last, since a wall depends on the new state of the cells on both sides.
  SetWalls();
}

// Walls stand around the shown cells, and at the edge of the grid.
void HouseModel::SetWalls() {
  for (auto& cell : cells)
    for (auto direction : directions) {
      auto* neighbor = TryGetCell(cell->GetNeighborPosition(direction));
      // Between a shown and an unshown cell, only the shown one gets the wall, so it isn't there
      // twice.
      cell->SetWall(direction, !neighbor || (cell->isShown() && !neighbor->isShown()));
    }
}

Vector2Int HouseModel::GetHouseSize() const {
  return {sizeDesign->XEndPosition - sizeDesign->XStartPosition + 1,
          sizeDesign->YEndPosition - sizeDesign->YStartPosition + 1};
}

const CellModel* HouseModel::TryGetCell(Vector2Int position) const {
  auto size = GetHouseSize();
  int column = position.x - sizeDesign->XStartPosition, row = position.y - sizeDesign->YStartPosition;
  // Column and row are checked separately, since a column of -1 would otherwise lead to the last
  // cell of the row before. In a grid that starts at (-2, -2) and is 5 wide, (0, -1) has column 2
  // and row 1, so index 7.
  bool isInside = column >= 0 && column < size.x && row >= 0 && row < size.y;
  return isInside ? cells[std::size_t(row * size.x + column)].get() : nullptr;
}

int HouseModel::GetCurrentExpansionCount() const {
  return int(std::ranges::count_if(cells, [](auto& cell) { return cell->isOwn(); }));
}
int HouseModel::GetDefaultCellCount() const {
  return int(std::ranges::count_if(cells, [](auto& cell) { return cell->isDefaultType; }));
}

void HouseModel::SetTileManageType(CellManageType type) {
  manageType = type;
  changedTileManageType.OnNext();
}

// ---------- what the player is about to change ----------

bool HouseModel::Picked::Contains(const CellModel& cell) const { return std::ranges::count(cells, &cell); }

void HouseModel::Picked::Add(const CellModel& cell) {
  // Keeps each cell in the list at most once, and listeners hear only of real changes.
  if (Contains(cell)) return;
  cells.push_back(&cell);
  changed.OnNext();
}

void HouseModel::Picked::Remove(const CellModel& cell) {
  if (std::erase(cells, &cell)) changed.OnNext();
}

void HouseModel::ClearExpand() {
  cellsToExpand.cells.clear();
  changed.OnNext();
}

void HouseModel::ClearManagingTiles() {
  cellsToHide.cells.clear();
  cellsToActivate.cells.clear();
  // Notifies once, after both lists are empty, so that no listener sees just one of them cleared.
  changed.OnNext();
}

// ---------- one piece ----------

HouseModel::Cells HouseModel::NeighborsOf(const CellModel& cell) const {
  // Holds two cells in a corner of a larger grid and four in its middle. Cells beyond the edge are
  // left out, so callers needn't check for null.
  Cells found;
  for (auto direction : directions)
    if (auto* neighbor = TryGetCell(cell.GetNeighborPosition(direction))) found.push_back(neighbor);
  return found;
}

bool HouseModel::CanBuy(const CellModel* cell) const { return cell && cell->CanBuy() && IsConnected(*cell); }

// Cells in the basket count as well, so a player can pick a row of cells that leads away from the
// house.
bool HouseModel::IsConnected(const CellModel& cell) const {
  return std::ranges::any_of(
      NeighborsOf(cell), [this](auto* neighbor) { return neighbor->isShown() || cellsToExpand.Contains(*neighbor); });
}

// A cell can only go if each of its neighbours in the basket still reaches a shown cell without
// it. If A touches the house and B only touches A, B can be removed but A can't.
bool HouseModel::CanRemoveFromBasket(const CellModel& cell) const {
  if (!cellsToExpand.Contains(cell)) return false;
  return std::ranges::all_of(NeighborsOf(cell), [&](auto* neighbor) {
    // Starting with the removed cell as visited makes the search treat it as gone. Each neighbour
    // needs a fresh set, or the search for one would block the paths of the next.
    Visited visited{&cell};
    return !cellsToExpand.Contains(*neighbor) || IsReachingToShownCell(*neighbor, visited);
  });
}

// Searches depth first through cells in the basket. All branches share `visited`, so circles end
// and no cell is entered twice.
bool HouseModel::IsReachingToShownCell(const CellModel& cell, Visited& visited) const {
  visited.insert(&cell);
  return std::ranges::any_of(NeighborsOf(cell), [&](auto* neighbor) {
    if (visited.contains(neighbor)) return false;
    return neighbor->isShown() || (cellsToExpand.Contains(*neighbor) && IsReachingToShownCell(*neighbor, visited));
  });
}

bool HouseModel::IsVisibleAfterEdits(const CellModel& cell) const {
  return (cell.isShown() || cellsToActivate.Contains(cell)) && !cellsToHide.Contains(cell);
}

// Serves for hiding and for showing. The cell needs a neighbour that will be visible, and each
// such neighbour must reach a default cell on a path that doesn't pass through this one.
bool HouseModel::CanChangeVisibility(const CellModel* cell) const {
  if (!cell) return false;
  auto neighbors = NeighborsOf(*cell);
  std::erase_if(neighbors, [this](auto* neighbor) { return !IsVisibleAfterEdits(*neighbor); });
  return !neighbors.empty() && std::ranges::all_of(neighbors, [&](auto* neighbor) {
    Visited visited{cell};
    return IsReachingToDefaultCell(*neighbor, visited);
  });
}

// Judges the cells around `cell`, not `cell` itself. A cell marked for hiding blocks the way even
// if it is a default one, while a hidden cell that is owned and marked for activation lets it
// through.
bool HouseModel::IsReachingToDefaultCell(const CellModel& cell, Visited& visited) const {
  visited.insert(&cell);
  return std::ranges::any_of(NeighborsOf(cell), [&](auto* neighbor) {
    if (cellsToHide.Contains(*neighbor)) return false;
    if (neighbor->isDefaultType) return true;
    bool isPassable = neighbor->isOwn() && (!neighbor->isHide() || cellsToActivate.Contains(*neighbor));
    return isPassable && !visited.contains(neighbor) && IsReachingToDefaultCell(*neighbor, visited);
  });
}

// Looks only at hiding and its pending edits, not at ownership, unlike `IsVisibleAfterEdits`.
bool HouseModel::IsCellHiddenFromTileMap(const CellModel& cell) const {
  return cell.isHide() ? !cellsToActivate.Contains(cell) : cellsToHide.Contains(cell);
}

// Pending edits count, because the search takes both lists into account. Default cells are where
// the paths lead, so they aren't checked themselves.
bool HouseModel::IsInOnePiece() const {
  return std::ranges::all_of(cells, [this](auto& cell) {
    Visited visited;
    return !cell->isShown() || cell->isDefaultType || IsReachingToDefaultCell(*cell, visited);
  });
}

// ---------- prices ----------

int HouseModel::GetExpansionLevel(int count) const {
  // Counts the rows that begin at or below `count`. With rows at 1, 5 and 10, a count of 7 gives
  // level 2 and a count of 0 gives level 0.
  return int(std::distance(expansionDesigns.begin(), expansionDesigns.upper_bound(count)));
}

// Each row sets the price from its own cell on, up to where the next row begins. Adds them up from the last one back.
int HouseModel::GetTotalExpansionPrice(TypeDesign::ItemMainType type, int count) const {
  int sum = 0;
  for (auto step = expansionDesigns.upper_bound(count); step != expansionDesigns.begin();) {
    --step;
    // The cells before this row's first one are left to the rows before it. With a price of 100
    // from cell 1 and 200 from cell 4, a count of 5 gives 2 * 200 + 3 * 100 = 700.
    int cheaper = std::max(step->first - 1, 0);
    sum += (count - cheaper) * step->second->GetPrice(type).Count;
    count = cheaper;
  }
  return sum;
}

ItemWithCountDesign HouseModel::GetRequiredExpansionPrice(TypeDesign::ItemMainType type, int count) const {
  int owned = GetCurrentExpansionCount();
  // The difference of two totals charges each new cell at its own step. With the prices from
  // above, two more cells after 3 owned ones cost 700 - 300 = 400.
  return {type, 0, GetTotalExpansionPrice(type, owned + count) - GetTotalExpansionPrice(type, owned)};
}

}  // namespace Game
