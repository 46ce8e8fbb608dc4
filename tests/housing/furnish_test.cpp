// Players furnish their homes by taps and drags alone.
#include "engine/camera.h"
#include "engine/scene.h"
#include "engine/scene_object.h"
#include "engine/world/skinned_mesh.h"
#include "game/character/character_object_default.h"
#include "game/data/model/item_storage_model.h"
#include "game/data/model/model_manager.h"
#include "net/schema/housing.h"
#include "server/room.h"
#include "support/home.h"
#include "support/other_tables.h"

using namespace Game;
using Engine::Vector2;
using Engine::Vector3;

namespace {

// Adds gestures to the Home fixture. The helpers that tap or drag let frames pass or wait for a
// condition before they return, so that the next step finds the result on the screen. A failed
// ASSERT in a helper ends that helper but not the test that called it.
struct Furnish : Home {
  static int Gold() { return ModelManager::Instance().Items().GetCount(101); }
  // Uses the camera as it stands at the moment of the call and drops the depth. Compute the pixel
  // right before it is tapped, because it no longer fits once the camera or the piece has moved.
  static Vector2 OnScreen(const Vector3& point) { return Engine::Camera::Main()->WorldToScreen(point).XY(); }
  // Drags the selected piece by its handle.
  static void DragTo(PlayedGame& game, const Vector3& point) {
    game.Frames(2);
    // The target reaches the game as a mere pixel. The editor has to find out by itself whether
    // that means the floor, a table top or a wall.
    game.Drag(game.See("panelDrag").Position().XY(), OnScreen(point), 20);
    game.Frames(2);
  }
  void OpenEditor(PlayedGame& game) {
    game.Tap("m_buttonFurnitureEdit");
    game.Frames(5);
  }
  // Picks an entry of the list that is open. The piece is created with a delay, hence the wait for
  // up to two seconds until the editor holds it. Don't use it where the editor should refuse the
  // piece, since the wait would fail.
  void Choose(PlayedGame& game, int design) {
    game.Tap("furniture " + std::to_string(design));
    ASSERT_TRUE(game.WaitUntil([] { return Editor().DragObject().Held(); }, 2));
    game.Frames(2);
  }
  void ChooseToBuy(PlayedGame& game, int design) {
    game.Tap("tab shop");
    game.Frames(3);
    Choose(game, design);
  }
  // Saves on the way out. The question behind buttonYes comes up when something has changed, so
  // this needs an unsaved change. The screen may take a while to close, since the changes are
  // saved first.
  void Leave(PlayedGame& game) {
    game.On("UIHouseFurnitureEdit").Tap("buttonBack");
    game.Frames(5);
    game.Tap("buttonYes");
    ASSERT_TRUE(game.WaitUntil([&] { return !game.Sees("UIHouseFurnitureEdit"); }, 3));
  }
};

}  // namespace

