/*
 * Plays a whole game in the city and checks how the player's character enters and leaves actions:
 * sitting, gestures, jumping, walking to a place, riding. Tests either tap and press keys as a
 * user does, or call the action object directly, then let game time pass and read the result.
 * Three values serve as witnesses in most of them: the current action, the input mode and the
 * height of the ground pivot. The action and the pivot change before the input mode does, so the
 * waits between the checks matter as much as the checks.
 */
#include <gtest/gtest.h>

#include "core/constant.h"
#include "core/sound_manager.h"
#include "engine/camera.h"
#include "engine/scene.h"
#include "game/character/character_action.h"
#include "game/character/character_controller_player.h"
#include "game/character/character_movement_default.h"
#include "game/character/character_object_default.h"
#include "game/character/interactable_object_base.h"
#include "game/character/vehicles/vehicle_object_base.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/vehicle_storage_model.h"
#include "game/world/presence.h"
#include "net/connection_manager.h"
#include "support/game.h"
#include "ui/ui_manager.h"

using namespace Game;
using Engine::SceneObject, Engine::Vector3;
using Type = CharacterAction::Type;

namespace {

class Actions : public testing::Test {
 protected:
  // `game` is a member, so it is built before this body runs. `me()` dereferences the player and
  // depends on the city having been entered here.
  Actions() { game.EnterCity(); }

  CharacterObjectDefault& me() { return *Game::Player(); }
  UseInputType Input() { return me().GetMovement()->GetController<CharacterControllerPlayer>()->GetUseInput(); }
  float PivotHeight() { return me().GroundPivot()->LocalPosition().y; }
  // Places the player in front of a seat on the square, and returns the seat.
  SceneObject& PlaceBeforeSeat() {
    // The result is used unchecked: the city must hold at least one action object, and the first
    // one found has to be a seat.
    auto& seat = Engine::Scenes::Current().FindFirst<CharacterActionObject>()->Object();
    me().GetMovement()->MoveSimpleByPosition(seat.Position() + seat.Forward() * 0.5f);
    return seat;
  }

  PlayedGame game;
};

}  // namespace

// Goes the user's way, through the icon and the button, where the next tests call `Action`
// directly.
TEST_F(Actions, ASeatHasAnIconAgainWhenOneGetsUp) {
  auto& seat = PlaceBeforeSeat();
  ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("icon"); }, 1));
  game.Pass(0.5);  // until the camera has followed
  game.Tap("icon");
  ASSERT_TRUE(game.WaitUntil([&] { return me().Action().CurrentAction().Value() == Type::Sit; }, 1));
  // The input mode changes together with the action, before the body has reached the seat.
  EXPECT_EQ(Input(), UseInputType::NoUpdate);
  game.Pass(0.6);
  EXPECT_LT((me().Object().Position() - seat.Position()).Length(), 0.01f);
  // For unit vectors, a dot product of 0.99 is an angle of about 8 degrees, so the sitter faces
  // the way the seat does.
  EXPECT_GT(Engine::Dot(me().Object().Forward(), seat.Forward()), 0.99f);
  EXPECT_NEAR(PivotHeight(), -0.49f, 0.001f);
  EXPECT_FALSE(game.Sees("icon"));

  game.Tap("stand up");
  ASSERT_TRUE(game.WaitUntil([&] { return me().Action().CurrentAction().Value() == Type::None; }, 1));
  // The pivot is back as soon as the action is over, but input lags behind: still `NoUpdate` three
  // frames later, and `Yes` only after the movement of getting up.
  EXPECT_NEAR(PivotHeight(), 0, 0.001f);
  game.Frames(3);
  EXPECT_TRUE(game.Sees("icon")) << "without a step away from the seat";
  EXPECT_EQ(Input(), UseInputType::NoUpdate);
  game.Pass(1);
  EXPECT_EQ(Input(), UseInputType::Yes);
}

