/*
 * Takes a player from world to world, through gates or by calling ChangeWorld, and checks where
 * they end up and what they are told. An arrival counts only when the world has its player and a
 * verified connection, which IsReady checks. Many tests disturb the way from the server's side
 * with late, missing or refused answers and broken connections, and tell the notices apart by the
 * number in brackets. Tests that provoke errors switch the log off and have to switch it on again,
 * as the setting isn't tied to one test. The last two stay in the city and watch the camera.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/bodies/collider_base.h"
#include "engine/bodies/physics.h"
#include "engine/camera.h"
#include "engine/layers.h"
#include "engine/log.h"
#include "engine/rig/virtual_camera.h"
#include "engine/world/skinned_mesh.h"
#include "game/character/character_movement_base.h"
#include "game/character/character_object_default.h"
#include "game/city/world_object_city.h"
#include "game/data/model/item_storage_model.h"
#include "game/data/model/land_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/housing/land_object.h"
#include "game/lobby/matching_requests.h"
#include "game/world/world_manager.h"
#include "game/world/world_object.h"
#include "net/connection_manager.h"
#include "net/schema/packet.h"
#include "rules/design/housing_design.h"
#include "server/door.h"
#include "server/room.h"
#include "server/session.h"
#include "support/game.h"
#include "ui/ui_ids.h"

using Engine::Vector3;
using Game::WorldManager;
using Packet::ServerTypeEnum;
using Tavi::UIUserType;

namespace {

class Worlds : public testing::Test {
 protected:
  // Places the player in a gate, and waits until they are in the world behind it.
  void WalkThrough(const std::string& gate, ServerTypeEnum to) {
    auto& object = game.See(gate);
    auto& player = game.See("Player");
    player.Get<Game::CharacterObjectDefault>()->GetMovement()->MoveSimpleByPosition(object.Position());
    // The type alone isn't enough, as it can change before the player and the connection are
    // there.
    ASSERT_TRUE(game.WaitUntil([&] { return WorldManager::Instance().CurrentWorldType() == to && IsReady(); }));
  }
  // In the middle of a change there may be no world at all, so that is asked first.
  static bool IsReady() {
    auto* world = WorldManager::Instance().CurrentWorld();
    return world && world->GetPlayer() && Tavi::ConnectionManager::Instance().IsVerified(Tavi::ConnectionType::World);
  }
  // Gives the order that a server gives when it wants a player to leave for the city.
  static void SendAway(Server::Session& session) {
    session.Send(
        [](auto& builder) { return Packet::CreateServerMoveServerNotify(builder, ServerTypeEnum::WorldServer); });
  }
  // Waits for the notice that sends the player away, and closes it.
  void Leave() {
    auto notice = game.WaitForNotice();
    // The notices of a failed connection have numbers such as (101) and (103). Being sent away is
    // no such failure.
    EXPECT_EQ(notice.find("(1"), std::string::npos) << notice;
    EXPECT_TRUE(game.CanTap("buttonOk"));
    game.Tap("buttonOk");
  }
  Vector3 Place() { return game.See("Player").Position(); }

  PlayedGame game;
};

}  // namespace

TEST_F(Worlds, AGateLeadsToTheTowerAndBackToItsExit) {
  game.EnterCity();
  auto gold = [] { return Game::ModelManager::Instance().Items().GetCount(101); };
  auto before = gold();
  // Read before leaving, as the gate goes away with the city.
  Vector3 exit = game.See("Gate_ZundTower").Find("exit")->Position();
  WalkThrough("Gate_ZundTower", ServerTypeEnum::ZundTowerServer);
  EXPECT_TRUE(game.Shows(UIUserType::ZundTowerMain));
  for (auto* widget : {"stick area", "chat input", "menu"}) EXPECT_TRUE(game.Sees(widget)) << widget;
  auto start = Place();
  game.HoldKey('w');
  game.Pass(0.5);
  game.ReleaseKey('w');
  EXPECT_GT((Place() - start).Length(), 2);

  WalkThrough("Gate_City", ServerTypeEnum::WorldServer);
  EXPECT_LT((Place() - exit).Length(), 1.1f) << "with room for others beside the player";
  EXPECT_EQ(gold(), before);
  game.Pass(1);
  EXPECT_TRUE(game.Shows(UIUserType::CityMain)) << "who comes out doesn't fall back in";
}

TEST_F(Worlds, TheCityPutsThePlayerBackToTheStart) {
  game.EnterCity();
  auto& player = game.See("Player");
  auto& camera = dynamic_cast<Engine::OrbitCamera&>(*Engine::CameraRig::Current().Live());
  auto& city = *Game::WorldObjectCity::Current();
  auto start = Place(), ahead = player.Forward();
  float view = camera.xAxis;
  // Changes the place, the direction and the view, so that the checks afterwards can't pass just
  // because nothing had moved.
  auto goAway = [&] {
    game.HoldKey('d');
    game.Pass(1);
    game.ReleaseKey('d');
    game.Pass(0.5);
    ASSERT_GT((Place() - start).Length(), 3);
    camera.xAxis += 120;
  };
  goAway();
  city.MoveToPlayerStartPoint();
  EXPECT_EQ(Place(), start);
  // The product of two directions of length 1 is 1 only if they are the same.
  EXPECT_NEAR(Dot(player.Forward(), ahead), 1, 1e-4f);
  EXPECT_NEAR(camera.xAxis, view, 0.01f) << "one looks where one goes";
  goAway();
  city.MoveToGmStartPoint();
  auto gm = Place();
  EXPECT_GT((gm - start).Length(), 3);
  // Without ground the player would have fallen by then.
  game.Pass(2);
  EXPECT_LT((Place() - gm).Length(), 0.1f) << "there is ground";
}

TEST_F(Worlds, CancellingTheWaitForAMatchKeepsThePlayerInTheCity) {
  bool letsGo = false;
  game.server.Do([&] {
    auto& world = game.server.World();
    // Takes the place of the server's own reply, so the wait for a match goes on until it is
    // cancelled.
    world.On<Packet::MatchingRequestClient>([](auto&, auto&) {});  // nobody else comes
    world.On<Packet::MatchingWaitingCancelClient>([&](Server::Session& session, auto&) {
      session.Send([&](auto& builder) { return Packet::CreateMatchingWaitingCancelServer(builder, letsGo); });
    });
  });
  game.EnterCity();
  auto& worlds = WorldManager::Instance();
  int ticks = 0;
  worlds.RegisterSchedule(0.1f, this, [&] { ++ticks; });
  worlds.ChangeWorldForMatch(Packet::ContentsType::Racing, 0, 0);
  // Schedules rest during a change of world: otherwise 30 seconds at 0.1 each would give some 300
  // ticks.
  game.Pass(30);
  EXPECT_TRUE(worlds.IsChangingWorld()) << "others may take their time";
  EXPECT_EQ(ticks, 0);

  // A refused cancel leaves the player waiting, so the second round can ask again. Only the
  // accepted one ends the wait.
  for (bool accepted : {false, true}) {
    game.server.Do([&] { letsGo = accepted; });
    // Empty until the server has answered, which tells no answer from a refusal.
    std::optional<bool> answer;
    auto asking =
        Game::PacketHandlerWorld::MatchingWaitingCancelClient().Subscribe([&](bool value) { answer = value; });
    ASSERT_TRUE(game.WaitUntil([&] { return answer.has_value(); }));
    EXPECT_EQ(worlds.IsChangingWorld(), !accepted);
  }
  game.Pass(1);
  // The schedule runs on after the cancel: a second holds about 10 ticks.
  EXPECT_GT(ticks, 5);
  EXPECT_EQ(worlds.CurrentWorldType(), ServerTypeEnum::WorldServer);
  EXPECT_TRUE(game.Shows(UIUserType::CityMain));
}

TEST_F(Worlds, TwoGatesAtOnceLeadThroughTheFirst) {
  game.EnterCity();
  auto& worlds = WorldManager::Instance();
  // The answer to the first change is still out when the second is asked for, 0.2 seconds later.
  game.server.Do([&] { game.server.World().orders.delay = 0.5; });
  worlds.ChangeWorld(ServerTypeEnum::ZundTowerServer, -1);
  game.Pass(0.2);
  worlds.ChangeWorld(ServerTypeEnum::HouseServer, Game::ModelManager::Instance().GetUserModel().UserIdx);
  // Waits for any world but the city, so that a wrong one is reported by the check below and not
  // as a timeout.
  ASSERT_TRUE(game.WaitUntil([&] { return worlds.CurrentWorldType() != ServerTypeEnum::WorldServer && IsReady(); }));
  EXPECT_EQ(worlds.CurrentWorldType(), ServerTypeEnum::ZundTowerServer);
  // The server has to place the player in the tower as well, and just once.
  game.server.Do([&] {
    auto placeOf = [](auto& session) { return session->Where().type; };
    EXPECT_EQ(std::ranges::count(game.server.World().Sessions(), ServerTypeEnum::ZundTowerServer, placeOf), 1)
        << "where others meet the player";
  });
}

TEST_F(Worlds, JumpingAboutInAGateLeadsThroughItOnce) {
  game.EnterCity();
  auto gate = game.See("Gate_ZundTower").Position();
  // Puts the player into the gate and 5 above it by turns, every 0.1 seconds. It ends when the
  // gate is gone with the city, or after 20 seconds.
  for (int i = 0; game.Sees("Gate_ZundTower") && i < 200; ++i) {
    // There is no player for a while during the change.
    if (auto* player = Game::Player()) player->GetMovement()->MoveSimpleByPosition(gate + Vector3(0, i % 2 ? 5 : 0, 0));
    game.Pass(0.1);
  }
  EXPECT_TRUE(game.WaitUntil([&] { return IsReady() && game.Shows(UIUserType::ZundTowerMain); }));
}

TEST_F(Worlds, APlayerSentAwayOnTheWayArrivesAfterAll) {
  game.EnterCity();
  int sentAway = 0;
  game.server.Do([&] {
    // Entering the city asks for the list of lands. The first answer is followed by the order to
    // leave, the second is left alone, so a count of 2 means that the player was sent away once
    // and then got in.
    game.server.World().OnAnswered<Packet::LandListInfoClient>([&](Server::Session& session, auto&) {
      if (++sentAway == 1) SendAway(session);
    });
  });
  WorldManager::Instance().ChangeWorld(ServerTypeEnum::WorldServer, 0);
  Leave();
  EXPECT_TRUE(game.WaitUntil([&] { return sentAway == 2 && IsReady() && game.Shows(UIUserType::CityMain); }));
}

TEST_F(Worlds, APlayerSentAwayToAFullCityMayTryAgain) {
  game.EnterCity();
  bool isFull = true;
  game.server.Do([&] {
    // Looks at isFull at each attempt, so the city opens as soon as the flag changes.
    game.server.Get<Server::Doors>().SetCondition(ServerTypeEnum::WorldServer, [&](auto&, int) { return !isFull; });
    SendAway(*game.server.World().Sessions().front());
  });
  // The first notice is the order to leave, the second the first refusal. Closing each of them
  // starts another attempt, and the third notice stays open until there is room.
  for (int refused = 0; refused < 2; ++refused) Leave();
  ASSERT_FALSE(game.WaitForNotice().empty());
  game.server.Do([&] { isFull = false; });
  Leave();
  // The old city may still look ready right after the tap. Only once the change has begun does
  // being ready mean the new arrival.
  EXPECT_TRUE(game.WaitUntil([&] { return WorldManager::Instance().IsChangingWorld(); }));
  EXPECT_TRUE(game.WaitUntil([&] { return IsReady() && game.Shows(UIUserType::CityMain); }));
}

TEST_F(Worlds, APlayerSentAwayCanReadThatTheConnectionIsLost) {
  Engine::Log::SetEnabled(false);
  game.EnterCity();
  game.server.Do([&] { SendAway(*game.server.World().Sessions().front()); });
  game.WaitForNotice();
  // The notice is already open when the server goes out of reach, so its text has to change to the
  // loss of the connection.
  game.server.Do([&] { game.server.World().SetReachable(false); });
  auto isTold = [&] { return game.Read("textContent").find("(2)") != std::string::npos; };
  EXPECT_TRUE(game.WaitUntil(isTold, 15));
  game.Pass(2);
  EXPECT_TRUE(game.Shows(Tavi::UISystemType::PopupNotice) && isTold());
  Engine::Log::SetEnabled(true);
}

TEST_F(Worlds, AServerThatFallsSilentOnTheWayIsReported) {
  Engine::Log::SetEnabled(false);
  game.EnterCity();
  // Swallows one request on the way into the city. The connection itself holds, hence a number
  // other than that of a lost one.
  game.server.Do([&] { game.server.World().orders.ignoreNext = int(Packet::PacketCode::LandListInfoClient); });
  WorldManager::Instance().ChangeWorld(ServerTypeEnum::WorldServer, 0);
  EXPECT_NE(game.WaitForNotice().find("(103)"), std::string::npos);
  Engine::Log::SetEnabled(true);
}

TEST_F(Worlds, AConnectionLostOnTheWayShowsOneNoticeThatStays) {
  Engine::Log::SetEnabled(false);
  game.EnterCity();
  game.server.Do([&] { game.server.World().orders.ignoreNext = int(Packet::PacketCode::LandListInfoClient); });
  WorldManager::Instance().ChangeWorld(ServerTypeEnum::WorldServer, 0);
  game.Pass(2);
  // Comes while the swallowed request is still waiting, before its silence is reported.
  game.server.Do([&] { game.server.World().DropConnections(); });
  auto notice = game.WaitForNotice();
  EXPECT_NE(notice.find("(101)"), std::string::npos) << notice;
  // Long enough for the missing answer to be noticed, too. Its report mustn't replace the notice
  // about the connection.
  game.Pass(15);
  EXPECT_NE(game.Read("textContent").find("(101)"), std::string::npos);
  game.Tap("buttonOk");
  game.Frames(5);
  game.ReachTitle();
  EXPECT_TRUE(game.Sees("buttonStart"));
  Engine::Log::SetEnabled(true);
}

// The connection breaks before anybody has arrived there.
TEST_F(Worlds, APlayerWhoDoesNotReachAMatchOrRaceGoesThereAfterTheRestart) {
  using enum Game::TypeDesign::MatchingMode;
  Engine::Log::SetEnabled(false);
  game.EnterCity();
  bool breaks = false;
  game.server.Do([&] {
    // Breaks the line just after the player is verified. The exchange reads the flag and clears
    // it, so the attempt after the restart gets through.
    game.server.World().OnAnswered<Packet::UserConnectVerifyClient>([&](Server::Session& session, auto&) {
      if (std::exchange(breaks, false)) session.Connection()->Close();
    });
  });
  for (auto [type, mode] :
       {std::pair{Packet::ContentsType::Basketball, Team_1on1}, {Packet::ContentsType::Racing, Solo_2}}) {
    game.server.Do([&] { breaks = true; });
    WorldManager::Instance().ChangeWorldForMatch(type, 0, int(mode));
    EXPECT_NE(game.WaitForNotice().find("(101)"), std::string::npos);
    game.Tap("buttonOk");
    game.Frames(5);
    game.ReachTitle();
    game.Tap("buttonStart");
    ASSERT_TRUE(game.WaitUntil([&] { return IsReady(); }, 60));
    // Back at the match and not in the city, as the game has kept where the player was going.
    EXPECT_EQ(WorldManager::Instance().CurrentWorldType(), ServerTypeEnum::ContentsServer);
    // The next round has to start from the city again.
    WorldManager::Instance().ChangeWorld(ServerTypeEnum::WorldServer, 0);
    ASSERT_TRUE(game.WaitUntil(
        [&] { return WorldManager::Instance().CurrentWorldType() == ServerTypeEnum::WorldServer && IsReady(); }));
  }
  Engine::Log::SetEnabled(true);
}

// What is slim, ends below the line of sight or begins above it can't hide a player.
TEST_F(Worlds, TheCameraPassesLampsTreesAndSignsWithoutALeap) {
  game.EnterCity();
  // Sets fixed buildings on three plots, so that what the walks pass doesn't depend on what stands
  // there otherwise.
  for (auto [land, building] : {std::pair{"Land_01", 8}, {"Land_04", 3}, {"Land_07", 7}})
    game.See(land).Get<Game::LandObject>()->Model()->buildingDesign.Set(
        Game::DesignManager::Building::GetBuildingDesign(building));
  // With a view of 0 the walk to the right leads towards greater x, as from 28 to 36. With 90 it
  // leads towards smaller z, as from -4 to -10.
  struct Way {
    const char* past;
    float view;  // the direction of the camera. The player walks to its right.
    Vector3 from, to;
  } ways[] = {{"a sign and a lamp", 0, {28, 0, -4.2f}, {36, 0, -4.2f}},
              {"a basket", 0, {-88, 0, -10.6f}, {-84, 0, -10.6f}},
              {"a tree", 90, {18.6f, 0, -4}, {18.6f, 0, -10}},
              {"a blossom tree", -90, {3.7f, 0, -30}, {3.7f, 0, -24}},
              {"the museum's tree", -90, {18.6f, 0, -9}, {18.6f, 0, -4}},
              {"the tree of the flats", -90, {18.6f, 0, 4}, {18.6f, 0, 9}},
              {"the studio's tree", 90, {-18.6f, 0, -4}, {-18.6f, 0, -9}},
              {"the skyscraper's trees", 90, {-23.3f, 0, 44}, {-23.3f, 0, 36}}};
  for (auto& way : ways) {
    game.See("Player").Get<Game::CharacterObjectDefault>()->GetMovement()->MoveSimpleByPosition(way.from);
    dynamic_cast<Engine::OrbitCamera&>(*Engine::CameraRig::Current().Live()).xAxis = way.view;
    game.Pass(1);
    auto distance = [&] { return (Engine::Camera::Main()->Object().Position() - Place()).Length(); };
    float before = distance(), leap = 0;
    game.HoldKey('d');
    // Stops half a metre from the goal, or after 200 frames if something blocks the way.
    for (int i = 0; i < 200 && (Place() - way.to).Length() > 0.5f; ++i) {
      game.Frame();
      // Keeps the greatest step towards the player within one frame: from 5 to 3.9 is a leap of
      // 1.1 and too much. Moving away doesn't count.
      leap = std::max(leap, before - distance());
      before = distance();
    }
    game.ReleaseKey('d');
    EXPECT_LT(leap, 0.8f) << way.past;
    EXPECT_LT((Place() - way.to).Length(), 0.6f) << way.past << ": stopped at " << Place().x << ", " << Place().z;
  }
}

// Nothing in the city may come between the camera and the player's head, except for slim things such as lamps.
TEST_F(Worlds, ThePlayerIsSeenFromEverywhere) {
  game.EnterCity();
  auto& player = game.See("Player");
  auto* character = player.Get<Game::CharacterObjectDefault>();
  auto* movement = character->GetMovement();
  auto& physics = Engine::Physics::World();
  auto& layers = Engine::Layers::Current();
  // Characters don't count as cover, nor do triggers, which nobody can see.
  Engine::QueryFilter solid{.layers = ~(layers.Bit("Character") | layers.Bit("CharacterIgnore")), .triggers = false};
  // Only the extent along the ground matters: a lamp 4 high and 0.3 wide is slim.
  auto isWide = [](const Engine::PhysicsHit& hit) {
    auto size = Engine::Physics::ComponentOf(*hit.collider)->Bounds().Size();
    return std::max(size.x, size.z) > 0.5f;
  };
  int hidden = 0, places = 0, near = 0;
  auto look = [&] {
    game.Frame();
    Vector3 head = player.Position() + Vector3{0, 1.5f, 0}, way = Engine::Camera::Main()->Object().Position() - head;
    ++places;
    // Asks for all hits along the line, as a slim thing in front could otherwise stand for a wall
    // behind it. Each look adds 1 at most.
    hidden += std::ranges::any_of(physics.RaycastAll({head, way.Normalized()}, way.Length(), solid), isWide);
    EXPECT_GT(way.Length(), 0.25f) << "the camera is in the player's neck";
    if (way.Length() > 0.5f) return;
    ++near;
    // Gives the game one more frame to hide the body after the camera has come close.
    game.Frame();
    EXPECT_FALSE(character->BodyRenderer()->Object().IsActive()) << "one would see the head from inside";
  };
  auto lookAround = [&](float x, float z) {
    movement->MoveSimpleByPosition({x, 0, z});
    for (float yaw = 0; yaw < 360; yaw += 90) {
      dynamic_cast<Engine::OrbitCamera&>(*Engine::CameraRig::Current().Live()).xAxis = yaw;
      look();
    }
  };
  // A grid of 13 by 11 points, leaving out those where a body already stands at the height of 1.2.
  // Each free point gives 4 looks, so more than 200 of them need at least 51 free points.
  for (float x = -66; x <= 66; x += 11)
    for (float z = -27.5f; z <= 27.5f; z += 5.5f)
      if (!physics.SphereCast({{x, 1.2f, z}, Vector3::Up()}, 0.4f, 0.1f, solid)) lookAround(x, z);
  EXPECT_GT(places, 200);
  // Makes sure that the check for a hidden body has run at all.
  EXPECT_GT(near, 0);
  // Counts afresh, for the place beside the car alone. The number of hidden views goes on, and
  // includes this place.
  near = 0;
  lookAround(-63, -1.5f);
  EXPECT_EQ(near, 0) << "the camera looks over a parked car";
  EXPECT_EQ(hidden, 0);
  movement->MoveSimpleByPosition({0, 0, -12});
  // With room for the camera again, the hidden body has to come back.
  game.Pass(1);
  EXPECT_TRUE(character->BodyRenderer()->Object().IsActive());
}
