/*
 * Plays a script of steps into the running game, finishing at most one step per call of IsOver.
 * `next` is the step in progress, while `seen`, `waited` and `settled` carry its progress from one
 * call to the next. Objects are looked up by name in each call, so no pointer to one is kept
 * between frames.
 */
#include "demonstration.h"

#include <cstdlib>

#include "engine/canvas/canvas.h"
#include "engine/clock.h"
#include "engine/input/played_events.h"
#include "engine/rect_transform.h"
#include "engine/scene.h"
#include "game/character/character_movement_base.h"
#include "game/character/character_object_base.h"
#include "ui/ui_manager.h"

namespace Played = Engine::Played;
using Kind = Engine::WindowEventKind;

Demonstration::Demonstration(std::vector<std::string> taps, std::string layout)
    : taps(std::move(taps)), layout(std::move(layout)) {
  // The parameters hide the members and have been moved from, so `this->` is needed to reach the
  // values.
  if (this->taps.empty() && !this->layout.empty()) this->taps = {"buttonYes", "buttonStart?"};  // leads to the title
}

bool Demonstration::IsOver() {
  constexpr int settling = 90;
  if (next == taps.size()) {
    // `settled` is 30 only once, so the screen is made once, and then has 60 more calls to settle.
    if (settled == 30 && !layout.empty()) ShowLayout(layout);
    return ++settled > settling;
  }
  if (taps[next][0] == '+') {
    waited += Engine::Clock::Current().DeltaTime();
    // stof takes the leading plus as a sign, so "+5" reads as 5.
    if (waited < std::stof(taps[next])) return false;
    waited = 0;
    return ++next == taps.size() && layout.empty();  // the picture is to show this very moment
  }
  // Cuts at the first mark only: "field=who?" gives the name "field", and "who?" is typed whole.
  auto name = taps[next].substr(0, taps[next].find_first_of("=?!*"));
  char mark = taps[next][name.size()];  // 0 behind a plain name
  bool isVisit = mark == '!', isSeenOnly = isVisit || mark == '?';
  auto* object = isSeenOnly ? Engine::Scenes::Current().FindByName(name) : Played::FindTappable(name);
  // Some objects appear for a single frame while a world is prepared. Besides, a new screen ignores the second half of
  // a double tap.
  seen = object ? seen + 1 : 0;
  if (seen < 20) return false;
  seen = 0;
  // With nothing behind the mark, strtof gives 0, where stof would throw.
  if (isVisit) Visit(*object, std::strtof(taps[next].c_str() + name.size() + 1, nullptr));
  if (!isSeenOnly) {
    auto point = object->Rect()->WorldRect().Center();
    Played::Touch(Kind::TouchDown, point);
    if (mark != '*') Played::Touch(Kind::TouchUp, point);
  }
  if (mark == '=') {
    Played::Type(taps[next].substr(name.size() + 1));
    Played::Press(Kind::KeyDown, Engine::Key::Enter);
  }
  ++next;
  return false;
}

void Demonstration::Visit(const Engine::SceneObject& place, float away) const {
  auto* player = Engine::Scenes::Current().FindByName("Player");
  if (player)
    player->Get<Game::CharacterObjectBase>()->GetMovement()->MoveSimpleByPosition(place.Position() +
                                                                                  place.Forward() * away);
}

Engine::SceneObject& ShowLayout(const std::string& layout) {
  auto& screen = Tavi::UIManager::Make(layout, nullptr);
  screen.Get<Engine::Canvas>()->sortingOrder = 1000;
  return screen;
}
