/*
 * Follows components from creation to destruction through a Witness that writes every step into
 * one shared string. A test makes objects, runs frames, and compares the string with the exact
 * order it expects. Seen() returns the notes and empties the string, so each comparison covers
 * what happened since the last one. Hooks let a test act in the middle of a step, for instance by
 * destroying the object or throwing. The later tests load whole scenes, which takes effect in a
 * later frame.
 */
#include "engine/lifecycle.h"

#include <gtest/gtest.h>

#include <functional>
#include <stdexcept>

#include "engine/log.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "engine/timers.h"
#include "support/test_app.h"

using namespace Engine;

namespace {

std::string seen;

// Notes each step, with the name of its object.
class Witness : public Component {
 public:
  // Listing the fields lets templates fill them and copies carry them over, while hook is left out
  // of both.
  FIELDS(Component, friendOfMine, number)
  Ref<Witness> friendOfMine;
  int number = 0;
  std::function<void(const std::string&)> hook;

 private:
  void OnCreate() override { Note("create"); }
  void OnEnable() override { Note("enable"); }
  void OnStart() override { Note("start"); }
  void OnPhysicsStep() override { Note("physics"); }
  void OnUpdate() override { Note("update"); }
  void OnLateUpdate() override { Note("late"); }
  void OnDisable() override { Note("disable"); }
  void OnDestroy() override { Note("destroy"); }
  void Note(const std::string& step) {
    // Written before the hook runs, so that the step is noted even if the hook throws or destroys
    // the object.
    seen += Object().Name() + "." + step + " ";
    if (hook) hook(step);
  }
};

// Reads and empties in one go. Called without using the result, it just drops the notes so far.
std::string Seen() { return std::exchange(seen, ""); }

struct LifecycleTest : testing::Test {
  LifecycleTest() {
    // The string is global and may still hold notes from the test before.
    seen.clear();
    ComponentClasses::Register<Witness>();
  }
  Witness& Make(const std::string& name, SceneObject* parent = nullptr) {
    return SceneObject::Create(name, parent).Add<Witness>();
  }
  TestApp game;
};

}  // namespace

TEST_F(LifecycleTest, StepsComeInTheOrderOfTheFrame) {
  Make("a");
  EXPECT_EQ(Seen(), "a.create a.enable ");
  game.Frame(0.02);
  EXPECT_EQ(Seen(), "a.start a.physics a.update a.late ");
  game.Frame(0.05);
  // Physics runs in fixed steps of 0.02, so 0.05 holds two of them and leaves 0.01 over. Start
  // isn't repeated.
  EXPECT_EQ(Seen(), "a.physics a.physics a.update a.late ");
}

TEST_F(LifecycleTest, ActivationGoesFromParentToChildAndWaitsForTheFirstTime) {
  auto& parent = SceneObject::Create("p");
  parent.SetActive(false);
  auto& child = Make("b", &parent);
  parent.Add<Witness>();
  game.Frame();
  // Components on an inactive object aren't even told of their creation until it is first
  // activated.
  EXPECT_EQ(Seen(), "");
  parent.SetActive(true);
  // The parent comes first although its component was added after the child's.
  EXPECT_EQ(Seen(), "p.create p.enable b.create b.enable ");
  EXPECT_TRUE(child.Object().IsActive());
  parent.SetActive(false);
  EXPECT_EQ(Seen(), "p.disable b.disable ");
  EXPECT_TRUE(child.Object().IsActiveSelf());
  // The child's own switch is still on, but its parent's is off.
  EXPECT_FALSE(child.Object().IsActive());
}

TEST_F(LifecycleTest, ANamedReferenceMeansTheNearestObjectOfThatName) {
  auto hand =
      Template::Parse(R"({ "name": "hand", "children": [{ "name": "thumb", "components": [{ "is": "Witness" }] },
    { "name": "palm", "components": [{ "is": "Witness", "friendOfMine": "thumb" }] }]})",
                      "hand");
  auto& body = SceneObject::Create("body");
  // A decoy outside the hands: a search from the body downwards would find this thumb first.
  Make("thumb", &body);
  for (auto* made : {&hand->Instantiate(&body), &hand->Instantiate(&body), &hand->Instantiate()})
    EXPECT_EQ(made->Find("palm")->Get<Witness>()->friendOfMine, made->Find("thumb")->Get<Witness>());
  auto stump =
      Template::Parse(R"({ "name": "stump", "components": [{ "is": "Witness", "friendOfMine": "thumb" }] })", "");
  // The stump has no thumb itself. It is put into the last hand, so the search goes on there
  // before it reaches the body's thumb.
  auto* found = stump->Instantiate(body.Children().back()).Get<Witness>()->friendOfMine.Get();
  EXPECT_EQ(found, body.Children().back()->Find("thumb")->Get<Witness>()) << "then its parent's";
}

