#include "engine/input/played_events.h"

#include "engine/input_events.h"

namespace Engine::Played {

void Touch(WindowEventKind kind, Vector2 point, int finger) {
  WindowEvent event{kind};
  event.finger = finger;
  event.position = point;
  InputEvents::Current().Post(event);
}

void Press(WindowEventKind kind, Key key) {
  WindowEvent event{kind};
  event.key = key;
  InputEvents::Current().Post(event);
}

void Type(const std::string& text) {
  WindowEvent event{WindowEventKind::Text};
  event.text = text;
  InputEvents::Current().Post(event);
}

}  // namespace Engine::Played
