/*
 * Sets animator parameters on a figure made from the character template and measures the pose that
 * results. Joints are read in the body's own space and soles from the vertices of the meshes, so
 * the tests judge shape and movement rather than clips. The movement component is off, which
 * leaves the parameters to the tests. Most of them let a second pass first, so that the figure has
 * settled before a reference value is taken.
 */
#include "game/character/figure.h"

#include <gtest/gtest.h>

#include "core/constant.h"
#include "core/scene_files.h"
#include "engine/register.h"
#include "engine/render/mesh.h"
#include "engine/scene_object.h"
#include "engine/template.h"
#include "engine/world/skinned_mesh.h"
#include "game/character/character_movement_base.h"
#include "game/register.h"
#include "net/schema/types.h"
#include "support/test_app.h"
#include "ui/register.h"

using namespace Game;
using Engine::SceneObject, Engine::Vector3;
using Packet::MoveState;
using Names = Tavi::Constant::CharacterAnimator;

namespace {

class FigureTest : public testing::Test {
 protected:
  // Runs as the initializer of `body`. Types have to be registered before the scene files and the
  // template that use them are read.
  SceneObject& Make() {
    Engine::RegisterEngine();
    Tavi::RegisterFramework();
    RegisterCharacter();
    Tavi::LoadSceneFiles("content/remote", {});
    game.Frame();
    auto& made = Engine::Template::Read("content/remote/Player/Character.json")->Instantiate();
    made.Get<CharacterMovementBase>()->SetEnabled(false);  // otherwise, it would control the animator
    return made;
  }

  Vector3 Joint(const char* name) { return body.ToLocal(body.Find(name)->Position()); }
  // The lowest and the highest point of all parts whose material has that name.
  std::pair<float, float> Height(const std::string& name) {
    // Goes through the vertices as they are drawn, not through the joints. Without a matching
    // part, the result is {10, 0}, which fails the checks made with it.
    std::vector<Engine::MeshInstance> parts;
    body.GetInTree<Engine::SkinnedMesh>()->AddTo(parts);
    float lowest = 10, highest = 0;
    for (auto& part : parts)
      if (part.material->name == name)
        for (auto& vertex : part.mesh->Vertices()) {
          float y = part.matrix.Point(vertex.position).y;
          lowest = std::min(lowest, y), highest = std::max(highest, y);
        }
    return {lowest, highest};
  }
  // The height of the lower sole.
  float Sole() { return Height("foot").first; }
  // How far the left knee moves back and forth within a second.
  float KneePath() {
    // Adds up absolute changes, as a swing forth and back would otherwise cancel out.
    float path = 0, last = Joint("Bip001 L Calf").z;
    for (int i = 0; i < 60; ++i) {
      game.Frame();
      float now = Joint("Bip001 L Calf").z;
      path += std::abs(now - last);
      last = now;
    }
    return path;
  }

  // The order of these members matters: `Make` uses `game`, and `animator` is taken from `body`.
  TestApp game;
  SceneObject& body = Make();
  Engine::Animator& animator = *body.Get<Engine::Animator>();
};

}  // namespace

TEST_F(FigureTest, StandsOnItsFeetAsTallAsAPerson) {
  game.Pass(1);
  EXPECT_NEAR(Sole(), 0, 0.03f);
  EXPECT_NEAR(Height("face").second, 1.68f, 0.03f);
  // The left side of the body is at negative x.
  EXPECT_LT(Joint("Bip001 L UpperArm").x, 0);
}

TEST_F(FigureTest, LegsKeepUpWithTheSpeedAndFeetStayOnTheGround) {
  game.Pass(1);
  float idle = KneePath();
  animator.SetFloat(Names::AnimIDSpeed, 1.5f);
  game.Pass(1);
  float walking = KneePath();
  for (int i = 0; i < 60; ++i) {
    game.Frame();
    EXPECT_NEAR(Sole(), 0, 0.06f);
  }
  animator.SetFloat(Names::AnimIDSpeed, 5);
  game.Pass(1);
  float running = KneePath();
  EXPECT_LT(idle, 0.05f);
  EXPECT_GT(walking, 0.5f);
  // The speed is 3.3 times as high, but the knee only has to cover 1.4 times the path.
  EXPECT_GT(running, 1.4f * walking);
}

