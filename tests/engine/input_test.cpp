#include "engine/input/input.h"

#include <gtest/gtest.h>

#include "engine/input/input_action.h"
#include "engine/input_events.h"
#include "support/test_app.h"

using namespace Engine;
using enum WindowEventKind;

class InputTest : public testing::Test {
 protected:
  static void Finger(WindowEventKind kind, int id, Vector2 position = {}) {
    InputEvents::Current().Post({.kind = kind, .position = position, .finger = id});
  }
  static void Press(Key key, bool down = true) {
    InputEvents::Current().Post({.kind = down ? KeyDown : KeyUp, .key = key});
  }

  TestApp app;
  Input& input = Input::Current();
};

TEST_F(InputTest, ActionsReadAllTheirControls) {
  auto set = InputActionSet::Parse(R"({
    "Move": [ "Pad/stick", ["Keyboard/w", "Keyboard/s", "Keyboard/a", "Keyboard/d"] ],
    "Jump": [ "Pad/south", "Keyboard/space" ] })",
                                   "test");
  auto &move = set->Find("Move"), &jump = set->Find("Jump");
  input.RegisterDevice("Pad");
  set->SetEnabled(true);

  Press(Key::Space);
  Press(Key('w'));
  Press(Key('d'));
  app.Frame();
  EXPECT_TRUE(jump.WasPressed() && jump.IsHeld());
  EXPECT_NEAR(move.Stick().x, 0.7071f, 1e-4);
  EXPECT_NEAR(move.Stick().y, 0.7071f, 1e-4);
  app.Frame();
  EXPECT_TRUE(!jump.WasPressed() && jump.IsHeld());

  for (Key key : {Key::Space, Key('w'), Key('d')}) Press(key, false);
  input.Write("Pad/stick", {0.25f, -0.5f});
  EXPECT_EQ(input.Value("Pad/stick"), Vector2());  // from the next frame on
  app.Frame();
  EXPECT_EQ(move.Stick(), Vector2(0.25f, -0.5f));
  EXPECT_FALSE(jump.IsHeld());

  // Switched as a whole, without counting.
  set->SetEnabled(false);
  set->SetEnabled(false);
  EXPECT_EQ(move.Stick(), Vector2());
  set->SetEnabled(true);
  EXPECT_EQ(move.Stick(), Vector2(0.25f, -0.5f));
  EXPECT_THROW(set->Find("Fly"), std::out_of_range);
}

TEST_F(InputTest, ADisabledDeviceReadsAsReleased) {
  Finger(TouchDown, 4, {10, 20});
  Press(Key::Space);
  app.Frame();
  input.Device("Touchscreen")->SetEnabled(false);
  EXPECT_EQ(input.TouchCount(), 0);
  EXPECT_FALSE(input.PrimaryTouch().isInProgress);
  EXPECT_TRUE(input.IsHeld("Keyboard/space"));
  Finger(TouchDown, 5, {10, 20});
  app.Frame();
  EXPECT_EQ(input.TouchCount(), 0);

  // The finger that stayed down counts again only once it has been lifted.
  input.SetAllEnabled(true);
  Finger(TouchMove, 4, {30, 20});
  app.Frame();
  EXPECT_EQ(input.TouchCount(), 0);
  Finger(TouchUp, 4, {30, 20});
  Finger(TouchDown, 4, {40, 20});
  app.Frame();
  EXPECT_EQ(input.TouchCount(), 1);
}

TEST_F(InputTest, FingersOfTheTouchscreen) {
  Finger(TouchDown, 1, {10, 10});
  Finger(TouchDown, 2, {50, 50});
  Finger(TouchMove, 1, {11, 10});
  app.Frame();
  ASSERT_EQ(input.TouchCount(), 2);
  EXPECT_EQ(input.Touches()[1].position, Vector2(50, 50));
  EXPECT_EQ(input.PrimaryTouch().position, Vector2(11, 10));

  Finger(TouchUp, 1, {12, 10});
  Finger(TouchMove, 2, {60, 50});
  app.Frame();
  EXPECT_EQ(input.Touches().size(), 2u);  // the one that ended can be seen until the next frame
  EXPECT_FALSE(input.PrimaryTouch().isInProgress);
  EXPECT_EQ(input.PrimaryTouch().position, Vector2(12, 10));
  Finger(TouchUp, 2);
  app.Frame();

  // Two taps that a stall has brought into one frame leave nothing behind.
  for (auto kind : {TouchDown, TouchUp, TouchDown, TouchUp}) Finger(kind, 1, {5, 5});
  app.Frame();
  EXPECT_EQ(input.TouchCount(), 0);
  app.Frame();
  EXPECT_TRUE(input.Touches().empty());
}