TEST_F(Actions, InterruptedActionsLeaveNothingBehind) {
  auto& action = me().Action();
  auto& seat = PlaceBeforeSeat();
  // Sitting is broken off after 0.2 s, less than the 0.6 s that the test above allows for reaching
  // the seat.
  action.Action(Type::Sit, 0, &seat, 1);
  game.Pass(0.2);
  action.Action(Type::None, 0, nullptr, 0);
  game.Pass(1.1);
  EXPECT_NEAR(PivotHeight(), 0, 0.001f);
  EXPECT_EQ(Input(), UseInputType::Yes);

  action.Action(Type::Sit, 0, &seat, 1);
  // Start and end come without a frame between them, so the end meets an action that has only just
  // begun.
  action.Action(Type::None, 0, nullptr, 0);
  game.Pass(0.5);
  // The first getting up is half a second old here and would be over by 1.1 s. The checks come 1.5
  // s after it began, so a leftover that still released the input or raised the pivot would show.
  action.Action(Type::Sit, 0, &seat, 1);
  game.Pass(1);
  EXPECT_EQ(Input(), UseInputType::NoUpdate) << "having sat down again while still getting up";
  EXPECT_NEAR(PivotHeight(), -0.49f, 0.001f);

  // The gesture replaces sitting with no `None` in between. Nothing has given back input, layer
  // and height yet, so the end of the gesture must do it.
  action.Action(Type::SocialAction, 0, nullptr, 1);
  action.Action(Type::None, 0, nullptr, 0);
  game.Pass(1.1);
  EXPECT_EQ(Input(), UseInputType::Yes) << "what the seat took comes back with the end of what followed";
  EXPECT_EQ(me().Object().Layer(), Tavi::Constant::Layer::Character());
  EXPECT_NEAR(PivotHeight(), 0, 0.001f);
}

// An action from the server takes effect after a short delay. `None` arrives at 0.05 s, isn't in
// force at 0.11 s, but is at 0.16 s, which puts the delay between 0.06 and 0.11 s. `Sit` must be
// in force before it.
TEST_F(Actions, ActionsFromTheServerKeepTheirOrder) {
  auto& action = me().Action();
  action.ActionFromServer(Type::Sit, 0, 7);
  game.Pass(0.05);
  action.ActionFromServer(Type::None, 0, 0);
  game.Pass(0.06);
  EXPECT_EQ(action.CurrentAction().Value(), Type::Sit);
  game.Pass(0.05);
  EXPECT_EQ(action.CurrentAction().Value(), Type::None);

  action.ActionFromServer(Type::None, 0, 0);
  // `None` is still waiting when this arrives and takes effect at once. The check 0.2 s later is
  // past the longest delay, so it shows that the older `None` doesn't end the newer action.
  action.ActionFromServer(Type::Sit, 10, 7);
  EXPECT_EQ(action.CurrentAction().Value(), Type::Sit) << "long under way, it doesn't wait";
  game.Pass(0.2);
  EXPECT_EQ(action.CurrentAction().Value(), Type::Sit);
}

TEST_F(Actions, AnActionEndedWhileOfflineEndsAfterReconnecting) {
  auto& action = me().Action();
  action.Action(Type::PictureDrawing, 0, nullptr, -1);
  Tavi::ConnectionManager::Instance().Close(Tavi::ConnectionType::World, false);
  // The request goes out while the connection is closed. Both handlers are empty, so its outcome
  // shows only in the current action, which must not change before the connection is back.
  PacketHandlerWorld::CharacterActionClient(Type::None, nullptr, 0).Subscribe([](bool) {}, [](auto) {});
  EXPECT_EQ(action.CurrentAction().Value(), Type::PictureDrawing);
  EXPECT_TRUE(game.WaitUntil([&] { return action.CurrentAction().Value() == Type::None; }, 5));
}