TEST_F(FigureTest, StepsToTheSideAndBackWithoutCrossingItsFeet) {
  auto feet = [&] { return std::pair(Joint("Bip001 L Foot"), Joint("Bip001 R Foot")); };
  // Right, left, back, and diagonally ahead to the right. The figure isn't reset in between, so
  // each direction also starts out of the one before.
  for (auto [x, z] : {std::pair(1, 0), std::pair(-1, 0), std::pair(0, -1), std::pair(1, 1)}) {
    animator.SetFloat(Names::AnimIDSpeed, 3);
    animator.SetFloat(Names::VelocityX, float(3 * x));
    animator.SetFloat(Names::VelocityZ, float(3 * z));
    game.Pass(1);
    // When a body moves to the right, the foot on the ground moves to the left, seen from the body.
    float right = 0, ahead = 0;
    auto last = feet();
    for (int i = 0; i < 120; ++i) {
      game.Frame();
      auto now = feet();
      auto* hips = body.Find("Bip001");
      // Measured from the hips, so that hips which turn with the step don't look like crossed
      // feet.
      auto place = [&](const char* foot) { return hips->ToLocal(body.Find(foot)->Position()).x; };
      EXPECT_GT(place("Bip001 R Foot"), place("Bip001 L Foot") + 0.05f) << x << " " << z;
      EXPECT_NEAR(Sole(), 0, 0.08f);
      // The lower foot counts as the one that stands. Only its way is summed up, with the sign
      // reversed, which gives the way the body would travel.
      bool leftStands = now.first.y < now.second.y;
      auto way = leftStands ? now.first - last.first : now.second - last.second;
      right -= way.x;
      ahead -= way.z;
      last = now;
    }
    // Multiplying by the direction makes one check fit all: for x = -1, `right` must be at most
    // -0.5, and for x = 0 it reads 0 >= 0 and passes.
    EXPECT_GE(right * float(x), std::abs(x) * 0.5f) << x << " " << z;
    EXPECT_GE(ahead * float(z), std::abs(z) * 0.5f) << x << " " << z;
  }
}

TEST_F(FigureTest, ArmsGoUpInAJumpAndKneesGiveOnLanding) {
  game.Pass(1);
  float hips = Joint("Bip001").y, hand = Joint("ball_catch_R").y;
  animator.SetInteger(Names::AnimIDMoveState, int(MoveState::Jump));
  game.Pass(0.3);
  EXPECT_GT(Joint("ball_catch_R").y, hand + 0.4f);
  animator.SetInteger(Names::AnimIDMoveState, int(MoveState::FreeFall));
  for (int i = 0; i < 20; ++i) {
    // Lifts the body by 1 unit in 20 frames, since falling looks different on the way up. `Joint`
    // is relative to the body, so the lift itself doesn't count as raised arms.
    body.SetPosition(body.Position() + Vector3(0, 0.05f, 0));
    game.Frame();
  }
  EXPECT_GT(Joint("ball_catch_R").y, hand + 0.4f) << "as long as it goes up";
  // The body no longer rises, and the arms go from up to sideways.
  game.Pass(0.5);
  EXPECT_GT(Joint("ball_catch_R").x, 0.5f) << "arms spread";
  animator.SetInteger(Names::AnimIDMoveState, int(MoveState::Ground));
  game.Pass(0.1);
  // The knees give within 0.1 s of landing, and a second later the hips are back at their old
  // height.
  EXPECT_LT(Joint("Bip001").y, hips - 0.03f);
  game.Pass(1);
  EXPECT_NEAR(Joint("Bip001").y, hips, 0.02f);
}

TEST_F(FigureTest, SitsDownSmoothlyAndGetsUp) {
  game.Pass(1);
  animator.SetInteger(Names::ActionType, int(Packet::CharacterActionType::Sit));
  float last = Joint("Bip001").y;
  for (int i = 0; i < 30; ++i) {
    game.Frame();
    // Limits the change per frame, so a pose that snaps into place fails even if it ends up right.
    EXPECT_NEAR(Joint("Bip001").y, last, 0.04f);
    last = Joint("Bip001").y;
  }
  EXPECT_NEAR(Joint("Bip001 L Thigh").y, FigurePose::SeatHeight + 0.07f, 0.04f);
  EXPECT_GT(Joint("Bip001 L Calf").z - Joint("Bip001 L Thigh").z, 0.25f);
  // The hips end up behind the body's origin, by the distance that the figure keeps from the seat.
  EXPECT_NEAR(Joint("Bip001 L Thigh").z, -FigurePose::SeatDistance, 0.01f);
  animator.SetInteger(Names::ActionType, 0);
  game.Pass(1);
  EXPECT_NEAR(Sole(), 0, 0.03f);
}

TEST_F(FigureTest, ASkirtLiesOverTheLegsOfASeatedFigure) {
  constexpr float hem = 0.32f;
  auto& skirt = *body.Find("Bip001 Skirt");
  // A point on the lower edge of the skirt, given in the skirt's space: `z` picks the front, the
  // middle or the back.
  auto edge = [&](float z) { return body.ToLocal(skirt.ToWorld({0, -hem, z})); };
  game.Pass(1);
  // Standing, the edge hangs at least 0.288 below the hip joint, nearly the full length of 0.32.
  EXPECT_LT(edge(0).y, Joint("Bip001 L Thigh").y - 0.9f * hem);
  animator.SetInteger(Names::ActionType, int(Packet::CharacterActionType::Sit));
  game.Pass(2);
  for (float z : {-hem, 0.f, hem}) {
    // Seated, the whole edge must lie ahead of the hips and about as high as the knee, instead of
    // hanging through the seat.
    EXPECT_GT(edge(z).z, Joint("Bip001 L Thigh").z + 0.1f);
    EXPECT_NEAR(edge(z).y, Joint("Bip001 L Calf").y, 0.15f);
  }
}
