// The furniture in a player's own home, and where it can stand.
#include "support/home.h"

#include "game/data/model/furniture_storage_model.h"
#include "game/data/model/land_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/housing/rooms/world_object_house.h"
#include "game/world/world_manager.h"
#include "net/packet.h"
#include "net/schema/housing.h"

using namespace Game;
using Engine::Vector3;

// Works through the editor's methods instead of taps. One piece is moved, one is taken from the
// inventory and one goes back there, so the restart tests all three kinds of change.
TEST_F(Home, IsFoundAsItWasLeft) {
  {
    PlayedGame game(device);
    GoHome(game);
    Editor().BeginEditing();
    ASSERT_TRUE(Find(Bed));
    Editor().Select(*Find(Bed));
    // MoveTo counts in tiles of half a metre: 4 becomes 2 m, and -6 below becomes -3 m.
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

using Pieces = std::vector<Packet::FurniturePosInfo>;

// Hands a push to the house without the server, at a moment that the test chooses. The packet is
// built and read back like a real one, with the furniture as the one field that is set. The server
// knows nothing of it. Needs the player to be in a house, as the cast throws otherwise.
static void HearOfChange(const Pieces& furniture) {
  auto bytes = Tavi::BuildPacket([&](Tavi::PacketBuilder& builder) {
    return Packet::CreateHouseChangeWarpRequestServerNotifyDirect(builder, nullptr, nullptr, &furniture);
  });
  Tavi::Payload packet(std::make_shared<const std::vector<std::uint8_t>>(std::move(bytes)), 0);
  dynamic_cast<WorldObjectHouse&>(Home::Room())
      .HouseChangeWarpRequestServerNotify(*Tavi::Body<Packet::HouseChangeWarpRequestServerNotify>(packet));
}

// The second change comes before the furniture of the first has been loaded.
TEST_F(Home, MayChangeTwiceAtOnce) {
  PlayedGame game(device);
  GoHome(game);
  auto& own = ModelManager::Instance().Furniture().Get();
  // The fields are design, serial number, tile position and direction. The serial numbers are
  // borrowed from the player's own pieces, whatever these are.
  HearOfChange({{Chair, own[0]->Serial, 0, 0, 0, 0}, {Chair, own[1]->Serial, 4, 0, 0, 0}});
  HearOfChange({{Chair, own[0]->Serial, 8, 0, 0, 0}});
  game.Pass(1);
  // Just the chair of the second push may remain, at tile 8 and thus at 4 m. A late arrival from
  // the first would be counted as well.
  ASSERT_EQ(Storage().GetCount(), 1);
  EXPECT_EQ(Find(Chair)->Object().Position(), Vector3(4, 0, 0));
}

TEST_F(Home, HasEachPieceOnceIfThePushComesBeforeTheAnswer) {
  PlayedGame game(device);
  GoHome(game);
  Editor().BeginEditing();
  Editor().CreateFromInventory(Owned(Chair));
  ASSERT_TRUE(game.WaitUntil([] { return Editor().DragObject().Held(); }));
  // Written down while it is held, so that the push describes the very piece that the editor has
  // just placed. Commit then plays the part of the server's answer.
  auto saved = Editor().DragObject().Held()->locatedModel()->Write();
  Editor().PlaceFurniture();
  HearOfChange({saved});
  game.Pass(1);
  Storage().Commit();
  EXPECT_EQ(Storage().GetCount(), 1);
  EXPECT_TRUE(Storage().GetChanges().IsEmpty());
}

TEST_F(Home, APictureIsOnlySeenFromInsideTheRoom) {
  PlayedGame game(device);
  GoHome(game);
  constexpr int Back = 20;  // on a wall that faces -z
  HearOfChange({{Picture, ModelManager::Instance().Furniture().Get()[0]->Serial, 0, 3, 10, Back}});
  game.Pass(1);
  ASSERT_TRUE(Find(Picture));
  // At 180 degrees the player looks away from the wall, and the camera behind them sees the
  // picture from outside. The second 0 checks that it comes back.
  for (float yaw : {0.f, 180.f, 0.f}) {
    Stand(game, {0, 0, 3}, yaw);
    EXPECT_EQ(IsDrawn(Find(Picture)->Object()), yaw == 0);
  }
}

TEST_F(Home, WallsStopThePlayer) {
  PlayedGame game(device);
  GoHome(game);
  game.HoldKey('w');
  // Long enough to reach the wall at z = 5. The lower bound shows that the player has walked at
  // all, and the upper one that the wall held.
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
  // A copy, which outlasts the moves. Back at this place, the bed is no longer a change and there
  // is nothing to save.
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

// Calls `look` with each piece that the shop sells. The piece is being placed, and the room contains no other.
static void TryEachPiece(PlayedGame& game, const std::function<void(FurnitureObject&, bool hangs)>& look) {
  // With the room empty, a collision can come from nothing but the building itself.
  for (auto* piece : Home::Storage().GetFurnitureObjects()) Home::Storage().Remove(*piece);
  Home::Editor().BeginEditing();
  auto& drag = Home::Editor().DragObject();
  for (auto& goods : DesignManager::GetFurnitureShopDesigns()) {
    SCOPED_TRACE(goods->furnitureDesign()->FurnitureName);
    Home::Editor().CreateFromShop(goods);
    ASSERT_TRUE(game.WaitUntil([&] { return drag.Held(); }, 2));
    look(*drag.Held(), drag.Held()->Design().InstallType == TypeDesign::FurnitureInstallType::Wall);
    Home::Editor().Remove(*drag.Held()->model());
    game.Frames(2);
  }
}

// Against a wall, a piece neither sticks in it nor leaves a gap. In the middle of the room, it can be turned to any
// side.
TEST_F(Home, EveryPieceOfTheTableStandsFlushToAWall) {
  PlayedGame game(device);
  GoHome(game);
  auto& drag = Editor().DragObject();
  constexpr float wall = 5;
  TryEachPiece(game, [&](auto& piece, bool hangs) {
    float gap = 0;
    if (hangs) {
      drag.SetLocation({0, 2, 10}, -Vector3::Forward());
      EXPECT_LE(1 + piece.GetFootprint().center.z + piece.GetFootprint().size.z / 2, 3) << "too high";
    } else {
      // Turns the piece by four eighths, so that its back is to the wall.
      drag.AddDirection(4);
      auto box = piece.GetFootprint();
      float back = box.size.z / 2 - box.center.z;
      // The rear edge lies back metres from the origin. With back = 0.5, 4.5 m are left, which
      // makes 9 tiles and no gap. The extra 0.001 keeps a rounding error from turning 9 into 8.
      int steps = int(std::floor((wall - back + 0.001f) * 2));
      MoveTo({0, 0, steps});
      gap = wall - back - 0.5f * float(steps);
    }
    game.Frames(2);
    EXPECT_FALSE(drag.IsColliding());
    EXPECT_TRUE(gap < 0.02f || piece.CanBePlacedOnOthersTop) << "stands away from the wall";
    if (!hangs) MoveTo({0, 0, 0});
    for (int turn = 0; turn < 8; ++turn) {
      drag.AddDirection(1);
      game.Frames(2);
      EXPECT_FALSE(drag.IsColliding() && !hangs) << turn;
    }
  });
}

// Some pieces lie wholly on one side of their own origin. At a wall, they could end up behind it, where nobody can
// reach them.
TEST_F(Home, NoPieceOfTheTableGetsBehindAWall) {
  PlayedGame game(device);
  GoHome(game);
  auto& drag = Editor().DragObject();
  constexpr int wall = 10;  // in half metres
  TryEachPiece(game, [&](auto& piece, bool hangs) {
    auto& model = *piece.locatedModel();
    for (int turn = 0; turn < 8 && !hangs; ++turn, drag.AddDirection(1))
      for (auto [x, z] : {std::pair{wall, 0}, {-wall, 0}, {0, wall}, {0, -wall}}) {
        MoveTo({x, 0, z});
        game.Frames(1);
        // The middle of the footprint in the world, not the origin, which lies on the wall here.
        // With the origin at x = 5 and the centre 0.5 m beyond it, the middle is at 5.5, and the
        // piece must collide.
        auto middle = model.position() + model.rotation() * piece.GetFootprint().center;
        bool isOutside = std::max(std::fabs(middle.x), std::fabs(middle.z)) > 5;
        EXPECT_TRUE(drag.IsColliding() || !isOutside) << turn;
      }
  });
}

TEST_F(Home, HangingPiecesFaceTheRoomOnEveryWall) {
  constexpr float besideTheDoor = 2.5f;
  PlayedGame game(device);
  GoHome(game);
  auto& drag = Editor().DragObject();
  TryEachPiece(game, [&](auto& piece, bool hangs) {
    if (!hangs) return;
    for (auto inwards : {Vector3(0, 0, 1), Vector3(0, 0, -1), Vector3(1, 0, 0), Vector3(-1, 0, 0)}) {
      // The second argument is the direction out of the surface. Going 5 m against it leads to the
      // wall. The shift along z applies to the walls at x = -5 and 5 alone, as inwards.x is 0 for
      // the others: (1, 0, 0) gives the point (-5, 1.5, 2.5).
      drag.SetLocation(TilePosition::Nearest(inwards * -5 + Vector3(0, 1.5f, besideTheDoor * inwards.x)), inwards);
      game.Frames(1);
      EXPECT_FALSE(drag.IsColliding());
      for (int turn = 0; turn < 8; ++turn, drag.AddDirection(1))
        EXPECT_EQ(piece.locatedModel()->rotation() * Vector3::Up(), inwards) << turn;
    }
  });
}

// A player who faces the door gets new pieces there, where they would vanish in the wall around it.
TEST_F(Home, NothingHangsInADoorway) {
  constexpr int land = 5;  // with a building so small that the door is in the wall
  PlayedGame game(device);
  auto hang = [&] {
    Stand(game, {-2, 0, -0.5f}, -90);
    Editor().BeginEditing();
    Editor().CreateFromShop(DesignManager::GetFurnitureShopDesign(DesignManager::FindFurnitureDesign(Picture)));
    ASSERT_TRUE(game.WaitUntil([] { return Editor().DragObject().Held(); }, 2));
    game.Frames(1);
    EXPECT_TRUE(Editor().DragObject().IsColliding());
  };
  GoHome(game);
  hang();
  WorldManager::Instance().ChangeWorldBuilding(*ModelManager::Instance().Lands.Get(land), 1);
  ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("UIBuildingMain"); }));
  hang();
}

