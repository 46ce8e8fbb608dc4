// Players own land in the city, build on it, and let others in.
#include <algorithm>

#include "core/value_ex.h"
#include "engine/bodies/character_mover.h"
#include "engine/camera.h"
#include "engine/canvas/button.h"
#include "engine/scene.h"
#include "engine/scene_object.h"
#include "game/character/character_object_default.h"
#include "game/data/model/furniture_storage_model.h"
#include "game/data/model/item_storage_model.h"
#include "game/data/model/land_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/housing/furniture/character_action_object_furniture.h"
#include "game/housing/land_object.h"
#include "game/housing/land_requests.h"
#include "game/housing/rooms/building_requests.h"
#include "game/housing/rooms/world_object_building.h"
#include "game/housing/screens/ui_building_shop.h"
#include "game/world/world_manager.h"
#include "server/accounts.h"
#include "server/features/homes.h"
#include "server/purse.h"
#include "server/room.h"
#include "support/damaged_content.h"
#include "support/home.h"
#include "support/other_tables.h"
#include "support/two_players.h"
#include "ui/ui_manager.h"

using namespace Game;

namespace {

// Ids of lands. Free has no owner in a new city, so tests can claim it or give it away.
constexpr int Free = 5, Cafe = 2;

// The id must be known to the storage, as the pointer is dereferenced. With two players, the
// result belongs to the game that is current.
LandModel& Land(int id) { return *ModelManager::Instance().Lands.Get(id); }
// The building that the game shows, which in the shop may be one that is merely being looked at.
// It needs a design, so don't call it after that was set to null.
int Building(int id) { return Land(id).buildingDesign.Value()->Id; }

bool IsLit(const Engine::SceneObject& button) { return button.Get<Engine::Button>()->IsInteractable(); }

void WalkTo(PlayedGame& game, int land) {
  game.See("Player").SetPosition(game.See("land info " + std::to_string(land)).Position());
  game.Pass(3);  // until the camera has followed
}
void LookAt(PlayedGame& game, int land) {
  WalkTo(game, land);
  game.Tap("icon");
  game.WaitUntil([&] { return game.CanTap("m_buttonSpecificInform"); }, 3);
  game.Tap("m_buttonSpecificInform");
  game.Frames(5);
}
// Claims a land as a player does: buttonOk first confirms the request and later closes the report
// of its success. In between, the owner's index changes from 0, which stands for nobody.
void Own(PlayedGame& game, int land) {
  LookAt(game, land);
  game.Tap("m_landCertificationButton");
  game.Frames(5);
  game.Tap("buttonOk");
  ASSERT_TRUE(game.WaitUntil([=] { return Land(land).UserIndex() != 0; }, 5));
  game.Frames(5);
  game.Tap("buttonOk");
  game.Frames(5);
}

}  // namespace

TEST(Land, CanBeOwnedAndBuiltOn) {
  PlayedGame game;
  game.EnterCity();
  Own(game, Free);
  game.Tap("tab floors");
  game.Frames(3);
  EXPECT_EQ(game.Read("m_stateText"), "<color=#26324B><color=#AA4433>Closed</color></color>") << "until I open it";
  game.Tap("tab land");
  game.Frames(3);
  int gold = ModelManager::Instance().Items().GetCount(101);
  game.Tap("m_changeAppearanceButton");
  game.Frames(10);
  ASSERT_EQ(Building(Free), 6);
  EXPECT_FALSE(IsLit(game.On("m_mainBodyPanel").See("m_buyButton"))) << "it came with the land";
  game.Tap("building 1");
  game.Frames(5);
  EXPECT_EQ(Building(Free), 1) << "it stands there to be looked at";
  game.On("m_mainBodyPanel").Tap("m_buyButton");
  game.Frames(5);
  // Slows the answers down, so that the purchase is still under way when the button is tapped
  // again below.
  game.server.Do([&] { game.server.World().orders.delay = 0.5; });
  game.On("m_panelBuildingBuy").Tap("m_buyButton");
  game.Frames(5);
  game.On("m_mainBodyPanel").Tap("m_buyButton");
  ASSERT_TRUE(game.WaitUntil([=] { return ModelManager::Instance().Items().GetCount(101) == gold - 1500; }, 3));
  game.Frames(2);
  EXPECT_FALSE(game.Sees("m_panelBuildingBuy")) << "nobody buys it twice";
  game.Tap("building 6");
  game.Frames(5);
  game.Tap("m_applyButton");
  // Tapped while the server still works on building 6. The answer must win over the look at
  // building 1.
  game.Tap("building 1");
  game.Pass(1);
  EXPECT_TRUE(game.On("building 6").Sees("m_selected")) << "it stands there now";
  game.PressBackKey();
  game.Frames(5);
  EXPECT_EQ(Building(Free), 6);
}

