// Furniture is there to be used.
#include "character/character_controller_base.h"
#include "character/character_object_default.h"
#include "data/model/model_manager.h"
#include "engine/scene_object.h"
#include "housing/furniture/character_action_object_furniture.h"
#include "net/packet.h"
#include "server/accounts.h"
#include "server/purse.h"
#include "support/home.h"

using namespace Game;
using Action = Packet::CharacterActionType;

namespace {

struct Use : Home {
  Use() {
    device->server->Do([this] { device->server->OnUserInfo(MakeRich); });
    GoHome(game);
  }
  // Pianos are dear.
  static Server::LocalServer::InfoFields MakeRich(Server::Account& account, Tavi::PacketBuilder&) {
    if (account.Of<Server::Purse>().Count(101) < 9000) account.Of<Server::Purse>().Give(101, 10'000);
    return [](auto&) {};
  }

  // Bought, put in the middle of the room, and saved.
  void Buy(int design) {
    Editor().BeginEditing();
    for (auto& goods : DesignManager::GetFurnitureShopDesigns())
      if (goods->ItemId == design) Editor().CreateFromShop(goods);
    ASSERT_TRUE(game.WaitUntil([] { return Editor().DragObject().Held(); }));
    MoveTo({0, 0, 0});
    Editor().SendFurnitureBuy().Subscribe();
    ASSERT_TRUE(game.WaitUntil([] { return Storage().IsFurnitureBuyBasketEmpty(); }));
    Editor().EndFurnitureEditing();
    game.Frames(5);
    game.Tap("buttonYes");
    ASSERT_TRUE(game.WaitUntil([=] { return Find(design); }));
    Editor().EndEditing();
    game.Frames(5);
  }
  static Action Doing() { return Game::Player()->Action().CurrentAction().Value(); }
  static float Height() { return Game::Player()->GroundPivot()->LocalPosition().y; }
  bool Begin(int design) {
    Find(design)->Object().GetInTree<CharacterActionObjectFurniture>()->DoInteraction();
    return game.WaitUntil([] { return Doing() == Action::InteractionFurniture; }, 2);
  }
  void StandUp() {
    game.Tap("stand up");
    ASSERT_TRUE(game.WaitUntil([] { return Doing() == Action::None; }, 2));
  }
  bool Walks() {
    auto before = Game::Player()->Object().Position();
    for (char key : {'w', 's'}) {
      game.HoldKey(key);
      game.Pass(0.5);
      game.ReleaseKey(key);
      if ((Game::Player()->Object().Position() - before).Length() > 0.3f) return true;
    }
    return false;
  }

  PlayedGame game{device};
};

}  // namespace

TEST_F(Use, EndsAtAnyMomentAsItBegan) {
  float height = Height();
  for (int piece : {Sofa, Bed})
    for (double after : {0.0, 0.3, 4.0}) {
      ASSERT_TRUE(Begin(piece));
      game.Pass(after);
      game.WaitUntil([&] { return game.CanTap("stand up"); }, 1);
      StandUp();
      game.Pass(1.5);
      EXPECT_NEAR(Height(), height, 0.01) << piece << " after " << after;
      EXPECT_NEAR(Game::Player()->Object().Position().y, 0, 0.05) << piece << " after " << after;
      EXPECT_TRUE(Walks()) << piece << " after " << after;
    }
}

TEST_F(Use, EveryPieceInTheShopCanBeLeft) {
  for (int piece : {712001, 717001, 722001, 721001}) {
    Buy(piece);
    ASSERT_TRUE(Begin(piece)) << piece;
    game.Pass(2);
    EXPECT_LT((Game::Player()->Object().Position() - Find(piece)->Object().Position()).Length(), 1) << piece;
    StandUp();
    game.Pass(6);
    EXPECT_TRUE(Walks()) << piece;
    Editor().BeginEditing();
    Editor().Select(*Find(piece));
    Editor().Remove(*Find(piece)->model());
    Editor().EndFurnitureEditing();
    game.Frames(5);
    game.Tap("buttonYes");
    ASSERT_TRUE(game.WaitUntil([=] { return !Find(piece); }));
    Editor().EndEditing();
  }
}

TEST_F(Use, ADrinkFromTheFridgeEndsByItself) {
  Buy(715001);
  auto& fridge = Find(715001)->Object();
  auto* bottle = fridge.Find("bottle");
  ASSERT_TRUE(Begin(715001));
  game.Pass(1.5);
  EXPECT_NEAR(fridge.Find("lower door")->LocalEuler().y, 100, 1);
  EXPECT_EQ(bottle->Parent()->Name(), "Bip001 R Hand");
  ASSERT_TRUE(game.WaitUntil([] { return Doing() == Action::None; }, 4));
  game.Pass(1);
  EXPECT_NEAR(fridge.Find("lower door")->LocalEuler().y, 0, 1);
  EXPECT_EQ(bottle->Parent(), &fridge);
  EXPECT_TRUE(Walks());
}

TEST_F(Use, WhoseChairIsTakenAwayCanStillWalk) {
  ASSERT_TRUE(Begin(Sofa));
  game.Pass(2);
  Storage().Remove(*Find(Sofa));
  game.Frames(2);
  StandUp();
  game.Pass(2);
  EXPECT_TRUE(Walks());
}