TEST_F(Furnish, AVaseOnTheTableAndAPictureOnTheWallAreThereTheNextDay) {
  Vector3 vase;
  std::vector<int> saved;
  // Notes the designs in the order in which the request lists them. The handler writes to a local
  // variable by reference, so that variable is declared outside the block of the first session.
  device->server->Do([&] {
    device->server->World().OnAnswered<Packet::HouseInteriorSettingClient>([&](auto&, auto& request) {
      for (auto* piece : *request.FurnitureNewList()) saved.push_back(piece->FurnitureIndex());
    });
  });
  {
    PlayedGame game(device);
    GoHome(game);
    int gold = Gold();
    OpenEditor(game);
    game.Tap("m_toggleSlide");
    game.Pass(0.5);
    // The table's origin is on the floor. A point 0.3 m higher lies on its body, as its top is at
    // 0.5 m.
    game.TapAt(OnScreen(Find(Table)->Object().Position() + Vector3(0, 0.3f, 0)));
    game.Frames(2);
    ASSERT_EQ(Editor().DragObject().Held(), Find(Table));
    DragTo(game, {-1, 0, 1});

    game.Tap("m_toggleSlide");
    game.Pass(0.5);
    game.Tap("tab shop");
    game.Frames(3);
    game.Tap("main 3");
    game.Frames(3);
    Choose(game, Vase);
    DragTo(game, Find(Table)->Object().Position() + Vector3(0, 0.5f, 0));
    vase = Editor().DragObject().Held()->Object().Position();
    // The vase snaps to the grid of half metres: one step up is the table top. Exact comparison
    // works, since 0.5 has no rounding error.
    EXPECT_EQ(vase.y, 0.5f);
    EXPECT_FALSE(game.Sees("panelMessageCanNotPlace"));
    game.On("UIHouseFurnitureEdit").Tap("m_buttonBuy");
    game.Frames(5);
    game.On("UIHouseFurnitureBuyConfirm").Tap("m_buttonBuy");
    ASSERT_TRUE(game.WaitUntil([&] { return !game.Sees("UIHouseFurnitureBuyConfirm"); }, 3));
    EXPECT_EQ(Gold(), gold - 120);
    EXPECT_FALSE(Owned(Vase)) << "it stands in the room";

    game.Tap("tab inventory");
    game.Frames(3);
    Choose(game, Picture);
    DragTo(game, {-1, 1.5f, 5});
    Leave(game);
    EXPECT_EQ(Find(Picture)->Object().Position(), Vector3(-1, 1.5f, 5));
    // The pieces were placed as table, vase, picture and are sent in reverse. Three entries also
    // show that no piece was sent twice, not even by the purchase.
    EXPECT_EQ(saved, (std::vector<int>{Picture, Vase, Table})) << "from the back, as the server takes them";
  }
  device->RestartServer();
  PlayedGame game(device);
  GoHome(game);
  EXPECT_EQ(Find(Table)->Object().Position(), Vector3(-1, 0, 1));
  EXPECT_EQ(Find(Vase)->Object().Position(), vase);
  EXPECT_EQ(Find(Picture)->Object().Position(), Vector3(-1, 1.5f, 5));
  EXPECT_EQ(Gold(), 5000 - 120);
}

TEST_F(Furnish, TheShopTakesThePriceThatItShows) {
  OtherTables tables;
  PlayedGame game(std::make_shared<Device>(tables.folder));
  GoHome(game);
  OpenEditor(game);
  ChooseToBuy(game, Chair);
  game.On("UIHouseFurnitureEdit").Tap("m_buttonBuy");
  game.Frames(5);
  game.On("UIHouseFurnitureBuyConfirm").Tap("m_buttonBuy");
  ASSERT_TRUE(game.WaitUntil([&] { return !game.Sees("UIHouseFurnitureBuyConfirm"); }, 3));
  EXPECT_EQ(Gold(), 5000 - 75);
}

// The room contains five pieces when the limit becomes two.
TEST_F(Furnish, ALowerLimitLeavesAFurnishedRoomAsItIs) {
  {
    PlayedGame game(device);
    GoHome(game);
  }
  OwnAssets assets;
  // Only the last number of the row changes, from 80 to 2. The line break in front keeps a longer
  // id that ends in 99 from matching.
  assets.ChangeTable("house_size_data", "\n99,-8,8,-8,8,-2,2,-2,2,80", "\n99,-8,8,-8,8,-2,2,-2,2,2");
  device->assets = assets.folder;
  device->RestartServer();
  PlayedGame game(device);
  GoHome(game);
  OpenEditor(game);
  EXPECT_EQ(Storage().GetCount(), 5);
  game.Tap("furniture " + std::to_string(Chair));
  game.Frames(5);
  EXPECT_FALSE(Editor().DragObject().Held()) << "there is no room for more";
  game.TapAt(OnScreen(Find(Bed)->Object().Position()));
  game.Frames(2);
  // Moving and saving must still work with five pieces where two are allowed, and so must removing
  // one, although the four that remain are too many as well.
  DragTo(game, {-2, 0, 0});
  Leave(game);
  OpenEditor(game);
  game.TapAt(OnScreen(Find(Bed)->Object().Position()));
  game.Frames(2);
  game.Tap("buttonRemove");
  game.Frames(3);
  Leave(game);
  EXPECT_EQ(Storage().GetCount(), 4);
}