TEST_F(LifecycleTest, DeferredDestructionStopsStepsAtOnceAndReferencesAtTheEndOfTheFrame) {
  auto& a = Make("a");
  Ref<Witness> kept = a;
  game.Frame();
  Seen();
  bool ended = false;
  Subscription([&] { ended = true; }).AddTo(&a);
  a.Object().Destroy();
  EXPECT_EQ(Seen(), "");
  // Until the frame ends, the reference still holds, but the component already counts as gone.
  EXPECT_TRUE(kept);
  EXPECT_FALSE(a.IsPresent());
  game.Frame(0.02);
  EXPECT_EQ(Seen(), "a.disable a.destroy ");
  EXPECT_FALSE(kept);
  // The subscription was tied to the component and ended with it.
  EXPECT_TRUE(ended);
}

TEST_F(LifecycleTest, ReferencesWithinATreeHoldWhileItIsDestroyed) {
  auto& parent = Make("p");
  Ref<Witness> child = Make("c", &parent.Object());
  bool reached = false;
  // The child's reference must still work while its parent handles destroy, so that a parent can
  // clean up after its children.
  parent.hook = [&](auto& step) { reached |= step == "destroy" && child; };
  parent.Object().DestroyNow();
  EXPECT_TRUE(reached);
  EXPECT_FALSE(child);
  // The whole tree is disabled before the first destroy.
  EXPECT_EQ(Seen(), "p.create p.enable c.create c.enable p.disable c.disable p.destroy c.destroy ");
}

TEST_F(LifecycleTest, ObjectsMayBeDestroyedInsideTheirOwnSteps) {
  for (std::string when : {"create", "enable", "start", "physics", "update", "late", "disable", "destroy"}) {
    auto& parent = SceneObject::Create("p");
    parent.SetActive(false);
    auto& witness = Make("a", &parent);
    Ref<Witness> kept = witness;
    // A sibling that comes after the destroyed component, so the engine has to cope with losing
    // the rest of the list it is going through.
    Make("b", &parent);
    witness.hook = [&](auto& step) {
      if (step == when) parent.DestroyNow();
    };
    parent.SetActive(true);
    game.Frame(0.02);
    // Frames alone don't bring about disable and destroy, so these two lines do. The reference is
    // checked before each, as an earlier step may have destroyed the parent.
    if (kept) parent.SetActive(false);
    if (kept) parent.Destroy();
    game.Frame();
    EXPECT_FALSE(kept) << when;
    EXPECT_TRUE(Scenes::Current().Active().Roots().empty()) << when;
  }
}

TEST_F(LifecycleTest, AComponentThatThrowsDoesNotStopTheOthers) {
  auto& a = Make("a");
  Make("b");
  game.Frame();
  Seen();
  a.hook = [](auto& step) {
    if (step == "update") throw std::runtime_error("expected by this test");
  };
  game.Frame(0.001);
  // The throwing component loses nothing but that step: its own late update still comes. The frame
  // of 0.001 is too short to add a physics step.
  EXPECT_EQ(Seen(), "a.update b.update a.late b.late ");
}

TEST_F(LifecycleTest, ADetachedChildOutlivesItsDoomedParent) {
  auto& parent = SceneObject::Create("p");
  auto& child = Make("c", &parent);
  game.Frame();
  Seen();
  parent.Destroy();
  // Destruction waits for the end of the frame, and what has left the tree by then is spared.
  child.Object().SetParent(nullptr);
  game.Frame(0.001);
  EXPECT_EQ(Seen(), "c.update c.late ");
}

TEST_F(LifecycleTest, ReferencesWithinACopyPointIntoTheCopy) {
  auto& outsider = Make("outsider");
  auto& a = Make("a");
  auto& b = Make("b", &a.Object());
  a.friendOfMine = b;
  b.friendOfMine = outsider;
  b.number = 7;
  auto& copy = a.Object().Copy();
  auto* copyOfB = copy.Find("b")->Get<Witness>();
  EXPECT_EQ(copy.Get<Witness>()->friendOfMine, copyOfB);
  EXPECT_NE(copyOfB, &b);
  // Only references to something inside the copied tree are redirected. The outsider isn't part of
  // it, so the copy shares it.
  EXPECT_EQ(copyOfB->friendOfMine, &outsider);
  EXPECT_EQ(copyOfB->number, 7);
}

