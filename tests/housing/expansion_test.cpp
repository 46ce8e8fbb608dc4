// The map on which players enlarge their houses.
#include "game/data/model/item_storage_model.h"
#include "game/data/model/model_manager.h"
#include "net/schema/housing.h"
#include "server/room.h"
#include "support/home.h"

using namespace Game;
using Engine::Vector2;

namespace {

struct Expansion : Home {
  // The game is a member, so it is already running on the device of Home when the player is sent
  // home here.
  Expansion() {
    GoHome(game);
    OpenMap();
  }
  void OpenMap() {
    game.Frames(5);
    game.Tap("m_buttonHousingExpand");
    game.Frames(5);
  }
  // The middle of the map is cell (0, 0) and each cell is 44 units wide, so Cell(0, 3) lies 132
  // units up. The grid turns this into a place on the screen, wherever it has been moved.
  Vector2 Cell(int x, int y) {
    constexpr float size = 44;
    return game.See("grid").ToWorld({size * float(x), size * float(y)}).XY();
  }
  // Answers yes and waits until the map has closed. With losesLine the connection drops right
  // after the tap, while the request is on its way. A failed wait only ends this method, not the
  // test that called it.
  void Confirm(bool losesLine = false) {
    game.Frames(5);
    game.Tap("buttonYes");
    if (losesLine) game.server.Do([this] { game.server.World().DropConnections(); });
    ASSERT_TRUE(game.WaitUntil([&] { return !game.Sees("UIHouseExpansion"); }));
    game.Frames(5);
  }
  static int Gold() { return ModelManager::Instance().Items().GetCount(101); }
  // The cell must exist in the model, shown or not.
  static const CellModel& Model(int x, int y) { return *Room().houseModel()->TryGetCell({x, y}); }

  PlayedGame game{device};
};

}  // namespace

TEST_F(Expansion, FourCellsAreChosenPaidAndWalkedInto) {
  int gold = Gold();
  std::vector<int> rows;
  device->server->Do([&] {
    // Set up before anything is bought, to note the order in which the request lists the cells.
    device->server->World().OnAnswered<Packet::HouseCellBuyClient>([&](auto&, auto& request) {
      for (auto* cell : *request.CellList()) rows.push_back(cell->PosY());
    });
  });
  game.TapAt(Cell(5, 5));
  game.Frames(2);
  EXPECT_TRUE(game.Sees("apart")) << "it doesn't touch the house";
  game.Drag(Cell(0, 3), Cell(0, 6), 12, 0.3);
  game.Frames(3);
  // The drag has picked rows 3 to 6. The lone cell tapped before isn't among them.
  EXPECT_EQ(game.Read("m_textBasket"), "4");
  game.Tap("m_buttonBuyGold");
  Confirm();
  // Each further cell costs more, 2500 in all.
  EXPECT_EQ(Gold(), gold - 200 - 400 - 700 - 1200);
  EXPECT_EQ(rows, (std::vector{6, 5, 4, 3})) << "from the back, as the server takes them";
  EXPECT_TRUE(Model(0, 6).isShown());
  EXPECT_FALSE(Find(733001)) << "what stood at the fallen wall went back into the inventory";

  game.See("Player").SetPosition({0, 0, 4});
  game.HoldKey('w');
  game.Pass(4);
  game.ReleaseKey('w');
  // Past 11 she is in the new cells, and below 13 something has stopped her at their end.
  EXPECT_GT(game.See("Player").Position().z, 11);
  EXPECT_LT(game.See("Player").Position().z, 13);

  OpenMap();
  game.Tap("mode 1");
  game.Frames(3);
  game.TapAt(Cell(0, 4));
  game.Frames(2);
  EXPECT_TRUE(game.Sees("apart")) << "the cells behind it would be cut off";
  // Only the outermost cell can be hidden without cutting off others. It stays the player's own,
  // as the check below shows.
  game.TapAt(Cell(0, 6));
  game.Frames(3);
  game.Tap("m_buttonSave");
  Confirm();
  EXPECT_FALSE(Model(0, 6).isShown());
  EXPECT_TRUE(Model(0, 6).isOwn());

  OpenMap();
  game.Tap("mode 1");
  game.Frames(3);
  game.TapAt(Cell(0, 6));
  game.Frames(3);
  game.Tap("m_buttonSave");
  Confirm(true);
  EXPECT_TRUE(game.WaitUntil([] { return Model(0, 6).isShown(); }, 10)) << "its news may come on the next line";
}

// The answer to the first purchase comes while the game asks the player to confirm the second one.
TEST_F(Expansion, TappingTwiceOverASlowConnectionPaysOnce) {
  int gold = Gold();
  // Answers now take long enough for a second tap to come before the first one.
  device->server->Do([&] { device->server->World().orders.delay = 1; });
  game.TapAt(Cell(0, 3));
  for (int i = 0; i < 2; ++i) {
    game.Frames(3);
    game.Tap("m_buttonBuyGold");
    game.Frames(5);
    // Only the first purchase is confirmed here. The second question stays open while the answer
    // to the first arrives.
    if (i == 0) game.Tap("buttonYes");
  }
  ASSERT_TRUE(game.WaitUntil([&] { return Gold() == gold - 200; }, 5));
  game.Pass(1);
  // By now the cell is already bought, so this yes must not cost anything.
  game.Tap("buttonYes");
  game.Pass(3);
  EXPECT_TRUE(game.CanTap("m_buttonHousingExpand"));
  EXPECT_EQ(Gold(), gold - 200);
}