TEST(Land, TellsAboutItselfInFrontOfItsSign) {
  PlayedGame game;
  game.EnterCity();
  auto lands = Engine::Scenes::Current().FindAll<LandObject>();
  for (auto* lot : game.See("lots").Children()) {
    auto isHere = [&](auto* land) { return Engine::Distance(land->Object().Position(), lot->Position()) < 1; };
    // Lots and lands are separate objects, so they are matched by place: less than a metre apart
    // means the same.
    auto land = std::ranges::find_if(lands, isHere);
    ASSERT_NE(land, lands.end());
    // One metre in front of the sign in the sign's own direction, so it works whichever way the
    // lot is turned.
    game.See("Player").SetPosition(lot->Find("sign")->ToWorld({0, 0, 1}));
    game.Pass(1);
    ASSERT_TRUE(game.CanTap("icon")) << "land " << (*land)->Id();
    game.Tap("icon");
    ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("m_textAddress"); }, 3));
    EXPECT_EQ(game.Read("m_textAddress"), (*land)->Model()->design->Address());
    game.PressBackKey();
    game.Frames(5);
  }
}

TEST(Land, WithoutFloorsIsNobodysHome) {
  constexpr int statue = 12;
  OtherTables tables;
  PlayedGame game(std::make_shared<Device>(tables.folder));
  game.EnterCity();
  LookAt(game, statue);
  EXPECT_EQ(game.Read("m_textOwnerName"), "No owner yet");
  // Claims a home without naming a land. The player stands at the statue, which can't be a home,
  // so the server has to pick another one.
  PacketHandlerWorld::Land::LandOwnedCheckClient().Subscribe();
  ASSERT_TRUE(game.WaitUntil([] { return !ModelManager::Instance().Lands.GetOwned().empty(); }, 5));
  EXPECT_FALSE(Land(statue).UserIndex()) << "players get the nearest home instead";
  game.Frames(5);
  game.Tap("buttonOk");
  game.Frames(5);
  game.Tap("tab floors");
  game.Frames(3);
  EXPECT_EQ(game.Read("m_stateText"), "<color=#26324B><color=green>Open</color></color>");
  game.Tap("m_moveButton");
  EXPECT_TRUE(game.WaitUntil([&] { return game.Sees("UIBuildingMain"); }));
}

TEST(Land, IsNotForSaleWhenSomebodyElseIsFaster) {
  PlayedGame game;
  game.EnterCity();
  LookAt(game, Free);
  EXPECT_EQ(game.Read("m_textOwnerName"), "No owner yet");
  // Happens on the server while the screen with the offer is open. The screen must follow without
  // being opened again.
  game.server.Do([&] { Server::GiveLand(game.server, Free, *game.server.Users().Login("guest-2000")); });
  EXPECT_TRUE(game.WaitUntil([&] { return !game.Sees("m_landBuyButton"); }, 3));
  EXPECT_EQ(game.Read("m_textOwnerName"), "Somebody owns it now");
}

