/*
 * Turns the JSON text of an animator into states, layer weights and clips. `Parse` walks the
 * entries once: one with "state" goes through `ParseState`, which hands each item of "when" to
 * `ParseCondition`, and any other entry must set the weight of a layer. Errors thrown on the way
 * leave `Parse` as one std::runtime_error that begins with the given name.
 */
#include "engine/animation/animator_controller.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "engine/animation/animation_clip.h"

namespace Engine {

using nlohmann::json;

namespace {

// The JSON type of the value picks the kind of condition. Booleans become 1 or 0, so that they
// compare as floats like everything else.
AnimatorController::Condition ParseCondition(const std::string& parameter, const json& value) {
  using Condition = AnimatorController::Condition;
  NameId id = IdOf(parameter);
  if (value.is_boolean()) return {id, Condition::Equal, value.get<bool>() ? 1.f : 0.f};
  if (value.is_number()) return {id, Condition::Equal, value.get<float>()};
  // Throws for null, arrays and objects, which makes the whole parse fail.
  auto& text = value.get_ref<const std::string&>();
  if (text == "set") return {id, Condition::Set, 0};
  if (text.size() < 2 || (text[0] != '>' && text[0] != '<'))
    throw std::runtime_error("condition \"" + text + "\" is neither \"set\" nor like \"> 0.1\"");
  // "> 0.1" gives Greater and 0.1, since std::stof skips the space. It throws if no number follows
  // the sign.
  return {id, text[0] == '>' ? Condition::Greater : Condition::Less, std::stof(text.substr(1))};
}

// An animator has a list of all layers up to the highest one.
int ParseLayer(double layer) {
  // The range is checked before the cast, which is undefined for doubles that don't fit an int. A
  // fraction is cut off, so 1.5 means layer 1.
  if (layer >= 0 && layer <= 15) return int(layer);
  throw std::runtime_error("a layer is a number from 0 to 15");
}

AnimatorController::State ParseState(const json& entry) {
  AnimatorController::State state;
  auto parameter = [&](const char* key) {
    return entry.contains(key) ? IdOf(entry[key].get_ref<const std::string&>()) : NameId(0);
  };
  state.name = entry.at("state");
  auto clip = entry.value("clip", json(""));
  // A clip written in place has no key of its own, so it gets the state's name. `Parse` stores it
  // under the same key.
  state.clip = clip.is_string() ? clip.get<std::string>() : state.name;
  state.layer = ParseLayer(entry.value("layer", 0.0));
  state.fade = entry.value("fade", state.fade);
  state.stays = entry.value("stays", false);
  state.speed = parameter("speed");
  state.time = parameter("time");
  if (entry.contains("from")) state.from = entry["from"].get<std::vector<std::string>>();
  if (entry.contains("when"))
    for (auto& [name, value] : entry["when"].items()) state.conditions.push_back(ParseCondition(name, value));
  for (auto& condition : state.conditions) state.isTriggered |= condition.kind == condition.Set;
  return state;
}

}  // namespace

std::shared_ptr<AnimatorController> AnimatorController::Parse(std::string_view text, std::string_view name) try {
  auto controller = std::make_shared<AnimatorController>();
  for (auto& entry : json::parse(text)) {
    if (entry.contains("state")) {
      auto& state = controller->states.emplace_back(ParseState(entry));
      // `state` refers into the vector, so it may only be used until the next entry is added.
      if (entry.contains("clip") && entry["clip"].is_object())
        controller->clips[state.clip] = AnimationClip::Parse(entry["clip"].dump(), state.name);
      continue;
    }
    auto layer = std::size_t(ParseLayer(entry.at("layer")));
    auto& weights = controller->layerWeights;
    // Layers that are skipped get weight 1. If the first such entry is for layer 3, the list grows
    // to four weights, and only the last one is then replaced.
    if (weights.size() <= layer) weights.resize(layer + 1, 1);
    weights[layer] = entry.at("weight");
  }
  return controller;
} catch (const std::exception& error) {
  throw std::runtime_error(std::string(name) + ": " + error.what());
}

// A state can always follow itself. With "from" as ["Ride"], "GetOff" can follow "Ride" and
// "GetOff", but not "Walk".
bool AnimatorController::State::CanFollow(const std::string& state) const {
  return from.empty() || state == name || std::find(from.begin(), from.end(), state) != from.end();
}

}  // namespace Engine
