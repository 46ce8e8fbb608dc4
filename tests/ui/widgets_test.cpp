/*
 * Checks single widgets on a bare canvas: sliders, toggles, tabs, on-screen controls, text fields,
 * buttons, touch panels, numbers and safe areas. Widgets are either made in code or parsed from a
 * small template in which they refer to each other by name. Input comes from the simulated player,
 * or as touch events that are queued and take effect in the next frame, so tests can put several
 * moves into one frame. The expected values mostly follow from a distance in pixels or a share of
 * the time that has passed.
 */
#include <gtest/gtest.h>

#include "core/game_setting.h"
#include "engine/canvas/button.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/input_field.h"
#include "engine/canvas/scrollbar.h"
#include "engine/canvas/text.h"
#include "engine/input/input.h"
#include "engine/rect_transform.h"
#include "engine/register.h"
#include "engine/screen.h"
#include "engine/template.h"
#include "support/player.h"
#include "ui/register.h"
#include "ui/widgets/canvas_helpers.h"
#include "ui/widgets/on_screen_controls.h"
#include "ui/widgets/tab_bar.h"
#include "ui/widgets/touch_panels.h"
#include "ui/widgets/ui_number.h"

using namespace Tavi;
using Engine::SceneObject;
using Engine::Vector2;

namespace {

struct WidgetTest : testing::Test {
  WidgetTest() {
    Engine::RegisterEngine();
    RegisterFramework();
    canvas = SceneObject::Create("canvas");
    canvas->Add<Engine::Canvas>();
  }
  // The object lies on the canvas unless a parent is given. It gets its rectangle and touch area
  // before the widget, which may need them.
  template <class T>
  T& Make(const std::string& name, SceneObject* parent = nullptr) {
    auto& object = SceneObject::Create(name, parent ? parent : canvas.Get());
    object.Add<Engine::RectTransform>().SetSizeDelta({400, 400});
    object.Add<Engine::TouchArea>();
    return object.Add<T>();
  }
  // Just queues the event. Nothing reacts until the test runs a frame.
  void Touch(Engine::WindowEventKind kind, int finger, Vector2 at) {
    Engine::WindowEvent event{kind};
    event.finger = finger;
    event.position = at;
    Engine::InputEvents::Current().Post(event);
  }

  Player player;
  Engine::Ref<SceneObject> canvas;
};

constexpr auto Down = Engine::WindowEventKind::TouchDown, Move = Engine::WindowEventKind::TouchMove,
               Up = Engine::WindowEventKind::TouchUp;

}  // namespace

TEST_F(WidgetTest, ASliderWithoutRoomKeepsItsValue) {
  auto& slider = Make<Engine::Slider>("slider");
  slider.SetValue(0.4f);
  // Without any width, a position along the slider has no meaning, so a drag must leave the value
  // alone.
  slider.Object().Rect()->SetSizeDelta({0, 40});
  Engine::PointerEvent event;
  slider.OnDrag(event);
  EXPECT_FLOAT_EQ(slider.Value(), 0.4f);
}

TEST_F(WidgetTest, ASliderIsAlsoHeldWhereItsKnobSticksOut) {
  auto& slider = Make<Engine::Slider>("slider");
  slider.OnMadeForField();
  player.Frame();
  auto bounds = slider.Object().Rect()->WorldRect();
  // Tests a point 10 to the left of the slider's rectangle, at half its height.
  auto* hit = Engine::EventSystem::Current().HitTest({bounds.min.x - 10, bounds.Center().y});
  ASSERT_TRUE(hit);
  EXPECT_TRUE(hit->Object().IsDescendantOf(slider.Object()));
}

TEST_F(WidgetTest, AGroupKeepsOneToggleOn) {
  auto& group = canvas->Add<ToggleGroupCustom>();
  std::string seen;
  group.OnValueChangedAsObservable().Subscribe([&](int index) { seen += std::to_string(index); });
  auto &a = Make<ToggleCustom>("a"), &b = Make<ToggleCustom>("b");
  a.SetGroup(&group);
  EXPECT_TRUE(a.isOn()) << "the first one turns on by itself";
  b.SetGroup(&group);
  // Skip drops the first value, so b is heard from its first real change on.
  b.OnValueChangedAsObservable().Skip(1).Subscribe([&](bool on) { seen += on ? "+" : "-"; });
  b.SetIsOn(true);
  EXPECT_FALSE(a.isOn());
  // The group doesn't let its last toggle be turned off.
  b.SetIsOn(false);
  EXPECT_TRUE(b.isOn());
  a.SetIsOnWithoutNotify(true);
  // Turning b on gives "1+". The refused turning off makes b tell its unchanged value, another
  // "+". Then a takes over with "0", and b, turned off without notice, adds no "-".
  EXPECT_EQ(seen, "01++0");
  a.Object().DestroyNow();
  // b still reports 1, although a, which had place 0, is gone.
  b.SetIsOn(true);
  EXPECT_EQ(seen, "01++01+") << "the others keep their places";
  // A toggle that never joined the group has no place in it.
  EXPECT_THROW(group.NotifyToggleOn(Make<ToggleCustom>("stranger"), true), std::invalid_argument);
}

