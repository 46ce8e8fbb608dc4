// A home of one's own: what stands in it, and how it is furnished.
#include "support/home.h"

using Engine::Vector3;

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
