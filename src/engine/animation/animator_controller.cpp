#include "engine/animation/animator_controller.h"

#include <nlohmann/json.hpp>
#include <stdexcept>

#include "engine/animation/animation_clip.h"

namespace Engine {

using nlohmann::json;

namespace {

AnimatorController::Condition ParseCondition(const std::string& parameter, const json& value) {
  using Condition = AnimatorController::Condition;
  NameId id = IdOf(parameter);
  if (value.is_boolean()) return {id, Condition::Equal, value.get<bool>() ? 1.f : 0.f};
  if (value.is_number()) return {id, Condition::Equal, value.get<float>()};
  auto& text = value.get_ref<const std::string&>();
  if (text == "set") return {id, Condition::Set, 0};
  if (text.size() < 2 || (text[0] != '>' && text[0] != '<'))
    throw std::runtime_error("condition \"" + text + "\" is neither \"set\" nor like \"> 0.1\"");
  return {id, text[0] == '>' ? Condition::Greater : Condition::Less, std::stof(text.substr(1))};
}

}  // namespace

std::shared_ptr<AnimatorController> AnimatorController::Parse(std::string_view text, std::string_view name) try {
  auto controller = std::make_shared<AnimatorController>();
  for (auto& entry : json::parse(text)) {
    std::string stateName = entry.at("state");
    auto& clip = entry.at("clip");
    if (clip.is_object()) controller->clips[stateName] = AnimationClip::Parse(clip.dump(), stateName);
    State state{stateName,
                clip.is_object() ? stateName : clip.get<std::string>(),
                entry.value("layer", 0),
                entry.value("fade", 0.1f),
                0,
                {}};
    if (entry.contains("speed")) state.speed = IdOf(entry["speed"].get_ref<const std::string&>());
    if (entry.contains("when"))
      for (auto& [parameter, value] : entry["when"].items())
        state.conditions.push_back(ParseCondition(parameter, value));
    controller->states.push_back(std::move(state));
  }
  return controller;
} catch (const std::exception& error) {
  throw std::runtime_error(std::string(name) + ": " + error.what());
}

}  // namespace Engine
