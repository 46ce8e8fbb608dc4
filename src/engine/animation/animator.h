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

// Implemented by components beside an animator. The events of clips call them.
class ClipEventHandler {
 public:
  // Returns whether it knows the call.
  virtual bool OnClipEvent(const std::string& call, const std::string& with) = 0;
};

// Poses a body in each frame before clips are applied on top. Clips fade back into this pose.
class PoseGround {
 public:
  virtual void PoseBeneathClips(float seconds) = 0;
};

// Plays clips, which move the named nodes below its object. The whole pose is computed in each frame, after all
// updates. Clips fade into each other, and back into the pose of `ground`, or that of the nodes before any clip.
class Animator : public Component {
 public:
  FIELDS(Component, speed, clip)

  float speed = 1;
  std::string clip;  // the asset key of a clip to play from the start
  Ref<PoseGround> ground;

  // A trigger stays set until a controller has checked it, or until it is reset.
  void SetTrigger(NameId name) {
    parameters[name] = 1;
    hasTriggers = true;
  }
  void ResetTrigger(NameId name) { parameters[name] = 0; }
  void SetBool(NameId name, bool value) { parameters[name] = value; }
  void SetInteger(NameId name, int value) { parameters[name] = float(value); }
  // Ignores NaN and infinity, since speeds also come from other clients.
  void SetFloat(NameId name, float value) {
    if (std::isfinite(value)) parameters[name] = value;
  }
  bool GetBool(NameId name) const { return GetFloat(name) != 0; }
  int GetInteger(NameId name) const { return int(GetFloat(name)); }
  float GetFloat(NameId name) const;

  void SetController(std::shared_ptr<const AnimatorController> controller);
  const AnimatorController* Controller() const { return controller.get(); }
  // Replaces a clip of the controller in this animator only. If `clip` is null, nothing plays instead.
  void Override(const std::string& clipKey, std::shared_ptr<const AnimationClip> clip);

  void Play(std::string_view state, int layer = 0, float normalizedTime = 0);
  // Plays a clip without a controller, for objects that only have one movement.
  void Play(std::shared_ptr<const AnimationClip> clip);
  const std::string& CurrentState(int layer = 0) const;
  std::shared_ptr<const AnimationClip> CurrentClip(int layer = 0) const;
  // Whether the layer is still fading from one clip to the next.
  bool IsFading(int layer = 0) const;
  // Counts loops: 2.5 is in the middle of the third.
  float NormalizedTime(int layer = 0) const;
  // Whether the newest clip is over, or there is none. Loops never end.
  bool HasEnded(int layer = 0) const;
  // Fires once, as soon as the newest clip is over or another one takes its place.
  Observable<Unit> WhenEnded(int layer = 0) const;
  float LayerWeight(int layer) const;
  void SetLayerWeight(int layer, float weight);

  // Poses all animators. Called by the frame loop.
  static void UpdateAll();

 private:
  // The position, rotation or scale of a node, mixed from the clips of one layer. `share` is how much it covers the
  // pose beneath.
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
    std::vector<Joint*> joints;  // one per track of the clip

    float before = 0, step = 0;  // the time before this frame, and how far the frame moves it

    void Move(const Animator& animator, float seconds, bool isNewest);
    float Share() const;
    bool HasEnded() const;
  };
  struct Layer {
    std::vector<Playing> playing;  // the last one is the newest, and covers the others
    float weight = 1;
    bool triggered = false, told = true;  // `told`: whether `ended` has fired for the newest clip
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
  bool hasTriggers = false;  // whether any were set that no controller has checked yet
  std::vector<Layer> layers;
  std::map<std::string, Joint> joints;
  std::vector<Joint*> moved;                  // by clips in the last frame
  std::vector<std::pair<Joint*, int>> mixed;  // by the clips of one layer, with the kind of track
  Subject<int> ended;                         // fires with the number of the layer
};

}  // namespace Engine
