/*
 * Plays music on a single source and sound effects on pools that grow on demand. A music change is
 * one chain of steps: fade out, release the old track, load the new one, start it, fade in.
 * `disposableBGM` owns that chain, so clearing it cancels whichever step is pending. Shortly
 * before a track ends `subjectBGMEnd` fires, and a playlist answers with the next change.
 */
#include "core/sound_manager.h"

#include "engine/clock.h"
#include "engine/scene_object.h"
#include "engine/ticks.h"
#include "engine/timers.h"

namespace Tavi {

using Engine::AudioSource;
using Engine::Observable;
using Engine::Unit;

AudioSource& AudioSourceSFX::FreeSource(Engine::SceneObject& parent) {
  for (auto& source : list)
    if (source && !source->IsPlaying()) return *source;
  auto& object = Prototype ? Prototype->Object().Copy(&parent) : Engine::SceneObject::Create("sfx", &parent);
  return *list.emplace_back(object.GetOrAdd<AudioSource>());
}

void AudioSourceSFX::Play(const AudioClipPtr& clip, Engine::SceneObject& parent) {
  if (mute) return;
  // Compares only with the latest sound: after A, then B, another A plays even if the first is
  // still heard.
  if (SkipDuplicatedLast && sourceLast && sourceLast->IsPlaying() && sourceLast->Clip() == clip) return;
  auto& source = FreeSource(parent);
  sourceLast = source;
  source.SetClip(clip);
  source.Play();
}

void AudioSourceSFX::Stop() {
  for (auto& source : list)
    if (source) source->Stop();
}

void AudioSourceSFX::Mute(bool value) {
  mute = value;
  Stop();
}

void AudioSourceSFX::ClearIfStopped() {
  for (auto& source : list)
    if (source && source->Clip() && !source->IsPlaying()) source->SetClip(nullptr);
}

AudioSource& SoundManager::Source() {
  if (!bgm) bgm = Engine::SceneObject::Create("bgm", &Object()).Add<AudioSource>();
  return *bgm;
}

void SoundManager::OnStart() {
  // At volume 0 the first `PlayBGM` has nothing to fade out, so it goes straight to loading.
  if (!Source().IsPlaying()) Source().SetVolume(0);
  sfxSkipDuplicatedLast.SkipDuplicatedLast = true;
  EnableBGM.Subscribe([this](bool enabled) { MuteBGM(!enabled); }).AddTo(this);
  EnableSFX.Subscribe([this](bool enabled) { MuteSFX(!enabled); }).AddTo(this);
}

void SoundManager::OnUpdate() {
  sfx.ClearIfStopped();
  sfxSkipDuplicatedLast.ClearIfStopped();
}

void SoundManager::OnDestroy() {
  disposableBGM.Clear();
  disposableLoop.Dispose();
}

// Emits one value, when the volume has reached `to`.
Observable<Unit> SoundManager::Fade(float from, float to, float seconds) {
  // Avoids dividing by zero below. Deferred, so the volume changes on subscription and not when
  // the fade is built.
  if (seconds <= 0) {
    return Observable<Unit>::Defer([this, to] {
      Source().SetVolume(to);
      return Observable<Unit>::Return({});
    });
  }
  return Observable<Unit>::Defer([=, this] {
    double start = Engine::Clock::Current().Time();
    return Engine::EveryFrame()
        .Map([=, this] {
          float share = float(Engine::Clock::Current().Time() - start) / seconds;
          Source().SetVolume(Engine::Lerp(from, to, share));
          return share >= 1;
        })
        .Filter([](bool done) { return done; })
        .First()
        .AsUnit();
  });
}

void SoundManager::ReleaseTrack() {
  Source().SetClip(nullptr);
  if (playing) playing->Release();
  playing = nullptr;
}

void SoundManager::PlayBGM(Track clipRef, float blendTime) {
  disposableBGM.Clear();
  // Otherwise a stop that is still fading would release the new track when it ends.
  disposableStop.Dispose();
  float volume = Source().Volume();
  // Scaled by the volume, so the speed of fading stays the same: from 0.5 with a `blendTime` of 2
  // it takes 1 second.
  Fade(volume, 0, volume * blendTime)
      .Then([=, this] {
        ReleaseTrack();
        // Set before loading, so a change that cancels the load still releases this track.
        playing = clipRef;
        return LoadAssetAsyncSafe(clipRef);
      })
      .Then([this](const AudioClipPtr& clip) {
        Begin(clip);
        return Fade(0, 1, 2);
      })
      .Subscribe()
      .AddTo(disposableBGM);
}

void SoundManager::Begin(const AudioClipPtr& clip) {
  Source().SetClip(clip);
  Source().Play();
  // A track of 180 seconds reports its end at 175, which leaves time to fade it out.
  Engine::After(clip->Length() - 5).Subscribe([this] { subjectBGMEnd.OnNext({}); }).AddTo(disposableBGM);
}

void SoundManager::PlayBGMs(std::vector<Track> clipRefs, float blendTime) {
  // An empty list ends the looping but lets the current track play on.
  disposableLoop.Dispose();
  if (clipRefs.empty()) return;
  PlayBGM(clipRefs[0], blendTime);
  // `PlayBGM` leaves this subscription alone, so the list goes on after each change. With three
  // tracks the index runs 0, 1, 2, 0.
  disposableLoop = subjectBGMEnd.Subscribe([=, this, index = std::make_shared<std::size_t>(0)] {
    *index = (*index + 1) % clipRefs.size();
    PlayBGM(clipRefs[*index], blendTime);
  });
}

// A `PlayBGM` during the fading cancels it, and releases this track itself.
void SoundManager::StopBGM(float blendTime) {
  disposableBGM.Clear();
  disposableLoop.Dispose();
  float volume = Source().Volume();
  disposableStop = Fade(volume, 0, volume * blendTime).Subscribe([this] { ReleaseTrack(); });
}

void SoundManager::PlaySFX(const AudioClipPtr& clip, bool skipDuplicatedLast) {
  (skipDuplicatedLast ? sfxSkipDuplicatedLast : sfx).Play(clip, Object());
}

void SoundManager::StopSFX() {
  sfx.Stop();
  sfxSkipDuplicatedLast.Stop();
}

void SoundManager::MuteSFX(bool mute) {
  sfx.Mute(mute);
  sfxSkipDuplicatedLast.Mute(mute);
}

}  // namespace Tavi