TEST(Land, CanBeBuiltOnAlthoughTheShopListsAnUnknownBuilding) {
  // The first row names a building that doesn't exist, the second one a real one. The shop must
  // skip the first and still offer the second.
  DamagedContent content("DesignData/building_shop_data.csv",
                         "id,building_id,cost_item_type,cost_item_id,cost_price\n1,99,1,0,10\n2,1,1,0,1500\n");
  PlayedGame game(content.device);
  game.EnterCity();
  // Without a design, the land has no building of its own that the shop could preselect.
  Land(Free).buildingDesign.Set(nullptr);
  UIBuildingShop::Show(ModelManager::Instance().Lands.Get(Free));
  game.Frames(10);
  EXPECT_FALSE(IsLit(game.On("m_mainBodyPanel").See("m_buyButton"))) << "nothing is chosen";
  game.Tap("building 1");
  game.Frames(5);
  EXPECT_EQ(Building(Free), 1);
}

TEST(Land, HasFloorsThatTheirOwnerNamesAndOpens) {
  PlayedGame game;
  game.EnterCity();
  Own(game, Free);
  game.Tap("tab floors");
  game.Frames(3);
  game.Tap("m_moveButton");
  ASSERT_TRUE(game.WaitUntil([&] { return game.CanTap("m_floorSettingButton"); }));
  // Opens the settings, flips one toggle, saves and returns whether the floor is open afterwards.
  // Saving is possible just after a change, so each call has to choose something other than what
  // is set.
  auto choose = [&](const char* toggle) {
    game.Tap("m_floorSettingButton");
    game.Frames(5);
    EXPECT_FALSE(IsLit(game.See("m_saveButton"))) << "nothing has changed";
    game.Tap(toggle);
    game.Frames(5);
    game.Tap("m_saveButton");
    EXPECT_TRUE(game.WaitUntil([&] { return game.CanTap("m_floorSettingButton"); }, 3));
    return ModelManager::Instance().Lands.GetBuildingFloors(Free)->front()->active;
  };
  // Limited and closed both give false. Opening the floor in between makes sure that the second
  // false is a new answer.
  EXPECT_TRUE(choose("m_openToggle"));
  EXPECT_FALSE(choose("limited")) << "nobody else comes in";
  EXPECT_TRUE(choose("m_openToggle"));
  EXPECT_FALSE(choose("m_closeToggle"));
}

// Tries each kind of building that stands in a new city, also the one that nobody can own.
TEST(Land, CanBeEnteredByItsDoor) {
  PlayedGame game;
  game.EnterCity();
  for (int id : {1, Cafe, 3, 4, Free, 8, 19}) {
    auto& city = dynamic_cast<WalkedWorld&>(*WorldManager::Instance().CurrentWorld());
    WalkTo(game, id);
    // The info point faces the street, so half a turn makes the player look at the door. The
    // camera is reset to match, since w leads away from it.
    auto inwards = game.See("land info " + std::to_string(id)).Rotation() * Engine::Quaternion::FromEuler(0, 180, 0);
    game.See("Player").SetRotation(inwards);
    city.ResetToDefaultCameraRotation();
    game.Pass(1);
    game.HoldKey('w');
    bool isInside = game.WaitUntil([&] { return game.Sees("UIBuildingMain"); }, 12);
    // Released before the ASSERT, so that the key isn't held any longer, whatever the result.
    game.ReleaseKey('w');
    ASSERT_TRUE(isInside) << "land " << id;
    game.Pass(1);
    WorldManager::Instance().ChangeWorld(Packet::ServerTypeEnum::WorldServer, 0);
    ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("UICityMain"); })) << "land " << id;
    game.Pass(1);
    EXPECT_LT((game.See("Player").Position() - game.See("land info " + std::to_string(id)).Position()).Length(), 7)
        << "out of the same door " << id;
    auto name = "Land_" + std::string(id < 10 ? "0" : "") + std::to_string(id);
    auto& door = *game.See(name).Find("door");
    auto camera = Engine::Camera::Main()->Object().Position() - door.Position();
    // Positive if the camera is on the side to which the building faces. Behind the door, the
    // angle would exceed 90 degrees and the product would be negative.
    EXPECT_GT(Engine::Dot(camera, door.Parent()->Forward()), 0) << "the camera stands in the door of land " << id;
  }
}

