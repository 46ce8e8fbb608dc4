/*
 * Checks how an animator picks its states from parameters and moves a scene object through their
 * clips. The tests set parameters or triggers, let frames of a known length pass and compare the
 * state, the position of one node and the events that were raised. Parameters take effect in the
 * next frame, whose whole length already counts for a state that begins in it. Most tests share
 * one small controller, and some replace it or one of its clips.
 */
#include "engine/animation/animator.h"

#include <gtest/gtest.h>

#include <array>
#include <limits>

#include "engine/random.h"
#include "engine/scene_object.h"
#include "support/test_app.h"

using namespace Engine;

namespace {

// Writes down each event as "call:with ", so that one comparison shows what was raised, in which
// order and how often.
class Ears : public Component, public ClipEventHandler {
 public:
  bool OnClipEvent(const std::string& call, const std::string& with) override {
    heard += call + ":" + with + " ";
    return true;
  }
  std::string heard;
};

// Stands for movement that goes on beneath the clips: it swings the leg along y, while the clips
// it is used with move x and z.
class Breath : public Component, public PoseGround {
 public:
  void PoseBeneathClips(float seconds) override {
    time += seconds;
    Object().Find("leg")->SetLocalPosition({0, std::sin(time), 0});
  }
  float time = 0;
};

// The entries are ordered by priority: the first whose condition holds wins, and Idle, which has
// none, comes last. Without fades a change is complete at once, so the tests can expect exact
// numbers.
struct AnimatorTest : testing::Test {
  AnimatorTest() : object(SceneObject::Create("body")), animator(object.Add<Animator>()) {
    SceneObject::Create("leg", &object);
    auto controller = AnimatorController::Parse(R"([
      { "state": "Jump", "when": { "Jump": "set" }, "clip": "jump", "fade": 0 },
      { "state": "Walk", "when": { "Speed": "> 0.1" }, "clip": "walk", "speed": "Speed", "fade": 0 },
      { "state": "Idle", "clip": "idle", "fade": 0 } ])",
                                                "controller");
    controller->clips["jump"] = AnimationClip::Parse(R"({ "length": 0.5 })", "jump");
    // The leg goes from x = 0 to 8 in one second, so x is eight times the time within the loop.
    controller->clips["walk"] = AnimationClip::Parse(R"({ "length": 1, "loop": true,
      "events": [ { "time": 0.5, "call": "sfx", "with": "step" } ],
      "nodes": { "leg": { "position": [[0, 0, 0, 0], [1, 8, 0, 0]] } } })",
                                                     "walk");
    animator.SetController(controller);
  }
  // Members are built in the order of their declaration, so the app exists before the scene object
  // is created in it.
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
  // Starting the jump uses up the trigger. Otherwise it would start again after its end.
  EXPECT_FALSE(animator.GetBool(IdOf("Jump")));
  // The jump lasts 0.5 seconds. It stands at 0.25 + 0.2 = 0.45 now and passes its end in the frame
  // after, and then the speed, still 1, leads back to walking.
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
  // 0.25 seconds at speed 2 make 0.5 of the clip, and 8 * 0.5 = 4. The event lies exactly there
  // but is raised when the time moves past it.
  EXPECT_FLOAT_EQ(object.Find("leg")->LocalPosition().x, 4);
  EXPECT_EQ(ears.heard, "");
  game.Frame(0.5);
  // One more second of the clip leads to 1.5: the normalized time counts on through the loops,
  // while the pose uses the 0.5 that remains.
  EXPECT_FLOAT_EQ(animator.NormalizedTime(), 1.5f);
  EXPECT_FLOAT_EQ(object.Find("leg")->LocalPosition().x, 4) << "the pose is written anew each frame";
  EXPECT_EQ(ears.heard, "sfx:step ");
  // Takes the clip away but not the state, so the leg falls back to its own position.
  animator.Override("walk", nullptr);
  game.Frame(0.5);
  EXPECT_EQ(animator.CurrentState(), "Walk");
  EXPECT_FLOAT_EQ(object.Find("leg")->LocalPosition().x, 0) << "as it was without the clip";
}

