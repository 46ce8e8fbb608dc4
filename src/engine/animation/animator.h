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
#include "engine/subject.h"

namespace Engine {

// Components beside an animator that clip events call.
class ClipEventHandler {
 public:
  // Says whether it knows the call.
  virtual bool OnClipEvent(const std::string& call, const std::string& with) = 0;
};

// Poses a body each frame right before its clips do: the ground on which they lie, and to which they fade back.
class PoseGround {
 public:
  virtual void PoseBeneathClips(float seconds) = 0;
};

// Moves the named nodes below its object. Every frame writes their whole pose anew, after all updates. Clips fade into
// each other and back into the ground; without one that is how the nodes were before.
class Animator : public Component {
 public:
  FIELDS(Component, speed, clip)

  float speed = 1;
  std::string clip;  // what it plays from the beginning: an asset key
  Ref<PoseGround> ground;

  // Parameters read back what was written. A trigger stays set until a controller has looked at it or it is reset.
  void SetTrigger(NameId name) {
    parameters[name] = 1;
    hasTriggers = true;
  }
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

  void SetController(std::shared_ptr<const AnimatorController> controller);
  const AnimatorController* Controller() const { return controller.get(); }
  // What plays here wherever the controller names the clip; none lets it play nothing.
  void Override(const std::string& clipKey, std::shared_ptr<const AnimationClip> clip);

  void Play(std::string_view state, int layer = 0, float normalizedTime = 0);
  // Without a controller: one clip, on objects that only show one movement.
  void Play(std::shared_ptr<const AnimationClip> clip);
  const std::string& CurrentState(int layer = 0) const;
  std::shared_ptr<const AnimationClip> CurrentClip(int layer = 0) const;
  // Whether it is still on its way from one clip to the next.
  bool IsFading(int layer = 0) const;
  // Counts loops: 2.5 is in the middle of the third.
  float NormalizedTime(int layer = 0) const;
  // The clip that was asked for last is over, or none was. Loops never are.
  bool HasEnded(int layer = 0) const;
  // Once, as soon as that is so, or another clip takes over.
  Observable<Unit> WhenEnded(int layer = 0) const;
  float LayerWeight(int layer) const;
  void SetLayerWeight(int layer, float weight);

  // The frame loop's stage of poses.
  static void UpdateAll();

 private:
  // A part of a node's pose, mixed from the clips of one layer, and how much they cover what lies beneath.
  struct Mix {
    float share = 0;
    Vector3 value;
    Quaternion rotation;
  };
  struct Joint {
    Ref<SceneObject> node;
    Vector3 position, scale;
    Quaternion rotation;
    Mix mixes[3];
  };
  struct Playing {
    const AnimatorController::State* state = nullptr;
    std::shared_ptr<const AnimationClip> clip;
    float time = 0, fade = 0, fadeLength = 0;
    int rounds = 0;
    std::vector<Joint*> joints;  // of the clip's tracks

    float before = 0, step = 0;  // of its time, in this frame

    void Move(const Animator& animator, float seconds, bool isNewest);
    float Share() const;
    bool HasEnded() const;
  };
  struct Layer {
    std::vector<Playing> playing;  // The newest, last, covers the others.
    float weight = 1;
    bool triggered = false, told = true;
  };
  void OnCreate() override;
  void OnPresence(bool present) override;
  void Advance(float seconds);
  void Choose(int layer);
  void UseUpTriggers();
  bool Holds(const AnimatorController::State& state) const;
  std::shared_ptr<const AnimationClip> ClipOf(const std::string& key) const;
  void Enter(int layer, const AnimatorController::State* state, std::shared_ptr<const AnimationClip> clip, float fade);
  void Move(Layer& layer, float seconds);
  void RaiseEvents(const AnimationClip& clip, float from, float to);
  void TellEnds();
  void Pose(float seconds);
  void Blend(Playing& playing);
  void Apply(float weight);
  Joint& JointOf(const std::string& name);
  const Playing* Newest(int layer) const;
  Layer& LayerAt(int index);

  std::shared_ptr<const AnimatorController> controller;
  std::map<std::string, std::shared_ptr<const AnimationClip>> overrides;
  std::map<NameId, float> parameters;
  bool hasTriggers = false;  // that no controller has looked at yet
  std::vector<Layer> layers;
  std::map<std::string, Joint> joints;
  std::vector<Joint*> moved;                  // by clips, in the last frame
  std::vector<std::pair<Joint*, int>> mixed;  // by the layer that is being posed
  Subject<int> ended;                         // the layer
};

}  // namespace Engine
