/*
 * Checks how the manager stacks screens, popups, the waiting sign and the loading screen, and what
 * happens when their handlers call it back. Three test screens write a sign and their letter into
 * one shared string as they are shown, hidden, focused and blurred, so a test compares the order
 * of events as text. The fixture loads a scene whose config names the screens and warms the
 * manager up, which leaves screen A on top. Tests then push and go back directly, or through taps
 * and the back key.
 */
#include "ui/ui_manager.h"

#include <gtest/gtest.h>

#include "core/ui_events.h"
#include "engine/application.h"
#include "engine/canvas/button.h"
#include "engine/canvas/canvas.h"
#include "engine/input/input.h"
#include "engine/log.h"
#include "engine/register.h"
#include "engine/template.h"
#include "support/player.h"
#include "ui/loading.h"
#include "ui/register.h"
#include "ui/ui.h"
#include "ui/ui_ids.h"

using namespace Tavi;

namespace {

// Outlives a test, so the fixture clears it before the screens are warmed up.
std::string seen;

// A screen that notes + when shown, - when hidden, ! when focused and ~ when blurred, each
// followed by its letter. Pushing B over A gives "~A +B ".
template <UIUserType Id, char Name>
class Sheet : public UIUser,
              public IUIShowHandler,
              public IUIHideHandler,
              public IUIFocusHandler,
              public IUIBlurHandler {
 public:
  FIELDS(UIUser)
  ScreenId GetId() const override { return Id; }
  void OnUIShow() override {
    Note("+");
    // Runs after the note, so what the callback causes is written behind the screen's own event.
    if (onShow) onShow();
  }
  void OnUIHide() override {
    Note("-");
    // The callback is taken out before it runs. It therefore works once, even if it makes the
    // manager hide this screen again, and a test has to set it anew for another use.
    if (onHide) std::exchange(onHide, nullptr)();
  }
  void OnUIFocus() override { Note("!"); }
  void OnUIBlur() override { Note("~"); }
  std::function<void()> onShow, onHide;

 private:
  void Note(const char* what) { seen += what + std::string(1, Name) + " "; }
};
struct ScreenA : Sheet<UIUserType::Title, 'A'> {};
struct ScreenB : Sheet<UIUserType::Option, 'B'> {};
struct ScreenC : Sheet<UIUserType::Craft, 'C'> {};

// Stands in for a real loading screen and keeps the progress it is told.
struct LoadingScreen : UIUser, IUILoading, ISingleton {
  FIELDS(UIUser)
  ScreenId GetId() const override { return UIUserType::Loading; }
  // Turns the back button off as soon as the screen is created; the journey below checks that it
  // is on again afterwards.
  void OnCreate() override { DisableAndroidBackButton(); }
  void AddRate(float) override {}
  void SetRate(float value) override { rate = value; }
  void OnDestroySingleton() override {}
  float rate = 0;
};

struct UIManagerTest : testing::Test {
  UIManagerTest() {
    Engine::RegisterEngine();
    RegisterFramework();
    // The scene below refers to these classes by name, so they have to be registered before it is
    // parsed and loaded.
    Engine::ComponentClasses::Register<LoadingScreen, ScreenA, ScreenB, ScreenC>();
    Engine::Scenes::Current().Load("test", Engine::Template::Parse(R"([ { "name": "UI", "components": [ {
      "is": "UIManager", "config": { "userUI": ["ScreenA", "ScreenB", "ScreenC", "LoadingScreen"],
      "systemUI": ["UIWaiting", "UIPopupNotice", "UIPopupYesOrNo", "UIPopupYesOrExtra"] } } ] } ])"),
                                   Engine::LoadSceneMode::Single);
    player.Frame();
    seen.clear();
    ui().Warm().Subscribe();
    player.Frame();
  }
  UIManager& ui() { return UIManager::Instance(); }
  // Returns the message with which a push is refused. If the push succeeds it returns "none", and
  // the screen stays on the stack. Exceptions of other types pass through.
  std::string Refusal(ScreenId id) {
    try {
      ui().Push(id);
    } catch (const std::invalid_argument& error) {
      return error.what();
    }
    return "none";
  }
  // Reading also empties the text, so each expectation covers just the events since the last one.
  std::string Seen() { return std::exchange(seen, ""); }
  bool IsActive(UIUserType id) { return ui().FindUI(id)->Root->IsActive(); }

  Player player;
};

constexpr auto A = UIUserType::Title, B = UIUserType::Option, C = UIUserType::Craft;

}  // namespace