TEST_F(LifecycleTest, ASceneLoadsInALaterFrameInItsFixedOrder) {
  Make("old");
  Make("kept").Object().SurviveSceneLoads();
  game.Frame();
  auto content = Template::Parse(R"([
    { "name": "new", "components": [ { "is": "Witness", "friendOfMine": "other" } ] },
    { "name": "other", "components": [ { "is": "Witness", "number": 3 } ] } ])");
  auto subscription = Scenes::Current().Loaded().Subscribe([](auto& load) { seen += load.scene->Name() + ".loaded "; });
  Scenes::Current().Load("next", content, LoadSceneMode::Single, [](auto&) { seen += "done "; });
  Seen();
  game.Frame(0.001);
  // The old scene is taken down first, then the new objects are created, and the listeners and the
  // callback hear of it before anything starts. The surviving object updates before the new ones
  // and isn't started again.
  EXPECT_EQ(Seen(),
            "old.disable old.destroy new.create new.enable other.create other.enable next.loaded done new.start "
            "other.start kept.update new.update other.update kept.late new.late other.late ");
  auto* made = Scenes::Current().FindByName("new")->Get<Witness>();
  // The name refers to an object that comes later in the file, so references are resolved once all
  // objects exist.
  EXPECT_EQ(made->friendOfMine->number, 3);
  EXPECT_EQ(Scenes::Current().FindByName("old"), nullptr);
}

TEST_F(LifecycleTest, ObjectsCreatedByAnEndingSceneEndWithIt) {
  Scenes::Current().Load("added", Template::Parse(R"({ "name": "a", "components": [ { "is": "Witness" } ] })"),
                         LoadSceneMode::Additive);
  game.Frame();
  Scenes::Current().FindByName("a")->Get<Witness>()->hook = [&](auto& step) {
    // Creates a new object while its scene is already being taken down.
    if (step == "destroy") Make("b");
  };
  Seen();
  // A listener that throws doesn't keep the others from being told about the load.
  auto failing = Scenes::Current().Loaded().Subscribe([] { throw std::runtime_error("expected by this test"); });
  Scenes::Current().Load("next", Template::Parse("[]"), LoadSceneMode::Single, [](auto&) { seen += "done "; });
  game.Frame();
  // The newcomer is created and enabled as usual, then disabled and destroyed before the next
  // scene is reported as done.
  EXPECT_EQ(Seen(), "a.disable a.destroy b.create b.enable b.disable b.destroy done ");
}

TEST_F(LifecycleTest, AnEndedScenesTimersStop) {
  class Clockwork : public Component {
   public:
    void OnCreate() override {
      // The component holds its subscription, so the ticking ends when the component is destroyed
      // with its scene.
      ticking = Every(0.01).Subscribe([] { seen += "tick "; });
    }
    SerialSubscription ticking;
  };
  SceneObject::Create("clock").Add<Clockwork>();
  game.Frame(0.01);
  EXPECT_EQ(Seen(), "tick ");
  Scenes::Current().Load("next", Template::Parse("[]"), LoadSceneMode::Single);
  game.Frame(0.01);
  EXPECT_EQ(Seen(), "");
}

TEST_F(LifecycleTest, ACancelledLoadIsNotApplied) {
  auto scene = Template::Parse(R"({ "name": "a" })");
  auto unwanted = Scenes::Current().Load("late", scene, LoadSceneMode::Single);
  Make("old").hook = [&](auto& step) {
    // Cancels the load at the latest moment, while the old scene is already being destroyed for a
    // new one.
    if (step == "destroy") unwanted.Dispose();
  };
  // Cancelled before any frame could begin it.
  Scenes::Current().Load("first", scene, LoadSceneMode::Single).Dispose();
  Scenes::Current().Load("next", scene, LoadSceneMode::Single);
  game.Frame();
  EXPECT_EQ(Scenes::Current().Active().Name(), "next");
}

TEST_F(LifecycleTest, ASceneThatCannotBeBuiltReportsAnError) {
  // The first object is valid, so the failure comes when part of the scene could already exist.
  auto newer = Template::Parse(R"([ { "name": "a" }, { "components": [ { "is": "MadeNextYear" } ] } ])", "Dunes.json");
  std::string told;
  Scenes::Current().Load(
      "newer", newer, LoadSceneMode::Single, [](auto&) { FAIL(); },
      [&](std::exception_ptr error) { told = TextOf(error); });
  game.Frame();
  // The message has to name both the unknown component and the file, or nobody could find the
  // mistake.
  EXPECT_NE(told.find("MadeNextYear"), told.npos);
  EXPECT_NE(told.find("Dunes.json"), told.npos);
  Scenes::Current().Load("next", Template::Parse(R"({ "name": "b" })"), LoadSceneMode::Single);
  game.Frame();
  EXPECT_TRUE(Scenes::Current().FindByName("b"));
  // The failed load must not block later ones, and its object a must not be left among the roots.
  EXPECT_EQ(Scenes::Current().Active().Roots().size(), 1u);
}