// Stored homes may have furniture behind a wall. When the player begins to furnish, it is back in the inventory.
TEST_F(Home, GivesBackFurnitureBehindAWall) {
  constexpr int Bookcase = 714001;
  {
    PlayedGame game(device);
    GoHome(game);
    Editor().BeginEditing();
    // Tile 12 is 6 m, one metre behind the wall. The request goes out without the editor, which
    // takes such pieces back.
    auto hidden = std::make_shared<LocatedFurnitureModel>(Owned(Bookcase), FurnitureLocation({0, 0, 12}, 0, 0));
    Room().SendInteriorSetting({{}, {hidden}}).Subscribe();
    game.Pass(1);
  }
  PlayedGame game(device);
  GoHome(game);
  ASSERT_TRUE(Find(Bookcase));
  game.Tap("m_buttonFurnitureEdit");
  game.Frames(5);
  EXPECT_TRUE(Owned(Bookcase));
  game.On("UIHouseFurnitureEdit").Tap("buttonBack");
  game.Frames(5);
  // Giving the piece back is a change like any other, so it has to be saved. Otherwise the
  // bookcase would be behind the wall again next time.
  game.Tap("buttonYes");
  ASSERT_TRUE(game.WaitUntil([&] { return !game.Sees("UIHouseFurnitureEdit"); }, 3));
  Editor().BeginEditing();
  EXPECT_TRUE(Owned(Bookcase));
  EXPECT_FALSE(Find(Bookcase));
}
