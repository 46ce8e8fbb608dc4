#include "core/sound_triggers.h"

#include "engine/camera.h"
#include "engine/canvas/selectable.h"
#include "engine/scene_object.h"
#include "engine/timers.h"

namespace Tavi {

static void PlayWhenLoaded(const std::string& key) {
  // A sound that is muted now must not be heard later, when it has loaded.
  if (SoundManager::Instance().IsMuteSFX()) return;
  // The subscription belongs to the sound manager, since the object may be gone before the sound has loaded.
  Engine::Assets::Load<Engine::AudioClip>(key)
      .Subscribe([](const AudioClipPtr& loaded) { SoundManager::Instance().PlaySFX(loaded, false); })
      .AddTo(SoundManager::Instance());
}

void SoundTrigger::Play() {
  if (!clip.Key().empty()) PlayWhenLoaded(clip.Key());
}

void SoundTrigger::PlayOf(const Engine::SceneObject& object) {
  if (auto* sound = object.Get<SoundTrigger>()) sound->Play();
}

void SoundOnEnable::OnCreate() {
  if (!whileUIShow) return;
  OnUIShowAsObservable(&Object()).Subscribe([this] { shown = true; }).AddTo(this);
  OnUIHideAsObservable(&Object()).Subscribe([this] { shown = false; }).AddTo(this);
}

void SoundOnEnable::OnEnable() {
  if (whileUIShow && !shown) return;
  if (delay <= 0) return Play();
  Engine::After(delay)
      .Subscribe([this] {
        if (IsPresent()) Play();
      })
      .AddTo(this);
}

void SoundOnPointerClick::OnPointerClick(Engine::PointerEvent&) {
  auto* control = Object().Get<Engine::Selectable>();
  if (control && control->IsInteractable()) Play();
}

bool SoundFromAnimation::OnClipEvent(const std::string& call, const std::string& with) {
  constexpr float earshot = 30;  // metres
  if (call != "sfx") return false;
  auto* camera = Engine::Camera::Main();
  bool isNear = !camera || Distance(camera->Object().Position(), Object().Position()) < earshot;
  if (IsEnabled() && isNear) PlayWhenLoaded(with);
  return true;
}

}  // namespace Tavi
