#pragma once
#include "core/sound_manager.h"
#include "core/ui_events.h"
#include "engine/animation/animator.h"
#include "engine/canvas/pointer_event.h"

namespace Tavi {

// Plays its clip when something happens to its object, or when `Play` is called.
class SoundTrigger : public Engine::Component {
 public:
  FIELDS(Engine::Component, clip)
  void Play();
  // Plays the sound of an object, if it has one.
  static void PlayOf(const Engine::SceneObject& object);

 protected:
  AssetReference<Engine::AudioClip> clip;
};

class SoundOnEnable : public SoundTrigger {
 public:
  FIELDS(SoundTrigger, delay, whileUIShow)

  void OnCreate() override;
  void OnEnable() override;

 private:
  float delay = 0;
  bool whileUIShow = false, shown = false;
};

class SoundOnDisable : public SoundTrigger {
 public:
  FIELDS(SoundTrigger)
  void OnDisable() override { Play(); }
};

// Only plays if the object has a control that can be used.
class SoundOnPointerClick : public SoundTrigger, public Engine::PointerClickHandler {
 public:
  FIELDS(SoundTrigger)
  void OnPointerClick(Engine::PointerEvent& event) override;
};

class SoundOnUIShow : public SoundTrigger, public IUIShowHandler {
 public:
  FIELDS(SoundTrigger)
  void OnUIShow() override { Play(); }
};

class SoundOnUIHide : public SoundTrigger, public IUIHideHandler {
 public:
  FIELDS(SoundTrigger)
  void OnUIHide() override { Play(); }
};

// Plays the sounds in animation clips. These call "sfx" with the key of a sound.
class SoundFromAnimation : public Engine::Component, public Engine::ClipEventHandler {
 public:
  FIELDS(Engine::Component)
  bool OnClipEvent(const std::string& call, const std::string& with) override;
};

}  // namespace Tavi
