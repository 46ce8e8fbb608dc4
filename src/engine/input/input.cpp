/*
 * Keeps the state of controls and touches from frame to frame. Window events come in through Take,
 * which passes buttons and axes to Set and fingers to TakeTouch, while values from Write wait for
 * the next BeginFrame. BeginFrame clears what lasts for one frame, so it has to run before that
 * frame's events are taken, or their presses would be lost. Control values are recorded even while
 * a device is disabled and are only hidden on reading, but its touches move to a silent list.
 */
#include "engine/input/input.h"

#include <algorithm>

#include "engine/canvas/event_system.h"
#include "engine/class_wide.h"

namespace Engine {

namespace {

std::string_view DeviceOf(std::string_view control) { return control.substr(0, control.find('/')); }
const char* DeviceOf(const Touch& touch) { return touch.id == MousePointer ? "Mouse" : "Touchscreen"; }

}  // namespace

void InputDevice::SetEnabled(bool value) {
  if (enabled == value) return;
  enabled = value;
  // Enabling needs no step here: the values were kept up to date, and the next BeginFrame brings
  // the touches back.
  if (!value) Input::Current().LetGoOfTouches(name);
}

Input& Input::Current() { return ClassWide<Input>(); }

Input::Input() {
  for (auto* name : {"Keyboard", "Mouse", "Touchscreen"}) RegisterDevice(name);
}

InputDevice* Input::Device(std::string_view name) const {
  for (auto& device : devices)
    if (device->Name() == name) return device.get();
  return nullptr;
}

InputDevice& Input::RegisterDevice(const std::string& name) {
  if (auto* known = Device(name)) return *known;
  // Devices are allocated one by one, so references to them survive when the vector grows.
  devices.push_back(std::make_unique<InputDevice>(name));
  return *devices.back();
}

void Input::SetAllEnabled(bool value) {
  for (auto& device : devices) device->SetEnabled(value);
}

bool Input::IsOn(std::string_view control) const {
  auto* device = Device(DeviceOf(control));
  // A device that was never registered counts as disabled.
  return device && device->IsEnabled();
}

const Input::Control* Input::Find(std::string_view control) const {
  auto found = controls.find(control);
  return found != controls.end() && IsOn(control) ? &found->second : nullptr;
}

Vector2 Input::Value(std::string_view control) const {
  auto* found = Find(control);
  return found ? found->value : Vector2();
}

bool Input::WasPressed(std::string_view control) const {
  auto* found = Find(control);
  return found && found->pressed;
}

void Input::Write(const std::string& control, Vector2 value) { written.emplace_back(control, value); }

void Input::Set(const std::string& name, Vector2 value) {
  auto& control = controls[name];
  // Only crossing 0.5 upwards is a press: 0.3 to 0.6 counts, 0.6 to 0.9 doesn't. The flag stays
  // set for the rest of the frame, so a tap that goes down and up within one frame isn't missed.
  // What goes down on a disabled device reads as held after enabling, but not as pressed.
  control.pressed |= IsOn(name) && control.value.Length() < 0.5f && value.Length() >= 0.5f;
  control.value = value;
}

int Input::TouchCount() const {
  return int(std::count_if(touches.begin(), touches.end(), [](auto& touch) { return touch.isInProgress; }));
}

void Input::BeginFrame() {
  for (auto& [name, control] : controls) control.pressed = false;
  // Movement and scrolling have no event that ends them, so they are reset here. Positions and
  // buttons keep their values.
  if (auto mouse = controls.find("Mouse/delta"); mouse != controls.end()) mouse->second.value = {};
  if (auto wheel = controls.find("Mouse/scroll"); wheel != controls.end()) wheel->second.value = {};
  std::erase_if(touches, [](auto& touch) { return !touch.isInProgress; });
  // Comes after the flags are cleared, so that written presses last for this frame.
  for (auto& [control, value] : std::exchange(written, {})) Set(control, value);
  TakeUpTouches();
}

std::string Input::ControlOf(Key key) {
  switch (key) {
    case Key::Space:
      return "Keyboard/space";
    case Key::Escape:
      return "Keyboard/escape";
    case Key::Enter:
      return "Keyboard/enter";
    case Key::Left:
      return "Keyboard/left";
    case Key::Right:
      return "Keyboard/right";
    case Key::Up:
      return "Keyboard/up";
    case Key::Down:
      return "Keyboard/down";
    case Key::Shift:
      return "Keyboard/shift";
    case Key::Control:
      return "Keyboard/control";
    default:
      return int(key) > 32 && int(key) < 127 ? "Keyboard/" + std::string(1, char(key)) : "Keyboard/other";
  }
}

void Input::TakeTouch(const Touch& touch, bool isNew) {
  bool isOn = IsOn(DeviceOf(touch));
  auto& known = isOn ? touches : silentTouches;
  if (isNew) {
    // Counts before the new touch is added, or it would never be the only one.
    if (isOn && TouchCount() == 0) primaryTouch = touch;
    known.push_back(touch);
    return;
  }
  // After a long frame, several taps with the same id may arrive at once. Only the last of them can still go on.
  auto held = std::ranges::find_if(known, [&](auto& each) { return each.id == touch.id && each.isInProgress; });
  // This also drops mouse moves while the left button is up.
  if (held == known.end()) return;
  held->position = touch.position;
  held->isInProgress = touch.isInProgress;
  // The primary touch is a copy and has to be updated as well. Once it has ended, a later finger
  // with the same id no longer moves it.
  if (isOn && primaryTouch.id == touch.id && primaryTouch.isInProgress) primaryTouch = *held;
}

void Input::LetGoOfTouches(const std::string& device) {
  auto isOther = [&](const Touch& touch) { return DeviceOf(touch) != device; };
  auto own = std::stable_partition(touches.begin(), touches.end(), isOther);
  std::vector<Touch> ended(own, touches.end());
  touches.erase(own, touches.end());
  // They keep `isInProgress`, so later moves and lifts still reach them here, and TakeUpTouches
  // can tell which are still down.
  silentTouches.insert(silentTouches.end(), ended.begin(), ended.end());
  if (!isOther(primaryTouch)) primaryTouch.isInProgress = false;
  for (auto& touch : ended) EventSystem::Current().Cancel(touch.id);
}

void Input::LetGoOfAll() {
  for (auto& device : devices) LetGoOfTouches(device->Name());
  // The loop above has just made all touches silent. Without this, the next BeginFrame would take
  // them up again.
  silentTouches.clear();
  for (auto& [name, control] : controls)
    if (DeviceOf(name) == "Keyboard") control = {};
}

void Input::TakeUpTouches() {
  // The list is emptied first, since TakeTouch puts touches back into it if their device is still
  // disabled.
  for (auto& touch : std::exchange(silentTouches, {})) {
    if (!touch.isInProgress) continue;
    TakeTouch(touch, true);
    if (IsOn(DeviceOf(touch))) EventSystem::Current().Resume(touch.id, touch.start, touch.position);
  }
}

void Input::Take(const WindowEvent& event, Vector2 point) {
  bool isDown = event.kind == WindowEventKind::PointerDown || event.kind == WindowEventKind::TouchDown;
  switch (event.kind) {
    case WindowEventKind::KeyDown:
      if (!event.repeated) Set(ControlOf(event.key), {1, 0});
      break;
    case WindowEventKind::KeyUp:
      Set(ControlOf(event.key), {});
      break;
    case WindowEventKind::PointerDown:
    case WindowEventKind::PointerUp:
      Set("Mouse/button" + std::to_string(event.button), {isDown ? 1.f : 0.f, 0});
      if (PointerButton(event.button) == PointerButton::Left) TakeTouch({MousePointer, point, isDown, point}, isDown);
      break;
    case WindowEventKind::PointerMove:
      // Adds up all moves of a frame: from x = 10 to 14 and then to 20 gives 4 + 6 = 10. It needs
      // the old position, so that is replaced afterwards.
      Set("Mouse/delta", Value("Mouse/delta") + point - Value("Mouse/position"));
      Set("Mouse/position", point);
      TakeTouch({MousePointer, point, true, point}, false);
      break;
    case WindowEventKind::Wheel:
      Set("Mouse/scroll", event.position);
      break;
    case WindowEventKind::TouchDown:
    case WindowEventKind::TouchMove:
    case WindowEventKind::TouchUp:
      TakeTouch({int(event.finger), point, event.kind != WindowEventKind::TouchUp, point}, isDown);
      break;
    default:
      break;
  }
}

}  // namespace Engine