TEST_F(WidgetTest, TabsShowTheirPages) {
  // Tabs and pages belong together by their order: t0 shows p0 and t1 shows p1. Both toggles name
  // the bar's object as their group.
  auto& bar =
      *Engine::Template::Parse(
           R"({ "name": "bar", "components": [ { "is": "TabBar", "body": "pages" }, { "is": "ToggleGroupCustom" } ],
    "children": [ { "name": "t0", "components": [ { "is": "ToggleCustom", "group": "bar" } ] },
                  { "name": "t1", "components": [ { "is": "ToggleCustom", "group": "bar" } ] },
                  { "name": "pages", "children": [ { "name": "p0" }, { "name": "p1" } ] } ] })")
           ->Instantiate(canvas)
           .Get<TabBar>();
  player.Frame();
  EXPECT_TRUE(player.Sees("p0") && !player.Sees("p1"));
  player.See("t1").Get<ToggleCustom>()->SetIsOn(true);
  EXPECT_TRUE(player.Sees("p1") && !player.Sees("p0"));
  // Locking brings the bar back to t0 and takes the other tab away.
  bar.LockTab(player.See("t0").Get<ToggleCustom>());
  EXPECT_TRUE(player.Sees("p0") && !player.Sees("t1"));
}

TEST_F(WidgetTest, SwipeAndPinchLastForOneFrame) {
  auto& object = SceneObject::Create("area", canvas);
  object.Add<Engine::RectTransform>().SetSizeDelta({800, 600});
  object.Add<Engine::TouchArea>();
  auto add = [&](const char* json) { return &Engine::Template::Parse(json)->Instantiate(&object); };
  auto* swipe = add(R"({ "name": "swipe", "components": [ { "is": "RectTransform", "sizeDelta": [800, 600] },
    { "is": "TouchArea" }, { "is": "OnScreenSwipe", "controlPath": "OnScreenDevice/rightStick" } ] })");
  auto& input = Engine::Input::Current();
  // Without a threshold even the first pixel of a move counts, which the exact sums below depend
  // on.
  Engine::EventSystem::Current().SetDragThreshold(0);
  player.Frame();
  Touch(Down, 0, {640, 360});
  player.Frame();
  // From 640 to 643 the finger moves 3 in three steps. At 0.2 for each pixel this gives 0.6; the
  // last step alone would give 0.2.
  for (float x : {641.f, 642.f, 643.f}) Touch(Move, 0, {x, 360});  // all moves within a frame add up
  player.Frame();
  player.Frame();
  EXPECT_FLOAT_EQ(input.Value("OnScreenDevice/rightStick").x, 0.6f);
  // The finger is still down but rests, so the value must fall back to zero instead of repeating
  // the last swipe.
  player.Frame();
  EXPECT_EQ(input.Value("OnScreenDevice/rightStick"), Vector2());
  Touch(Up, 0, {643, 360});
  player.Frame();
  // The pinch area is going to lie in the same place, so the swipe area leaves first.
  swipe->DestroyNow();

  add(R"({ "name": "pinch", "components": [ { "is": "RectTransform", "sizeDelta": [800, 600] },
    { "is": "TouchArea" }, { "is": "OnScreenPinch", "controlPath": "OnScreenDevice/zoomStick" } ] })");
  player.Frame();
  Touch(Down, 0, {600, 360});
  Touch(Down, 1, {700, 360});
  player.Frame();
  Touch(Move, 1, {701, 360});  // the first move only sets the distance
  player.Frame();
  // The distance grows from 101 to 103, and 2 * 0.2 = 0.4. The step from 100 to 101 isn't part of
  // it.
  Touch(Move, 1, {703, 360});
  player.Frame();
  player.Frame();
  EXPECT_FLOAT_EQ(input.Value("OnScreenDevice/zoomStick").x, 0.4f);
}

