/*
 * Moves box colliders around a trigger zone and checks which events each step reports, written as
 * a short string. The events tell how the overlaps differ from those of the step before, so a test
 * changes the world first and then calls Step(). Switching a collider off and on again between two
 * steps leaves no trace, while deactivating it does.
 */
#include <gtest/gtest.h>

#include "engine/physics/physics_world.h"

using namespace Engine;

namespace {

// Each collider has a letter as its owner. The events of a step read like "Z+a a+Z": the zone was told that `a` has
// entered, and `a` was told that it has entered the zone.
struct PhysicsTriggers : testing::Test {
  // The colliders below are made while the fixture is built, with the help of the world and the
  // names, so these two have to be declared first.
  PhysicsWorld world;
  char names[4] = {'Z', 'a', 'b', 'Y'};
  Collider* zone = Make(0, {}, true);
  Collider* a = Make(1, {50, 0, 0}, false);

  Collider* Make(int name, Vector3 position, bool isTrigger) {
    return world.Create({.shape = Shape::Box({2, 2, 2}),
                         .at = Pose{position, {}},
                         .layer = name,
                         .isTrigger = isTrigger,
                         .owner = &names[name]});
  }
  // The kind picks a sign out of "+=-", which relies on 0, 1 and 2 being enter, stay and exit.
  std::string Step() {
    std::string heard;
    auto name = [](Collider* c) { return c->owner ? *static_cast<char*>(c->owner) : '?'; };
    for (const TriggerEvent& event : world.UpdateTriggers())
      heard +=
          std::string(heard.empty() ? "" : " ") + name(event.listener) + "+=-"[int(event.kind)] + name(event.other);
    return heard;
  }
  void Enter() {
    world.Place(a, {{1, 0, 0}, {}});
    ASSERT_EQ(Step(), "Z+a a+Z");
  }
};

}  // namespace

TEST_F(PhysicsTriggers, TellEnterStayAndExit) {
  EXPECT_EQ(Step(), "");
  Enter();
  EXPECT_EQ(Step(), "Z=a a=Z");
  world.Place(a, {{2, 0, 0}, {}});  // touching is no overlap
  EXPECT_EQ(Step(), "Z-a a-Z");
  EXPECT_EQ(Step(), "");
}

TEST_F(PhysicsTriggers, NoticeOtherTriggersOnce) {
  Make(3, {0, 1, 0}, true);
  EXPECT_EQ(Step(), "Z+Y Y+Z");
}

TEST_F(PhysicsTriggers, SolidCollidersDoNotTriggerEachOther) {
  world.SetIsTrigger(zone, false);
  world.Place(a, {});
  EXPECT_EQ(Step(), "");
  world.SetIsTrigger(zone, true);
  EXPECT_EQ(Step(), "Z+a a+Z");
}

TEST_F(PhysicsTriggers, RestingCollidersAreToldWhoEntersAndLeaves) {
  auto* b = Make(2, {0, 0, 0.5f}, false);
  EXPECT_EQ(Step(), "Z+b b+Z");
  world.Place(a, {{0, 1, 0}, {}});
  // The events of "a" come before those of "b" although "b" entered first: they follow the order
  // of creation.
  EXPECT_EQ(Step(), "Z+a a+Z Z=b b=Z");
  EXPECT_EQ(Step(), "Z=a a=Z Z=b b=Z");
  // Two half sizes of 1 reach 2 units. The zone is now 2.2 from "a" and 1.7 from "b", so just "a"
  // leaves. Once "b" has a half size of 0.5, the reach of 1.5 is too short for it as well.
  world.Place(zone, {{0, 0, 2.2f}, {}});
  EXPECT_EQ(Step(), "Z-a a-Z Z=b b=Z");
  world.Resize(b, Shape::Box({1, 1, 1}));
  EXPECT_EQ(Step(), "Z-b b-Z");
}

TEST_F(PhysicsTriggers, DisabledColliderExitsOnBothSides) {
  Enter();
  world.SetEnabled(a, false);
  EXPECT_EQ(Step(), "Z-a a-Z");
  world.SetEnabled(a, true);
  EXPECT_EQ(Step(), "Z+a a+Z");
}

TEST_F(PhysicsTriggers, TeleportWithTheColliderOffRaisesNothing) {
  Enter();
  world.SetEnabled(a, false);
  world.Place(a, {{0, 0, 1}, {}});
  world.SetEnabled(a, true);
  EXPECT_EQ(Step(), "Z=a a=Z");
}

TEST_F(PhysicsTriggers, DeactivatedObjectForgetsAndEntersAfresh) {
  Enter();
  world.Deactivate(a);
  // Unlike SetEnabled(a, false), this makes "a" forget the zone without being told, while the zone
  // still hears of the exit.
  EXPECT_EQ(Step(), "Z-a");
  world.SetEnabled(a, true);
  EXPECT_EQ(Step(), "Z+a a+Z");
  world.Deactivate(a);
  world.SetEnabled(a, true);
  EXPECT_EQ(Step(), "Z-a Z+a a+Z") << "off and on within one step";
}

TEST_F(PhysicsTriggers, ADestroyedColliderHasNoOwner) {
  Enter();
  world.Destroy(a);
  EXPECT_EQ(Step(), "Z-?");
  EXPECT_EQ(Step(), "");
}

TEST_F(PhysicsTriggers, NobodyIsToldWhenBothSidesAreGone) {
  Enter();
  world.Deactivate(zone);
  world.Destroy(a);
  EXPECT_EQ(Step(), "");
}

// Callbacks may destroy colliders while the list of events is still being processed.
TEST_F(PhysicsTriggers, EventsSurviveDestructionByCallbacks) {
  Make(2, {0, 0, 1}, false);
  world.Place(a, {});
  int nameless = 0;
  for (const TriggerEvent& event : world.UpdateTriggers()) {
    nameless += !event.listener->owner || !event.other->owner;
    if (event.kind == TriggerEvent::Kind::Enter && a) world.Destroy(std::exchange(a, nullptr));
  }
  // The first event destroys "a" after it was counted with an owner. The second one, which tells
  // "a" of the zone, then finds no owner, and the two events of "b" are untouched.
  EXPECT_EQ(nameless, 1);
  EXPECT_EQ(Step(), "Z-? Z=b b=Z");
}

TEST_F(PhysicsTriggers, FollowTheLayerTable) {
  world.layers.SetCollide(0, 1, false);
  world.Place(a, {});
  EXPECT_EQ(Step(), "");
  world.SetLayer(a, 2);
  EXPECT_EQ(Step(), "Z+a a+Z");
  world.SetLayer(a, 1);
  EXPECT_EQ(Step(), "Z-a a-Z");
}
