/*
 * Chooses, times and mixes clips, and writes the result to the nodes of a scene object. Each layer
 * keeps a stack of playing clips, the newest last; Enter pushes onto it, and Move drops what is
 * fully covered. Once per frame UpdateAll has each present animator choose states by its
 * parameters, move its clips and raise their events, pose the nodes, and then report ended clips.
 * Handlers and subscribers run in the midst of this and may start clips or add layers, so
 * references into `layers` must not be kept across such calls.
 */
#include "engine/animation/animator.h"

#include <algorithm>

#include "engine/assets/assets.h"
#include "engine/class_wide.h"
#include "engine/clock.h"
#include "engine/log.h"
#include "engine/scene_object.h"

namespace Engine {

namespace {
struct Present {
  std::vector<Animator*> animators;
};
}  // namespace

void Animator::OnCreate() {
  if (clip.empty()) return;
  Assets::Load<AnimationClip>(clip)
      .Subscribe([this](const std::shared_ptr<const AnimationClip>& loaded) { Play(loaded); })
      .AddTo(this);
}

void Animator::OnPresence(bool present) {
  auto& animators = ClassWide<Present>().animators;
  if (present)
    animators.push_back(this);
  else
    std::erase(animators, this);
}

void Animator::UpdateAll() {
  float seconds = Clock::Current().DeltaTime();
  // Loops over a copy, since handlers called from Advance may make animators appear or vanish,
  // which changes the list. An exception costs only the animator that threw it the rest of its
  // frame.
  for (auto* animator : std::vector(ClassWide<Present>().animators)) try {
      if (animator->IsPresent()) animator->Advance(seconds * animator->speed);
    } catch (const std::exception& error) {
      Log::Exception(error);
    }
}

float Animator::GetFloat(NameId name) const {
  // A parameter that was never set reads as 0, so conditions on it can be checked without
  // declaring it.
  auto found = parameters.find(name);
  return found == parameters.end() ? 0 : found->second;
}

Animator::Layer& Animator::LayerAt(int index) {
  // Growing moves the layers, which invalidates references to them.
  if (index >= int(layers.size())) layers.resize(index + 1);
  return layers[index];
}

const Animator::Playing* Animator::Newest(int layer) const {
  return layer < int(layers.size()) && !layers[layer].playing.empty() ? &layers[layer].playing.back() : nullptr;
}

void Animator::SetController(std::shared_ptr<const AnimatorController> newController) {
  // Clips that are still playing fade into those that the new controller chooses.
  for (auto& layer : layers)
    for (auto& playing : layer.playing) playing.state = nullptr;
  // The old controller may be destroyed here. The playing clips pointed to its states, so those
  // pointers had to be cleared first.
  controller = std::move(newController);
  overrides.clear();
  if (!controller) return layers.clear();
  // Choose only runs for layers that exist, so each layer named by a state has to be made
  // beforehand.
  for (auto& state : controller->states) LayerAt(state.layer);
  for (int i = 0; i < int(controller->layerWeights.size()); ++i) LayerAt(i).weight = controller->layerWeights[i];
  for (int i = 0; i < int(layers.size()); ++i) Choose(i);
}

void Animator::Override(const std::string& clipKey, std::shared_ptr<const AnimationClip> clip) {
  overrides[clipKey] = clip;
  for (int i = 0; i < int(layers.size()); ++i) {
    auto* newest = Newest(i);
    // Enters the same state again, so the new clip starts at its beginning and fades in over the
    // old one.
    if (newest && newest->state && newest->state->clip == clipKey) Enter(i, newest->state, clip, newest->state->fade);
  }
}

std::shared_ptr<const AnimationClip> Animator::ClipOf(const std::string& key) const {
  // An override with a null clip is found as well, and hides the clip of the controller.
  if (auto found = overrides.find(key); found != overrides.end()) return found->second;
  auto found = controller->clips.find(key);
  return found == controller->clips.end() ? nullptr : found->second;
}

// ---------- choosing what plays ----------

bool Animator::Holds(const AnimatorController::State& state) const {
  // All conditions must hold. A state without any always holds, and so can serve as a fallback.
  for (auto& condition : state.conditions) {
    float value = GetFloat(condition.parameter);
    bool holds = condition.kind == condition.Set       ? value != 0
                 : condition.kind == condition.Greater ? value > condition.value
                 : condition.kind == condition.Less    ? value < condition.value
                                                       : value == condition.value;
    if (!holds) return false;
  }
  return true;
}

// The first state that fits wins, so the order of states in the controller matters. Triggered
// states come first, then a triggered clip that still goes on, then the ordinary states.
void Animator::Choose(int index) {
  auto enter = [&](const AnimatorController::State* state) {
    // Without a state, an empty entry fades in, which lets the pose beneath come back.
    Enter(index, state, state ? ClipOf(state->clip) : nullptr, state ? state->fade : 0.1f);
  };
  for (auto& state : controller->states)
    if (hasTriggers && state.layer == index && state.isTriggered && Holds(state)) {
      enter(&state);
      layers[index].triggered = true;
      return;
    }
  auto* newest = Newest(index);
  auto* current = newest ? newest->state : nullptr;
  // What a trigger or Play has started holds the layer until its clip ends, or longer if the state
  // `stays`. Meanwhile only states with a `from` can take over.
  bool goesOn = layers[index].triggered && newest && (!newest->HasEnded() || (current && current->stays));
  for (auto& state : controller->states) {
    if (state.layer != index || state.isTriggered || (goesOn && state.from.empty())) continue;
    if (!state.CanFollow(CurrentState(index)) || !Holds(state)) continue;
    // The current state is not entered again, as that would restart its clip in each frame.
    if (&state != current) enter(&state);
    layers[index].triggered = false;
    return;
  }
  if (goesOn) return;
  // If the newest entry has no state already, it is left alone, so the fade out is not begun anew
  // each frame.
  if (current || !newest) enter(nullptr);
  layers[index].triggered = false;
}

// Runs after all layers have chosen, so that one trigger can start states in several of them. It
// clears the parameter of every Set condition, whether or not its state was entered.
void Animator::UseUpTriggers() {
  if (!std::exchange(hasTriggers, false)) return;
  for (auto& state : controller->states)
    for (auto& condition : state.conditions)
      if (condition.kind == condition.Set) ResetTrigger(condition.parameter);
}

void Animator::Enter(int index, const AnimatorController::State* state, std::shared_ptr<const AnimationClip> clip,
                     float fade) {
  auto& layer = LayerAt(index);
  Playing next;
  next.state = state;
  next.clip = std::move(clip);
  // The first clip of a layer has nothing to fade from, and covers the pose at once.
  if (!layer.playing.empty()) next.fade = next.fadeLength = fade;
  // Keeps one pointer per track, in the order of the tracks, as Blend pairs them by index. The
  // pointers stay valid because a std::map does not move its elements.
  if (next.clip)
    for (auto& track : next.clip->tracks) next.joints.push_back(&JointOf(track.node));
  layer.playing.push_back(std::move(next));
  // If the end of the previous clip has not been told yet, this clip cuts it off, and that counts
  // as its end. A new layer starts as told, so its first clip reports nothing.
  bool isReplaced = !std::exchange(layer.told, false);
  if (isReplaced) ended.OnNext(index);
}

void Animator::Play(std::string_view name, int index, float normalizedTime) {
  if (!controller) return;
  for (auto& state : controller->states)
    if (state.name == name && state.layer == index) {
      auto clip = ClipOf(state.clip);
      Enter(index, &state, clip, state.fade);
      // 0.5 of a clip of 0.8 seconds starts it at 0.4.
      if (clip) layers[index].playing.back().time = normalizedTime * clip->length;
      layers[index].triggered = true;
      return;
    }
  Log::Warning(Object().Name() + " has no animator state " + std::string(name));
}

void Animator::Play(std::shared_ptr<const AnimationClip> clip) { Enter(0, nullptr, std::move(clip), 0); }

// ---------- time ----------

void Animator::Advance(float seconds) {
  if (controller) {
    for (int i = 0; i < int(layers.size()); ++i) Choose(i);
    UseUpTriggers();
  }
  // Loops by index, since events may add layers.
  for (int i = 0; i < int(layers.size()); ++i) Move(layers[i], seconds);
  // Poses before telling the ends, so that subscribers find the nodes in the pose of this frame.
  Pose(seconds);
  TellEnds();
}

void Animator::Move(Layer& layer, float seconds) {
  if (layer.playing.empty()) return;
  auto& newest = layer.playing.back();
  // Only the newest clip fades in. The others keep the share that they have reached.
  newest.fade = std::max(0.f, newest.fade - seconds);
  constexpr int most = 16;
  // Once the newest has faded in, it hides all others, and they go. During a fade the 16 newest
  // stay: of 20, the oldest 4 are dropped.
  int covered = newest.fade > 0 ? std::max(0, int(layer.playing.size()) - most) : int(layer.playing.size()) - 1;
  layer.playing.erase(layer.playing.begin(), layer.playing.begin() + covered);
  for (auto& playing : layer.playing) playing.Move(*this, seconds, &playing == &layer.playing.back());
  auto& now = layer.playing.back();
  // Holds its own pointer to the clip, and touches the layer no more afterwards, since a handler
  // may start another clip and so move the entries.
  if (auto clip = now.clip) RaiseEvents(*clip, now.before, now.before + now.step);
}

void Animator::Playing::Move(const Animator& animator, float seconds, bool isNewest) {
  if (!clip) return;
  before = time;
  if (state && state->time) {
    // Only the newest clip follows the parameter. Those that it covers stay where they are.
    if (isNewest) time = animator.GetFloat(state->time) * clip->length;
    step = time - before;
    return;
  }
  step = state && state->speed ? seconds * animator.GetFloat(state->speed) : seconds;
  // A clip plays at most one loop per frame, however high the speed is that another client sends.
  if (clip->loop) step = std::clamp(step, -clip->length, clip->length);
  time += step;
  if (!clip->loop || clip->length <= 0) return;
  // floor also serves clips that run backwards: at -0.2 of 0.8 seconds it gives -1, so a round is
  // taken off and the time becomes 0.6.
  int passed = int(std::floor(time / clip->length));
  rounds += passed;
  time -= float(passed) * clip->length;
}

void Animator::RaiseEvents(const AnimationClip& clip, float from, float to) {
  // A looping clip is also searched one round ahead, for events behind the seam. With a length of
  // 0.8, a frame from 0.7 to 1.05 raises an event at 0.2, since that recurs at 1.0.
  for (int round = 0; round <= int(clip.loop); ++round)
    for (auto& event : clip.events) {
      float at = event.time + float(round) * clip.length;
      // The start belongs to the frame and the end to the next one, so an event on the border is
      // not raised twice.
      if (at < from || at >= to) continue;
      bool known = false;
      // |= does not stop at the first handler that knows the call, so all of them receive it.
      for (auto* handler : Object().GetAll<ClipEventHandler>()) known |= handler->OnClipEvent(event.call, event.with);
      if (!known) Log::Warning(clip.name + " calls " + event.call + ", which nobody on " + Object().Name() + " knows");
    }
}

// ---------- the pose ----------

float Animator::Playing::Share() const {
  // Also keeps the division below from a `fadeLength` of 0.
  if (fade <= 0) return 1;
  float share = 1 - fade / fadeLength;
  return share * share * (3 - 2 * share);
}

Animator::Joint& Animator::JointOf(const std::string& name) {
  auto& joint = joints[name];
  // A node that is missing or gone is searched for again. Its own pose is read when it is found,
  // and Pose later returns it to that.
  if (joint.node) return joint;
  joint.node = Object().Find(name);
  if (auto* node = joint.node.Get()) {
    joint.position = node->LocalPosition();
    joint.scale = node->LocalScale();
    joint.rotation = node->LocalRotation();
  }
  return joint;
}

void Animator::Pose(float seconds) {
  // Apply mixes into whatever the nodes hold, so last frame's clips must be undone first, or
  // partial weights would add up from frame to frame.
  for (auto* joint : moved) {
    if (!joint->node) continue;
    joint->node->SetLocalPosition(joint->position);
    joint->node->SetLocalRotation(joint->rotation);
    joint->node->SetLocalScale(joint->scale);
  }
  moved.clear();
  if (ground) ground->PoseBeneathClips(seconds);
  for (auto& layer : layers) {
    if (layer.weight <= 0) continue;
    for (auto& playing : layer.playing) Blend(playing);
    Apply(layer.weight);
  }
}

// Mixes a clip into its layer. It covers the nodes that it moves, and uncovers the pose beneath at all others.
void Animator::Blend(Playing& playing) {
  float share = playing.Share();
  if (share <= 0) return;
  // With a share of 0.25, an older clip at 1 falls to 0.75. Nodes that the new clip moves too get
  // back to 1 below; at the others a quarter of the pose beneath shows.
  for (auto& [joint, kind] : mixed) joint->mixes[kind].share *= 1 - share;
  if (!playing.clip) return;
  // The time of a clip that does not loop runs on past its end, where its last pose is held.
  float time = std::min(playing.time, playing.clip->length);
  for (std::size_t i = 0; i < playing.joints.size(); ++i) {
    auto& track = playing.clip->tracks[i];
    if (!playing.joints[i]->node) JointOf(track.node);
    auto& mix = playing.joints[i]->mixes[track.kind];
    if (mix.share <= 0) mixed.push_back({playing.joints[i], track.kind});
    mix.share += share;
    // The new clip's part of all that is mixed so far. It is 1 if nothing was, and then the value
    // left from an earlier mix is replaced, not blended.
    float ofNew = share / mix.share;
    Vector3 value = track.At(time);
    if (track.kind == track.Rotation)
      mix.rotation =
          ofNew >= 1 ? Quaternion::FromEuler(value) : Slerp(mix.rotation, Quaternion::FromEuler(value), ofNew);
    else
      mix.value = ofNew >= 1 ? value : Lerp(mix.value, value, ofNew);
  }
}

void Animator::Apply(float weight) {
  for (auto& [joint, kind] : mixed) {
    auto& mix = joint->mixes[kind];
    // Resets the share for the next layer. Should a mix be listed twice, the second entry finds 0
    // and is skipped.
    float share = std::exchange(mix.share, 0.f) * weight;
    auto* node = joint->node.Get();
    if (!node || share <= 0) continue;
    if (kind == AnimationClip::Track::Position)
      node->SetLocalPosition(Lerp(node->LocalPosition(), mix.value, share));
    else if (kind == AnimationClip::Track::Scale)
      node->SetLocalScale(Lerp(node->LocalScale(), mix.value, share));
    else
      node->SetLocalRotation(Slerp(node->LocalRotation(), mix.rotation, share));
    if (moved.empty() || moved.back() != joint) moved.push_back(joint);
  }
  mixed.clear();
}

// ---------- queries ----------

const std::string& Animator::CurrentState(int layer) const {
  static const std::string none;
  auto* newest = Newest(layer);
  return newest && newest->state ? newest->state->name : none;
}

std::shared_ptr<const AnimationClip> Animator::CurrentClip(int layer) const {
  auto* newest = Newest(layer);
  return newest ? newest->clip : nullptr;
}

bool Animator::IsFading(int layer) const {
  auto* newest = Newest(layer);
  return newest && newest->fade > 0;
}

float Animator::NormalizedTime(int layer) const {
  auto* newest = Newest(layer);
  if (!newest || !newest->clip || newest->clip->length <= 0) return 0;
  // Is not capped for clips that do not loop: 1.2 seconds into a clip of 0.8 gives 1.5.
  return float(newest->rounds) + newest->time / newest->clip->length;
}

// An entry without a clip counts as over, so waiting for it does not block.
bool Animator::Playing::HasEnded() const { return !clip || (!clip->loop && time >= clip->length); }

bool Animator::HasEnded(int layer) const {
  auto* newest = Newest(layer);
  return !newest || newest->HasEnded();
}

Observable<Unit> Animator::WhenEnded(int layer) const {
  // Defer checks at the time of subscription, not when WhenEnded is called. If the layer is
  // already at its end, the subscriber is answered at once.
  return Observable<Unit>::Defer([this, layer] {
    if (HasEnded(layer)) return Observable<Unit>::Return({});
    return ended.AsObservable().Filter([layer](int which) { return which == layer; }).AsUnit().First();
  });
}

void Animator::TellEnds() {
  for (int i = 0; i < int(layers.size()); ++i)
    if (!layers[i].told && HasEnded(i)) {
      // Set before firing, since a subscriber may start a new clip, for which Enter sets this back
      // to false.
      layers[i].told = true;
      ended.OnNext(i);
    }
}

// A layer that does not exist reads as 0, although it would start with 1 once made.
float Animator::LayerWeight(int layer) const { return layer < int(layers.size()) ? layers[layer].weight : 0; }
void Animator::SetLayerWeight(int layer, float weight) { LayerAt(layer).weight = weight; }

}  // namespace Engine