namespace {

// Whether a player can walk to a place where the piece shows its icon.
bool IsInReach(const CharacterActionObjectFurniture& piece) {
  auto& trigger = *piece.Object().Get<Engine::BoxCollider>();
  auto& walker = *Game::Player()->Object().Get<Engine::CharacterMover>();
  float reach = walker.Radius() - 0.05f;  // it is enough to touch the trigger
  // The places to try reach beyond the trigger by almost the radius of the player. With a radius
  // of 0.35 and a trigger 1 m wide, x runs from -0.8 to at most 0.8 in steps of 0.25.
  auto half = trigger.Size() / 2 + Engine::Vector3(reach, 0, reach);
  for (float x = -half.x; x <= half.x; x += 0.25f)
    for (float z = -half.z; z <= half.z; z += 0.25f) {
      auto place = piece.Object().ToWorld(trigger.Center() + Engine::Vector3(x, 0, z));
      place.y = 0;
      if (!RoomWorld::IsFree(place)) continue;
      auto way = walker.FindWay(place);
      // The way may end short of the place, so its last point has to be within 0.2 m, measured on
      // the floor. An empty way means that there is none.
      if (!way.empty() && Tavi::ValueEx::SetZeroY(way.back() - place).Length() < 0.2f) return true;
    }
  return false;
}

}  // namespace

TEST(Land, APlayerBehindTheWayOutStaysOnTheFloor) {
  PlayedGame game;
  game.EnterCity();
  WorldManager::Instance().ChangeWorldBuilding(Land(Cafe), 1);
  ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("UIBuildingMain"); }));
  // On a large floor, there is room behind the doorway. Walking through from there leads into the
  // room and must not count as leaving.
  Home::Stand(game, {-6, 0, -0.5f}, 90);
  EXPECT_TRUE(Home::IsDrawn(game.See("doorway")));
  game.HoldKey('w');
  game.Pass(2);
  game.ReleaseKey('w');
  EXPECT_TRUE(game.Sees("UIBuildingMain"));
}

TEST(Land, TheWayOutDoesNotHideAPlayerInFrontOfItOrBesideIt) {
  PlayedGame game;
  game.EnterCity();
  WorldManager::Instance().ChangeWorldBuilding(Land(Cafe), 1);
  ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("UIBuildingMain"); }));
  Home::Stand(game, {-2.2f, 0, -0.5f}, -90);
  EXPECT_TRUE(Home::IsDrawn(game.See("doorway")));
  Home::Stand(game, {-4.69f, 0, 1}, 90);
  EXPECT_FALSE(Home::IsDrawn(game.See("doorway"))) << "smaller floors have a wall here, on which players can lean";
  Home::Stand(game, {-2.2f, 0, -0.5f}, 90);
  EXPECT_FALSE(Home::IsDrawn(game.See("doorway"))) << "the camera is behind the door";
  // Backwards, with the camera still behind the door. The doorway is hidden but keeps working.
  game.HoldKey('s');
  EXPECT_TRUE(game.WaitUntil([&] { return game.Sees("UICityMain"); })) << "one can still leave through it";
}

TEST(Land, OfResidentsHasFurnitureThatCanBeReached) {
  PlayedGame game;
  game.EnterCity();
  int homes = 0;
  for (auto& design : DesignManager::Building::GetLandDesigns()) {
    if (!Land(design->Id).UserIndex()) continue;
    ++homes;
    WorldManager::Instance().ChangeWorldBuilding(Land(design->Id), 1);
    ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("UIBuildingMain"); }));
    game.Pass(1);
    for (auto* piece : Engine::Scenes::Current().FindAll<CharacterActionObjectFurniture>())
      EXPECT_TRUE(IsInReach(*piece)) << piece->Object().Parent()->Name() << " at " << design->Address();
    WorldManager::Instance().ChangeWorld(Packet::ServerTypeEnum::WorldServer, 0);
    ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("UICityMain"); }));
  }
  // Without this number, the test would also pass if the loop skipped all lands.
  EXPECT_EQ(homes, 5);
}

