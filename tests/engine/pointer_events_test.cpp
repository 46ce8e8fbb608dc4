/*
 * Plays presses, moves and releases against small scenes of rectangles and compares which handlers
 * get called, and in what order. Handlers append their object's name and a word to one shared
 * string, and reading it empties it, so a check covers just what happened since the last reading.
 * Input takes one of two ways: calls on the EventSystem, whose effect is checked right after them,
 * or events posted to InputEvents, which need a frame to arrive. A pointer's number ties its
 * press, moves and release together.
 */
#include <gtest/gtest.h>

#include "engine/canvas/button.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/event_system.h"
#include "engine/input/input.h"
#include "engine/input/played_events.h"
#include "engine/input_events.h"
#include "engine/main_queue.h"
#include "engine/rect_transform.h"
#include "engine/register.h"
#include "engine/scene_object.h"
#include "engine/screen.h"
#include "support/test_app.h"

using namespace Engine;

namespace {

std::string seen;
std::string Seen() { return std::exchange(seen, ""); }

struct Witness : Component {
  void Note(const char* what) { seen += Object().Name() + "." + what + " "; }
};

struct Presses : Witness, PointerDownHandler, PointerUpHandler, PointerClickHandler {
  void OnPointerDown(PointerEvent&) override { Note("down"); }
  void OnPointerUp(PointerEvent&) override { Note("up"); }
  void OnPointerClick(PointerEvent&) override { Note("click"); }
};

// Without atOnce a drag waits until the pointer has left a threshold behind. The answer is given
// in OnPotentialDrag, which has to come before the first move is judged.
struct Drags : Witness, DragHandler, PotentialDragHandler {
  bool atOnce = false;
  void OnPotentialDrag(PointerEvent& event) override { event.useDragThreshold = !atOnce; }
  void OnBeginDrag(PointerEvent&) override { Note("begin"); }
  void OnDrag(PointerEvent&) override { Note("drag"); }
  void OnEndDrag(PointerEvent&) override { Note("end"); }
};

// The app is the first member because the canvas and the event system are made within it, and
// members are built in the order of their declaration.
struct PointerTest : testing::Test {
  PointerTest() {
    RegisterEngine();
    // The string outlives a test, so what an earlier one left unread has to go.
    seen.clear();
    canvas->Add<Canvas>();
    game.Frame();
  }
  // A square with a corner at the lower left of the screen.
  SceneObject& Make(const std::string& name, float size, SceneObject* parent = nullptr) {
    auto& object = SceneObject::Create(name, parent ? parent : canvas.Get());
    // A size of 100 puts the middle at (50, 50), so the square reaches from 0 to 100 both ways.
    object.Add<RectTransform>().Set({0, 0}, {0, 0}, {size / 2, size / 2}, {size, size});
    object.Add<TouchArea>();
    return object;
  }

  TestApp game;
  Ref<SceneObject> canvas = SceneObject::Create("canvas");
  EventSystem& events = EventSystem::Current();
};

}  // namespace

TEST_F(PointerTest, AClickComesBetweenUpAndTheEndOfADrag) {
  auto& panel = Make("panel", 100);
  panel.Add<Presses>();
  panel.Add<Drags>();
  events.Press(0, {50, 50});
  // Five pixels leave it a mere press. The next move is eleven from the start, and that begins the
  // drag.
  events.Move(0, {55, 50});
  EXPECT_EQ(Seen(), "panel.down ") << "it has not moved far enough to drag";
  events.Move(0, {61, 50});
  events.Release(0, {61, 50});
  EXPECT_EQ(Seen(), "panel.begin panel.drag panel.up panel.click panel.end ");

  // Now a single pixel begins the drag. The release at x = 200 lies outside the panel, which ends
  // at 100, so up and end still come but the click is dropped.
  panel.Get<Drags>()->atOnce = true;
  events.Press(0, {50, 50});
  events.Move(0, {51, 50});
  events.Release(0, {200, 50});
  EXPECT_EQ(Seen(), "panel.down panel.begin panel.drag panel.up panel.end ") << "released elsewhere, it is no click";
}

