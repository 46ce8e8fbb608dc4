/*
 * Lets a trigger switch its own object off inside the enter event, with three boxes overlapping it
 * in the same step, and counts the events that still arrive.
 */
#include <gtest/gtest.h>

#include "engine/bodies/collider_base.h"
#include "engine/bodies/trigger_handler.h"
#include "support/test_app.h"

using namespace Engine;

TEST(Bodies, ATriggerThatIsSwitchedOffGetsNoMoreEvents) {
  struct Gate : Component, TriggerHandler {
    void OnTriggerEnter(ColliderBase*) override {
      ++entered;
      Object().SetActive(false);
    }
    int entered = 0;
  };
  TestApp game;
  auto& gate = SceneObject::Create("gate").Add<Gate>();
  gate.Object().Add<BoxCollider>().SetIsTrigger(true);
  for (int i = 0; i < 3; ++i) SceneObject::Create("thing").Add<BoxCollider>();
  game.Frame(0.02);
  EXPECT_EQ(gate.entered, 1);
  gate.Object().SetActive(true);
  game.Frame(0.02);
  // Switched on again, it gets one event more and switches itself off again.
  EXPECT_EQ(gate.entered, 2);
}
