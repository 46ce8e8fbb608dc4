// Players tap anything at random, in the tower with all its shops and at home with the furniture, while connections
// break and phones sleep. Nothing may go wrong, and phone and server must agree on what a player owns and wears, also
// on the next day. Two players on the same floor must see the same furniture.
#include <gtest/gtest.h>

#include <set>

#include "engine/canvas/selectable.h"
#include "engine/input/played_events.h"
#include "engine/log.h"
#include "engine/random.h"
#include "engine/rect_transform.h"
#include "engine/scene.h"
#include "game/character/character_movement_base.h"
#include "game/character/character_object_default.h"
#include "game/character/interactable_object_base.h"
#include "game/data/model/furniture_storage_model.h"
#include "game/data/model/land_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/housing/furniture/furniture_object.h"
#include "game/housing/rooms/building_requests.h"
#include "game/housing/rooms/room_world.h"
#include "game/world/world_manager.h"
#include "server/features/homes.h"
#include "server/room.h"
#include "shop/belongings.h"
#include "shop/customer.h"
#include "support/two_players.h"

using namespace Game;

namespace {

// Returns null for an empty list. The upper bound of Range must be exclusive here, since the size
// itself is no valid index.
template <class T>
T* AnyOf(const std::vector<T*>& all, Engine::Random& random) {
  return all.empty() ? nullptr : all[std::size_t(random.Range(0, int(all.size())))];
}

// Leaves out the options, since another language would restart the game. Lists buttons that cost something five times,
// so that they are tapped more often.
std::vector<Engine::SceneObject*> WhatCanBeTapped() {
  const std::set<std::string> tempting{"buttonYes", "buttonBuy", "m_buttonBuy", "m_buttonBuyGold", "m_buttonSave"};
  std::vector<Engine::SceneObject*> found;
  for (auto* control : Engine::Scenes::Current().FindAll<Engine::Selectable>()) {
    auto& object = control->Object();
    // Objects without a Rect are left out before WorldRect is read. The centre has to lie on the
    // 1280 by 720 screen, because that is the point the thumb will touch.
    bool isInReach = object.Rect() && Engine::Rect{{}, {1280, 720}}.Contains(object.Rect()->WorldRect().Center());
    // The lookup goes by name and parent and has to come back with this very object. A control is
    // left out if the lookup finds nothing, or another object instead.
    if (object.Name() != "buttonOption" && isInReach &&
        Engine::Played::FindTappable(object.Name(), object.Parent()) == &object)
      found.insert(found.end(), tempting.contains(object.Name()) ? 5 : 1, &object);
  }
  return found;
}

// Puts the player 1.1 in front of the thing, gives the game time to notice, and uses the thing if
// an icon offers that. Things that offer no icon are passed by without an error.
void WalkUpTo(PlayedGame& game, const Engine::SceneObject& thing) {
  Game::Player()->GetMovement()->MoveSimpleByPosition(thing.Position() + thing.Forward() * 1.1f);
  game.Pass(1.5);
  if (game.CanTap("icon")) game.Tap("icon");
}

// Does random things, and remembers the last tap and all errors.
class Thumb {
 public:
  // The handler captures this object, so it must not outlive it. The destructor puts the former
  // handler back.
  Thumb() {
    before = Engine::Log::SetHandler([this](Engine::LogType type, const std::string& text) {
      bool isError = type != Engine::LogType::Log && type != Engine::LogType::Warning;
      // Act breaks connections on purpose, so complaints about a lost line are expected and not
      // counted.
      bool isLostLine = text.find("TcpClient") != std::string::npos || text.find("OnClose") != std::string::npos;
      // The prefix is the control that was tapped last. After a drag or a walk it still names the
      // tap before that.
      if (isError && !isLostLine) errors += done + ": " + text + "\n";
    });
  }
  ~Thumb() { Engine::Log::SetHandler(before); }