TEST_F(AnimatorTest, ANodeThatWasReplacedMovesToo) {
  animator.SetFloat(IdOf("Speed"), 1);
  game.Frame(0.25);
  // The new node has the same name but is another object, so the animator must find it again.
  // After 0.5 seconds in all it stands at x = 4.
  object.Find("leg")->DestroyNow();
  SceneObject::Create("leg", &object);
  game.Frame(0.25);
  EXPECT_FLOAT_EQ(object.Find("leg")->LocalPosition().x, 4);
}

TEST_F(AnimatorTest, ExtremeSpeedsDoNoLastingHarm) {
  auto& ears = object.Add<Ears>();
  for (float speed : {1e38f, std::numeric_limits<float>::infinity(), std::numeric_limits<float>::quiet_NaN()}) {
    animator.SetFloat(IdOf("Speed"), speed);
    for (int i = 0; i < 10; ++i) game.Frame(0.3);
  }
  // Thirty frames were played, so at most one event per frame is allowed, however many loops such
  // a speed would skip.
  EXPECT_LE(ears.heard.size(), 30 * std::string("sfx:step ").size());
  animator.SetFloat(IdOf("Speed"), 1);
  game.Frame(0.3);
  // Comparisons with NaN are false, so this also fails if the position never recovered.
  EXPECT_GE(object.Find("leg")->LocalPosition().x, 0) << "a number again";
}

// Whichever state takes over at whatever moment, a node only moves a little in each frame.
TEST_F(AnimatorTest, FadesNeverJump) {
  // A and B pull the leg to x = 1 and x = -1, and Up lifts it to z = 1 on a second layer that has
  // half the weight.
  auto controller = AnimatorController::Parse(R"([
      { "state": "A", "when": { "A": "set" }, "clip": "a", "fade": 0.3 },
      { "state": "B", "when": { "B": "set" }, "clip": "b", "fade": 0.3 },
      { "state": "Up", "layer": 1, "when": { "Up": "set" }, "clip": "up", "fade": 0.2 },
      { "state": "Idle", "fade": 0.3 }, { "layer": 1, "weight": 0.5 } ])",
                                              "controller");
  controller->clips["a"] =
      AnimationClip::Parse(R"({ "length": 1, "nodes": { "leg": { "position": [[0, 1, 0, 0]] } } })", "a");
  controller->clips["b"] =
      AnimationClip::Parse(R"({ "length": 2, "nodes": { "leg": { "position": [[0, -1, 0, 0]] } } })", "b");
  controller->clips["up"] =
      AnimationClip::Parse(R"({ "length": 0.5, "nodes": { "leg": { "position": [[0, 0, 0, 1]] } } })", "up");
  animator.ground = object.Add<Breath>();
  auto& leg = *object.Find("leg");
  animator.SetController(controller);
  EXPECT_FLOAT_EQ(animator.LayerWeight(1), 0.5f);
  Engine::Random random(5);
  Vector3 last;
  float farthest = 0, highest = 0;
  for (int i = 0; i < 3000; ++i) {
    if (random.Range(0, 9) == 0) animator.SetTrigger(IdOf(std::array{"A", "B", "Up"}[random.Range(0, 3)]));
    game.Frame(0.02);
    // From A to B the way is 2. Spread over 0.3 seconds, or 15 frames, that is about 0.13 per
    // frame, while a jump without a fade would exceed the limit.
    EXPECT_LT((leg.LocalPosition() - last).Length(), 0.3f) << i;
    last = leg.LocalPosition();
    farthest = std::max(farthest, std::abs(last.x));
    highest = std::max(highest, last.z);
  }
  // The leg must really have reached the poses, or small steps would prove nothing.
  EXPECT_GT(farthest, 0.9f);
  EXPECT_NEAR(highest, 0.5f, 0.01f) << "half a layer";
}

