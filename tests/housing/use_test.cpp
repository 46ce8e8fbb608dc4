// Players use furniture: they sit down, lie down, or take a drink from the fridge.
#include "engine/canvas/image.h"
#include "engine/scene_object.h"
#include "game/character/character_controller_base.h"
#include "game/character/character_object_default.h"
#include "game/data/model/land_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/housing/furniture/character_action_object_furniture.h"
#include "game/housing/rooms/building_requests.h"
#include "game/world/presence.h"
#include "game/world/world_manager.h"
#include "net/packet.h"
#include "net/schema/housing.h"
#include "server/accounts.h"
#include "server/features/homes.h"
#include "server/purse.h"
#include "support/home.h"
#include "support/two_players.h"

using namespace Game;
using Action = Packet::CharacterActionType;

namespace {

// Whether the player can walk forwards or backwards. Furniture may block one of the two.
template <class F>
bool Walks(PlayedGame& game, F pass) {
  // Both keys are measured from this one starting point. If a wall of furniture stops the walk
  // forwards, the player is still near it when the walk backwards begins, and half a second of
  // that has to take them more than 0.3 away.
  auto before = game.See("Player").Position();
  for (char key : {'w', 's'}) {
    game.HoldKey(key);
    pass(0.5);
    game.ReleaseKey(key);
    if ((game.See("Player").Position() - before).Length() > 0.3f) return true;
  }
  return false;
}

struct Use : Home {
  Use() {
    // The callback is registered before GoHome, so that the gold is there before the test buys
    // anything.
    device->server->Do([this] { device->server->OnUserInfo(MakeRich); });
    GoHome(game);
  }
  // Gives the player enough gold to buy a piano.
  static Server::LocalServer::InfoFields MakeRich(Server::Account& account, Tavi::PacketBuilder&) {
    // Tops up only below 9000, so repeated calls do not pile up gold: 8999 becomes 18999, while
    // 9000 stays as it is. The function returned here does nothing with its argument.
    if (account.Of<Server::Purse>().Count(101) < 9000) account.Of<Server::Purse>().Give(101, 10'000);
    return [](auto&) {};
  }

  // Buys a piece, places it in the middle of the room, and saves.
  void Buy(int design) {
    // Leaves the editor closed again, so a test can call Begin straight afterwards. Pay comes
    // before Save, because a new piece sits in the basket until it is bought.
    Editor().BeginEditing();
    Take(design);
    MoveTo({0, 0, 0});
    Pay();
    Save(design);
  }
  // Takes a piece from the shop in order to place it.
  void Take(int design) {
    // A design that the shop does not sell creates nothing, and the wait for a held piece then
    // fails. An ASSERT in a helper ends only that helper, so the caller carries on and the first
    // failure reported is the one to read.
    for (auto& goods : DesignManager::GetFurnitureShopDesigns())
      if (goods->ItemId == design) Editor().CreateFromShop(goods);
    ASSERT_TRUE(game.WaitUntil([] { return Editor().DragObject().Held(); }));
  }
  void Pay() {
    Editor().SendFurnitureBuy().Subscribe();
    // The purchase counts as done once the basket is empty, which is polled here instead of taking
    // the result from the request.
    ASSERT_TRUE(game.WaitUntil([] { return Storage().IsFurnitureBuyBasketEmpty(); }));
  }
  void Save(int design) {
    Editor().EndFurnitureEditing();
    // The frames give the question about saving time to appear before its button is tapped.
    game.Frames(5);
    game.Tap("buttonYes");
    ASSERT_TRUE(game.WaitUntil([=] { return Find(design); }));
    Editor().EndEditing();
    game.Frames(5);
  }
  static Action Doing() { return Game::Player()->Action().CurrentAction().Value(); }
  static float Height() { return Game::Player()->GroundPivot()->LocalPosition().y; }
  bool Begin(int design) {
    // Starts the piece's action directly, without walking to it. A timeout is returned and not
    // asserted, so that the caller can add the piece to its message.
    Find(design)->Object().GetInTree<CharacterActionObjectFurniture>()->DoInteraction();
    return game.WaitUntil([] { return Doing() == Action::InteractionFurniture; }, 2);
  }
  void StandUp() {
    // Waits only for the action to end. Tests let more time pass before they measure the player's
    // height or try to walk.
    game.Tap("stand up");
    ASSERT_TRUE(game.WaitUntil([] { return Doing() == Action::None; }, 2));
  }
  bool Walks() {
    // The global qualifier is needed because this member hides the template of the same name.
    return ::Walks(game, [this](double seconds) { game.Pass(seconds); });
  }

  // Home is constructed before this member, so device exists by now, and the constructor's body
  // runs after it, so GoHome receives a finished game.
  PlayedGame game{device};
};

}  // namespace

TEST_F(Use, LeavesThePlayerAsBeforeWheneverItEnds) {
  // Measured once, before the first use. All six rounds compare with this value, so small errors
  // that add up from one round to the next show as well.
  float height = Height();
  for (int piece : {Sofa, Bed})
    for (double after : {0.0, 0.3, 4.0}) {
      ASSERT_TRUE(Begin(piece));
      game.Pass(after);
      // The result is ignored on purpose: right after the start the button may not be there yet,
      // and if it never comes, StandUp reports the failure.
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
    // Checked while the piece is in use: the player has to be at the piece, not merely in the
    // right action.
    EXPECT_LT((Game::Player()->Object().Position() - Find(piece)->Object().Position()).Length(), 1) << piece;
    StandUp();
    game.Pass(6);
    EXPECT_TRUE(Walks()) << piece;
    // Buy puts each piece at the same spot in the middle of the room, so this one has to go before
    // the next one comes.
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
  // Looked up before the drink and kept, so that the checks below follow the same bottle into the
  // hand and back to the fridge.
  auto* bottle = fridge.Find("bottle");
  ASSERT_TRUE(Begin(715001));
  game.Pass(1.5);
  EXPECT_NEAR(fridge.Find("lower door")->LocalEuler().y, 100, 1);
  EXPECT_EQ(bottle->Parent()->Name(), "Bip001 R Hand");
  // Nobody taps a button here; the action has to return to None without help.
  ASSERT_TRUE(game.WaitUntil([] { return Doing() == Action::None; }, 4));
  game.Pass(1);
  EXPECT_NEAR(fridge.Find("lower door")->LocalEuler().y, 0, 1);
  EXPECT_EQ(bottle->Parent(), &fridge);
  EXPECT_TRUE(Walks());
}

// After the change, there may be no floor where the player lay down.
TEST_F(Use, ARoomThatChangesPutsASleeperAtItsEntrance) {
  auto start = Game::Player()->Object().Position();
  // Moves the player away from the starting point, so that being back there at the end proves
  // something.
  game.See("Player").SetPosition(Find(Bed)->Object().Position() + Engine::Vector3(1, 0, 0));
  ASSERT_TRUE(Begin(Bed));
  game.Pass(1);
  Editor().IsCellEditingMode.Set(true);
  game.Frames(2);
  auto& house = *Room().houseModel();
  house.cellsToExpand.Add(*house.TryGetCell({-2, 3}));
  Room().SendCellBuy(TypeDesign::ItemMainType::Gold).Subscribe();
  // The bed's absence shows that the room has changed, and the action has to end without a tap on
  // the button.
  ASSERT_TRUE(game.WaitUntil([] { return Doing() == Action::None && !Find(Bed); }, 5));
  Editor().IsCellEditingMode.Set(false);
  game.Pass(1);
  EXPECT_LT((Game::Player()->Object().Position() - start).Length(), 0.1f);
  EXPECT_TRUE(Walks());
}

// The sofa stands where the player would usually get up.
TEST_F(Use, APlayerWithoutRoomInFrontGetsUpBesideTheSeat) {
  Editor().BeginEditing();
  // The chair is already owned, so it comes from the inventory and Pay is not needed.
  Editor().CreateFromInventory(Owned(Chair));
  ASSERT_TRUE(game.WaitUntil([] { return Editor().DragObject().Held(); }));
  MoveTo({5, 0, 5});  // in front of the sofa, and facing it
  game.Frames(2);
  // The chair has to be close to the sofa without overlapping it, or the test would not be about a
  // lack of room.
  ASSERT_FALSE(Editor().DragObject().IsColliding());
  Save(Chair);

  game.See("Player").SetPosition({1.5f, 0, 2.4f});
  ASSERT_TRUE(Begin(Chair));
  game.Pass(1);
  StandUp();
  game.Pass(1.5);
  EXPECT_TRUE(Walks());
}

// The player stands between two chairs half a metre apart, then between two lamps with just enough room for a body.
TEST_F(Use, FurnitureThatIsPlacedOnThePlayerMovesThemAside) {
  // MoveTo counts in half metres, SetPosition in metres. The chairs at z -5 and -7 stand at -2.5
  // and -3.5, with the player between them at -3; the lamps at -6 and -8 stand at -3 and -4, with
  // the player at -3.3.
  for (auto [piece, x, z, place] : {std::tuple{712001, 1, -5, -3.f}, {715002, -3, -6, -3.3f}}) {
    game.See("Player").SetPosition({0.5f * float(x), 0, place});
    Editor().BeginEditing();
    // Both pieces are put down before the single payment and the single save, so the player is
    // enclosed from two sides at once.
    for (int behind : {2, 0}) {
      Take(piece);
      MoveTo({x, 0, z - behind});
      Editor().PlaceFurniture();
    }
    Pay();
    Save(piece);
    game.Pass(0.5);
    EXPECT_TRUE(Walks()) << piece;
  }
}

TEST_F(Use, IsOfferedToAPlayerWhoArrivesBesideThePiece) {
  Editor().BeginEditing();
  Take(Chair);
  MoveTo({1, 0, -7});
  Pay();
  Save(Chair);
  // Leaves for the city and comes back through the menu. The player does not walk after arriving,
  // so the offer cannot come from a step towards the chair.
  WorldManager::Instance().ChangeWorld(Packet::ServerTypeEnum::WorldServer, 0);
  ASSERT_TRUE(game.WaitUntil([this] { return game.Sees("UICityMain"); }));
  game.Frames(5);
  for (auto* button : {"menu", "buttonHouse", "buttonYes"}) {
    game.Tap(button);
    game.Frames(5);
  }
  ASSERT_TRUE(game.WaitUntil([this] { return game.Sees("imageIcon"); }));
  game.Pass(1);
  EXPECT_TRUE(game.See("imageIcon").Get<Engine::Image>()->IsEnabled());
}

TEST_F(Use, StandingUpTwiceStandsUp) {
  auto state = [] { return Game::Player()->Animator()->CurrentState(); };
  auto standing = state();
  ASSERT_TRUE(Begin(Sofa));
  game.Pass(2);
  // Without this check, the comparison at the end would also pass if sitting never changed the
  // animation.
  EXPECT_NE(state(), standing);
  for (int i = 0; i < 2; ++i) {
    // Calls the action directly, because the second call has to arrive while the first may still
    // be playing its way out of the seat.
    Game::Player()->Action().Action(Action::None, 0, nullptr, 0);
    game.Frames(5);
  }
  game.Pass(2);
  EXPECT_EQ(state(), standing);
}

TEST_F(Use, APlayerWhoseSeatIsRemovedCanWalk) {
  ASSERT_TRUE(Begin(Sofa));
  game.Pass(2);
  // Takes the sofa out of the storage without the editor while the player still sits on it.
  Storage().Remove(*Find(Sofa));
  game.Frames(2);
  StandUp();
  game.Pass(2);
  EXPECT_TRUE(Walks());
}

namespace {

// Bob visits Ann's floor, which has one of each piece that can be used.
struct Visit : TwoPlayers {
  static constexpr int Land = 8;
  static constexpr int Usable[] = {711001, 711002, 712001, 712002, 712003, 715001, 717001, 721001, 722001};

  Visit() {
    ann.app.MakeCurrent();
    // Read in Ann's game, because the function that runs on the server needs it to find her
    // account.
    int user = ModelManager::Instance().GetUserModel().UserIdx;
    std::vector<Packet::FurniturePosInfo> pieces;
    ann.server.Do([&] {
      auto& owner = *ann.server.Users().Find(user);
      Server::GiveLand(ann.server, Land, owner);
      auto& purse = owner.Of<Server::Purse>();
      for (int design : Usable) {
        purse.Give(design);
        int place = int(pieces.size());
        // Lays the pieces out in rows of three, 8 apart: x is -4, 4 or 12 and z is -8, 0 or 8.
        // Piece number 4 gets x 4 and z 0. The last value runs from 0 to 7 and begins again at 0
        // for the ninth piece.
        pieces.emplace_back(design, purse.SerialOf(design), std::int8_t(place % 3 * 8 - 4), std::int8_t(0),
                            std::int8_t(place / 3 * 8 - 8), std::int8_t(place % 8));
      }
    });
    Enter(ann);
    FurnitureObjectStorage::Changes changes;
    for (auto& piece : pieces) changes.placed.push_back(LocatedFurnitureModel::Read(piece));
    // Made current again, because Instance() and Room() are meant to be Ann's here and entering
    // runs both games.
    ann.app.MakeCurrent();
    Home::Room().SendInteriorSetting(changes).Subscribe();
    PacketHandlerWorld::Building::BuildingFloorSettingClient("Ann's", true).Subscribe();
    Pass(1);
    // Ann has to enter again to see the furniture that the test has placed.
    ann.app.MakeCurrent();
    WorldManager::Instance().ChangeWorld(Packet::ServerTypeEnum::WorldServer, 0);
    // An EXPECT, since the ASSERT macros of GoogleTest cannot be used in a constructor.
    EXPECT_TRUE(Until([&] { return ann.Sees("UICityMain"); }, 20));
    Enter(ann);
    Enter(bob);
  }
  FurnitureObject& Piece(int design) { return Piece(design, bob); }
  // The piece in this player's game.
  static FurnitureObject& Piece(int design, PlayedGame& game) {
    game.app.MakeCurrent();
    auto& room = Home::Room();
    for (auto* piece : room.furnitureObjectStorage.GetFurnitureObjects())
      if (piece->Design().Id == design) return *piece;
    // The result is a reference and cannot be null; GoogleTest reports the exception as a failure
    // of the test.
    throw std::logic_error("there is no such piece");
  }
  void Enter(PlayedGame& game) {
    game.app.MakeCurrent();
    WorldManager::Instance().ChangeWorldBuilding(*ModelManager::Instance().Lands.Get(Land), 1);
    EXPECT_TRUE(Until([&] { return game.On("UIBuildingMain").CanTap("menu"); }, 20));
    Pass(1);
  }

  struct State {
    Engine::Vector3 position;
    float height;
    // Equal means close, so this is not transitive: positions 0 and 0.2 are equal, and so are 0.2
    // and 0.4, but 0 and 0.4 are not. Compare with one fixed sample and do not chain comparisons.
    bool operator==(const State& other) const {
      return (position - other.position).Length() < 0.3f && std::fabs(height - other.height) < 0.001f;
    }
  };
  static State Of(const CharacterObjectDefault& who) {
    return {who.Object().Position(), who.GroundPivot()->LocalPosition().y};
  }
  CharacterObjectDefault& Himself() {
    // Bob's game stays current after this call, so code that needs Ann's next has to switch back.
    bob.app.MakeCurrent();
    return *Game::Player();
  }
  static Action Doing(CharacterObjectDefault& who) { return who.Action().CurrentAction().Value(); }
  // Places Bob where the piece offers to be used.
  void WalkTo(int design) {
    auto& place = Piece(design).Object().GetInTree<CharacterActionObjectFurniture>()->Object();
    // The offset turns with the piece. An unrotated bed whose place is at x 2 puts Bob at x 3.1;
    // for other pieces the offset is zero and he stands on the place itself.
    auto beside = place.Rotation() * Engine::Vector3(1.1f, 0, 0);
    bool isBed = Piece(design).Design().AnimationType == TypeDesign::FurnitureAnimationType::JumpBed;
    Himself().GetMovement()->MoveSimpleByPosition(place.Position() + (isBed ? beside : Engine::Vector3()));
  }
};

}  // namespace

// The answer to the purchase and the push that follows it both send Ann back to the entrance.
TEST_F(Visit, EnlargingTheFloorMakesItsSeatedOwnerStandUpForAll) {
  auto standing = Ann()->Animator()->CurrentState();
  Piece(Home::Chair, ann).Object().GetInTree<CharacterActionObjectFurniture>()->DoInteraction();
  ASSERT_TRUE(Until([&] { return Doing(*Ann()) == Action::InteractionFurniture; }));
  Pass(2);
  EXPECT_NE(Ann()->Animator()->CurrentState(), standing);

  ann.app.MakeCurrent();
  auto& room = Home::Room();
  auto& cells = room.houseModel()->GetCells();
  // Which cell is bought does not matter, as long as the model accepts it for purchase.
  auto cell = std::ranges::find_if(cells, [&](auto& each) { return room.houseModel()->CanBuy(each.get()); });
  room.houseModel()->cellsToExpand.Add(**cell);
  room.SendCellBuy(TypeDesign::ItemMainType::Gold).Subscribe();
  ASSERT_TRUE(Until([&] { return Doing(*Ann()) == Action::None; }));
  Pass(3);
  EXPECT_EQ(Ann()->Animator()->CurrentState(), standing);
  EXPECT_TRUE(ann.CanTap("menu")) << "and nothing has gone wrong";
}

TEST_F(Visit, LeavingAPieceRestoresThePlayerForAll) {
  for (int design : Usable)
    for (double after : {0.0, 0.4, 3.0}) {
      auto what = std::to_string(design) + " after " + std::to_string(after);
      WalkTo(design);
      Pass(0.5);
      // Taken after the pause, so that the walk to the piece is over, and before the use, so that
      // it is the state to return to.
      auto before = Of(Himself());
      Piece(design).Object().GetInTree<CharacterActionObjectFurniture>()->DoInteraction();
      ASSERT_TRUE(Until([&] { return Doing(Himself()) == Action::InteractionFurniture; })) << what;
      ASSERT_TRUE(Until([&] { return Doing(*Bob()) == Action::InteractionFurniture; })) << what;
      Pass(after);
      // A drink from the fridge ends by itself and may be over after the longest wait; then there
      // is nothing to cancel.
      if (Doing(Himself()) != Action::None) {
        PacketHandlerWorld::CharacterActionClient(Action::None, nullptr, 0).Subscribe();
        ASSERT_TRUE(Until([&] { return Doing(Himself()) == Action::None; })) << what;
      }
      // Evaluated anew on each call, against both characters. Bob() may be null, so it is tested
      // before it is dereferenced.
      auto isAsBefore = [&] { return Of(Himself()) == before && Bob() && Of(*Bob()) == before; };
      EXPECT_TRUE(Until(isAsBefore)) << what;
      Pass(0.5);
      EXPECT_TRUE(isAsBefore()) << what << ", and stays so";
      EXPECT_TRUE(Walks(bob, [this](double seconds) { Pass(seconds); })) << what;
    }
}