  void Act(PlayedGame& game) {
    // Of 40 equally likely numbers, 0 breaks the connection, 1 sleeps, 2 to 5 drag, 6 to 13 walk
    // up to something, and the other 26 tap. While there is no player, the numbers for walking tap
    // as well.
    int chance = random.Range(0, 40);
    auto anywhere = [&] { return Engine::Vector2(random.Range(100.f, 1200.f), random.Range(100.f, 600.f)); };
    // The lookups below ask for the current scene and player without naming a game. When two games
    // take turns, the right one must be made current first.
    game.app.MakeCurrent();
    if (game.Sees("UIOption")) return game.PressBackKey();  // the player must not sign out there
    if (chance == 0) {
      game.server.Do([&] { game.server.World().DropConnections(); });
    } else if (chance == 1) {
      game.Frame(20);  // the phone sleeps
    } else if (chance < 6) {
      game.Drag(anywhere(), anywhere());
    } else if (chance < 14 && Game::Player()) {
      if (auto* thing = AnyOf(Engine::Scenes::Current().FindAll<InteractableObjectBase>(), random))
        WalkUpTo(game, thing->Object());
    } else if (auto* control = AnyOf(WhatCanBeTapped(), random)) {
      Tap(game, *control);
    }
  }
  double Rest() { return random.Range(1, 10) * 0.1; }

  std::string done, errors;

 private:
  void Tap(PlayedGame& game, const Engine::SceneObject& control) {
    done = control.Name();
    // The place is noted before the touch, since the tap may move or remove the control.
    std::vector points{control.Rect()->WorldRect().Center()};
    if (random.Range(0, 4) == 0)  // a second finger, on something else
      points.push_back(AnyOf(WhatCanBeTapped(), random)->Rect()->WorldRect().Center());
    // All fingers go down in one frame and lift in the next, so the game sees two touches at the
    // same time and not two taps in a row.
    for (auto kind : {Engine::WindowEventKind::TouchDown, Engine::WindowEventKind::TouchUp}) {
      for (std::size_t finger = 0; finger < points.size(); ++finger)
        Engine::Played::Touch(kind, points[finger], int(finger));
      game.Frame();
    }
    if (random.Range(0, 4) == 0) game.TapAt(points[0]);  // an impatient second tap
  }

