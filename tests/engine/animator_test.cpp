#include "engine/animation/animator.h"

#include <gtest/gtest.h>

#include <limits>

#include "engine/scene_object.h"
#include "support/test_app.h"

using namespace Engine;

namespace {

class Ears : public Component, public ClipEventHandler {
 public:
  bool OnClipEvent(const std::string& call, const std::string& with) override {
    heard += call + ":" + with + " ";
    return true;
  }
  std::string heard;
};

struct AnimatorTest : testing::Test {
  AnimatorTest() : object(SceneObject::Create("body")), animator(object.Add<Animator>()) {
    SceneObject::Create("leg", &object);
    auto controller = AnimatorController::Parse(R"([
      { "state": "Jump", "when": { "Jump": "set" }, "clip": "jump", "fade": 0 },
      { "state": "Walk", "when": { "Speed": "> 0.1" }, "clip": "walk", "speed": "Speed", "fade": 0 },
      { "state": "Idle", "clip": "idle", "fade": 0 } ])",
                                                "controller");
    controller->clips["jump"] = AnimationClip::Parse(R"({ "length": 0.5 })", "jump");
    controller->clips["walk"] = AnimationClip::Parse(R"({ "length": 1, "loop": true,
      "events": [ { "time": 0.5, "call": "sfx", "with": "step" } ],
      "nodes": { "leg": { "position": [[0, 0, 0, 0], [1, 8, 0, 0]] } } })",
                                                     "walk");
    animator.SetController(controller);
  }
  TestApp game;
  SceneObject& object;
  Animator& animator;
};

}  // namespace

TEST_F(AnimatorTest, ParametersChooseTheFirstStateThatFits) {
  EXPECT_EQ(animator.CurrentState(), "Idle");
  animator.SetFloat(IdOf("Speed"), 1);
  game.Frame(0.25);
  EXPECT_EQ(animator.CurrentState(), "Walk");
  animator.SetTrigger(IdOf("Jump"));
  game.Frame(0.25);
  EXPECT_EQ(animator.CurrentState(), "Jump");
  EXPECT_FALSE(animator.GetBool(IdOf("Jump")));
  game.Frame(0.2);
  EXPECT_EQ(animator.CurrentState(), "Jump") << "it plays to its end";
  game.Frame(0.2);
  game.Frame(0.01);
  EXPECT_EQ(animator.CurrentState(), "Walk");
}

TEST_F(AnimatorTest, ClipsMoveNodesAndRaiseEvents) {
  auto& ears = object.Add<Ears>();
  animator.SetFloat(IdOf("Speed"), 2);
  game.Frame(0.25);
  EXPECT_FLOAT_EQ(object.Find("leg")->LocalPosition().x, 4);
  EXPECT_EQ(ears.heard, "");
  game.Frame(0.5);
  EXPECT_FLOAT_EQ(animator.NormalizedTime(), 1.5f);
  EXPECT_FLOAT_EQ(object.Find("leg")->LocalPosition().x, 4) << "the pose is written anew each frame";
  EXPECT_EQ(ears.heard, "sfx:step ");
  animator.Override("walk", nullptr);
  game.Frame(0.5);
  EXPECT_EQ(animator.CurrentState(), "Walk");
  EXPECT_FLOAT_EQ(object.Find("leg")->LocalPosition().x, 4);
}

TEST_F(AnimatorTest, ANodeThatWasReplacedMovesToo) {
  animator.SetFloat(IdOf("Speed"), 1);
  game.Frame(0.25);
  object.Find("leg")->DestroyNow();
  SceneObject::Create("leg", &object);
  game.Frame(0.25);
  EXPECT_FLOAT_EQ(object.Find("leg")->LocalPosition().x, 4);
}

TEST_F(AnimatorTest, SpeedsOfOthersNeitherFreezeNorSpoilIt) {
  auto& ears = object.Add<Ears>();
  for (float speed : {1e38f, std::numeric_limits<float>::infinity(), std::numeric_limits<float>::quiet_NaN()}) {
    animator.SetFloat(IdOf("Speed"), speed);
    for (int i = 0; i < 10; ++i) game.Frame(0.3);
  }
  EXPECT_LE(ears.heard.size(), 30 * std::string("sfx:step ").size());
  animator.SetFloat(IdOf("Speed"), 1);
  game.Frame(0.3);
  EXPECT_GE(object.Find("leg")->LocalPosition().x, 0) << "a number again";
}
