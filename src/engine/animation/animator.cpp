#include "engine/animation/animator.h"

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

void Animator::OnPresence(bool present) {
  auto& animators = ClassWide<Present>().animators;
  if (present)
    animators.push_back(this);
  else
    std::erase(animators, this);
}

void Animator::UpdateAll() {
  float seconds = Clock::Current().DeltaTime();
  for (auto* animator : std::vector(ClassWide<Present>().animators)) try {
      if (animator->IsPresent()) animator->Advance(seconds * animator->speed);
    } catch (const std::exception& error) {
      Log::Exception(error);
    }
}

float Animator::GetFloat(NameId name) const {
  auto found = parameters.find(name);
  return found == parameters.end() ? 0 : found->second;
}

Animator::Layer& Animator::LayerAt(int index) {
  if (index >= int(layers.size())) layers.resize(index + 1);
  return layers[index];
}

void Animator::SetController(std::shared_ptr<const AnimatorController> shared) {
  controller = shared ? std::make_shared<AnimatorController>(*shared) : nullptr;
  layers.clear();
  if (!controller) return;
  for (auto& state : controller->states) LayerAt(state.layer);
  for (int i = 0; i < int(layers.size()); ++i) Choose(i);
}

void Animator::Override(const std::string& clipKey, std::shared_ptr<const AnimationClip> clip) {
  if (!controller) return;
  controller->clips[clipKey] = clip;
  for (auto& layer : layers)
    if (layer.state && layer.state->clip == clipKey) layer.clip = clip;
}

bool Animator::Holds(const AnimatorController::State& state) const {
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

void Animator::Choose(int index) {
  if (!controller) return;
  for (auto& state : controller->states) {
    auto& layer = LayerAt(index);
    if (state.layer != index) continue;
    bool unfinished = layer.triggered && layer.clip && layer.time < layer.clip->length;
    if (&state == layer.state && unfinished && !Holds(state)) return;
    if (!Holds(state)) continue;
    bool triggered = false;
    for (auto& condition : state.conditions)
      if (condition.kind == condition.Set) {
        ResetTrigger(condition.parameter);
        triggered = true;
      }
    if (&state != layer.state || triggered) Enter(index, state, 0);
    LayerAt(index).triggered |= triggered;
    return;
  }
}

void Animator::Enter(int index, const AnimatorController::State& state, float normalizedTime) {
  auto& layer = LayerAt(index);
  auto clip = controller->clips.find(state.clip);
  layer.state = &state;
  layer.clip = clip == controller->clips.end() ? nullptr : clip->second;
  layer.time = layer.clip ? normalizedTime * layer.clip->length : 0;
  layer.fade = layer.fadeLength = state.fade;
  layer.triggered = false;
}

void Animator::Play(std::string_view name, int index, float normalizedTime) {
  if (!controller) return;
  for (auto& state : controller->states)
    if (state.name == name && state.layer == index) {
      Enter(index, state, normalizedTime);
      LayerAt(index).triggered = true;
      return;
    }
  Log::Warning(Object().Name() + " has no animator state " + std::string(name));
}

void Animator::Play(std::shared_ptr<const AnimationClip> clip) {
  auto& layer = LayerAt(0);
  layer = Layer();
  layer.clip = std::move(clip);
}

void Animator::Advance(float seconds) {
  for (int i = 0; i < int(layers.size()); ++i) {
    Choose(i);
    Move(layers[i], seconds);
  }
  for (auto& layer : layers) Pose(layer);
}

void Animator::Move(Layer& layer, float seconds) {
  // An event may replace it.
  auto clip = layer.clip;
  if (!clip) return;
  if (layer.state && layer.state->speed) seconds *= GetFloat(layer.state->speed);
  // However fast it is, nobody sees or hears more than one round in a frame.
  if (clip->loop) seconds = std::min(seconds, clip->length);
  float from = layer.time;
  layer.time += seconds;
  layer.fade = std::max(0.f, layer.fade - seconds);
  RaiseEvents(*clip, from, layer.time);
}

void Animator::RaiseEvents(const AnimationClip& clip, float from, float to) {
  if (clip.events.empty() || clip.length <= 0) return;
  int loops = clip.loop ? int(to / clip.length) : 0;
  for (int loop = clip.loop ? int(from / clip.length) : 0; loop <= loops; ++loop)
    for (auto& event : clip.events) {
      float at = event.time + float(loop) * clip.length;
      if (at < from || at >= to) continue;
      bool known = false;
      for (auto* handler : Object().GetAll<ClipEventHandler>()) known |= handler->OnClipEvent(event.call, event.with);
      if (!known) Log::Warning(clip.name + " calls " + event.call + ", which nobody on " + Object().Name() + " knows");
    }
}

SceneObject* Animator::Node(const std::string& name) {
  auto& node = nodes[name];
  if (!node) node = Object().Find(name);
  return node;
}

void Animator::Pose(const Layer& layer) {
  if (!layer.clip || layer.weight <= 0) return;
  float length = layer.clip->length;
  float time = layer.clip->loop && length > 0 ? Repeat(layer.time, length) : std::min(layer.time, length);
  // While fading, the pose comes from where the last one was.
  float share = layer.fadeLength > 0 ? 1 - layer.fade / layer.fadeLength : 1;
  share *= layer.weight;
  for (auto& track : layer.clip->tracks) {
    auto* node = Node(track.node);
    if (!node) continue;
    Vector3 value = track.At(time);
    if (track.kind == track.Position)
      node->SetLocalPosition(Lerp(node->LocalPosition(), value, share));
    else if (track.kind == track.Scale)
      node->SetLocalScale(Lerp(node->LocalScale(), value, share));
    else
      node->SetLocalRotation(Slerp(node->LocalRotation(), Quaternion::FromEuler(value), share));
  }
}

const std::string& Animator::CurrentState(int layer) const {
  static const std::string none;
  return layer < int(layers.size()) && layers[layer].state ? layers[layer].state->name : none;
}

std::shared_ptr<const AnimationClip> Animator::CurrentClip(int layer) const {
  return layer < int(layers.size()) ? layers[layer].clip : nullptr;
}

float Animator::NormalizedTime(int layer) const {
  auto clip = CurrentClip(layer);
  return clip && clip->length > 0 ? layers[layer].time / clip->length : 0;
}

float Animator::LayerWeight(int layer) const { return layer < int(layers.size()) ? layers[layer].weight : 0; }
void Animator::SetLayerWeight(int layer, float weight) { LayerAt(layer).weight = weight; }

}  // namespace Engine