  // The fixed seed gives each new Thumb the same sequence of numbers, so a failure can be
  // repeated.
  Engine::Random random{1};
  Engine::Log::Handler before;
};

// Owned, worn and furniture are compared one by one, so that a failure tells which of them
// differs. The last tap is printed along with it.
void ExpectTheSameOnPhoneAndServer(PlayedGame& game, const Thumb& thumb) {
  EXPECT_EQ(thumb.errors, "");
  game.app.MakeCurrent();
  EXPECT_EQ(OnPhone().owned, OnServer(game).owned) << thumb.done;
  EXPECT_EQ(OnPhone().worn, OnServer(game).worn) << thumb.done;
  EXPECT_EQ(OnPhone().furniture, OnServer(game).furniture) << thumb.done;
}

class RandomTaps : public testing::TestWithParam<Packet::ServerTypeEnum> {
 protected:
  // The device belongs to the fixture and not to the game, so the game of the second day finds
  // what the first one left on it.
  std::shared_ptr<Device> device = DeviceOfOwner({{101, 100'000}, {201, 1000}, {601001, 50}, {1, 1}});
};

struct Neighbours : TwoPlayers {
  static constexpr int Land = 5;

  // A failed ASSERT in here ends this helper but not the test that called it.
  void GoIn(PlayedGame& game) {
    game.app.MakeCurrent();
    WorldManager::Instance().ChangeWorldBuilding(*ModelManager::Instance().Lands.Get(Land), 1);
    ASSERT_TRUE(Until([&] { return game.On("UIBuildingMain").CanTap("menu"); }, 20));
  }
  // Collects serial numbers, so that two phones can be compared whatever the order of their lists.
  // The set is empty if the player is not in a room.
  static std::set<std::int64_t> Furniture(PlayedGame& game) {
    game.app.MakeCurrent();
    std::set<std::int64_t> found;
    if (auto* floor = WorldManager::Instance().CurrentWorld<RoomWorld>())
      for (auto* piece : floor->furnitureObjectStorage.GetFurnitureObjects()) found.insert(piece->model()->Serial);
    return found;
  }
};

}  // namespace

TEST_P(RandomTaps, BreakNothing) {
  for (int day = 0; day < 2; ++day) {
    PlayedGame game(device);
    game.ReturnToCity();
    int user = AccountManager::Instance().UserIdx;
    auto start = GetParam();
    // A home needs the number of its owner, while the tower is entered with -1.
    WorldManager::Instance().ChangeWorld(start, start == Packet::ServerTypeEnum::HouseServer ? user : -1);
    ASSERT_TRUE(game.WaitUntil([&] { return WorldManager::Instance().CurrentWorldType() == start && Game::Player(); }));
    game.Pass(1);
    Thumb thumb;
    // Stops at the first error, while the name of the last tap still belongs to it.
    for (int i = 0; i < 200 && thumb.errors.empty(); ++i) {
      thumb.Act(game);
      game.Pass(thumb.Rest());
    }
    // Gives late answers up to 3 seconds. The result is ignored, because the comparison below
    // reports what differs.
    game.WaitUntil([&] { return OnPhone() == OnServer(game); }, 3);
    ExpectTheSameOnPhoneAndServer(game, thumb);
  }
}

INSTANTIATE_TEST_SUITE_P(In, RandomTaps,
                         testing::Values(Packet::ServerTypeEnum::ZundTowerServer, Packet::ServerTypeEnum::HouseServer),
                         [](auto& info) {
                           // The names become part of the test's name, as in
                           // In/RandomTaps.BreakNothing/AtHome.
                           return info.param == Packet::ServerTypeEnum::HouseServer ? "AtHome" : "InTheTower";
                         });

TEST_F(Neighbours, SeeTheSameFurnitureWhateverTheyTap) {
  ann.app.MakeCurrent();
  int owner = ModelManager::Instance().GetUserModel().UserIdx;
  ann.server.Do([&] { Server::GiveLand(ann.server, Land, *ann.server.Users().Find(owner)); });
  // The gift brings up a popup on the phone, which has to be closed before Ann can go in.
  ASSERT_TRUE(Until([&] { return ann.CanTap("buttonOk"); }));
  ann.Tap("buttonOk");
  GoIn(ann);
  PacketHandlerWorld::Building::BuildingFloorSettingClient("Ann's", true).Subscribe();
  FurnitureObjectStorage::Changes furnished;
  for (auto& piece : ModelManager::Instance().Furniture().Get()) {
    // The number of pieces placed so far sets the first coordinate: -5, then -3, then -1. So the
    // pieces stand in a row, 2 apart.
    FurnitureLocation place({int(furnished.placed.size()) * 2 - 5, 0, 4}, 0, 0);
    furnished.placed.push_back(std::make_shared<LocatedFurnitureModel>(piece, place));
  }
  WorldManager::Instance().CurrentWorld<RoomWorld>()->SendInteriorSetting(furnished).Subscribe();
  Pass(1);
  GoIn(bob);
  // Without this check, two empty rooms would also pass the comparison at the end.
  ASSERT_EQ(Furniture(bob).size(), furnished.placed.size());
  Thumb thumb;
  for (int i = 0; i < 150 && thumb.errors.empty(); ++i) {
    // Bob acts at 0, 4, 8 and so on, and Ann in the three turns between.
    thumb.Act(i % 4 ? ann : bob);
    Pass(thumb.Rest());
  }
  Pass(5);
  for (auto* game : {&ann, &bob}) ExpectTheSameOnPhoneAndServer(*game, thumb);
  // The taps may have led either player out of the building, and Furniture would then return an
  // empty set. So both go in again.
  for (auto* game : {&ann, &bob}) GoIn(*game);
  Pass(1);
  EXPECT_EQ(Furniture(ann), Furniture(bob));
}