namespace {

// Two games share one server in one process. Managers such as WorldManager are reached through
// Instance and belong to the game that is current, so MakeCurrent has to come before their use,
// and again after Until or Pass has run both games.
struct Floor : TwoPlayers {
  Server::LocalServer& server = ann.server;

  static void Go(PlayedGame& game, int land, int floor) {
    game.app.MakeCurrent();
    WorldManager::Instance().ChangeWorldBuilding(Land(land), floor);
  }
  bool Arrives(PlayedGame& game) {
    return Until([&] { return game.On("UIBuildingMain").CanTap("menu"); }, 20);
  }
  void GiveTo(PlayedGame& game) {
    game.app.MakeCurrent();
    int user = ModelManager::Instance().GetUserModel().UserIdx;
    server.Do([&] { Server::GiveLand(server, Free, *server.Users().Find(user)); });
  }
  // Also makes the game current, for which it is sometimes called without using the result. Needs
  // the game to be in a building, as the cast throws otherwise.
  static WorldObjectBuilding& World(PlayedGame& game) {
    game.app.MakeCurrent();
    return dynamic_cast<WorldObjectBuilding&>(*WorldManager::Instance().CurrentWorld());
  }
  // The first chair in the room or null. Like World, it leaves its game current.
  static FurnitureObject* Seat(PlayedGame& game) {
    for (auto* piece : World(game).furnitureObjectStorage.GetFurnitureObjects())
      if (piece->Design().Id == Home::Chair) return piece;
    return nullptr;
  }
  // Ann places a chair from her inventory, or removes it. While she saves that, only her game runs.
  void Furnish(bool stands) {
    World(ann);
    auto& editor = FurnitureEditingManager::Instance();
    editor.BeginEditing();
    if (stands) {
      for (auto item : editor.TemporaryFurnitureStorage)
        if (item->furnitureDesign->Id == Home::Chair) {
          editor.CreateFromInventory(item);
          break;
        }
      // Until runs Bob's game too, so Ann's is made current again before the editor is asked.
      ASSERT_TRUE(Until([&] { return ann.app.MakeCurrent(), editor.DragObject().Held(); }));
      editor.DragObject().SetLocation({0, 0, 4}, Engine::Vector3::Up());
    } else {
      editor.Remove(*Seat(ann)->model());
    }
    editor.PlaceFurniture();
    // Commit has to wait for the answer, since it makes the changes count as saved. The editing
    // ends after that.
    World(ann).SendInteriorSetting(editor.furnitureObjectStorage()->GetChanges()).Subscribe([&editor] {
      editor.furnitureObjectStorage()->Commit();
    });
    ann.Pass(1);
    editor.EndEditing();
  }
};

}  // namespace

