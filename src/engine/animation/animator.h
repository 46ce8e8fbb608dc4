#pragma once
#include <cmath>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/animation_clip.h"
#include "engine/animation/animator_controller.h"
#include "engine/component.h"

namespace Engine {

// Components beside an animator that clip events call.
class ClipEventHandler {
 public:
  // Says whether it knows the call.
  virtual bool OnClipEvent(const std::string& call, const std::string& with) = 0;
};

// Moves the named nodes below its object. Every frame writes their whole pose anew, after all updates.
class Animator : public Component {
 public:
  FIELDS(Component, speed)

  float speed = 1;

  // Parameters read back what was written. A trigger stays set until a state has used it up or it is reset.
  void SetTrigger(NameId name) { parameters[name] = 1; }
  void ResetTrigger(NameId name) { parameters[name] = 0; }
  void SetBool(NameId name, bool value) { parameters[name] = value; }
  void SetInteger(NameId name, int value) { parameters[name] = float(value); }
  // What is no number changes nothing: speeds come from other people, too.
  void SetFloat(NameId name, float value) {
    if (std::isfinite(value)) parameters[name] = value;
  }
  bool GetBool(NameId name) const { return GetFloat(name) != 0; }
  int GetInteger(NameId name) const { return int(GetFloat(name)); }
  float GetFloat(NameId name) const;

  // Each animator has its own copy, so that overrides and parameters are its own too.
  void SetController(std::shared_ptr<const AnimatorController> controller);
  const AnimatorController* Controller() const { return controller.get(); }
  // What plays wherever the controller names the clip; none lets it play nothing.
  void Override(const std::string& clipKey, std::shared_ptr<const AnimationClip> clip);

  void Play(std::string_view state, int layer = 0, float normalizedTime = 0);
  // Without a controller: one clip, on objects that only show one movement.
  void Play(std::shared_ptr<const AnimationClip> clip);
  const std::string& CurrentState(int layer = 0) const;
  std::shared_ptr<const AnimationClip> CurrentClip(int layer = 0) const;
  // Counts loops: 2.5 is in the middle of the third.
  float NormalizedTime(int layer = 0) const;
  float LayerWeight(int layer) const;
  void SetLayerWeight(int layer, float weight);

  // The frame loop's stage of poses.
  static void UpdateAll();

 private:
  struct Layer {
    const AnimatorController::State* state = nullptr;
    std::shared_ptr<const AnimationClip> clip;
    float time = 0, fade = 0, fadeLength = 0, weight = 1;
    bool triggered = false;
  };
  void OnPresence(bool present) override;
  void Advance(float seconds);
  void Choose(int layer);
  bool Holds(const AnimatorController::State& state) const;
  void Enter(int layer, const AnimatorController::State& state, float normalizedTime);
  void Move(Layer& layer, float seconds);
  void RaiseEvents(const AnimationClip& clip, float from, float to);
  void Pose(const Layer& layer);
  SceneObject* Node(const std::string& name);
  Layer& LayerAt(int index);

  std::shared_ptr<AnimatorController> controller;
  std::map<NameId, float> parameters;
  std::vector<Layer> layers;
  std::map<std::string, Ref<SceneObject>> nodes;
};

}  // namespace Engine
