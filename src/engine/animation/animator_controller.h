#pragma once
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/name_id.h"

namespace Engine {

struct AnimationClip;

// The states of an animator, by priority: the first one whose conditions hold plays.
//
//   [ { "state": "Jump", "when": { "Jump": "set", "Kind": 1 }, "clip": "jump" },
//     { "state": "Ride", "when": { "Riding": true }, "clip": "ride" },
//     { "state": "GetOff", "from": ["Ride"], "when": { "Way": "< 1" }, "clip": "get off", "time": "Way" },
//     { "state": "Walk", "when": { "Speed": "> 0.1" }, "clip": "walk", "speed": "Speed", "fade": 0.15 },
//     { "state": "Wave", "layer": 1, "when": { "Wave": "set" }, "clip": "wave" },
//     { "layer": 1, "weight": 0 } ]
//
// "clip" is the key of a clip, or the clip itself if only this state uses it.
//
// "set" waits for a trigger. Such a state begins at once, whatever is playing, and lasts until its clip ends, or for
// ever if the clip loops or the state has "stays". "from" names the only states that can lead to this one, which
// needn't wait until their clips end. States that wait for a trigger ignore "from". "time" names a parameter that sets
// the position in the clip, from 0 at its beginning to 1 at its end. An entry without a state sets a layer's initial
// weight, which is 1 otherwise. Layers have numbers from 0 to 15.
struct AnimatorController {
  struct Condition {
    NameId parameter;
    enum Kind { Set, Greater, Less, Equal } kind;
    float value;
  };
  struct State {
    std::string name, clip;  // the key of its clip, which `Animator::Override` may replace
    int layer = 0;
    float fade = 0.1f;
    bool stays = false, isTriggered = false;
    NameId speed = 0, time = 0;  // the parameters that control the clip, or 0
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