TEST_F(Floor, IsSharedWithAVisitor) {
  GiveTo(ann);
  Pass(1);
  // The floor is closed at first, so Bob gets a message instead of a room. He tries again once Ann
  // has opened it.
  Go(bob, Free, 1);
  ASSERT_TRUE(Until([&] { return bob.CanTap("buttonOk"); })) << "it isn't open yet";
  bob.Tap("buttonOk");
  Go(ann, Free, 1);
  ASSERT_TRUE(Arrives(ann));
  EXPECT_TRUE(World(ann).IsOwned());
  Furnish(true);
  PacketHandlerWorld::Building::BuildingFloorSettingClient("Ann's", true).Subscribe();
  Pass(1);

  Go(bob, Free, 1);
  ASSERT_TRUE(Arrives(bob));
  EXPECT_FALSE(World(bob).IsOwned());
  EXPECT_FALSE(bob.Sees("m_buttonFurnitureEdit"));
  EXPECT_EQ(World(bob).Alias(), "Ann's");
  ASSERT_TRUE(Seat(bob));
  EXPECT_EQ(Seat(bob)->Object().Position(), Seat(ann)->Object().Position());

  auto doing = [](CharacterObjectDefault* who) {
    return who ? who->Action().CurrentAction().Value() : Packet::CharacterActionType::None;
  };
  auto sits = Packet::CharacterActionType::InteractionFurniture;
  // Seat has made Bob's game current, so he is the one who sits down. The result is read from
  // Ann's game, where he is a character like any other.
  Seat(bob)->Object().GetInTree<CharacterActionObjectFurniture>()->DoInteraction();
  ASSERT_TRUE(Until([&] { return doing(Bob()) == sits; })) << "she sees him sit";
  Pass(2);
  auto seat = Seat(ann)->Object().Position();
  EXPECT_LT((Bob()->Object().Position() - seat).Length(), 0.6f);

  Furnish(false);
  ASSERT_TRUE(Until([&] { return !Seat(bob); })) << "she takes the chair away under him";
  ASSERT_TRUE(Until([&] { return doing(Bob()) == Packet::CharacterActionType::None; }));
  Pass(2);
  // Neither may be stuck after the chair is gone: walking for a second has to take both further
  // than a metre.
  for (auto* player : {&ann, &bob}) {
    auto before = player->See("Player").Position();
    player->HoldKey('w');
    Pass(1);
    player->ReleaseKey('w');
    EXPECT_GT((player->See("Player").Position() - before).Length(), 1);
  }

  Furnish(true);
  auto chair = Seat(ann)->model()->Serial;
  EXPECT_FALSE(ModelManager::Instance().Furniture().Get(chair));
  GiveTo(bob);
  // Called to make Ann's game current, since GiveTo has left Bob's. The change that follows is
  // meant for her lands.
  World(ann);
  PacketHandlerWorld::Land::Change(
      [](auto& lands) { lands.Get(Free)->SetUserIndex(0); });  // as if the push about the land came first
  for (auto* player : {&ann, &bob}) {
    ASSERT_TRUE(Until([&] { return player->CanTap("buttonOk"); }));
    player->Tap("buttonOk");
    EXPECT_TRUE(Until([&] { return player->Sees("UICityMain"); }, 20));
  }
  ann.app.MakeCurrent();
  EXPECT_TRUE(ModelManager::Instance().Furniture().Get(chair)) << "what she had there is hers again";
}

TEST_F(Floor, IsUpToDateForAVisitorWhoWasOnTheWay) {
  GiveTo(ann);
  Go(ann, Free, 1);
  ASSERT_TRUE(Arrives(ann));
  Furnish(true);
  PacketHandlerWorld::Building::BuildingFloorSettingClient("Ann's", true).Subscribe();
  Pass(1);

  Go(bob, Free, 1);
  // Waits for the moment in which Bob's game already counts as being in the building but has no
  // world yet. The chair disappears in just this gap.
  ASSERT_TRUE(Until([&] {
    bob.app.MakeCurrent();
    auto& worlds = WorldManager::Instance();
    return worlds.CurrentWorldType() == Packet::ServerTypeEnum::BuildingServer && !worlds.CurrentWorld();
  }));
  Furnish(false);
  ASSERT_TRUE(Arrives(bob));
  EXPECT_FALSE(Seat(bob)) << "she took the chair away while he was on the way";
}

