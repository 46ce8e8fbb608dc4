// The scenes in which testers try out single actions.
#include "game/basketball/qa/simulators.h"

#include <gtest/gtest.h>

#include "core/scene_files.h"
#include "core/value_ex.h"
#include "engine/files.h"
#include "engine/register.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "game/basketball/ball/ball_state_machine.h"
#include "game/character/character_movement_default.h"
#include "game/register.h"
#include "support/player.h"
#include "ui/register.h"

using namespace Game;
using enum BasketBallCharacterStateType;

namespace {

// Loads a single simulator scene without a server or match, and gives access to its players and
// ball by name.
class Simulation : public Player {
 public:
  // `values` is JSON text that is added to the fields of the scene's simulator.
  explicit Simulation(const std::string& name, const std::string& values = "") {
    // The closing quote is part of the search text, so that the values land directly behind the
    // simulator's type name. They therefore have to begin with a comma, as in `, "freeSpeed":
    // 1.9`.
    const std::string simulator = "Simulator\"";
    // The types have to be registered before the scene is loaded, as it refers to them by name.
    Engine::RegisterEngine();
    Tavi::RegisterFramework();
    RegisterGame();
    Tavi::LoadSceneFiles("content/remote", {});
    Frame();
    auto file = "tools/simulators/" + name + ".scene.json";
    auto text = Engine::ReadFile(file).value();
    text.insert(text.find(simulator) + simulator.size(), values);
    Engine::Scenes::Current().Load(name, Engine::Template::Parse(text, file), Engine::LoadSceneMode::Single);
    // The court's scenery has a ball, too, which is shown before the players.
    EXPECT_TRUE(WaitUntil([&] { return Sees("ball") && See("ball").Get<BasketBallBallStateMachine>(); }));
    Frames(3);
  }
  // The object must exist and be a basketball character, since the result is dereferenced
  // unchecked.
  BasketBallCharacterStateMachine& Find(const std::string& name) {
    return *See(name).Get<BasketBallCharacterStateMachine>();
  }
  BasketBallBallStateMachine& Ball() { return *See("ball").Get<BasketBallBallStateMachine>(); }
  // Holds the key for two frames and then lets a frame see it released, so that a following call
  // counts as a new press.
  void PressSpace() {
    HoldKey(' ');
    Frames(2);
    ReleaseKey(' ');
    Frame();
  }
};

}  // namespace

TEST(Simulators, SpaceShootsAndTheBallFallsThroughTheNet) {
  Simulation scene("Shoot");
  auto& shooter = scene.Find("shooter");
  // The second round shows that the scene is ready for another shot after the first.
  for (int i = 0; i < 2; ++i) {
    scene.PressSpace();
    EXPECT_TRUE(shooter.IsShooting(true));
    ASSERT_TRUE(scene.WaitUntil([&] { return scene.Ball().Is(BasketBallBallStateType::Loose); }, 10));
    EXPECT_TRUE(scene.Ball().LooseInfo.IsGoalIn);
    scene.Pass(0.2);
    // Shortly after the goal, the net must be visibly stretched downwards.
    EXPECT_GT(scene.See("net").LocalScale().y, 1.1f);
    ASSERT_TRUE(scene.WaitUntil([&] { return shooter.Is(Idle); }, 5));
  }
}

// The ball leaves the rim on the side away from the shooter, or on the shooter's side if `isBack` is set.
TEST(Simulators, AMissLeavesTheRimAsTheSceneSays) {
  struct Case {
    float x;
    bool isBack;
    int yaw, expected;
  };
  // Angles are measured from the positive x axis. From x = 2, a yaw of 60 becomes 180 - 60 = 120,
  // which points away from the shooter, and stays 60 with `isBack`. From x = -2, it is the other
  // way round. At 90, the side makes no difference.
  for (auto [x, isBack, yaw, expected] : std::vector<Case>{
           {2, false, 60, 120}, {2, true, 60, 60}, {-2, false, 60, 60}, {-2, true, 60, 120}, {-2, true, 90, 90}}) {
    Simulation scene("Shoot", R"(, "freeSpeed": 1.9, "isBack": )" + std::string(isBack ? "true" : "false") +
                                  R"(, "freeAngleYaw": )" + std::to_string(yaw));
    auto& shooter = scene.Find("shooter");
    shooter.Movement().MoveSimpleByPosition({x, 0, 5});
    scene.PressSpace();
    auto& velocity = shooter.ShootInfo.FreeVelocity;
    // A speed of 1.9 becomes 1, so the fraction is cut off, not rounded.
    EXPECT_NEAR(velocity.Length(), 1, 0.01f) << "whole metres a second";
    // The height is removed first, as the yaw only describes the direction on the floor.
    EXPECT_NEAR(Engine::Angle({1, 0, 0}, Tavi::ValueEx::SetZeroY(velocity)), float(expected), 0.1f) << x << isBack;
  }
}

// Two seconds after the press, the shot must still be without a response, as no design is found
// for this goal.
TEST(Simulators, AShotWithAnUnknownOutcomeGetsNoAnswer) {
  Simulation scene("Shoot", R"(, "useDesign": true, "goalId": 99999)");
  scene.PressSpace();
  scene.Pass(2);
  EXPECT_FALSE(scene.Find("shooter").ShootInfo.IsSetResponse);
}

TEST(Simulators, SpaceBlocksOneOfTheRepeatedShots) {
  Simulation scene("Block");
  auto &shooter = scene.Find("shooter"), &blocker = scene.Find("blocker");
  bool isBlocked = false;
  // Each jump begins later after the shot. In one of them, the hand meets the ball.
  for (double late = 0; late < 1 && !isBlocked; late += 0.1) {
    // Starts each try from the same point: a shot under way and the blocker back on the ground.
    ASSERT_TRUE(scene.WaitUntil([&] { return shooter.IsShooting(true) && blocker.Is(Idle); }, 8));
    scene.Pass(late);
    scene.PressSpace();
    ASSERT_TRUE(blocker.Is(Block));
    auto* jump = blocker.CurrentState();
    scene.PressSpace();
    // Pressing again during the jump must not start a new one, so the state has to be the same
    // object as before.
    EXPECT_EQ(blocker.CurrentState(), jump);
    isBlocked = blocker.BlockInfo.Success;
    // Lets both finish, so the next try waits for a new shot instead of finding this one.
    scene.WaitUntil([&] { return blocker.Is(Idle) && shooter.Is(Idle); }, 5);
  }
  EXPECT_TRUE(isBlocked);
}

TEST(Simulators, APlayerBesideAPassInterceptsIt) {
  Simulation scene("Intercept");
  auto& player = scene.Find("interceptor");
  // Intercepting moves the player, so they are put back here before each round.
  auto place = player.Position();
  for (int i = 0; i < 2; ++i) {
    player.Movement().MoveSimpleByPosition(place);
    ASSERT_TRUE(scene.WaitUntil([&] { return player.Is(Intercept); }, 10)) << i;
    // The state alone only shows the attempt. The ball must also end up in the player's hands.
    EXPECT_TRUE(scene.WaitUntil([&] { return scene.Ball().IsOwned(player); }, 3));
    ASSERT_TRUE(scene.WaitUntil([&] { return player.Is(Idle); }, 5));
  }
}
