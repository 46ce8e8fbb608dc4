#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/maths.h"

namespace Engine {

// Something that the player does, whatever the device. Reads as nothing while its set is disabled.
class InputAction {
 public:
  Vector2 Stick() const;
  float Axis() const { return Stick().x; }
  bool WasPressed() const;
  bool IsHeld() const { return Stick().Length() >= 0.5f; }

 private:
  friend class InputActionSet;
  // One control, or four that make a stick: up, down, left, right.
  std::vector<std::vector<std::string>> bindings;
  const bool* enabled = nullptr;
};

// Actions that are switched together. Not counted: the last call wins.
//
//   { "Move": ["OnScreenDevice/leftStick", ["Keyboard/w", "Keyboard/s", "Keyboard/a", "Keyboard/d"]],
//     "Jump": ["OnScreenDevice/buttonSouth", "Keyboard/space"] }
class InputActionSet {
 public:
  static std::shared_ptr<InputActionSet> Parse(std::string_view text, std::string_view name);

  // Whoever holds the set switches it for all.
  void SetEnabled(bool value) const { enabled = value; }
  // An unknown name throws.
  const InputAction& Find(std::string_view name) const;

 private:
  std::vector<std::pair<std::string, std::unique_ptr<InputAction>>> actions;
  mutable bool enabled = false;
};

}  // namespace Engine
