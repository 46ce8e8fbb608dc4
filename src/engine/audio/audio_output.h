#pragma once
#include <map>
#include <memory>
#include <mutex>

#include "engine/audio/audio_clip.h"

namespace Engine {

// Turns the sound down for a moment when many sounds together are too loud for the loudspeaker. Without this, they
// would be cut off at its limits, which crackles.
class AudioLimiter {
 public:
  void Apply(float* stereo, int frames);

 private:
  float gain = 1;
};

// Mixes all playing sounds for the audio device. Does nothing before a device is open.
class AudioOutput {
 public:
  static AudioOutput& Current();
  ~AudioOutput();

  // Opens the audio device. Only called by apps that are to be heard.
  void Open();

  void Play(const void* voice, std::shared_ptr<const AudioClip> clip, bool loop, float volume);
  void Stop(const void* voice);
  void SetVolume(const void* voice, float volume);
  void SetPitch(const void* voice, float pitch);

  // Mixes the next samples into two channels, from -1 to 1. Called on the audio device's own thread.
  void Mix(float* stereo, int frames);

  static constexpr int Rate = 44100;

  // A sound that is playing.
  struct Voice {
    std::shared_ptr<const AudioClip> clip;
    double position = 0;  // in samples per channel, at the clip's own rate
    float volume = 1;
    bool loop = false;
    float pitch = 1;
  };
  // Adds the voice's next samples. Returns false when it has ended.
  static bool MixVoice(Voice& voice, float* stereo, int frames);

 private:
  std::mutex mutex;
  std::map<const void*, Voice> voices;
  AudioLimiter limiter;
  unsigned device = 0;
};

}  // namespace Engine