// A new piece appears in front of the player, where they would cover it.
TEST_F(Furnish, ThePlayerDoesNotHideTheSelectedPiece) {
  PlayedGame game(device);
  GoHome(game);
  OpenEditor(game);
  auto isSeen = [] { return Game::Player()->BodyRenderer()->Object().IsActive(); };
  EXPECT_TRUE(isSeen());
  Choose(game, Chair);
  EXPECT_FALSE(isSeen());
  DragTo(game, {-2, 0, 0});
  EXPECT_TRUE(isSeen());
  // In metres this is (0.5, 0, -2), where the player would cover the piece again. Hiding thus
  // depends on where the piece is, not just on the moment it is created.
  MoveTo({1, 0, -4});
  game.Frames(3);
  EXPECT_FALSE(isSeen());
  game.Tap("buttonRemove");
  game.Frames(3);
  EXPECT_TRUE(isSeen());
}

TEST_F(Furnish, WhatStandsOnATableGoesWithIt) {
  PlayedGame game(device);
  GoHome(game);
  OpenEditor(game);
  game.Tap("tab shop");
  game.Frames(3);
  game.Tap("main 3");
  game.Frames(3);
  Choose(game, Vase);
  auto& vase = *Editor().DragObject().Held();
  auto table = [] { return Find(Table)->locatedModel()->Location().tilePosition; };
  MoveTo({table().x + 1, 1, table().z});
  auto isOnTheTable = [&](int x, int z) {
    return vase.locatedModel()->Location().tilePosition == TilePosition{table().x + x, 1, table().z + z};
  };
  Editor().Select(*Find(Table));
  MoveTo({-2, 0, 0});
  EXPECT_TRUE(isOnTheTable(1, 0));
  // Each tap turns by an eighth, so two make a quarter turn to the right. The vase's offset (1, 0)
  // becomes (0, -1).
  for (int i = 0; i < 2; ++i) game.Tap("buttonRotateR"), game.Frames(3);
  EXPECT_TRUE(isOnTheTable(0, -1));
  EXPECT_FALSE(Editor().DragObject().IsColliding());
  // The table itself stands at -4.5 m, but the vase is one tile further, at -5 m, where the wall
  // is. The collision of the table must include what stands on it.
  MoveTo({-2, 0, -9});
  game.Frames(2);
  EXPECT_TRUE(Editor().DragObject().IsColliding()) << "the vase would be in the wall";
  MoveTo({-2, 0, 0});
  game.Frames(2);
  game.Tap("buttonRemove");
  game.Frames(3);
  EXPECT_TRUE(Storage().IsFurnitureBuyBasketEmpty()) << "the vase is back in the shop";
}

// On the grid, half a turn to the left would bring both vases nearest to the same position.
TEST_F(Furnish, TwoVasesStayOnTheTableHoweverItIsTurned) {
  constexpr int LongTable = 713002;
  PlayedGame game(device);
  GoHome(game);
  OpenEditor(game);
  auto bring = [&](int design, TilePosition place) {
    Editor().CreateFromShop(DesignManager::GetFurnitureShopDesign(DesignManager::FindFurnitureDesign(design)));
    EXPECT_TRUE(game.WaitUntil([] { return Editor().DragObject().Held(); }, 2));
    MoveTo(place);
    game.Frames(3);
    EXPECT_FALSE(Editor().DragObject().IsColliding());
    return Editor().DragObject().Held();
  };
  auto* table = bring(LongTable, {-2, 0, 0});
  for (int x : {-1, 0}) bring(Vase, {x, 2, 0});
  Editor().Select(*table);
  // After one eighth, the offsets of one and two tiles become about 0.7 and 1.4 along both axes,
  // and rounding would make 1 of each. The count catches a vase that gets lost, and IsColliding
  // one that ends up in the other.
  for (int turn = 1; turn <= 8; ++turn) {
    game.Tap("buttonRotateR");
    game.Frames(3);
    EXPECT_FALSE(Editor().DragObject().IsColliding()) << turn << " eighths";
    EXPECT_EQ(Storage().OnTopOf(*table).size(), 2u) << turn << " eighths";
  }
}

