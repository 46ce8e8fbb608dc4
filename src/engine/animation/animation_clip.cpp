/*
 * Turns JSON text into clips, and computes the value of a track at a given time. Parse hands each
 * list of keys to ParseTrack, which has Smooth work out the speeds once. At then only reads keys
 * and speeds, so a finished clip can be shared as const.
 */
#include "engine/animation/animation_clip.h"

#include <nlohmann/json.hpp>
#include <stdexcept>

namespace Engine {

using nlohmann::json;

namespace {

AnimationClip::Track ParseTrack(const std::string& node, const std::string& kind, const json& keys) {
  AnimationClip::Track track{AnimationClip::Track::Position, node, {}};
  if (kind == "rotation")
    track.kind = AnimationClip::Track::Rotation;
  else if (kind == "scale")
    track.kind = AnimationClip::Track::Scale;
  else if (kind != "position")
    throw std::runtime_error(node + " has keys for \"" + kind + "\"");
  for (auto& key : keys) track.keys.push_back({key.at(0), {key.at(1), key.at(2), key.at(3)}, {}});
  track.Smooth();
  return track;
}

}  // namespace

std::shared_ptr<const AnimationClip> AnimationClip::Parse(std::string_view text, std::string name) try {
  auto file = json::parse(text);
  auto clip = std::make_shared<AnimationClip>();
  clip->name = std::move(name);
  clip->length = file.at("length");
  clip->loop = file.value("loop", false);
  if (file.contains("nodes"))
    for (auto& [node, kinds] : file["nodes"].items())
      for (auto& [kind, keys] : kinds.items()) clip->tracks.push_back(ParseTrack(node, kind, keys));
  if (file.contains("events"))
    for (auto& event : file["events"])
      clip->events.push_back({event.at("time"), event.at("call"), event.value("with", "")});
  return clip;
} catch (const json::exception& error) {
  throw std::runtime_error(name + ": " + error.what());
}

Vector3 AnimationClip::Track::At(float time) const {
  if (keys.empty()) return {};
  // Finds the first key later than `time`, which relies on keys in ascending order. Below, a.time
  // <= time < b.time holds, so `length` is not zero.
  std::size_t next = 0;
  while (next < keys.size() && keys[next].time <= time) ++next;
  if (next == 0) return keys.front().value;
  if (next == keys.size()) return keys.back().value;
  auto &a = keys[next - 1], &b = keys[next];
  float length = b.time - a.time, t = (time - a.time) / length;
  // A cubic Hermite curve. At t = 0.5 it takes half of each value, plus an eighth of `length`
  // times the difference of the speeds.
  return Lerp(a.value, b.value, t * t * (3 - 2 * t)) +
         (a.speed * ((1 - t) * (1 - t) * t) - b.speed * ((1 - t) * t * t)) * length;
}

void AnimationClip::Track::Smooth() {
  if (keys.size() < 3) return;
  auto speedOf = [&](std::size_t from) {
    float length = keys[from + 1].time - keys[from].time;
    return length > 0 ? (keys[from + 1].value - keys[from].value) / length : Vector3();
  };
  // The harmonic mean leans to the slower side: 2 and 6 give 3. Slopes of opposite sign, or a
  // zero, give 0, so the curve does not overshoot where it turns.
  auto between = [](float a, float b) { return a * b > 0 ? 2 * a * b / (a + b) : 0; };
  auto join = [&](Key& key, const Vector3& a, const Vector3& b) {
    key.speed = {between(a.x, b.x), between(a.y, b.y), between(a.z, b.z)};
  };
  for (std::size_t i = 1; i + 1 < keys.size(); ++i) join(keys[i], speedOf(i - 1), speedOf(i));
  // A track that ends as it began can loop without a rest.
  if (keys.front().value != keys.back().value) return;
  // The last stretch and the first are neighbours across the seam, so both ends get the same
  // speed.
  join(keys.front(), speedOf(keys.size() - 2), speedOf(0));
  keys.back().speed = keys.front().speed;
}

}  // namespace Engine
