#pragma once
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/name_id.h"

namespace Engine {

struct AnimationClip;

// States in order: the first whose conditions hold plays.
//
//   [ { "state": "Jump", "when": { "Jump": "set", "Kind": 1 }, "clip": "jump" },
//     { "state": "Ride", "when": { "Riding": true }, "clip": "ride" },
//     { "state": "GetOff", "from": ["Ride"], "when": { "Way": "< 1" }, "clip": "get off", "time": "Way" },
//     { "state": "Walk", "when": { "Speed": "> 0.1" }, "clip": "walk", "speed": "Speed", "fade": 0.15 },
//     { "state": "Wave", "layer": 1, "when": { "Wave": "set" }, "clip": "wave" },
//     { "layer": 1, "weight": 0 } ]
//
// A clip that belongs to its state alone may stand in the place of its key.
//
// "set" asks for a trigger: that state begins at once, whatever plays, and goes on to its clip's end, for ever if the
// clip loops or the state says "stays". "from" names the states that can lead to this one, which may then go on.
// "time" lets a parameter turn the clip from 0, its begin, to 1, its end. A row without a state says how much a layer
// counts at first, which is 1 otherwise.
struct AnimatorController {
  struct Condition {
    NameId parameter;
    enum Kind { Set, Greater, Less, Equal } kind;
    float value;
  };
  struct State {
    std::string name, clip;  // the clip's key, which overrides may replace
    int layer = 0;
    float fade = 0.1f;
    bool stays = false, isTriggered = false;
    NameId speed = 0, time = 0;  // the parameters that the clip follows, if any
    std::vector<std::string> from;
    std::vector<Condition> conditions;

    bool CanFollow(const std::string& state) const;
  };

  std::vector<State> states;
  std::vector<float> layerWeights;
  std::map<std::string, std::shared_ptr<const AnimationClip>> clips;

  static std::shared_ptr<AnimatorController> Parse(std::string_view text, std::string_view name);
};

}  // namespace Engine
