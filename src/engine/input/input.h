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

// A device whose controls are named "Device/control". Disabled, it is silent, and what is held reads as released; what
// is still held when it is back goes on.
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
  Vector2 start;  // where it came down
};

// What all controls read in this frame.
class Input {
 public:
  static Input& Current();
  Input();

  // None until it is registered, or if the platform has none.
  InputDevice* Device(std::string_view name) const;
  InputDevice& RegisterDevice(const std::string& name);
  void SetAllEnabled(bool value);

  // Buttons and axes use x only.
  Vector2 Value(std::string_view control) const;
  bool IsHeld(std::string_view control) const { return Value(control).Length() >= 0.5f; }
  bool WasPressed(std::string_view control) const;
  // From on-screen controls: counts from the next frame's device stage on.
  void Write(const std::string& control, Vector2 value);

  // In the order in which the fingers went down; ended ones stay for the rest of their frame. The mouse is a finger
  // while its left button is down.
  const std::vector<Touch>& Touches() const { return touches; }
  int TouchCount() const;
  // The finger that came down while no other was; once lifted, it still tells where it was.
  const Touch& PrimaryTouch() const { return primaryTouch; }

  bool WasKeyPressed(Key key) const { return WasPressed(ControlOf(key)); }
  static std::string ControlOf(Key key);

  // The frame loop's part.
  void BeginFrame();
  void Take(const WindowEvent& event, Vector2 screenPoint);
  // Fingers and keys: where they are lifted, nobody tells the game.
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
  std::vector<Touch> touches, silentTouches;
  Touch primaryTouch;
};

}  // namespace Engine
