/*
 * Turns named actions into readings of the controls bound to them. Parse builds a set from JSON,
 * and its actions then ask Input for the current values at each call, so they store no state of
 * their own. A new set starts disabled, and its actions read as unused until SetEnabled(true).
 */
#include "engine/input/input_action.h"

#include <nlohmann/json.hpp>
#include <stdexcept>

#include "engine/input/input.h"

namespace Engine {

using nlohmann::json;

Vector2 InputAction::Stick() const {
  if (!*enabled) return {};
  auto& input = Input::Current();
  Vector2 strongest;
  for (auto& binding : bindings) {
    Vector2 value = input.Value(binding[0]);
    // Opposite directions cancel each other out: with left and right both held, x is 1 - 1 = 0.
    if (binding.size() == 4)
      value = {input.Value(binding[3]).x - input.Value(binding[2]).x,
               input.Value(binding[0]).x - input.Value(binding[1]).x};
    if (value.Length() > strongest.Length()) strongest = value;
  }
  // Two keys at once give (1, 1) with a length of 1.41, which becomes about (0.71, 0.71), so
  // diagonals aren't stronger. Values on x alone may exceed 1.
  return strongest.Length() > 1 && strongest.y != 0 ? strongest.Normalized() : strongest;
}

bool InputAction::WasPressed() const {
  if (!*enabled) return false;
  for (auto& binding : bindings)
    for (auto& control : binding)
      if (Input::Current().WasPressed(control)) return true;
  return false;
}

std::shared_ptr<InputActionSet> InputActionSet::Parse(std::string_view text, std::string_view name) try {
  auto set = std::make_shared<InputActionSet>();
  auto root = json::parse(text);
  for (auto& [actionName, bindings] : root.items()) {
    auto action = std::make_unique<InputAction>();
    for (auto& binding : bindings)
      action->bindings.push_back(binding.is_array() ? binding.get<std::vector<std::string>>()
                                                    : std::vector{binding.get<std::string>()});
    // Points into the set, so an action must not be used after its set is gone.
    action->enabled = &set->enabled;
    set->actions.emplace_back(actionName, std::move(action));
  }
  return set;
} catch (const json::exception& error) {
  throw std::runtime_error(std::string(name) + ": " + error.what());
}

const InputAction& InputActionSet::Find(std::string_view name) const {
  for (auto& [actionName, action] : actions)
    if (actionName == name) return *action;
  throw std::out_of_range("there is no input action " + std::string(name));
}

}  // namespace Engine