TEST_F(Floor, TellsItsNewOwnerAfterLoading) {
  // Starts a change of world and returns while no screen is open. A message that comes now has
  // nowhere to appear and must be kept until the new world has its screen.
  auto arrivesWithout = [&](PlayedGame& game, auto go) {
    game.app.MakeCurrent();
    go();
    ASSERT_TRUE(Until([&] {
      game.app.MakeCurrent();
      return Tavi::UIManager::IsInstantiated() && !Tavi::UIManager::Instance().TopUI().Value();
    }));
  };
  GiveTo(ann);
  ASSERT_TRUE(Until([&] { return ann.CanTap("buttonOk"); }));
  ann.Tap("buttonOk");
  arrivesWithout(ann, [] { WorldManager::Instance().ChangeWorldBuilding(Land(Free), 1); });
  ASSERT_TRUE(Until([&] { return ann.app.MakeCurrent(), WorldManager::Instance().CurrentWorld(); }));
  GiveTo(bob);
  ASSERT_TRUE(Until([&] { return ann.CanTap("buttonOk"); }, 20)) << "she has lost it";
  ann.Tap("buttonOk");
  ASSERT_TRUE(Until([&] { return ann.Sees("UICityMain"); }, 20));
  Pass(1);
  arrivesWithout(ann, [] { WorldManager::Instance().ChangeWorld(Packet::ServerTypeEnum::WorldServer, 0); });
  GiveTo(ann);
  EXPECT_TRUE(Until([&] { return ann.CanTap("buttonOk"); }, 20)) << "it's hers again";
}

// Places each piece that the shop sells, in rows and on the walls.
TEST(LargeFloor, KeepsEveryPieceWhereItStands) {
  constexpr int land = 8;
  PlayedGame game;
  game.EnterCity();
  int user = ModelManager::Instance().GetUserModel().UserIdx;
  std::vector<Packet::FurniturePosInfo> pieces;
  game.server.Do([&] {
    auto& owner = *game.server.Users().Find(user);
    Server::GiveLand(game.server, land, owner);
    auto& purse = owner.Of<Server::Purse>();
    for (auto& goods : DesignManager::GetFurnitureShopDesigns()) {
      purse.Give(goods->ItemId);
      bool hangs = goods->furnitureDesign()->InstallType == TypeDesign::FurnitureInstallType::Wall;
      // Six pieces form a row, and positions are in tiles, 4 of which are 2 m. Piece 7 gets x = 1
      // * 4 - 10 = -6, z = 1 * 4 - 10 = -6 and direction 7. Hanging pieces share the wall at z =
      // 14, at a height of 1.5 m.
      int place = int(pieces.size());
      pieces.emplace_back(goods->ItemId, purse.SerialOf(goods->ItemId), std::int8_t(place % 6 * 4 - 10),
                          std::int8_t(hangs ? 3 : 0), std::int8_t(hangs ? 14 : place / 6 * 4 - 10),
                          std::int8_t(hangs ? 20 : place % 8));
    }
  });
  auto enter = [&] {
    WorldManager::Instance().ChangeWorldBuilding(Land(land), 1);
    ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("UIBuildingMain"); }));
    game.Pass(1);
  };
  enter();
  FurnitureObjectStorage::Changes changes;
  for (auto& piece : pieces) changes.placed.push_back(LocatedFurnitureModel::Read(piece));
  Home::Room().SendInteriorSetting(changes).Subscribe();
  game.Pass(1);
  // Leaving and coming back makes the game build the room again from what the server has stored.
  WorldManager::Instance().ChangeWorld(Packet::ServerTypeEnum::WorldServer, 0);
  ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("UICityMain"); }));
  game.Pass(1);
  enter();
  auto& storage = Home::Room().furnitureObjectStorage;
  EXPECT_EQ(storage.GetFurnitureObjects().size(), pieces.size());
  for (auto& piece : pieces) {
    // Looked up by serial number. The comparison includes the direction, so a piece that was
    // turned or shifted on the way fails it.
    auto* found = storage.TryGetFurniture(piece.FurnitureSerialIndex());
    ASSERT_TRUE(found) << piece.FurnitureIndex();
    EXPECT_EQ(found->locatedModel()->Location(), FurnitureLocation(piece)) << piece.FurnitureIndex();
  }
}