TEST_F(Actions, AGestureEndsByItselfOrByWalking) {
  auto& action = me().Action();
  // Measured at the right forearm, in world height, which is enough to tell a raised arm from a
  // hanging one.
  auto hand = [&] { return me().BodyRootBone()->Find("Bip001 R Forearm")->Position().y; };
  // A failed `ASSERT_TRUE` leaves with a plain `return`, so this lambda must not return a value,
  // and a failure ends the lambda rather than the test.
  auto wave = [&] {
    game.Tap("motions");
    ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("motion"); }, 1));
    game.Frames(3);
    game.Tap("motion");  // the first: waving
    // The notice opens between the tap and the start of the motion. The list of motions must still
    // be the one that closes, although something else has opened since.
    Tavi::UIManager::Instance().ShowPopupNotice("", "Somebody is at your door.").Subscribe();
    ASSERT_TRUE(game.WaitUntil([&] { return action.CurrentAction().Value() == Type::SocialAction; }, 1));
    game.Tap("buttonOk");
    game.Frames(2);
    EXPECT_FALSE(game.Sees("UISocialMotion"));
  };
  float hanging = hand();
  wave();
  game.Pass(0.8);
  EXPECT_GT(hand(), hanging + 0.2f);
  EXPECT_TRUE(game.WaitUntil([&] { return action.CurrentAction().Value() == Type::None; }, 3));

  wave();
  auto start = me().Object().Position();
  game.HoldKey('w');
  game.Frames(3);
  // Three frames of walking are enough to end the gesture, far less than the time it takes to end
  // by itself.
  EXPECT_EQ(action.CurrentAction().Value(), Type::None);
  game.Pass(0.5);
  game.ReleaseKey('w');
  EXPECT_GT((me().Object().Position() - start).Length(), 2);
}

TEST_F(Actions, AJumpIsHeardWhenItLands) {
  game.HoldKey(' ');
  game.Pass(0.1);
  game.ReleaseKey(' ');
  // A slot for a source can be null, hence the test before `IsPlaying`.
  auto isHeard = [] {
    return std::ranges::any_of(Tavi::SoundManager::Instance().Effects(false).Sources(),
                               [](auto& source) { return source && source->IsPlaying(); });
  };
  // Counted from the key press, it is silent at 0.8 s and heard at 1.1 s. The first check also
  // rules out a sound from take-off that is still playing.
  game.Pass(0.7);
  EXPECT_FALSE(isHeard());
  game.Pass(0.3);
  EXPECT_TRUE(isHeard());
}

TEST_F(Actions, ThePlayerWalksByItselfToTheNearestPlace) {
  auto& walker = *me().GetMovement()->GetController<CharacterControllerPlayer>();
  auto at = [&] { return me().Object().Position(); };
  // The fountain stands between `start` and `beyond`.
  const Vector3 start{0, 0, -6}, beyond{0, 0, 6}, far{0, 0, -30}, inTheSky{0, 50, 0};
  auto isAt = [&](const Vector3& place) { return Distance(at(), place) < 0.2f; };
  me().GetMovement()->MoveSimpleByPosition(start);
  game.Pass(0.2);
  EXPECT_FALSE(walker.StartNavigation({}));
  EXPECT_FALSE(walker.StartNavigation({inTheSky})) << "no way leads there";
  // `far` is 24 units from the start and `beyond` is 12, so the second entry must win over the
  // first.
  ASSERT_TRUE(walker.StartNavigation({far, beyond}));
  game.Pass(0.5);
  // 2.5 units in half a second is a speed of 5 per second.
  EXPECT_NEAR(Distance(at(), start), 2.5f, 0.3f);
  EXPECT_TRUE(game.WaitUntil([&] { return isAt(beyond); }, 6));
  EXPECT_TRUE(walker.StartNavigation({start}));
  game.Pass(0.5);
  // Two frames of steering must cancel the walk for good. The 5 s that follow would be plenty for
  // the 12 units back, so not being there means that it didn't resume.
  game.HoldKey('w');
  game.Frames(2);
  game.ReleaseKey('w');
  game.Pass(5);
  EXPECT_FALSE(isAt(start)) << "whoever steers goes where they want";
}