TEST_F(UIManagerTest, ScreensStackAndComeBack) {
  EXPECT_EQ(Seen(), "+A ");
  ui().Push(B, true);
  EXPECT_EQ(Seen(), "~A +B ");
  EXPECT_FALSE(IsActive(A));
  // The second argument decides whether the screen beneath disappears: A did with true, while B
  // loses its focus here but stays active.
  ui().Push(C, false);
  EXPECT_EQ(Seen(), "~B +C ");
  EXPECT_TRUE(IsActive(B));
  // Two screens lie beneath C, so it is two nearer than the 100 of a lone screen, and its sorting
  // order is 2.
  EXPECT_EQ(ui().FindUI(C)->Canvas->planeDistance, 98);
  EXPECT_EQ(ui().FindUI(C)->Canvas->sortingOrder, 2);
  EXPECT_EQ(Refusal(A), "UIManager.Show: alreay stacked. Title");
  EXPECT_EQ(Refusal(UIUserType::CBTEvent), "UIManager.Show: invalid id. CBTEvent");
  EXPECT_EQ(Refusal(UISystemType::RuntimeDebugLogger), "UIManager.Show: invalid id. RuntimeDebugLogger");
  // Pushing the screen that is already on top hides and shows it again, whereas A, further down,
  // was refused.
  ui().Push(C);
  EXPECT_EQ(Seen(), "-C +C ");
  // With true, C leaves without a call of its hide handler: only B's focus is noted.
  ui().Back(true);
  EXPECT_EQ(Seen(), "!B ");
  ui().BackUntil(A);
  EXPECT_EQ(Seen(), "-B !A ");
  EXPECT_TRUE(IsActive(A));
  EXPECT_FALSE(IsActive(B));
  // A is the last screen, so there is nothing to go back to and no event.
  ui().Back();
  EXPECT_EQ(Seen(), "");
}

TEST_F(UIManagerTest, NavigatingHidesAllThatIsStacked) {
  ui().Push(B);
  Seen();
  ui().Navigate(C);
  // The stack is hidden from the top down before the new screen is shown.
  EXPECT_EQ(Seen(), "-B -A +C ");
  EXPECT_FALSE(ui().IsStacked().Value());
  EXPECT_FALSE(IsActive(A) || IsActive(B));
  // C has nothing beneath it, so it gets the distance of a lone screen.
  EXPECT_EQ(ui().FindUI(C)->Canvas->planeDistance, 100);
}

TEST_F(UIManagerTest, AScreenMayPushAnotherWhileItIsShown) {
  // Pushes C while B's own push is still running. C must end up above B, and going back by two
  // then leads to A.
  ui().FindUI<ScreenB>(B)->onShow = [this] { ui().Push(C); };
  ui().Push(B);
  EXPECT_EQ(ui().TopUI().Value()->Id, ScreenId(C));
  ui().Back(2);
  EXPECT_EQ(ui().TopUI().Value()->Id, ScreenId(A));
  EXPECT_FALSE(ui().IsStacked().Value());
}

TEST_F(UIManagerTest, AScreenMayGoBackOrPushAnotherWhileItIsHidden) {
  auto* last = ui().FindUI<ScreenC>(C);
  ui().Push(B);
  ui().Push(C);
  Seen();
  // Goes back once more while C is being hidden. B then leaves as well, without getting the focus
  // in between.
  last->onHide = [this] { ui().Back(); };
  ui().Back();
  EXPECT_EQ(Seen(), "-C -B !A ");
  EXPECT_FALSE(IsActive(B) || IsActive(C));

  // C covers A completely here, so A is inactive when the callback pushes B in C's place. A has to
  // become visible again, as B doesn't ask to hide it.
  ui().Push(C, true);
  last->onHide = [this] { ui().Push(B); };
  ui().Back();
  EXPECT_EQ(ui().TopUI().Value()->Id, ScreenId(B));
  EXPECT_TRUE(IsActive(A)) << "beneath the new one";
  EXPECT_FALSE(IsActive(C));
}

TEST_F(UIManagerTest, PopupsAnswerOnce) {
  std::string answers;
  auto ask = [&] {
    ui().ShowPopupYesOrNo("Title", "Content").Subscribe([&](bool yes) { answers += yes ? "yes " : "no "; });
    player.Frame();
  };
  ask();
  EXPECT_EQ(player.Read("textContent"), "Content");
  EXPECT_EQ(player.Read("buttonYes"), "system_yes");
  player.Tap("buttonYes");
  EXPECT_EQ(answers, "yes ");
  ask();
  // The back key answers an open question with no.
  player.PressBackKey();
  player.Frame();
  EXPECT_EQ(answers, "yes no ");
  EXPECT_EQ(ui().TopUI().Value()->Id, ScreenId(A));
  // With just A left, the same key asks whether to quit instead.
  player.PressBackKey();
  EXPECT_EQ(player.Read("textTitle"), "system_alert_exit_title");
  player.Tap("buttonYes");
  EXPECT_TRUE(Engine::Application::Current().IsQuitting());
}

