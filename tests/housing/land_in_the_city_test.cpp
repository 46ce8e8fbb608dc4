/*
 * Plays in the city and checks that the building shown on a piece of land follows the land's
 * model. The fixture enters the city first and then keeps the first land at hand; Build sets
 * another design in that model, and the tests let time pass until the building has loaded. Then
 * they look at the scene: which buildings stand there, on which layer, and whether players come
 * out, walk on and stay outside undisturbed. Slow answers and damaged content are part of it.
 */
#include <gtest/gtest.h>

#include "core/constant.h"
#include "engine/bodies/physics.h"
#include "engine/scene.h"
#include "game/character/character_movement_base.h"
#include "game/character/character_object_base.h"
#include "game/city/world_object_city.h"
#include "game/data/model/land_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/housing/building_object.h"
#include "game/housing/land_object.h"
#include "game/world/world_manager.h"
#include "rules/design/housing_design.h"
#include "server/room.h"
#include "support/damaged_content.h"

using namespace Game;

namespace {

struct CityGame : PlayedGame {
  CityGame() { EnterCity(); }
};

class Lands : public testing::Test {
 protected:
  static std::vector<std::string> On(LandObject& land) {
    std::vector<std::string> names;
    for (auto* building : land.Object().GetAllInTree<BuildingObject>()) names.push_back(building->Object().Name());
    return names;
  }
  void Build(int building) { land.Model()->buildingDesign.Set(DesignManager::Building::GetBuildingDesign(building)); }

  // The order matters: members are initialized from top to bottom, and the world and the land
  // exist once game has entered the city.
  CityGame game;
  WorldObjectCity& city = dynamic_cast<WorldObjectCity&>(*WorldManager::Instance().CurrentWorld());
  LandObject& land = *city.GetLandObject(1);
};

}  // namespace

TEST_F(Lands, HaveTheirBuildingsWhenThePlayerArrives) {
  auto lands = Engine::Scenes::Current().FindAll<LandObject>();
  EXPECT_EQ(lands.size(), 13u);
  for (auto* each : lands) EXPECT_EQ(On(*each).size(), 1u) << each->Object().Name();
  EXPECT_EQ(city.GetLandObject(99), nullptr);
}

TEST_F(Lands, AskingTwiceWhoOwnsThemOnASlowConnectionIsNoError) {
  auto tap = [&](const char* button) {
    ASSERT_TRUE(game.WaitUntil([=, this] { return game.CanTap(button); }, 2)) << button;
    game.Tap(button);
  };
  tap("menu");
  tap("buttonLandManagement");
  // Each answer now takes two seconds, so the second request goes out before the first one is
  // answered.
  game.server.Do([&] { game.server.World().orders.delay = 2; });
  for (int i = 0; i < 2; ++i) {
    tap("m_landCertificationButton");
    tap("buttonOk");
  }
  game.Pass(5);
  EXPECT_FALSE(game.Sees("UIPopupYesOrNo")) << "nothing to report";
}

TEST(BrokenBuilding, LeavesItsLandEmpty) {
  DamagedContent content("Building/1/1.json");
  PlayedGame game(content.device);
  game.EnterCity();
  ASSERT_TRUE(game.Sees("Player"));
  EXPECT_FALSE(game.See("Land_01").GetInTree<BuildingObject>());
  EXPECT_TRUE(game.See("Land_02").GetInTree<BuildingObject>());
}

// Players come out side by side, but the fence around each land only has one opening.
TEST_F(Lands, WhoeverComesOutOfAHouseCanWalkStraightOn) {
  constexpr float body = 0.35f, knee = 0.5f, toTheStreet = 5;
  // A reference, so the loop changes the player's own number, and Outside gives the place for
  // another player. The number is never reset: the eight buildings are tried with 40 numbers in a
  // row, five each.
  auto& user = ModelManager::Instance().GetUserModel().UserIdx;
  for (int building = 1; building <= 8; ++building) {
    Build(building);
    game.Pass(0.5);
    auto& gate = *land.Object().GetInTree<GateBuildingObject>();
    for (int last = user + 5; user < last; ++user) {
      // At 0.5 m, a sphere of radius 0.35 stays 0.15 m above the ground, which would otherwise
      // count as an obstacle.
      auto from = gate.Outside() + Engine::Vector3(0, knee, 0);
      EXPECT_FALSE(
          Engine::Physics::World().SphereCast({from, gate.Object().Forward()}, body, toTheStreet, {.triggers = false}))
          << building << " " << user;
    }
  }
}

TEST_F(Lands, OnlyTheLastOfSeveralBuildingsIsShown) {
  auto first = On(land);
  Build(5);
  Build(2);
  game.Pass(1);
  ASSERT_EQ(On(land).size(), 1u);
  EXPECT_NE(On(land), first);
  EXPECT_EQ(On(land), On(*city.GetLandObject(2)));
}

TEST_F(Lands, ABuildingThatLoadsLateReplacesNoNewerOne) {
  // Made for the building that stands there now, but started after the newer one was set. Its
  // result comes too late and must be dropped.
  auto late = land.Init(land.Model(), city);
  Build(2);
  late.Subscribe();
  game.Pass(1);
  ASSERT_EQ(On(land).size(), 1u);
  EXPECT_EQ(On(land), On(*city.GetLandObject(2)));
}

TEST_F(Lands, AnotherBuildingLeavesThePlayerInFrontOfItsDoor) {
  constexpr int small = 3, large = 4;
  auto& worlds = WorldManager::Instance();
  auto distance = [&] { return (game.See("Player").Position() - game.See("Land_01").Position()).Length(); };
  Build(small);
  game.Pass(0.5);
  for (float fromDoor : {0.7f, 1.3f}) {  // where the porch or the door of the larger building will be
    auto& door = *land.Object().Find("gate");
    game.See("Player").Get<CharacterObjectBase>()->GetMovement()->MoveSimpleByPosition(door.Position() +
                                                                                       door.Forward() * fromDoor);
    Build(large);
    game.Pass(0.3);
    ASSERT_FALSE(worlds.IsChangingWorld()) << "nobody asked to go in";
    EXPECT_GT(distance(), 7) << fromDoor;
    Build(small);
    game.Pass(0.5);
  }
  // Puts the place of return in the middle of the land, where the building now stands. The player
  // must come back beside it.
  worlds.SetLastPlayerPoint(land.Object().Position(), 0);
  worlds.ChangeWorld(Packet::ServerTypeEnum::WorldServer, 0);
  ASSERT_TRUE(game.WaitUntil([&] { return worlds.IsChangingWorld(); }));
  ASSERT_TRUE(game.WaitForCity());
  EXPECT_GT(distance(), 3) << "it was built while the player was away";
}

TEST_F(Lands, OnlyTheFocusedLandIsHighlighted) {
  int preview = Tavi::Constant::Layer::Preview();
  // Looks for the building anew each time, because Build replaces the object.
  auto layer = [&] { return land.Object().GetInTree<BuildingObject>()->Object().Layer(); };
  int usual = layer();
  city.focusedLandObject.Set(land);
  EXPECT_EQ(layer(), preview);
  Build(2);
  game.Pass(1);
  EXPECT_EQ(layer(), preview) << "a new building too";
  city.focusedLandObject.Set(*city.GetLandObject(2));
  EXPECT_EQ(layer(), usual);
}