// The stick for walking lies on the left, too, but must not catch the finger.
TEST_F(Furnish, PiecesOnTheLeftCanBeDragged) {
  PlayedGame game(device);
  GoHome(game);
  OpenEditor(game);
  game.TapAt(OnScreen(Find(Bed)->Object().Position()));
  game.Frames(2);
  ASSERT_EQ(Editor().DragObject().Held(), Find(Bed));
  DragTo(game, {-2, 0, 0});
  EXPECT_EQ(Find(Bed)->Object().Position(), Vector3(-2, 0, 0));
}

// The invisible collider that keeps the space in front of the door free must not catch the finger.
TEST_F(Furnish, PiecesBehindTheDoorCanBeTapped) {
  PlayedGame game(device);
  GoHome(game);
  OpenEditor(game);
  constexpr int Plant = 733001;
  Editor().Select(*Find(Plant));
  MoveTo({-9, 0, 4});
  // Lets go of the plant. Otherwise it would still be held at the end, whether or not the tap hit
  // it.
  Editor().PlaceFurniture();
  game.Frames(2);
  game.TapAt(OnScreen(Find(Plant)->Object().Position() + Vector3(0, 0.2f, 0)));
  game.Frames(2);
  EXPECT_EQ(Editor().DragObject().Held(), Find(Plant));
}

// The wall between the camera and the room is invisible, and so is what hangs on it.
TEST_F(Furnish, APictureOnTheNearWallIsOnlySeenWhileItIsMoved) {
  PlayedGame game(device);
  GoHome(game);
  OpenEditor(game);
  Choose(game, Picture);
  auto& picture = *Editor().DragObject().Held();
  constexpr float wall = -5;
  auto eye = Engine::Camera::Main()->Object().Position(), bed = Find(Bed)->Object().Position();
  // The point where the line from the eye to the bed crosses the wall. With the eye at z = -9 and
  // the bed at 1, say, it lies 4 / 10 of the way. The picture hangs a little lower, so that it
  // covers the bed.
  auto between = Engine::Lerp(eye, bed, (wall - eye.z) / (bed.z - eye.z)) - Vector3(0, 0.4f, 0);
  Editor().DragObject().SetLocation(TilePosition::Nearest(between), Vector3::Forward());
  game.Frames(2);
  EXPECT_TRUE(IsDrawn(picture.Object()));
  EXPECT_FALSE(Editor().DragObject().IsColliding());
  game.TapAt(OnScreen(bed));
  EXPECT_EQ(Editor().DragObject().Held(), &picture) << "it is in front of the bed";
  Editor().PlaceFurniture();
  game.Frames(2);
  EXPECT_FALSE(IsDrawn(picture.Object()));

  constexpr int Clock = 731002;
  auto place = picture.locatedModel()->Location().tilePosition;
  Choose(game, Clock);
  Editor().DragObject().SetLocation(place, Vector3::Forward());
  game.Frames(2);
  EXPECT_TRUE(Editor().DragObject().IsColliding());
  EXPECT_TRUE(IsDrawn(picture.Object())) << "it is in the way";
  game.Tap("buttonRemove");
  game.Frames(2);
  EXPECT_FALSE(IsDrawn(picture.Object()));

  // The same tap hit the picture while it was held. Now that it is hidden, the tap must go through
  // to the bed.
  game.TapAt(OnScreen(bed));
  game.Frames(2);
  EXPECT_EQ(Editor().DragObject().Held(), Find(Bed));
}

TEST_F(Furnish, ADoubleTapOpensTheSamePopupAsASingleOne) {
  PlayedGame game(device);
  GoHome(game);
  OpenEditor(game);
  ChooseToBuy(game, Chair);
  auto buy = game.On("UIHouseFurnitureEdit").See("m_buttonBuy").Position().XY();
  for (int tap = 0; tap < 2; ++tap) {
    game.TapAt(buy);
    game.Pass(0.2);
  }
  ASSERT_TRUE(game.Sees("UIHouseFurnitureBuyConfirm"));
  // The third tap comes half a second after the second one, too late to belong to the double tap.
  game.Pass(0.3);
  game.TapAt(buy);
  game.Frames(5);
  EXPECT_FALSE(game.Sees("UIHouseFurnitureBuyConfirm")) << "whoever taps beside it closes it";
}