TEST_F(UIManagerTest, AnAnsweredPopupClosesBelowAnotherScreen) {
  int heard = 0;
  ui().ShowPopupNotice("", "Content").Subscribe([&] { ++heard; });
  // B now lies over the notice. Once answered, the notice must leave from the middle of the stack,
  // or going back from B would lead to it rather than to A.
  ui().Push(B);
  player.Frame();
  player.Tap("buttonOk");
  EXPECT_EQ(heard, 1);
  EXPECT_EQ(ui().TopUI().Value()->Id, ScreenId(B));
  ui().Back();
  player.Frame();
  EXPECT_EQ(ui().TopUI().Value()->Id, ScreenId(A));
}

TEST_F(UIManagerTest, TheBackKeyDoesNothingBeforeThereAreScreens) {
  // This manager has no config and so no screens that the key could act on.
  auto scene = Engine::Template::Parse(R"({ "name": "UI", "components": [ { "is": "UIManager" } ] })");
  Engine::Scenes::Current().Load("next", scene, Engine::LoadSceneMode::Single);
  player.Frame();
  EXPECT_NO_THROW(ui().TryExitByAndroidBackButton());
}

TEST_F(UIManagerTest, WaitingBlocksInputAndGivesItBack) {
  int taps = 0;
  auto& button = Engine::SceneObject::Create("buttonHere", ui().FindUI(A)->Root).Add<Engine::Button>();
  button.OnMadeForField();
  button.Clicked().Subscribe([&] { ++taps; });
  player.Frame();
  player.Tap("buttonHere");
  EXPECT_EQ(taps, 1);
  ui().ShowWaiting();
  // Calls are counted: after two shows and one back, somebody is still waiting.
  ui().ShowWaiting();
  ui().BackWaiting();
  // The spinner comes late: it is missing after 0.4 seconds and there after 0.6. Short waits thus
  // don't make it flash.
  player.Pass(0.4);
  EXPECT_FALSE(player.Sees("spinner"));
  player.Pass(0.2);
  EXPECT_TRUE(player.Sees("spinner"));
  player.Tap("buttonHere");
  player.PressBackKey();
  EXPECT_EQ(taps, 1);
  ui().BackWaiting();
  player.Tap("buttonHere");
  EXPECT_EQ(taps, 2);
  ui().ShowWaiting();
  // The manager is destroyed while it still waits. The touchscreen belongs to the engine's input
  // and would otherwise stay disabled for whatever comes next.
  ui().Object().DestroyNow();
  EXPECT_TRUE(Engine::Input::Current().Device("Touchscreen")->IsEnabled());
}

// Runs the journey twice, with the notice opened before and after the loading screen is taken
// away.
struct FailedJourney : UIManagerTest, testing::WithParamInterface<bool> {};
INSTANTIATE_TEST_SUITE_P(ToldBeforeOrAfter, FailedJourney, testing::Bool());

TEST_P(FailedJourney, LeadsBackToWhereItBegan) {
  bool isToldFirst = GetParam(), heard = false;
  auto tell = [&] { ui().ShowPopupNotice("", "It failed").Subscribe([&] { heard = true; }); };
  UIManager::PrepareLoading(ui().Push(UIUserType::Loading, true));
  UIManager::SetLoadingProgressRate(0.5f);
  EXPECT_EQ(ui().FindUI<LoadingScreen>(UIUserType::Loading)->rate, 0.5f);
  // Told first, the notice lies above the loading screen, which then has to leave from beneath it.
  if (isToldFirst) tell();
  UIManager::DestroyLoading();
  if (!isToldFirst) tell();
  player.Frame();
  player.Tap("buttonOk");
  EXPECT_TRUE(heard);
  EXPECT_EQ(ui().TopUI().Value()->Id, ScreenId(A));
  EXPECT_TRUE(IsActive(A));
  EXPECT_FALSE(ui().IsStacked().Value());
  EXPECT_TRUE(ui().EnableAndroidBackButton);
  // The loading screen must be usable again after it was destroyed once.
  UIManager::PrepareLoading(ui().Push(UIUserType::Loading, true));
  EXPECT_TRUE(IsActive(UIUserType::Loading)) << "the next journey has a loading screen, too";
}