TEST_F(PointerTest, ADragByTheParentCancelsTheClick) {
  auto& list = Make("list", 200);
  list.Add<Drags>();
  Make("row", 100, &list).Add<Presses>();
  // The row takes the press, but only its parent handles drags. When the list begins one, the row
  // gets its up at once and can no longer be clicked.
  events.Press(0, {50, 50});
  events.Move(0, {50, 80});
  EXPECT_EQ(Seen(), "row.down list.begin row.up list.drag ");
  events.Press(0, {50, 50});  // another button of the mouse, or a release that got lost
  // The row had its up when the drag began, so only the list's end is still owed before the new
  // press goes down.
  EXPECT_EQ(Seen(), "list.end row.down ");
}

TEST_F(PointerTest, HidingOrSwitchingOffEndsAPressWithoutAClick) {
  auto& panel = Make("panel", 100);
  panel.Add<Presses>();
  panel.Add<Drags>().atOnce = true;
  auto touch = [&](WindowEventKind kind, Vector2 at) { InputEvents::Current().Post({.kind = kind, .position = at}); };
  // Hiding has its turn first, because the other way leaves the touchscreen switched off, and a
  // later round would get no touches from it.
  for (bool hide : {true, false}) {
    panel.SetActive(true);
    touch(WindowEventKind::TouchDown, {50, 50});
    touch(WindowEventKind::TouchMove, {60, 50});
    game.Frame();
    // Drops down, begin and drag, so that the check below sees nothing but the ending.
    Seen();
    if (hide)
      panel.SetActive(false);
    else
      Input::Current().Device("Touchscreen")->SetEnabled(false);
    // The finger is lifted after the press has already ended, and this must not add a second up or
    // a click.
    touch(WindowEventKind::TouchUp, {60, 50});
    game.Frame();
    EXPECT_EQ(Seen(), "panel.up panel.end ") << hide;
  }
}

// Input vanishes in the middle of a release, after up and click but before the end of the drag.
// The drag must still end, and up must not be repeated.
TEST_F(PointerTest, AClickThatTakesAllInputAwayEndsThePressOnce) {
  struct TakesInput : Component, PointerClickHandler {
    void OnPointerClick(PointerEvent&) override { Input::Current().SetAllEnabled(false); }
  };
  auto& panel = Make("panel", 100);
  panel.Add<Presses>();
  panel.Add<Drags>().atOnce = true;
  panel.Add<TakesInput>();
  for (auto kind : {WindowEventKind::TouchDown, WindowEventKind::TouchMove, WindowEventKind::TouchUp})
    InputEvents::Current().Post({.kind = kind, .position = {kind == WindowEventKind::TouchDown ? 50.f : 60.f, 50}});
  game.Frame();
  // Gives a repeated up or end another frame in which to show itself.
  game.Frame();
  EXPECT_EQ(Seen(), "panel.down panel.begin panel.drag panel.up panel.click panel.end ");
}

// Otherwise, a button that opens another screen would make no sound.
TEST_F(PointerTest, OthersNoticeAClickThatHidesItsButton) {
  auto& button = Make("button", 100).Add<Button>();
  // Presses sits beside the Button on the same object. It must hear of the click even if the
  // button's subscriber has hidden that object first.
  button.Object().Add<Presses>();
  button.Clicked().Subscribe([&] { button.Object().SetActive(false); }).AddTo(button);
  events.Press(0, {50, 50});
  events.Release(0, {50, 50});
  EXPECT_EQ(Seen(), "button.down button.up button.click ");
}

TEST_F(PointerTest, NothingEndsThatHasNotBegun) {
  struct TakesInput : Component, PointerEnterHandler {
    void OnPointerEnter(PointerEvent&) override { Input::Current().SetAllEnabled(false); }
    void OnPointerExit(PointerEvent&) override {}
  };
  auto& panel = Make("panel", 100);
  panel.Add<Presses>();
  panel.Add<Drags>();
  events.Press(0, {50, 50});
  // Hiding sends the up that is owed. The move after it goes 20 pixels, far enough for a drag, but
  // there is no press left that could begin one.
  panel.SetActive(false);
  events.Move(0, {70, 50});
  events.Release(0, {70, 50});
  EXPECT_EQ(Seen(), "panel.down panel.up ") << "hidden before it could be dragged";

  panel.SetActive(true);
  // Enter comes before down. Switching off input there takes the press away before Presses has
  // heard of it, so neither down nor up may follow.
  panel.Add<TakesInput>();
  InputEvents::Current().Post({.kind = WindowEventKind::TouchDown, .position = {50, 50}});
  game.Frame();
  EXPECT_EQ(Seen(), "") << "a press that was taken away while it began";
}