TEST_F(WidgetTest, AStickObeysTheFingerThatHoldsIt) {
  Engine::Template::Parse(R"({ "name": "area", "components": [
      { "is": "RectTransform", "sizeDelta": [800, 600] }, { "is": "TouchArea" },
      { "is": "OnScreenStickFloating", "background": "ground", "onScreenStick": "stick" } ],
    "children": [ { "name": "ground", "components": [ { "is": "RectTransform" } ], "children": [
      { "name": "stick", "components": [ { "is": "RectTransform" },
        { "is": "OnScreenStick", "controlPath": "OnScreenDevice/leftStick", "movementRange": 50 } ] } ] } ] })")
      ->Instantiate(canvas);
  player.Frame();
  auto &ground = *player.See("ground").Rect(), &stick = *player.See("stick").Rect();
  // Runs two frames before it reads, so that the queued touches are handled and their effect has
  // reached the input.
  auto value = [&] {
    player.Frames(2);
    return Engine::Input::Current().Value("OnScreenDevice/leftStick");
  };
  Touch(Down, 0, {500, 300});
  // 25 of a movement range of 50 is half the stick's way.
  Touch(Move, 0, {525, 300});
  EXPECT_EQ(value(), Vector2(0.5f, 0));
  auto held = ground.AnchoredPosition();
  // A second finger lands and moves elsewhere. Neither the value nor the place of the stick's
  // ground may follow it.
  Touch(Down, 1, {800, 500});
  Touch(Move, 1, {800, 450});
  EXPECT_EQ(value(), Vector2(0.5f, 0));
  EXPECT_EQ(ground.AnchoredPosition(), held);
  // Lifting the second finger must not let go of the stick, which the first one still holds.
  Touch(Up, 1, {800, 450});
  EXPECT_EQ(value(), Vector2(0.5f, 0));
  Touch(Up, 0, {525, 300});
  EXPECT_EQ(value(), Vector2());
  // After the release both the stick and its ground are back where they were laid out.
  EXPECT_EQ(stick.AnchoredPosition(), Vector2());
  EXPECT_EQ(ground.AnchoredPosition(), Vector2());
}

TEST_F(WidgetTest, ALongLineFollowsTheCaret) {
  auto* field = Engine::Template::Parse(R"({ "name": "field", "components": [ { "is": "RectTransform" },
    { "is": "InputField", "themed": true } ] })")
                    ->Instantiate(canvas)
                    .GetInTree<Engine::InputField>();
  player.Frame();
  field->OnSelect();
  std::string line;
  for (int i = 0; i < 20; ++i) line += std::to_string(i) + ", ";
  field->OnTyped(line);
  auto& label = *field->TextLabel();
  float room = label.Object().Rect()->Size().x;
  // The label shows a part of the line, with the caret as "|". At the end of the line that part
  // has to include the last number.
  EXPECT_TRUE(label.GetText().ends_with("19, |")) << label.GetText();
  EXPECT_LE(label.WidthOf(label.GetText()), room);
  // The part may not be cut shorter than needed: it fills more than nine tenths of the room.
  EXPECT_GT(label.WidthOf(label.GetText()), room * 0.9f);
  // With the caret at the start, the visible part has to move there, too.
  field->OnEditKey(Engine::EditKey::Home);
  EXPECT_TRUE(label.GetText().starts_with("|0, 1, ")) << label.GetText();
  EXPECT_LE(label.WidthOf(label.GetText()), room);
  // Only the label is cut. The field's own text stays complete.
  EXPECT_EQ(field->GetText(), line);
}

TEST_F(WidgetTest, AFullFieldKeepsWhatStandsBehindTheCaret) {
  auto* field = Engine::Template::Parse(R"({ "name": "field", "components": [ { "is": "RectTransform" },
    { "is": "InputField", "themed": true, "characterLimit": 4 } ] })")
                    ->Instantiate(canvas)
                    .GetInTree<Engine::InputField>();
  player.Frame();
  field->SetText("bcd");
  field->OnSelect();
  field->OnEditKey(Engine::EditKey::Home);
  // One place is free, so "ax" puts in just the a. Then the field is full and "y" changes nothing.
  // In both cases "bcd" behind the caret stays whole.
  for (auto* typed : {"ax", "y"}) {
    field->OnTyped(typed);
    EXPECT_EQ(field->GetText(), "abcd");
    EXPECT_EQ(field->TextLabel()->GetText(), "a|bcd");
  }
  // A syllable still being composed counts against the limit, too.
  field->Compose("한");
  EXPECT_EQ(field->GetText(), "abcd");
}

