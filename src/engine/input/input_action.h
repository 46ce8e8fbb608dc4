#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/maths.h"

namespace Engine {

// Something that the player does, on whatever device. While its set is disabled, it reads as not used.
class InputAction {
 public:
  Vector2 Stick() const;
  float Axis() const { return Stick().x; }
  bool WasPressed() const;
  bool IsHeld() const { return Stick().Length() >= 0.5f; }

 private:
  friend class InputActionSet;
  // Each binding is a single control, or four that form a stick: up, down, left, right.
  std::vector<std::vector<std::string>> bindings;
  const bool* enabled = nullptr;
};

// Actions that are enabled and disabled together. Calls aren't counted: the last one wins.
//
//   { "Move": ["OnScreenDevice/leftStick", ["Keyboard/w", "Keyboard/s", "Keyboard/a", "Keyboard/d"]],
//     "Jump": ["OnScreenDevice/buttonSouth", "Keyboard/space"] }
class InputActionSet {
 public:
  static std::shared_ptr<InputActionSet> Parse(std::string_view text, std::string_view name);

  // Affects all code that has loaded the same file, since the set is shared.
  void SetEnabled(bool value) const { enabled = value; }
  // Throws if there is no action of this name.
  const InputAction& Find(std::string_view name) const;

 private:
  std::vector<std::pair<std::string, std::unique_ptr<InputAction>>> actions;
  mutable bool enabled = false;
};

}  // namespace Engine
