/*
 * Posts window events and device values to the input system, runs a frame and reads back keys,
 * touches and actions. Posted events take effect in the next frame, so a test describes one frame
 * as a group of posts followed by app.Frame(). Presses last for one frame, while holding lasts
 * until a release, a pause or the switching off of the devices.
 */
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
  // The Pad has to be known before values can be written to its stick.
  input.RegisterDevice("Pad");
  set->SetEnabled(true);

  Press(Key::Space);
  Press(Key('w'));
  Press(Key('d'));
  app.Frame();
  EXPECT_TRUE(jump.WasPressed() && jump.IsHeld());
  // W and D together give (1, 1), which is shortened to length 1, so that diagonal movement isn't
  // faster.
  EXPECT_NEAR(move.Stick().x, 0.7071f, 1e-4);
  EXPECT_NEAR(move.Stick().y, 0.7071f, 1e-4);
  app.Frame();
  // The key is still down, but was pressed a frame ago.
  EXPECT_TRUE(!jump.WasPressed() && jump.IsHeld());

  for (Key key : {Key::Space, Key('w'), Key('d')}) Press(key, false);
  input.Write("Pad/stick", {0.25f, -0.5f});
  EXPECT_EQ(input.Value("Pad/stick"), Vector2());  // from the next frame on
  app.Frame();
  EXPECT_EQ(move.Stick(), Vector2(0.25f, -0.5f));
  EXPECT_FALSE(jump.IsHeld());

  // The set is switched on and off as a whole, no matter how often.
  set->SetEnabled(false);
  // Switching off isn't counted: after two of these, a single switching on is enough.
  set->SetEnabled(false);
  EXPECT_EQ(move.Stick(), Vector2());
  set->SetEnabled(true);
  // The stick kept its value while the set was off.
  EXPECT_EQ(move.Stick(), Vector2(0.25f, -0.5f));
  EXPECT_THROW(set->Find("Fly"), std::out_of_range);
}

TEST_F(InputTest, ADisabledDeviceReadsAsReleasedUntilItIsEnabledAgain) {
  Finger(TouchDown, 4, {10, 20});
  Finger(TouchDown, 6, {10, 20});
  Press(Key::Space);
  Press(Key('w'));
  app.Frame();
  input.SetAllEnabled(false);
  EXPECT_EQ(input.TouchCount(), 0);
  EXPECT_FALSE(input.PrimaryTouch().isInProgress);
  EXPECT_FALSE(input.IsHeld("Keyboard/space"));
  // Events that come while everything is disabled still update the state behind it: finger 4
  // moves, finger 6 and the space bar are released.
  Finger(TouchMove, 4, {30, 20});
  Finger(TouchUp, 6, {10, 20});
  Press(Key::Space, false);
  Press(Key::Escape);
  app.Frame();
  EXPECT_EQ(input.TouchCount(), 0);

  input.SetAllEnabled(true);
  app.Frame();
  ASSERT_EQ(input.TouchCount(), 1) << "one was lifted meanwhile";
  EXPECT_EQ(input.Touches()[0].position, Vector2(30, 20));
  EXPECT_TRUE(input.IsHeld("Keyboard/w"));
  EXPECT_FALSE(input.IsHeld("Keyboard/space"));
  // Escape went down while disabled, and that press isn't delivered late.
  EXPECT_FALSE(input.WasKeyPressed(Key::Escape));
}

TEST_F(InputTest, TheMouseIsAFingerWhileItsLeftButtonIsDown) {
  auto mouse = [](WindowEventKind kind, Vector2 position, int button = 0) {
    InputEvents::Current().Post({.kind = kind, .position = position, .button = button});
  };
  mouse(PointerMove, {5, 5});
  // Button 1 isn't the left one, which is 0, so this makes no touch.
  mouse(PointerDown, {5, 5}, 1);
  app.Frame();
  EXPECT_EQ(input.TouchCount(), 0);
  mouse(PointerDown, {5, 5});
  // Moves in the frame of the press count too: the touch is at (9, 5) when it is first seen.
  mouse(PointerMove, {9, 5});
  app.Frame();
  EXPECT_EQ(input.TouchCount(), 1);
  EXPECT_EQ(input.PrimaryTouch().position, Vector2(9, 5));
  mouse(PointerUp, {9, 5});
  app.Frame();
  EXPECT_EQ(input.TouchCount(), 0);
}

TEST_F(InputTest, FingersOfTheTouchscreen) {
  Finger(TouchDown, 1, {10, 10});
  Finger(TouchDown, 2, {50, 50});
  Finger(TouchMove, 1, {11, 10});
  app.Frame();
  ASSERT_EQ(input.TouchCount(), 2);
  EXPECT_EQ(input.Touches()[1].position, Vector2(50, 50));
  // The primary touch is the finger that came first, with its move from the same frame.
  EXPECT_EQ(input.PrimaryTouch().position, Vector2(11, 10));

  Finger(TouchUp, 1, {12, 10});
  Finger(TouchMove, 2, {60, 50});
  app.Frame();
  EXPECT_EQ(input.Touches().size(), 2u);  // the one that ended can be seen until the next frame
  // The second finger doesn't take over as the primary touch while the first one's end is being
  // shown.
  EXPECT_FALSE(input.PrimaryTouch().isInProgress);
  EXPECT_EQ(input.PrimaryTouch().position, Vector2(12, 10));
  Finger(TouchUp, 2);
  app.Frame();

  // Two taps that come in the same frame after a stall leave nothing behind.
  for (auto kind : {TouchDown, TouchUp, TouchDown, TouchUp}) Finger(kind, 1, {5, 5});
  app.Frame();
  // An ended touch may still be listed in this frame, but isn't counted. A frame later the list
  // has to be empty.
  EXPECT_EQ(input.TouchCount(), 0);
  app.Frame();
  EXPECT_TRUE(input.Touches().empty());
}

// When a phone call interrupts the game, it isn't told that the finger and the key are released.
TEST_F(InputTest, LeavingTheAppReleasesAllFingersAndKeys) {
  Finger(TouchDown, 3, {5, 5});
  Press(Key('w'));
  app.Frame();
  InputEvents::Current().Post({.kind = Pause});
  app.Frame();
  EXPECT_EQ(input.TouchCount(), 0);
  EXPECT_FALSE(input.PrimaryTouch().isInProgress);
  EXPECT_FALSE(input.IsHeld("Keyboard/w"));
  InputEvents::Current().Post({.kind = Resume});
  // This finger was already released by the pause, so its late end must neither fail nor disturb
  // the new finger.
  Finger(TouchUp, 3, {5, 5});
  Finger(TouchDown, 4);
  app.Frame();
  EXPECT_EQ(input.TouchCount(), 1);
}