TEST_F(Actions, AVehicleCarriesItsRiderUntilTheyGetOff) {
  struct Case {
    int id;
    float speed, enter, exit, height;
  };
  // `enter` and `exit` are the seconds that getting on and off take, and `height` is how far the
  // pivot rises. Both vehicles run on the same character, so the second also needs a clean end of
  // the first.
  for (auto& [id, speed, enter, exit, height] :
       {Case{2, 7.5f, 1.667f, 1.767f, 0.15f}, Case{4, 8, 2.833f, 1.733f, 0.3f}}) {
    auto& action = me().Action();
    auto vehicle = [&] { return me().BodyAttachedRoot()->GetInTree<VehicleObjectBase>(); };
    auto& owned = ModelManager::Instance().Vehicles();
    owned.Add(std::make_shared<VehicleModel>(DesignManager::GetVehicleDesign(id)));
    action.Action(Type::Vehicle, 0, nullptr, id);
    ASSERT_TRUE(game.WaitUntil(vehicle, 1));
    EXPECT_EQ(Input(), UseInputType::NoInput) << id;
    EXPECT_NEAR(PivotHeight(), height, 0.001f);
    EXPECT_EQ(owned.CurrentUsedModel(), owned.Get(id));
    game.Pass(enter + 0.05f);
    auto start = me().Object().Position();
    game.HoldKey('w');
    game.Pass(0.5);
    game.ReleaseKey('w');
    // Half a second at 7.5 per second makes 3.75 units, at 8 per second 4 units.
    EXPECT_NEAR((me().Object().Position() - start).Length(), speed / 2, 0.4f);

    action.Action(Type::None, 0, nullptr, 0);
    // For vehicle 2, the three checks fall at 1.517, 1.617 and 1.817 s of an exit of 1.767 s:
    // still there, gone, and free to walk again.
    game.Pass(exit - 0.25f);
    EXPECT_TRUE(vehicle());
    game.Pass(0.1);
    EXPECT_FALSE(vehicle()) << "0.2 s before the end";
    EXPECT_NEAR(PivotHeight(), 0, 0.001f);
    EXPECT_EQ(Input(), UseInputType::NoInput);
    game.Pass(0.2);
    EXPECT_EQ(Input(), UseInputType::Yes);
  }
}

TEST_F(Actions, GettingOffWhileTheVehicleLoadsLeavesNone) {
  auto& action = me().Action();
  action.Action(Type::Vehicle, 0, nullptr, 1);
  // Ends the ride in the frame that began it. A vehicle that finishes loading afterwards must not
  // appear, and 2 s is twice what the test above allows for loading.
  action.Action(Type::None, 0, nullptr, 0);
  game.Pass(2);
  EXPECT_FALSE(me().BodyAttachedRoot()->GetInTree<VehicleObjectBase>());
  EXPECT_EQ(Input(), UseInputType::Yes);
  EXPECT_NEAR(PivotHeight(), 0, 0.001f);
}

TEST_F(Actions, NoJointJumpsOnTheWayToASeatAndBack) {
  auto& seat = PlaceBeforeSeat();
  game.Pass(0.5);
  std::vector<SceneObject*> joints;
  for (auto name : {"Bip001", "Bip001 Head", "Bip001 L Forearm", "Bip001 R Calf", "pivot"})
    joints.push_back(me().Object().Find(name));
  joints.push_back(&Engine::Camera::Main()->Object());
  for (auto action : {Type::Sit, Type::None}) {
    me().Action().Action(action, 0, &seat, 1);
    // Compares each joint with its own place one frame earlier. The player starts about 0.5 from
    // the seat, so a body put there in a single frame would break the limit of 0.16.
    for (int frame = 0; frame < 70; ++frame) {
      std::vector<Vector3> before;
      for (auto* joint : joints) before.push_back(joint->Position());
      game.Frame();
      for (std::size_t i = 0; i < joints.size(); ++i) {
        auto way = joints[i]->Position() - before[i];
        if (joints[i]->Name() == "pivot") way.y = 0;  // the name's height changes at once
        EXPECT_LT(way.Length(), 0.16f) << joints[i]->Name() << ", frame " << frame;
      }
    }
  }
}
