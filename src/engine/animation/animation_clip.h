#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/maths.h"

namespace Engine {

// Key frames for named nodes, and events that call the components beside the animator.
//
//   { "length": 0.8, "loop": true,
//     "events": [ { "time": 0.2, "call": "sfx", "with": "step.wav" } ],
//     "nodes": { "leg_L": { "rotation": [[0, 30, 0, 0], [0.4, -30, 0, 0], [0.8, 30, 0, 0]] } } }
//
// A key consists of its time and three numbers: a local position, a rotation in degrees, or a scale.
struct AnimationClip {
  struct Key {
    float time;
    Vector3 value, speed;
  };
  struct Track {
    enum Kind { Position, Rotation, Scale } kind;
    std::string node;
    std::vector<Key> keys;

    Vector3 At(float time) const;
    // Computes the speed at each key, so that values pass smoothly through the keys, and only come to rest where they
    // turn back.
    void Smooth();
  };
  struct Event {
    float time;
    std::string call, with;
  };

  std::string name;
  float length = 0;
  bool loop = false;
  std::vector<Track> tracks;
  std::vector<Event> events;

  // Throws on malformed text.
  static std::shared_ptr<const AnimationClip> Parse(std::string_view text, std::string name);
};

}  // namespace Engine
