// A home of one's own: what stands in it, and how it is furnished.
#include <gtest/gtest.h>

#include "data/model/model_manager.h"
#include "flow/world/world_manager.h"
#include "housing/furniture/furniture_drag_object.h"
#include "housing/furniture/furniture_editing_manager.h"
#include "housing/furniture/furniture_object.h"
#include "housing/rooms/room_world.h"
#include "support/game.h"

using namespace Game;
using Engine::Vector3;

namespace {

constexpr int Bed = 711001, Table = 713001, Chair = 712001, Picture = 731001;

struct Home : testing::Test {
  void GoHome(PlayedGame& game) {
    if (std::exchange(isKnown, true)) {
      game.ReachTitle();
      game.Tap("buttonStart");
      ASSERT_TRUE(game.WaitForCity());
    } else {
      game.EnterCity();
    }
    game.Tap("menu");
    game.Frames(5);
    game.Tap("buttonHouse");
    game.Frames(5);
    game.Tap("buttonYes");
    ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("UIHouseMain"); }));
    game.Frames(5);
  }

  static RoomWorld& Room() { return dynamic_cast<RoomWorld&>(*WorldManager::Instance().CurrentWorld()); }
  static FurnitureObjectStorage& Storage() { return Room().furnitureObjectStorage; }
  static FurnitureEditingManager& Editor() { return FurnitureEditingManager::Instance(); }
  static FurnitureObject* Find(int design) {
    for (auto* piece : Storage().GetFurnitureObjects())
      if (piece->Design().Id == design) return piece;
    return nullptr;
  }
  static FurnitureStorageModel::Furniture Owned(int design) {
    for (auto& item : Editor().TemporaryFurnitureStorage)
      if (item->furnitureDesign->Id == design) return item;
    return nullptr;
  }
  static void MoveTo(TilePosition position) { Editor().DragObject().SetLocation(position, Vector3::Up()); }

  std::shared_ptr<Device> device = std::make_shared<Device>();
  bool isKnown = false;
};

}  // namespace

TEST_F(Home, IsFoundAsItWasLeft) {
  {
    PlayedGame game(device);
    GoHome(game);
    Editor().BeginEditing();
    ASSERT_TRUE(Find(Bed));
    Editor().Select(*Find(Bed));
    MoveTo({0, 0, 4});
    Editor().CreateFromInventory(Owned(Chair));
    ASSERT_TRUE(game.WaitUntil([] { return Editor().DragObject().Held(); }));
    MoveTo({-6, 0, 0});
    Editor().Select(*Find(Table));
    Editor().Remove(*Find(Table)->model());
    game.Frames(3);
    Editor().EndFurnitureEditing();
    game.Frames(5);
    game.Tap("buttonYes");
    ASSERT_TRUE(game.WaitUntil([] { return Find(Chair) != nullptr; }));
    EXPECT_FALSE(Find(Table));
  }
  device->RestartServer();
  PlayedGame game(device);
  GoHome(game);
  EXPECT_EQ(Find(Bed)->Object().Position(), Vector3(0, 0, 2));
  EXPECT_EQ(Find(Chair)->Object().Position(), Vector3(-3, 0, 0));
  EXPECT_FALSE(Find(Table));
  Editor().BeginEditing();
  EXPECT_TRUE(Owned(Table));
}

TEST_F(Home, WallsHoldPeopleAndNoRays) {
  PlayedGame game(device);
  GoHome(game);
  game.HoldKey('w');
  game.Pass(5);
  game.ReleaseKey('w');
  EXPECT_LT(game.See("Player").Position().z, 5);
  EXPECT_GT(game.See("Player").Position().z, 4);
}

TEST_F(Home, APieceCantStandInAnother) {
  PlayedGame game(device);
  GoHome(game);
  Editor().BeginEditing();
  game.Frames(2);
  auto& drag = Editor().DragObject();
  auto before = Find(Bed)->locatedModel()->Location();
  Editor().Select(*Find(Bed));
  game.Frames(2);
  EXPECT_FALSE(drag.IsColliding());
  MoveTo(Find(Table)->locatedModel()->Location().tilePosition);
  game.Frames(2);
  EXPECT_TRUE(drag.IsColliding());
  MoveTo({-10, 0, 7});  // into the wall
  game.Frames(2);
  EXPECT_TRUE(drag.IsColliding());
  MoveTo(before.tilePosition);
  game.Frames(2);
  EXPECT_FALSE(drag.IsColliding());
  Editor().PlaceFurniture();
  EXPECT_TRUE(Storage().GetChanges().IsEmpty());
}
