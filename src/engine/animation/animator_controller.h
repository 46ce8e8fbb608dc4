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
//   [ { "state": "Jump", "when": { "Jump": "set" }, "clip": "jump" },
//     { "state": "Walk", "when": { "Speed": "> 0.1" }, "clip": "walk", "speed": "Speed", "fade": 0.15 },
//     { "state": "Idle", "clip": "idle" } ]
//
// A clip that belongs to its state alone may stand in the place of its key.
//
// "set" asks for a trigger, which is used up; then the state plays to its end unless an earlier one takes over.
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
    NameId speed = 0;  // the parameter that the clip's speed follows, if any
    std::vector<Condition> conditions;
  };

  std::vector<State> states;
  std::map<std::string, std::shared_ptr<const AnimationClip>> clips;

  static std::shared_ptr<AnimatorController> Parse(std::string_view text, std::string_view name);
};

}  // namespace Engine
