#pragma once
#include <memory>
#include <vector>

#include "core/asset_catalog_manager.h"
#include "core/singletons.h"
#include "engine/audio/audio_source.h"
#include "engine/reactive_property.h"

namespace Tavi {

using AudioClipPtr = std::shared_ptr<const Engine::AudioClip>;
using Track = std::shared_ptr<AssetReference<Engine::AudioClip>>;

// Plays sound effects, with as many audio sources as there are sounds at the same time.
class AudioSourceSFX : public Engine::Record {
 public:
  FIELDS(Engine::Record, Prototype)

  bool SkipDuplicatedLast = false;

  void Play(const AudioClipPtr& clip, Engine::SceneObject& parent);
  void Stop();
  void Mute(bool value);
  bool IsMuted() const { return mute; }
  void ClearIfStopped();
  const std::vector<Engine::Ref<Engine::AudioSource>>& Sources() const { return list; }

 private:
  Engine::AudioSource& FreeSource(Engine::SceneObject& parent);

  Engine::Ref<Engine::AudioSource> Prototype;  // new sources are copies of it, if there is one
  bool mute = false;
  std::vector<Engine::Ref<Engine::AudioSource>> list;
  Engine::Ref<Engine::AudioSource> sourceLast;
};

// Plays all music and all sound effects.
class SoundManager : public PersistentSingleton<SoundManager> {
 public:
  FIELDS(PersistentSingleton<SoundManager>, bgm, sfx, sfxSkipDuplicatedLast)

  void PlayBGM(Track clipRef, float blendTime);
  // Plays the tracks in order, over and over. Each next one begins before the last one has ended.
  void PlayBGMs(std::vector<Track> clipRefs, float blendTime);
  void StopBGM(float blendTime);
  void MuteBGM(bool mute) { Source().SetMute(mute); }
  bool IsMuteBGM() { return Source().IsMuted(); }

  void PlaySFX(const AudioClipPtr& clip, bool skipDuplicatedLast = false);
  void StopSFX();
  // Muting and unmuting both stop the sounds that are playing.
  void MuteSFX(bool mute);
  bool IsMuteSFX() const { return sfx.IsMuted(); }

  Engine::ReactiveProperty<bool> EnableBGM{true}, EnableSFX{true};

  Engine::AudioSource& Source();
  const AudioSourceSFX& Effects(bool skipDuplicatedLast) const {
    return skipDuplicatedLast ? sfxSkipDuplicatedLast : sfx;
  }

  void OnStart() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  Engine::Observable<Engine::Unit> Fade(float from, float to, float seconds);
  void ReleaseTrack();
  void Begin(const AudioClipPtr& clip);

  Engine::Ref<Engine::AudioSource> bgm;
  AudioSourceSFX sfx, sfxSkipDuplicatedLast;
  Engine::SubscriptionSet disposableBGM;
  Engine::SerialSubscription disposableLoop, disposableStop;
  Engine::Subject<Engine::Unit> subjectBGMEnd;
  Track playing;
};

}  // namespace Tavi
