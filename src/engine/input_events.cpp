#include "engine/input_events.h"

#include <utility>

#include "engine/application.h"
#include "engine/canvas/event_system.h"
#include "engine/canvas/input_field.h"
#include "engine/class_wide.h"
#include "engine/input/input.h"
#include "engine/scene_object.h"
#include "engine/screen.h"

namespace Engine {

InputEvents& InputEvents::Current() { return ClassWide<InputEvents>(); }

static bool DeviceIsOn(const WindowEvent& event) {
  const char* device = "Keyboard";
  if (event.kind <= WindowEventKind::Wheel)
    device = "Mouse";
  else if (event.kind <= WindowEventKind::TouchMove)
    device = "Touchscreen";
  else if (event.kind > WindowEventKind::Composition)
    return true;
  return Input::Current().Device(device)->IsEnabled();
}

void InputEvents::Dispatch() {
  auto& screen = Screen::Current();
  Input::Current().BeginFrame();
  for (auto& event : std::exchange(waiting, {})) {
    // While the player types, keys go to the text field only.
    bool isTyped = event.kind == WindowEventKind::KeyDown && EventSystem::Current().IsTyping();
    if (!isTyped) Input::Current().Take(event, screen.FromWindow(event.position));
    if (DeviceIsOn(event)) Send(event);
  }
}

void InputEvents::Send(const WindowEvent& event) {
  constexpr float WheelStep = 40;  // pixels that a list moves with each step of the wheel
  auto& events = EventSystem::Current();
  Vector2 point = Screen::Current().FromWindow(event.position);
  switch (event.kind) {
    case WindowEventKind::PointerDown:
      return events.Press(MousePointer, point, PointerButton(event.button));
    case WindowEventKind::PointerUp:
      return events.Release(MousePointer, point);
    case WindowEventKind::PointerMove:
      return events.Move(MousePointer, point);
    case WindowEventKind::Wheel:
      return events.Scroll(events.MousePosition(), event.position * WheelStep);
    case WindowEventKind::TouchDown:
      return events.Press(int(event.finger), point);
    case WindowEventKind::TouchUp:
      return events.Release(int(event.finger), point);
    case WindowEventKind::TouchMove:
      return events.Move(int(event.finger), point);
    case WindowEventKind::Text:
      return events.Type(event.text);
    case WindowEventKind::Composition:
      if (auto* field = events.IsTyping() ? events.Selected()->Get<InputField>() : nullptr) field->Compose(event.text);
      return;
    case WindowEventKind::KeyDown:
      return SendKey(event);
    case WindowEventKind::KeyUp:
      return;
    case WindowEventKind::Resize:
      return Screen::Current().SetDisplaySize(int(event.position.x), int(event.position.y));
    case WindowEventKind::Pause:
      Input::Current().LetGoOfAll();
      return Application::Current().SetPaused(true);
    case WindowEventKind::Resume:
      return Application::Current().SetPaused(false);
    case WindowEventKind::Quit:
      return Application::Current().Quit();
  }
}

void InputEvents::SendKey(const WindowEvent& event) {
  static constexpr std::pair<Key, EditKey> editing[] = {
      {Key::Backspace, EditKey::Backspace}, {Key::Delete, EditKey::Delete}, {Key::Left, EditKey::Left},
      {Key::Right, EditKey::Right},         {Key::Home, EditKey::Home},     {Key::End, EditKey::End}};
  auto& events = EventSystem::Current();
  if (event.key == Key::Enter) return events.Submit();
  if (event.key == Key::Escape && events.IsTyping()) return events.Select(nullptr);
  for (auto& [key, edit] : editing)
    if (event.key == key) events.PressEditKey(edit);
}

}  // namespace Engine
