#pragma once
#include <memory>

#include "engine/audio/audio_clip.h"
#include "engine/component.h"

namespace Engine {

// Plays one clip at a time. `IsPlaying` is true from the call of `Play` until the clip's length has passed, even
// without an audio device.
class AudioSource : public Component {
 public:
  FIELDS(Component, volume, mute, loop)

  const std::shared_ptr<const AudioClip>& Clip() const { return clip; }
  void SetClip(std::shared_ptr<const AudioClip> value);
  void Play();
  void Stop();
  bool IsPlaying() const;
  float Volume() const { return volume; }
  void SetVolume(float value);
  // Changes the pitch of the sound that is playing now: 2 is an octave higher, and twice as fast.
  void SetPitch(float value);
  bool IsMuted() const { return mute; }
  void SetMute(bool value);

 private:
  void OnPresence(bool present) override;
  float HeardVolume() const { return mute ? 0 : volume; }
  void UpdateVoice();

  std::shared_ptr<const AudioClip> clip;
  float volume = 1;
  bool mute = false, loop = false, playing = false;
  double startedAt = 0;
};

}  // namespace Engine