TEST_F(PointerTest, TheTopmostInsideItsMasksIsHit) {
  auto& low = Make("low", 100);
  auto& mask = Make("mask", 50);
  // The mask's own area must not be hit itself, it only clips its child.
  mask.Get<TouchArea>()->SetTakesPointers(false);
  mask.Add<RectMask>();
  auto& high = Make("high", 100, &mask);
  auto hit = [&](Vector2 at) {
    auto* graphic = events.HitTest(at);
    return graphic ? graphic->Object().Name() : "";
  };
  EXPECT_EQ(hit({40, 40}), "high");
  // The point is inside the square of "high", which reaches to 100, but outside the mask, which
  // ends at 50.
  EXPECT_EQ(hit({60, 40}), "low");
  EXPECT_EQ(hit({160, 40}), "");
  high.Destroy();
  EXPECT_EQ(hit({40, 40}), "low") << "what is about to be destroyed takes no pointers";

  auto& front = SceneObject::Create("front");
  auto& other = front.Add<Canvas>();
  Make("other", 100, &front);
  game.Frame();
  other.mode = CanvasMode::Camera;
  EXPECT_EQ(hit({40, 40}), "low");
  // With both canvases in camera mode their distances are compared. The sorting order set below
  // outranks that distance.
  canvas->Get<Canvas>()->mode = CanvasMode::Camera;
  canvas->Get<Canvas>()->planeDistance = 50;
  EXPECT_EQ(hit({40, 40}), "low");
  other.sortingOrder = 1;
  EXPECT_EQ(hit({40, 40}), "other");
  low.Destroy();
}

TEST_F(PointerTest, SmallButtonsCanBeTappedFromBeside) {
  auto& ground = Make("ground", 600);
  ground.Add<Presses>();
  // The buttons reach from 185 to 215 and from 235 to 265, so taps at 224 and 226 fall into the
  // gap, on either side of its middle at 225.
  for (float x : {200.f, 250.f}) {
    auto& button = Make(x < 225 ? "left" : "right", 30);
    button.Rect()->SetAnchoredPosition({x, 200});
    button.Add<Button>();
    button.Add<Presses>();
  }
  auto tapped = [&](Vector2 at, int finger = 0) {
    events.Press(finger, at);
    events.Release(finger, at);
    // From here on the name means the string and hides the fixture's event system, so this has to
    // stay below the press and release.
    auto events = Seen();
    return events.substr(0, events.find('.'));
  };
  // A reach of 87 pixels across is 43.5 to each side of the middle. So 240, which is 40 away,
  // still counts, and 245 does not.
  EXPECT_EQ(tapped({200, 240}), "left") << "9 mm are 87 pixels here";
  EXPECT_EQ(tapped({200, 245}), "ground");
  EXPECT_EQ(tapped({224, 200}), "left");
  EXPECT_EQ(tapped({226, 200}), "right") << "the nearer one";
  EXPECT_EQ(tapped({200, 240}, MousePointer), "ground") << "a mouse is exact";

  auto& cover = Make("cover", 100);
  cover.Rect()->SetAnchoredPosition({200, 200});
  EXPECT_EQ(tapped({200, 255}), "ground");
  // The cover has no handlers, so a tap on it notes nothing, though the button's middle is only 40
  // pixels away.
  EXPECT_EQ(tapped({200, 240}), "") << "what is covered can't be tapped from beside";
}

TEST_F(PointerTest, AButtonThatCannotBeUsedStillConsumesItsClick) {
  auto& panel = Make("panel", 200);
  panel.Add<Presses>();
  auto& button = Make("button", 100, &panel).Add<Button>();
  button.Clicked().Subscribe([] { seen += "clicked "; }).AddTo(button);
  auto tap = [&] {
    events.Press(0, {50, 50});
    events.Release(0, {50, 50});
  };
  tap();
  EXPECT_EQ(Seen(), "clicked ");
  button.SetInteractable(false);
  // The panel behind would note down, up and click if the unusable button let them through.
  tap();
  EXPECT_EQ(Seen(), "");
}

