// A player taps controls at random, with one finger or two. Nothing may throw, and there must always be something left
// to tap.
#include <gtest/gtest.h>

#include "engine/canvas/canvas.h"
#include "engine/canvas/event_system.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/selectable.h"
#include "engine/input/played_events.h"
#include "engine/log.h"
#include "engine/random.h"
#include "engine/rect_transform.h"
#include "support/game.h"

namespace {

using Kind = Engine::WindowEventKind;

// Holds copies and no pointers, as a tap may destroy the control before its name and place are
// used again.
struct Control {
  std::string name;
  Engine::Vector2 middle;
};

// Collects the controls that a finger would really hit. The hit test at the middle must find the
// control itself or something inside it, such as its label, so a button beneath a popup is left
// out.
std::vector<Control> ControlsInReach() {
  std::vector<Control> found;
  for (auto* canvas : Engine::Canvas::InDrawingOrder())
    for (auto* graphic : canvas->Graphics()) {
      auto& object = graphic->Object();
      auto* control = object.Get<Engine::Selectable>();
      if (!control || !control->IsPresent() || !control->IsInteractable()) continue;
      auto middle = object.Rect()->WorldRect().Center();
      auto* seen = Engine::EventSystem::Current().HitTest(middle);
      if (seen && seen->Object().IsDescendantOf(object)) found.push_back({object.Name(), middle});
    }
  return found;
}

}  // namespace

TEST(RandomTaps, NeverThrowOrLeadIntoADeadEnd) {
  std::string taps, thrown;
  PlayedGame game;
  game.EnterCity();
  // Gathers exceptions instead of letting them pass unseen. The earlier handler is kept and put
  // back after the loop.
  auto logged = Engine::Log::SetHandler([&](Engine::LogType type, const std::string& text) {
    if (type == Engine::LogType::Exception) thrown += text + "\n";
  });
  // The fixed seed repeats the same choices in each run, so a failure can be followed up with the
  // printed list.
  Engine::Random random{1};
  for (int i = 0; i < 300 && thrown.empty(); ++i) {
    std::vector<Control> controls;
    // The condition fills controls as it is checked, so the list belongs to the frame in which the
    // wait ended.
    bool goesOn = game.WaitUntil([&] { return !(controls = ControlsInReach()).empty(); }, 60);
    EXPECT_TRUE(goesOn);
    if (!goesOn) break;
    auto pick = [&] {
      auto& control = controls[std::size_t(random.Range(0, int(controls.size())))];
      taps += control.name + ", ";
      return control.middle;
    };
    // Range leaves out its upper end, so three draws out of four are not 0 and use one finger. The
    // fourth picks again, and may even hit the same place.
    Engine::Vector2 first = pick(), second = random.Range(0, 4) ? first : pick();
    for (auto kind : {Kind::TouchDown, Kind::TouchUp}) {
      Engine::Played::Touch(kind, first, 0);
      if (second != first) Engine::Played::Touch(kind, second, 1);
      game.Frame();
    }
    if (random.Range(0, 10) == 0) game.PressBackKey();
    game.Frames(random.Range(0, 12), 0.05);
  }
  Engine::Log::SetHandler(logged);
  EXPECT_EQ(thrown, "");
  if (HasFailure()) std::printf("tapped: %s\n", taps.c_str());
}