TEST_F(WidgetTest, AFadeBegunAgainInTheSameFrameIsNoFaster) {
  auto& area = *Make<Engine::Button>("button").Object().Get<Engine::TouchArea>();
  player.Frame();
  // Fades out over a second, returns to full alpha at once, then fades out again, all before the
  // next frame.
  for (float seconds : {1, 0, 1}) area.CrossFadeAlpha(seconds > 0 ? 0 : 1, seconds);
  player.Frame(0.25);
  // A quarter of one second leaves 0.75. If the first fade were still running beside the second,
  // the alpha would be lower.
  EXPECT_NEAR(area.RenderedTint().a, 0.75, 0.01);
  area.CrossFadeAlpha(1, 0);
  // A change without duration must arrive even in a frame in which no time passes.
  player.Frame(0);
  EXPECT_EQ(area.RenderedTint().a, 1);
}

// A button that appears disabled would flash as if it could be used.
TEST_F(WidgetTest, AControlOnlyFadesFromAStateThatWasSeen) {
  auto& button = Make<Engine::Button>("button");
  auto& face = *button.Object().Get<Engine::TouchArea>();
  // The first round begins with a button that was never drawn, the second with one that has just
  // been switched on again.
  for (const char* time : {"first", "second"}) {
    button.SetInteractable(false);
    // No frame has shown the button as usable yet, so the disabled colour is there at once.
    EXPECT_EQ(face.RenderedTint(), button.Colors().disabled) << time;
    player.Frame();
    button.SetInteractable(true);
    // Now a frame has shown the disabled state, so the change begins from its colour.
    EXPECT_EQ(face.RenderedTint(), button.Colors().disabled) << time;
    player.Frame(button.Colors().fadeDuration / 2);
    // Half the fade's duration brings the alpha halfway from the disabled to the normal colour.
    EXPECT_NEAR(face.RenderedTint().a, 0.75f, 0.01f) << time;
    // Switches the button off in the middle of its fade. When it returns it has its normal colour
    // and doesn't finish the old fade.
    button.Object().SetActive(false);
    player.Frame();
    button.Object().SetActive(true);
    EXPECT_EQ(face.RenderedTint(), button.Colors().normal) << time;
  }
}

TEST_F(WidgetTest, EnterEndsTypingAndPressesTheConfirmButton) {
  Engine::Template::Parse(R"({ "name": "form", "components": [ { "is": "RectTransform" } ], "children": [
    { "name": "field", "components": [ { "is": "RectTransform" },
      { "is": "InputField", "themed": true, "confirm": "go" } ] },
    { "name": "go", "components": [ { "is": "RectTransform", "anchoredPosition": [0, -200] },
      { "is": "Button", "themed": true } ] } ] })")
      ->Instantiate(canvas);
  auto& go = *player.See("go").Get<Engine::Button>();
  int pressed = 0;
  go.Clicked().Subscribe([&] { ++pressed; });
  // Types a letter and presses Enter. Typing has to end in both cases, whether or not the confirm
  // button can be used.
  auto enter = [&] {
    player.Tap("field");
    player.Type("a");
    EXPECT_TRUE(Engine::EventSystem::Current().IsTyping());
    player.PressKey(Engine::Key::Enter);
    EXPECT_FALSE(Engine::EventSystem::Current().IsTyping());
  };
  // Enter must respect a disabled button, just as a tap would.
  go.SetInteractable(false);
  enter();
  EXPECT_EQ(pressed, 0);
  go.SetInteractable(true);
  enter();
  EXPECT_EQ(pressed, 1);
}

TEST_F(WidgetTest, ASyllableIsShownWhileItIsComposed) {
  auto* field = Engine::Template::Parse(R"({ "name": "field", "components": [ { "is": "RectTransform" },
    { "is": "InputField", "themed": true } ] })")
                    ->Instantiate(canvas)
                    .GetInTree<Engine::InputField>();
  // Posts one event of an input method, runs a frame and returns what the label shows, including
  // the caret.
  auto post = [&](Engine::WindowEventKind kind, const char* text) {
    Engine::InputEvents::Current().Post({.kind = kind, .text = text});
    player.Frame();
    return field->TextLabel()->GetText();
  };
  using enum Engine::WindowEventKind;
  player.Tap("field");
  // Each composition replaces the one before, so the label holds a single syllable and not three.
  for (auto* syllable : {"ㅇ", "아", "안"}) EXPECT_EQ(post(Composition, syllable), syllable + std::string("|"));
  // The input method first empties its composition and then sends the finished syllable as text.
  // The result must hold it once.
  post(Composition, "");
  EXPECT_EQ(post(Text, "안"), "안|");
  post(Composition, "녛");
  // Here the text comes without an empty composition before it. The last consonant of 녛 moves on
  // to begin 하, so what is finished is 녀, and 녛 must be gone.
  post(Text, "녀");
  EXPECT_EQ(post(Composition, "하"), "안녀하|") << "the next one has taken a letter along";
  // Drops the open 하. Backspace then removes the finished 녀, which leaves 안 in front of the next
  // composition.
  post(Composition, "");
  field->OnEditKey(Engine::EditKey::Backspace);
  EXPECT_EQ(post(Composition, "녕"), "안녕|");
  EXPECT_EQ(field->GetText(), "안녕") << "who sends it now means the last one, too";
  // A tap outside ends typing while 녕 is still open. It has to become a fixed part of the text, or
  // the next composition would replace it.
  player.TapAt({5, 5});
  player.Tap("field");
  EXPECT_EQ(post(Composition, "하"), "안녕하|") << "what was open elsewhere is whole";
}

