/*
 * Checks which cells of a house can be bought, hidden and shown again, where walls stand, and what
 * more cells cost. A Room turns a drawing into a model, with the price table and the grid's size
 * made from text as the game's tables are. Its Where answers with a drawing as well, so a question
 * asked of all cells can be compared at a glance. Drawings begin with the top row while y grows
 * upwards, so the two conversions in Room must mirror each other.
 */
#include "rules/house/house_model.h"

#include <gtest/gtest.h>

#include <cstring>

using namespace Game;
using ItemMainType = TypeDesign::ItemMainType;

namespace {

// A room drawn as rows of letters, the first at the top:
// # always there, o bought, h bought and hidden, . free, b in the basket, x to be hidden, s to be shown again.
class Room {
 public:
  explicit Room(std::vector<std::string> drawn) : rows(std::move(drawn)) {
    HouseModel::Positions hidden, expanded;
    // Both h and s are bought and hidden at first, and x is bought and visible. The cells drawn as
    // # aren't listed, since they come with the size.
    ForEach([&](Vector2Int at, char letter) {
      if (std::strchr("ohxs", letter)) expanded.push_back(at);
      if (letter == 'h' || letter == 's') hidden.push_back(at);
    });
    model = std::make_unique<HouseModel>(Size(), Expansions(), hidden, expanded);
    // A second pass is needed because the baskets take cells of the finished model. An x or s is a
    // wish in a basket, not yet a change to the cell.
    ForEach([&](Vector2Int at, char letter) {
      if (letter == 'b') model->cellsToExpand.Add(*model->TryGetCell(at));
      if (letter == 'x') model->cellsToHide.Add(*model->TryGetCell(at));
      if (letter == 's') model->cellsToActivate.Add(*model->TryGetCell(at));
    });
  }

  // The drawing with a dot for each cell for which the condition doesn't hold.
  template <class F>
  std::vector<std::string> Where(F holds) const {
    auto marked = rows;
    ForEach([&](Vector2Int at, char) {
      // Turns the position back into a row: in a drawing of four rows, y = 0 is row 3. The grid is
      // as large as the drawing, so each position in it has a cell.
      if (!holds(*model->TryGetCell(at))) marked[rows.size() - 1 - std::size_t(at.y)][std::size_t(at.x)] = '.';
    });
    return marked;
  }

  std::unique_ptr<HouseModel> model;

 private:
  template <class F>
  void ForEach(F action) const {
    for (std::size_t y = 0; y < rows.size(); ++y)
      for (std::size_t x = 0; x < rows[y].size(); ++x) action(Vector2Int{int(x), int(rows.size() - 1 - y)}, rows[y][x]);
  }
  // The cells that are always there form a rectangle.
  DesignPtr<HouseSizeDesign> Size() const {
    // The limits begin outside any drawing used here, so the first # replaces all four.
    int left = 99, right = -1, bottom = 99, top = -1;
    ForEach([&](Vector2Int at, char letter) {
      if (letter != '#') return;
      left = std::min(left, at.x), right = std::max(right, at.x);
      bottom = std::min(bottom, at.y), top = std::max(top, at.y);
    });
    // The end positions are inclusive, so a drawing five letters wide ends at 4.
    return Read<HouseSizeDesign>(
        "id,x_start_position,x_end_position,y_start_position,y_end_position,default_x_start_position,"
        "default_x_end_position,default_y_start_position,default_y_end_position,furniture_limit\n",
        {1, 0, int(rows[0].size()) - 1, 0, int(rows.size()) - 1, left, right, bottom, top, 9});
  }
  // Each row holds the count from which its price applies: the first to fourth cells cost 100 gold
  // each, the fifth to ninth 200, and from the tenth on 500.
  static HouseModel::ExpansionDesigns Expansions() {
    auto header = "id,group_id,expansion_count,buy_gold_cost,buy_gem_cost\n";
    return {Read<HouseExpansionDesign>(header, {1, 1, 1, 100, 1}),
            Read<HouseExpansionDesign>(header, {2, 1, 5, 200, 2}),
            Read<HouseExpansionDesign>(header, {3, 1, 10, 500, 5})};
  }
  template <class T>
  static DesignPtr<T> Read(std::string table, const std::vector<int>& cells) {
    for (int cell : cells) table += std::to_string(cell) + ",";
    // The last comma becomes the line break that ends the row. This needs at least one number, or
    // the header would lose its own line break.
    table.back() = '\n';
    Tavi::CsvParser parser;
    parser.Parse(table);
    // Row 0 is the header, so the values are in row 1.
    return std::make_shared<const T>(TableRow(parser, 1));
  }

  std::vector<std::string> rows;
};

using Drawing = std::vector<std::string>;

}  // namespace

