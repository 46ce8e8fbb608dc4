#pragma once
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/maths.h"
#include "engine/render/window.h"

namespace Engine {

// A device whose controls are named "Device/control". While it is disabled, all of them read as released. Those that
// are still held when it is enabled again read as held again.
class InputDevice {
 public:
  explicit InputDevice(std::string name) : name(std::move(name)) {}
  const std::string& Name() const { return name; }
  bool IsEnabled() const { return enabled; }
  void SetEnabled(bool value);

 private:
  std::string name;
  bool enabled = true;
};

struct Touch {
  int id = 0;
  Vector2 position;
  bool isInProgress = false;
  Vector2 start;  // where the finger went down
};

// The state of all controls in this frame.
class Input {
 public:
  static Input& Current();
  Input();

  // Null if no device of this name has been registered yet.
  InputDevice* Device(std::string_view name) const;
  InputDevice& RegisterDevice(const std::string& name);
  void SetAllEnabled(bool value);

  // Buttons and axes use x only.
  Vector2 Value(std::string_view control) const;
  bool IsHeld(std::string_view control) const { return Value(control).Length() >= 0.5f; }
  bool WasPressed(std::string_view control) const;
  // For on-screen controls: sets a control from the beginning of the next frame on.
  void Write(const std::string& control, Vector2 value);

  // In the order in which the fingers went down. Touches that have ended are listed until the next frame. The mouse
  // counts as a finger while its left button is down.
  const std::vector<Touch>& Touches() const { return touches; }
  int TouchCount() const;
  // The last finger that went down while there was no other. It keeps its position after it is lifted.
  const Touch& PrimaryTouch() const { return primaryTouch; }

  bool WasKeyPressed(Key key) const { return WasPressed(ControlOf(key)); }
  static std::string ControlOf(Key key);

  // Called by the frame loop.
  void BeginFrame();
  void Take(const WindowEvent& event, Vector2 screenPoint);
  // Releases all fingers and keys. Called when the app is paused, since it doesn't notice if they are lifted meanwhile.
  void LetGoOfAll();

 private:
  friend class InputDevice;
  struct Control {
    Vector2 value;
    bool pressed = false;
  };
  const Control* Find(std::string_view control) const;
  bool IsOn(std::string_view control) const;
  void Set(const std::string& control, Vector2 value);
  void TakeTouch(const Touch& touch, bool isNew);
  void LetGoOfTouches(const std::string& device);
  void TakeUpTouches();

  std::vector<std::unique_ptr<InputDevice>> devices;
  std::map<std::string, Control, std::less<>> controls;
  std::vector<std::pair<std::string, Vector2>> written;
  std::vector<Touch> touches, silentTouches;  // silent ones are those of disabled devices
  Touch primaryTouch;
};

}  // namespace Engine
