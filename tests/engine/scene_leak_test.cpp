/*
 * Loads and unloads a room many times and checks that nothing of it stays behind. Three measures
 * are used: the reference count of one shared integer, the colliders that physics still finds, and
 * the bytes in use on the heap. The integer's value also counts the steps guests take, which shows
 * whose app is running when two exist.
 */
#include <gtest/gtest.h>
#include <malloc.h>

#include "engine/bodies/collider_base.h"
#include "engine/clock.h"
#include "engine/component.h"
#include "engine/register.h"
#include "engine/routine.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "engine/ticks.h"
#include "engine/timers.h"
#include "engine/world/merge_meshes.h"
#include "engine/world/mesh_renderer.h"
#include "support/test_app.h"

using namespace Engine;

namespace {

// Each guest and each of its subscriptions holds a reference to this. So the reference count shows what still exists.
std::shared_ptr<int> presence;

// The coroutine keeps its parameter for as long as it exists, so a routine that is never stopped
// shows in the reference count.
Routine WaitForever(std::shared_ptr<int>) {
  while (true) co_await NextFrame();
}

// Subscribes to many streams that outlive it.
class Guest : public Component {
 private:
  void OnStart() override {
    EveryFrame().Subscribe([share = presence] { ++*share; }).AddTo(this);
    Every(0.01).Subscribe([share = presence] { ++*share; }).AddTo(this);
    After(1000).Subscribe([share = presence] {}).AddTo(this);
    Scenes::Current().Loaded().AsObservable().Subscribe([share = presence] {}).AddTo(this);
    StartRoutine(WaitForever(presence));
  }
  // Stands for the guest itself, beside the five references held by its subscriptions and its
  // routine.
  std::shared_ptr<int> share = presence;
};

// Physics finds three things in here: the box of the house, the sphere of the door and the walker
// with its CharacterMover.
constexpr const char* Room = R"([
  {"name": "house", "components": [{"is": "BoxCollider"}, {"is": "Guest"}, {"is": "MeshRenderer"}],
   "children": [{"name": "door", "components": [{"is": "SphereCollider", "isTrigger": true}, {"is": "Guest"}]}]},
  {"name": "walker", "components": [{"is": "CharacterMover"}, {"is": "Animator"}, {"is": "AudioSource"}]},
  {"name": "camera", "components": [{"is": "Camera"}, {"is": "VirtualCamera"}, {"is": "Light"}, {"is": "Sky"}]},
  {"name": "canvas", "components": [{"is": "Canvas"}, {"is": "CanvasScaler"}, {"is": "VerticalLayout"}],
   "children": [{"name": "buttonGo", "components": [{"is": "Button"}, {"is": "Guest"}]},
                {"name": "title", "components": [{"is": "Text", "text": "Title"}]},
                {"name": "field", "components": [{"is": "InputField"}]}]}])";

std::size_t CollidersNear(Vector3 point) { return Physics::World().OverlapSphere(point, 100).size(); }

struct SceneLeak : testing::Test {
  SceneLeak() {
    RegisterEngine();
    ComponentClasses::Register<Guest>();
    // Has to exist before the first guest is made, since guests copy the pointer when they are
    // built and when they start.
    presence = std::make_shared<int>(0);
  }
  ~SceneLeak() override { presence = nullptr; }

  void Visit() {
    Scenes::Current().Load("room", room, LoadSceneMode::Additive);
    game.Frames(3);
    ASSERT_TRUE(Scenes::Current().Find("room"));
    // Three guests with six references each, and the one held here, make at least 19. This proves
    // that the guests had started, as otherwise nothing could leak.
    ASSERT_GT(presence.use_count(), 10);
    ASSERT_GE(CollidersNear({}), 3u);
    Scenes::Current().Unload(*Scenes::Current().Find("room"));
    game.Frames(2);
  }

  TestApp game;
  std::shared_ptr<const Template> room = Template::Parse(Room);
};

}  // namespace

TEST_F(SceneLeak, AHundredVisitsLeaveNothing) {
  // The first visits fill whatever is kept for reuse, so that it doesn't count as a leak
  // afterwards.
  for (int i = 0; i < 10; ++i) Visit();
  auto bytes = mallinfo2().uordblks;
  for (int i = 0; i < 100; ++i) Visit();
  EXPECT_EQ(presence.use_count(), 1);
  EXPECT_EQ(CollidersNear({}), 0u);
  EXPECT_TRUE(Scenes::Current().FindAll<Component>().empty());
  // Less than a byte for each object that came and went.
  EXPECT_LT(mallinfo2().uordblks, bytes + 1000);
}

TEST_F(SceneLeak, UnusedShapesAreReleased) {
  auto show = [&](float size) {
    auto& thing = SceneObject::Create("thing");
    thing.Add<MeshRenderer>().SetShape("roundedBox", {size, 1, 1}, 0.1f);
    ShowMerged(thing, MergeMeshes(thing, {}));
    thing.DestroyNow();
    game.Frame();
  };
  // Sizes run from 1 to 10 here and from 20 to 119 below. None comes twice, so each needs a new
  // shape, and keeping them all would show in the bytes.
  for (int i = 0; i < 10; ++i) show(1 + float(i));
  auto bytes = mallinfo2().uordblks;
  for (int i = 0; i < 100; ++i) show(20 + float(i));
  EXPECT_LT(mallinfo2().uordblks, bytes + 1000);
}

TEST_F(SceneLeak, ADamagedTemplateLeavesNothing) {
  auto damaged = Template::Parse(R"({"components": [{"is": "Guest"}], "children": [
    {"components": [{"is": "Guest"}]}, {"components": [{"is": "Guest"}, {"is": "Nobody"}]}]})");
  // The unknown class is the last one named, after three guests. Those already made when it throws
  // must go as well.
  EXPECT_THROW(damaged->Instantiate(), std::runtime_error);
  EXPECT_EQ(presence.use_count(), 1);
}

TEST_F(SceneLeak, TwoAppsLiveSideBySide) {
  TestApp other;
  // The app made last is the current one, so the room goes to it and not to the fixture's.
  Scenes::Current().Load("room", room, LoadSceneMode::Additive);
  other.Frames(5);
  EXPECT_EQ(CollidersNear({}), 3u);
  EXPECT_EQ(Clock::Current().FrameCount(), 5);

  // Running a frame makes this app the current one, and all that is asked through Current below
  // concerns it.
  game.Frame(0.5);
  EXPECT_EQ(Clock::Current().FrameCount(), 1);
  EXPECT_FALSE(Scenes::Current().Find("room"));
  EXPECT_EQ(CollidersNear({}), 0u);
  SceneObject::Create("mine").Add<BoxCollider>();

  int steps = *presence;
  game.Frame();
  EXPECT_EQ(*presence, steps) << "the other's components take no steps in this one's frame";
  other.Frame();
  EXPECT_GT(*presence, steps);
  EXPECT_FALSE(Scenes::Current().FindByName("mine"));
  EXPECT_EQ(CollidersNear({}), 3u);
}