// The basket holds a chain from (0, 2) over (0, 1) to (1, 1), which touches the house. Taking out
// either of the last two would cut off the rest.
TEST(HouseModel, CellsInTheBasketStayConnected) {
  // A cell beside one in the basket can be bought, too. Only the far end of a chain can leave the basket again.
  Room room({".....", "b.##.", "bb##.", "....."});
  auto& model = *room.model;
  EXPECT_EQ(room.Where([&](auto& cell) { return model.CanRemoveFromBasket(cell); }),
            (Drawing{".....", "b....", ".....", "....."}));
  // Cells already in the basket are left out, as they aren't asked about here. The corners (4, 0)
  // and (4, 3) are missing from the list because they touch the house only diagonally, and (1, 3)
  // because its neighbours are all free.
  std::vector<Vector2Int> free;
  for (auto& cell : model.GetCells())
    if (model.CanBuy(cell.get()) && !model.cellsToExpand.Contains(*cell)) free.push_back(cell->position);
  EXPECT_EQ(free,
            (std::vector<Vector2Int>{{0, 0}, {1, 0}, {2, 0}, {3, 0}, {4, 1}, {1, 2}, {4, 2}, {0, 3}, {2, 3}, {3, 3}}));
  EXPECT_FALSE(model.CanBuy(nullptr));
}

TEST(HouseModel, ShownCellsStayConnected) {
  struct Case {
    const char* what;
    Drawing room, changeable;
  };
  for (auto& [what, drawn, changeable] : std::vector<Case>{
           {"the end of a chain may go, its middle may not", {"##ooo", "##..."}, {"....o", "....."}},
           {"two ways round let any one of them go", {"##oo", "##oo"}, {"..oo", "..oo"}},
           {"once the end is to go, so may the next", {"##oox", "##..."}, {"...ox", "....."}},
           {"a hidden one comes back only beside one that is seen", {"##ohh", "##..."}, {"..oh.", "....."}},
           {"also beside one that is coming back", {"##osh", "##..."}, {"...sh", "....."}}}) {
    // In the third case, the x at the end is already to be hidden. The o beside it then holds
    // nothing together any more and may go as well, and the x itself may still be changed back.
    Room room(drawn);
    auto bought = [&](const CellModel& cell) { return cell.isOwn() && room.model->CanChangeVisibility(&cell); };
    EXPECT_EQ(room.Where(bought), changeable) << what;
  }
}

TEST(HouseModel, WallsStandAroundShownCells) {
  Room room({"...", "#oh", "..."});
  auto walls = [&](int x, int y) {
    std::string shown;
    // The letters stand for the directions 0 to 3, and they are joined in the order of the cell's
    // walls, so the expected texts depend on that order, too.
    for (auto& wall : room.model->TryGetCell({x, y})->walls)
      if (wall.isShown()) shown += "frbl"[int(wall.direction)];
    return shown;
  };
  EXPECT_EQ(walls(0, 1), "fbl") << "open to what was bought";
  // The neighbour on the right is bought but hidden, so it counts as outside and a wall closes
  // that side.
  EXPECT_EQ(walls(1, 1), "frb");
  EXPECT_EQ(walls(2, 1), "r") << "the edge of the grid";
  EXPECT_EQ(walls(1, 2), "f");
  // The first list holds the hidden cells and is empty now, so the wall between the two bought
  // ones goes. The position (7, 7) lies outside the grid of three by three and must be passed
  // over.
  room.model->SetCells({}, {{2, 1}, {1, 1}, {7, 7}});
  EXPECT_EQ(walls(1, 1), "fb");
  EXPECT_EQ(walls(2, 1), "frb");
  room.model->SetCells({}, {});
  EXPECT_EQ(room.model->GetCurrentExpansionCount(), 0) << "each list replaces the last one";
}

TEST(HouseModel, PricesClimbInSteps) {
  Room room({"##oooo", "##oooh"});
  auto& model = *room.model;
  // Four cells at 100, five at 200 and three at 500 make 400 + 1000 + 1500 = 2900.
  EXPECT_EQ(model.GetTotalExpansionPrice(ItemMainType::Gold, 12), 2900);
  // Four cells at 1 and four at 2 make 12.
  EXPECT_EQ(model.GetTotalExpansionPrice(ItemMainType::Gem, 8), 12);
  EXPECT_EQ(model.GetTotalExpansionPrice(ItemMainType::Gold, 0), 0);
  // The next four are the ninth to the twelfth: 200 + 3 * 500 = 1700. If the hidden cell didn't
  // count as owned, one more would fall into the cheaper step.
  EXPECT_EQ(model.GetRequiredExpansionPrice(ItemMainType::Gold, 4), (ItemWithCountDesign{ItemMainType::Gold, 0, 1700}))
      << "eight are owned, one of them hidden";
  // The ninth cell still belongs to the second step, which ends before the tenth.
  EXPECT_EQ(model.GetExpansionLevel(9), 2);
}