TEST_F(PointerTest, ADoubleTapDoesNotPressWhatItsFirstHalfHasOpened) {
  auto& opener = Make("opener", 300).Add<Button>();
  opener.Object().Add<Presses>();
  auto& screen = SceneObject::Create("screen");
  screen.Add<Canvas>();
  Make("opened", 300, &screen).Add<Presses>();
  opener.Clicked().Subscribe([&] { screen.SetActive(true); }).AddTo(opener);
  auto clicks = [&](Vector2 at) {
    events.Press(0, at);
    events.Release(0, at);
    auto events = Seen();
    return events.ends_with("click ") ? events.substr(0, events.find('.')) : "";
  };
  struct Case {
    double pause;
    Vector2 at;
    const char* clicked;
  };
  // The second tap is about 16 pixels away in the first two cases and about 25 in the last. It is
  // ignored only if it is both soon and near.
  for (auto& [pause, at, clicked] : std::vector<Case>{
           {0.2, {55, 65}, ""},
           {0.4, {55, 65}, "opened"},
           {0.2, {55, 75}, "opened"},
       }) {
    screen.SetActive(false);
    // A second of rest keeps the last tap of one round from counting as the first half of a double
    // tap in the next.
    game.Pass(1);
    EXPECT_EQ(clicks({50, 50}), "opener");
    game.Pass(pause);
    EXPECT_EQ(clicks(at), clicked) << pause << " s later, at " << at.y;
  }
  EXPECT_EQ(clicks({55, 75}), "opened") << "a double tap on the same screen counts twice";
}

TEST_F(PointerTest, APressMovesTheSelection) {
  auto &first = Make("first", 50).Add<Button>(), &second = Make("second", 100).Add<Button>();
  // The larger button was made later and would cover the smaller one. Moved to the back, it is hit
  // at x = 80 but not at x = 20.
  second.Object().SetSiblingIndex(0);
  // A selection that a handler asks for meanwhile is refused.
  first.Deselected().Subscribe([&] { first.Select(); }).AddTo(first);
  events.Press(0, {20, 20});
  EXPECT_EQ(events.Selected(), &first.Object());
  events.Release(0, {20, 20});
  events.Press(0, {80, 20});
  EXPECT_EQ(events.Selected(), &second.Object());
  EXPECT_EQ(first.State(), SelectionState::Normal);
  events.Release(0, {80, 20});
  events.Press(0, {300, 300});
  EXPECT_EQ(events.Selected(), nullptr);
}

// Otherwise, a quick second tap on "Collect" could hit a button whose reward has just been paid.
TEST_F(PointerTest, TapsHitWhatWasShownBeforeAnswersChangeIt) {
  auto& button = Make("button", 100);
  button.Add<Presses>();
  auto post = [](WindowEventKind kind) { InputEvents::Current().Post({.kind = kind, .position = {50, 50}}); };
  post(WindowEventKind::TouchDown);
  post(WindowEventKind::TouchUp);
  // The answer and both touches wait for the same frame. If the queue ran first, the button would
  // be hidden and the touches would find nothing.
  MainQueue::Current()->Post([&] {
    seen += "answer";
    button.SetActive(false);
  });
  game.Frame();
  EXPECT_EQ(Seen(), "button.down button.up button.click answer");
}

TEST_F(PointerTest, PlayedTapsHitTheirTargetsInWindowsWithMorePixels) {
  Screen::Current().SetDisplaySize(2560, 1440);
  Screen::Current().SetResolution(1280, 720);
  Make("button", 100).Add<Presses>();
  game.Frame();
  // The window has twice the pixels of the resolution each way, so 90 here is 180 there. Without
  // the way back to 90, the touch would miss the button, which ends at 100.
  Played::Touch(WindowEventKind::TouchDown, {90, 90});
  Played::Touch(WindowEventKind::TouchUp, {90, 90});
  game.Frame();
  EXPECT_EQ(Seen(), "button.down button.up button.click ");
}