TEST_F(WidgetTest, PanelsTellWhatFingersDo) {
  auto& click = Make<OnPanelClick>("click");
  int clicks = 0;
  click.InputClick().Subscribe([&] { ++clicks; });
  player.Frame();
  player.TapAt({640, 360});
  player.Drag({640, 360}, {700, 360});
  // The tap counts as a click and the drag doesn't.
  EXPECT_EQ(clicks, 1);
  click.Object().DestroyNow();

  auto& pinch = Make<OnPanelPinch>("pinch");
  float change = 0;
  pinch.Pinch().Subscribe([&](const OnPanelPinch::Change& value) { change += value.second; });
  player.Frame();
  Touch(Down, 0, {600, 360});
  Touch(Down, 1, {700, 360});
  // The distance grows from 100 to 130 with one finger and to 140 with the other. Both moves fall
  // into the same frame, and their changes of 30 and 10 add up to 40.
  Touch(Move, 1, {730, 360});
  Touch(Move, 0, {590, 360});
  player.Frame();
  EXPECT_FLOAT_EQ(change, 40) << "each finger's way counts once";
}

TEST_F(WidgetTest, NumbersCountUpToTheirEnd) {
  auto& object = SceneObject::Create("number", canvas);
  object.Add<Engine::RectTransform>();
  auto& number = *Engine::Template::Parse(R"({ "name": "n", "components": [ { "is": "RectTransform" },
    { "is": "UINumber", "textCurrent": "now", "textDelta": "gain" } ], "children": [
    { "name": "now", "components": [ { "is": "RectTransform" }, { "is": "Text" } ] },
    { "name": "gain", "components": [ { "is": "RectTransform" }, { "is": "Text" } ] } ] })")
                      ->Instantiate(&object)
                      .Get<UINumber>();
  // A value beyond 32 bits, which neither the counting nor the text may cut off.
  number.SetImmediately(5'000'000'000);
  player.Frame();
  number.Set(5'000'000'005);
  EXPECT_EQ(player.Read("gain"), "+5");
  player.Pass(0.25);
  // After a quarter of a second the count is on its way and shows whole numbers only: 2 of the 5
  // have been added.
  EXPECT_EQ(player.Read("now"), "5000000002");
  player.Pass(0.3);
  // After 0.55 seconds it must stand exactly at the end value.
  EXPECT_EQ(player.Read("now"), "5000000005");
}

TEST_F(WidgetTest, TheSafeAreaIsAppliedAsFarAsThePlayerWants) {
  auto& panel = Make<PanelSafeArea>("panel");
  auto& card = Make<PanelSafeAreaSide>("card");
  // Anchored to the right edge, so the right border of the safe area is the one that moves it.
  card.Object().Rect()->SetAnchors({1, 0.5f}, {1, 0.5f});
  // Given as a corner and a size: it starts at 0.1 and is 0.8 wide, so it ends at 0.9 of the
  // screen.
  Engine::Screen::Current().SetSafeArea({{0.1f, 0}, {0.8f, 1}});
  player.Frame();
  EXPECT_EQ(panel.Object().Rect()->AnchorMin(), Vector2(0.1f, 0));
  EXPECT_EQ(panel.Object().Rect()->AnchorMax(), Vector2(0.9f, 1));
  EXPECT_EQ(card.Object().Rect()->AnchorMin(), Vector2(0.9f, 0.5f));
  // A left padding of 0 gives the strip on the left back to the panel, whose anchor returns from
  // 0.1 to 0.
  GameSetting::Instance().UICommonLeftPadding.Set(0);
  player.Frame();
  EXPECT_EQ(panel.Object().Rect()->AnchorMin(), Vector2(0, 0));
}
