/*
 * Holds the player's animations to what the rest of the game expects of them: the joints that
 * tracks name, the lengths of actions, the places of hands and ball at given moments, and smooth
 * steps from frame to frame. Tests on the fixture drive a body made from its template, with its
 * movement component switched off. The played tests enter the city and act through the player's
 * own action and movement objects. The fixture's content is found by relative paths, so the
 * working directory matters.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <nlohmann/json.hpp>

#include "core/scene_files.h"
#include "engine/animation/animator.h"
#include "engine/camera.h"
#include "engine/files.h"
#include "engine/register.h"
#include "engine/scene.h"
#include "engine/scene_object.h"
#include "engine/template.h"
#include "game/character/character_movement_base.h"
#include "game/character/character_object_default.h"
#include "game/character/interactable_object_base.h"
#include "game/register.h"
#include "support/game.h"
#include "support/test_app.h"
#include "ui/register.h"

using namespace Game;
using Engine::SceneObject, Engine::Vector3;
using Type = CharacterAction::Type;

namespace {

const std::filesystem::path Animations = "content/remote/Player/Animation";

struct Motions : testing::Test {
  Motions() {
    Engine::RegisterEngine();
    Tavi::RegisterFramework();
    RegisterCharacter();
    Tavi::LoadSceneFiles("content/remote", {});
    game.Frame();
    body = Engine::Template::Read("content/remote/Player/Character.json")->Instantiate();
    // With movement off, nothing but the test's own states and clips is meant to steer the body.
    body->Get<CharacterMovementBase>()->SetEnabled(false);
  }
  Engine::Animator& Animator() { return *body->Get<Engine::Animator>(); }

  TestApp game;
  // Declared after the app, so it is released before the app is torn down.
  Engine::Ref<SceneObject> body;
};

// Finds sudden movements of joints: how many more degrees and metres one moves than in the frame before. The name is
// that of the joint that turns most suddenly.
class Joints {
 public:
  explicit Joints(SceneObject& hips) { Add(hips); }

  // Compares each joint with its pose at the previous call, so it has to be called once per frame.
  // What counts is the growth of the step: a joint that turns 5 degrees in one frame and 12 in the
  // next counts as 7, while one that slows down counts as nothing. The name is empty if no joint
  // turns faster than before, and the metres may come from another joint than the one named.
  std::string MostSudden(float& degrees, float& metres) {
    std::string name;
    degrees = metres = 0;
    for (auto& joint : all) {
      // Poses are local, so a turning parent does not make its children look as if they turned
      // too.
      float turned = Engine::Angle(joint.pose.rotation, joint.object->LocalRotation());
      float moved = (joint.object->LocalPosition() - joint.pose.position).Length();
      if (turned - joint.turned > degrees) degrees = turned - joint.turned, name = joint.object->Name();
      metres = std::max(metres, moved - joint.moved);
      // This frame's pose and step become the new baseline only after both comparisons have used
      // the old one.
      joint = {joint.object, {joint.object->LocalPosition(), joint.object->LocalRotation()}, turned, moved};
    }
    return name;
  }

 private:
  struct Joint {
    // Not owned: the joints have to outlive this list.
    SceneObject* object;
    Engine::Pose pose;
    float turned = 0, moved = 0;
  };
  // Nodes without the prefix are not recorded, but their children are still searched. The poses
  // found here are the baseline for the first call of MostSudden, with a previous step of zero.
  void Add(SceneObject& joint) {
    if (joint.Name().starts_with("Bip001"))
      all.push_back({&joint, {joint.LocalPosition(), joint.LocalRotation()}, 0, 0});
    for (auto* child : joint.Children()) Add(*child);
  }
  std::vector<Joint> all;
};

}  // namespace

TEST_F(Motions, OnlyMoveJointsThatABodyHas) {
  int clips = 0;
  auto check = [&](const Engine::AnimationClip& clip, const std::string& file) {
    ++clips;
    for (auto& track : clip.tracks)
      EXPECT_TRUE(body->Find(track.node)) << file << " " << clip.name << ": " << track.node;
  };
  for (auto& entry : std::filesystem::recursive_directory_iterator(Animations)) {
    auto file = entry.path().string();
    // The search covers the whole path, folders included, and leaves out the first letter so that
    // "Hoop" and "hoop" both match.
    if (!entry.is_regular_file() || file.find("oop") != std::string::npos) continue;  // hoops have joints of their own
    auto text = *Engine::ReadFile(file);
    // An .fbx file is read as a single clip. Whatever else lies in these folders is parsed as a
    // controller, which may hold many clips.
    if (entry.path().extension() == ".fbx") {
      check(*Engine::AnimationClip::Parse(text, ""), file);
      continue;
    }
    auto controller = Engine::AnimatorController::Parse(text, file);
    for (auto& [name, clip] : controller->clips) check(*clip, file);
  }
  // Without this floor, a folder with no readable clips would pass, because the loops above would
  // check nothing.
  EXPECT_GT(clips, 80);
}

TEST_F(Motions, TakeAsLongAsTheActionsTheyShow) {
  RegisterDrawing();
  struct Case {
    Type action;
    int id;
    const char *begins, *ends;
  };
  auto states = nlohmann::json::parse(*Engine::ReadFile(Animations / "Default/_CharacterDefault.json"));
  // A state that is missing from the file has length 0, so a renamed state shows up as a wrong
  // duration.
  auto lengthOf = [&](const std::string& name) {
    auto state = std::ranges::find_if(states, [&](auto& each) { return each.at("state") == name; });
    return state == states.end() ? 0 : state->at("clip").at("length").template get<float>();
  };
  for (auto& [action, id, begins, ends] :
       {Case{Type::Vehicle, 1, "BoardOn", "BoardOff"}, Case{Type::Vehicle, 4, "JetOn", "JetOff"},
        Case{Type::PictureDrawing, -1, "Drawing_Start", "Drawing_End"}}) {
    EXPECT_NEAR(CharacterAction::GetEnterDurationTimeSec(action, id), lengthOf(begins), 1e-3f) << begins;
    EXPECT_NEAR(CharacterAction::GetExitDurationTimeSec(action, id), lengthOf(ends), 1e-3f) << ends;
  }
}

// The rules of a match rely on these heights of the ball.
TEST_F(Motions, HandsReachTheBallWhereTheRulesSeeIt) {
  // The hand is the letter that completes the forearm's name, the time is in seconds after the
  // state begins, and the height is the ball's world y.
  struct Case {
    const char *state, *hand;
    float time, height;
  };
  auto file = (Animations / "BasketBall/_Player.json").string();
  Animator().SetController(Engine::AnimatorController::Parse(*Engine::ReadFile(file), file));
  for (auto& [state, hand, time, height] :
       {Case{"BlockLow", "R", 0.38f, 2.4f}, Case{"BlockHigh", "R", 0.38f, 3.1f}, Case{"ReboundLeft", "L", 0.3f, 2.87f},
        Case{"ReboundRight", "R", 0.3f, 2.88f}, Case{"ReboundBack", "R", 0.3f, 2.86f}}) {
    Animator().Play(state);
    // A hundred small steps add up to exactly the time of the case, so 0.38 s is reached in frames
    // of 3.8 ms.
    for (int i = 0; i < 100; ++i) game.Frame(time / 100);
    // The ball's node keeps its name for either hand. ReboundLeft reads "ball_catch_R" as well,
    // and only the palm below changes sides.
    EXPECT_NEAR(body->Find("ball_catch_R")->Position().y, height, 0.12f) << state;
    // The palm is a fixed point in the forearm's own space, so it follows however the arm turns.
    auto palm = body->Find(std::string("Bip001 ") + hand + " Forearm")->ToWorld({0, -0.27f, 0.05f});
    EXPECT_LT((body->Find("ball_catch_R")->Position() - palm).Length(), 0.05f) << state << ": the ball is in the hand";
    game.Pass(2);
  }
}

TEST(PlayedMotions, NoJointJumpsFromOneFrameToTheNext) {
  PlayedGame game;
  game.EnterCity();
  auto& me = *Game::Player();
  auto& action = me.Action();
  Joints joints(*me.BodyRootBone());
  std::string step;
  // Runs 60 frames for each second, so 0.5 gives 30, and measures after each one. Frames of this
  // test have to go through here: one run elsewhere would be added to the next step and look like
  // a jump.
  auto pass = [&](const char* name, float seconds) {
    step = name;
    for (int i = 0; i < int(seconds * 60); ++i) {
      game.Frame();
      float degrees, metres;
      auto joint = joints.MostSudden(degrees, metres);
      EXPECT_LT(degrees, 8) << step << ", frame " << i << ": " << joint;
      EXPECT_LT(metres, 0.03f) << step << ", frame " << i;
    }
  };
  auto& seat = Engine::Scenes::Current().FindFirst<CharacterActionObject>()->Object();
  me.GetMovement()->MoveSimpleByPosition(seat.Position() + seat.Forward() * 0.5f);
  pass("stand", 0.5f);
  action.Action(Type::Sit, 0, &seat, 1);
  pass("sit down", 0.7f);
  pass("stay", 1);
  // Type::None ends whatever action is running. Sitting, drawing and riding are all left this way.
  action.Action(Type::None, 0, nullptr, 0);
  pass("get up", 1.2f);
  game.HoldKey('w');
  pass("walk on", 1);
  game.ReleaseKey('w');
  pass("stop", 0.5f);
  action.Action(Type::SocialAction, 0, nullptr, 1);
  pass("wave", 0.9f);
  game.HoldKey('w');
  pass("walk while waving", 0.8f);
  game.ReleaseKey('w');
  pass("stand again", 0.6f);
  action.Action(Type::PictureDrawing, 0, nullptr, -1);
  pass("draw", 1);
  action.Action(Type::None, 0, nullptr, 0);
  pass("put the board away", 1.2f);
  // The same two vehicle ids whose clip lengths are compared with the action times above.
  for (int vehicle : {1, 4}) {
    action.Action(Type::Vehicle, 0, nullptr, vehicle);
    pass("get on", 3);
    game.HoldKey('w');
    pass("ride", 0.5f);
    game.ReleaseKey('w');
    action.Action(Type::None, 0, nullptr, 0);
    pass("get off", 2);
  }
}

// The rules of a match read the places of joints during a frame. These must be the same as in the last frame shown.
TEST_F(Motions, HandsStayWhereTheClipShowsThemWhileTheGameRuns) {
  class Rules : public Engine::Component {
   public:
    // Runs inside the frame, whereas the test reads the joint between frames.
    void OnUpdate() override { hand = Object().Find("Bip001 R Forearm")->Position(); }
    Vector3 hand;
  };
  auto& rules = body->Add<Rules>();
  Animator().Play(Engine::AnimationClip::Parse(*Engine::ReadFile(Animations / "Default/SocialMotion/1.fbx"), "wave"));
  for (int i = 0; i < 60; ++i) {
    // Taken before the frame runs, so this is the pose of the last frame shown. The component must
    // still find it during its update, neither reset nor already moved on.
    auto shown = body->Find("Bip001 R Forearm")->Position();
    game.Frame();
    EXPECT_LT((rules.hand - shown).Length(), 1e-5f);
  }
  // Shows that the clip really raised the hand. A body at rest would pass the loop above as well.
  EXPECT_GT(rules.hand.y, 1.2f);
}

TEST(PlayedMotions, ASeatedPlayerIsSeenFromAfar) {
  PlayedGame game;
  game.EnterCity();
  auto& me = *Game::Player();
  // The benches around the fountain face all directions.
  auto seats = Engine::Scenes::Current().FindAll<CharacterActionObject>();
  // Takes every other seat, from 0 to 14, so the scene needs at least 15 of them.
  for (std::size_t i = 0; i < 16; i += 2) {
    auto& seat = seats[i]->Object();
    me.GetMovement()->MoveSimpleByPosition(seat.Position());
    game.Pass(0.5);
    me.Action().Action(Type::Sit, 0, &seat, 1);
    game.Pass(2);
    EXPECT_GT((Engine::Camera::Main()->Object().Position() - me.Object().Position()).Length(), 3) << "seat " << i;
    // The player gets up before being moved to the next seat.
    me.Action().Action(Type::None, 0, nullptr, 0);
    game.Pass(1);
  }
}