TEST_F(Furnish, ARemovedPieceCanBePlacedAgain) {
  PlayedGame game(device);
  GoHome(game);
  OpenEditor(game);
  game.TapAt(OnScreen(Find(Bed)->Object().Position()));
  game.Frames(2);
  int count = Storage().GetCount();
  game.Tap("buttonRemove");
  game.Frames(3);
  EXPECT_EQ(Storage().GetCount(), count - 1);
  Choose(game, Bed);
  EXPECT_EQ(Storage().GetCount(), count);
}

TEST_F(Furnish, UnpaidPiecesGoBackToTheShop) {
  PlayedGame game(device);
  GoHome(game);
  OpenEditor(game);
  ChooseToBuy(game, Chair);
  // The unpaid chair is already counted, so count - 1 below means that it alone has left the room.
  int count = Storage().GetCount();
  game.On("UIHouseFurnitureEdit").Tap("buttonBack");
  game.Frames(5);
  game.Tap("buttonNo");
  game.Frames(5);
  EXPECT_EQ(Storage().GetCount(), count - 1);
  EXPECT_TRUE(game.Sees("UIHouseFurnitureEdit"));
  game.On("UIHouseFurnitureEdit").Tap("buttonBack");
  game.Frames(5);
  EXPECT_TRUE(game.CanTap("m_buttonFurnitureEdit")) << "nothing was changed, so nothing is asked";
  EXPECT_EQ(Gold(), 5000);
}

TEST_F(Furnish, DecliningToBuyStillSavesTheRest) {
  PlayedGame game(device);
  GoHome(game);
  OpenEditor(game);
  Editor().Select(*Find(Bed));
  MoveTo({0, 0, 4});
  ChooseToBuy(game, Vase);
  game.On("UIHouseFurnitureEdit").Tap("buttonBack");
  game.Frames(5);
  game.Tap("buttonNo");
  game.Frames(5);
  game.Tap("buttonYes");
  ASSERT_TRUE(game.WaitUntil([] { return Storage().GetChanges().IsEmpty(); }, 3));
  game.Frames(5);
  EXPECT_TRUE(game.Sees("UIHouseFurnitureEdit"));
  EXPECT_EQ(Find(Bed)->Object().Position(), Vector3(0, 0, 2));
}

// The piece that was removed first isn't saved yet. The game must not confuse the two.
TEST_F(Furnish, AReplacementOfTheSameKindCanBeRemovedToo) {
  PlayedGame game(device);
  GoHome(game);
  OpenEditor(game);
  game.TapAt(OnScreen(Find(Bed)->Object().Position()));
  game.Frames(2);
  game.Tap("buttonRemove");
  game.Frames(3);
  // Taken without the old bed, whose removal is still unsaved. Buying adds one, and removing the
  // new bed must lead back to this number.
  int count = Storage().GetCount();
  game.Tap("tab shop");
  game.Frames(3);
  game.Tap("main 1");
  game.Frames(3);
  game.Tap("sub 11");
  game.Frames(3);
  Choose(game, Bed);
  game.On("UIHouseFurnitureEdit").Tap("m_buttonBuy");
  game.Frames(5);
  game.On("UIHouseFurnitureBuyConfirm").Tap("m_buttonBuy");
  ASSERT_TRUE(game.WaitUntil([&] { return !game.Sees("UIHouseFurnitureBuyConfirm"); }, 3));
  EXPECT_EQ(Storage().GetCount(), count + 1);
  for (auto* piece : Engine::Scenes::Current().FindAll<FurnitureObject>())
    if (piece->Design().Id == Bed) Editor().Select(*piece);
  game.Frames(3);
  game.Tap("buttonRemove");
  game.Frames(3);
  EXPECT_EQ(Storage().GetCount(), count);
}