TEST_F(AnimatorTest, AStateCanFollowAParameterAndRequireAnotherState) {
  animator.SetController(AnimatorController::Parse(R"([
      { "state": "Ride", "when": { "Rides": true }, "clip": "ride", "fade": 0 },
      { "state": "GetOff", "from": ["Ride"], "when": { "Way": "< 1" }, "clip": "walk", "time": "Way", "fade": 0 },
      { "state": "Idle", "fade": 0 } ])",
                                                   "controller"));
  // Replaces the clip by its name. It is four seconds long, so a normalized time of 0.25 means its
  // first second.
  animator.Override("walk",
                    AnimationClip::Parse(
                        R"({ "length": 4, "nodes": { "leg": { "position": [[0, 0, 0, 0], [4, 8, 0, 0]] } } })", "off"));
  game.Frame(0.1);
  // Way is still 0 and fits GetOff, but that state can be entered from Ride alone.
  EXPECT_EQ(animator.CurrentState(), "Idle") << "nobody rides";
  animator.SetBool(IdOf("Rides"), true);
  game.Frame(0.1);
  animator.SetBool(IdOf("Rides"), false);
  // The value also goes back from 0.5 to 0.25: the time is taken from the parameter and doesn't
  // run by itself.
  for (float way : {0.f, 0.5f, 0.25f}) {
    animator.SetFloat(IdOf("Way"), way);
    game.Frame(0.1);
    EXPECT_EQ(animator.CurrentState(), "GetOff");
    EXPECT_FLOAT_EQ(animator.NormalizedTime(), way);
  }
  animator.SetFloat(IdOf("Way"), 1);
  game.Frame(0.1);
  EXPECT_EQ(animator.CurrentState(), "Idle");
}

TEST_F(AnimatorTest, OnlySixteenLayersAreAllowed) {
  auto parse = [](const std::string& entry) { return AnimatorController::Parse("[{" + entry + "}]", "controller"); };
  for (std::string rest : {R"("state": "Wave")", R"("weight": 0.5)"}) {
    // The last number is 2 to the power of 32, which would become the valid layer 0 if it were cut
    // to 32 bits before the check.
    for (auto* layer : {"-1", "16", "4294967296"})
      EXPECT_THROW(parse(rest + R"(, "layer": )" + layer), std::runtime_error) << rest << " " << layer;
    animator.SetController(parse(rest + R"(, "layer": 15)"));
    EXPECT_GT(animator.LayerWeight(15), 0);
  }
  EXPECT_THROW(parse(R"("weight": 0.5)"), std::runtime_error) << "of which layer?";
}

TEST_F(AnimatorTest, TellsTheEndOfAClipToLateSubscribersToo) {
  std::string told;
  auto listen = [&](const char* name) {
    animator.WhenEnded().Subscribe([&told, name] { told += name; }).AddTo(&animator);
  };
  animator.SetTrigger(IdOf("Jump"));
  game.Frame(0.3);
  // Subscribes in the middle of the jump, at 0.3 of 0.5 seconds, and must hear nothing yet.
  listen("a");
  EXPECT_FALSE(animator.HasEnded());
  EXPECT_EQ(told, "");
  game.Frame(0.3);
  EXPECT_EQ(told, "a");
  EXPECT_TRUE(animator.HasEnded());
  // The clip is over already, so this subscriber is told at once.
  listen("b");
  EXPECT_EQ(told, "ab");
  animator.SetTrigger(IdOf("Jump"));
  game.Frame(0.1);
  listen("c");
  // The second jump has played for just 0.1 seconds when a third replaces it. That ends it for the
  // one who waits, too, and the first two listeners aren't told again.
  animator.SetTrigger(IdOf("Jump"));
  game.Frame(0.1);
  EXPECT_EQ(told, "abc") << "another one took over";
}
