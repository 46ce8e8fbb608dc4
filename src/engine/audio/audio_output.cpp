/*
 * Mixes the playing voices into stereo floats whenever the audio device asks for more. Callers
 * add, change and remove voices by key under a mutex, while the device's thread runs `Mix`, which
 * sums them under the same mutex and sends the sum through the limiter. A voice leaves the map
 * when it is stopped or when `MixVoice` reports its end.
 */
#include "engine/audio/audio_output.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>

#include "engine/class_wide.h"
#include "engine/log.h"

namespace Engine {

void AudioLimiter::Apply(float* stereo, int frames) {
  constexpr float recoverySec = 0.5f, recovery = 1 / (recoverySec * AudioOutput::Rate);
  for (auto* frame = stereo; frame < stereo + frames * 2; frame += 2) {
    float loudest = std::max(std::abs(frame[0]), std::abs(frame[1]));
    // The gain drops at once but recovers in small steps. A peak of 2 sets it to 0.5, and the way
    // back to 1 takes a quarter of a second. Both channels share it, which keeps their balance.
    gain = std::min({gain + recovery, 1.f, 1 / std::max(loudest, 1.f)});
    frame[0] *= gain;
    frame[1] *= gain;
  }
}

AudioOutput& AudioOutput::Current() { return ClassWide<AudioOutput>(); }

AudioOutput::~AudioOutput() {
  if (device) SDL_CloseAudioDevice(device);
}

void AudioOutput::Open() {
  SDL_AudioSpec wanted{};
  wanted.freq = Rate;
  wanted.format = AUDIO_F32SYS;
  wanted.channels = 2;
  wanted.samples = 1024;
  wanted.userdata = this;
  wanted.callback = [](void* self, Uint8* bytes, int size) {
    static_cast<AudioOutput*>(self)->Mix(reinterpret_cast<float*>(bytes), size / int(2 * sizeof(float)));
  };
  // The last 0 allows no changes to the format, so SDL converts for a device that differs, and
  // `Mix` can count on stereo floats at `Rate`.
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
  if (device)
    SDL_PauseAudioDevice(device, 0);
  else
    Log::Info(std::string("no sound: ") + SDL_GetError());
}

void AudioOutput::Play(const void* voice, std::shared_ptr<const AudioClip> clip, bool loop, float volume) {
  std::lock_guard lock(mutex);
  // Replaces a voice with the same key, which then starts from the beginning and at pitch 1.
  if (device) voices[voice] = {std::move(clip), 0, volume, loop};
}

void AudioOutput::Stop(const void* voice) {
  std::lock_guard lock(mutex);
  voices.erase(voice);
}

void AudioOutput::SetVolume(const void* voice, float volume) {
  std::lock_guard lock(mutex);
  auto found = voices.find(voice);
  if (found != voices.end()) found->second.volume = volume;
}

void AudioOutput::SetPitch(const void* voice, float pitch) {
  std::lock_guard lock(mutex);
  auto found = voices.find(voice);
  if (found != voices.end()) found->second.pitch = pitch;
}

void AudioOutput::Mix(float* stereo, int frames) {
  std::fill_n(stereo, frames * 2, 0.f);
  std::lock_guard lock(mutex);
  for (auto each = voices.begin(); each != voices.end();)
    each = MixVoice(each->second, stereo, frames) ? std::next(each) : voices.erase(each);
  limiter.Apply(stereo, frames);
}

// Draws straight lines between the clip's samples. Repeating them would add a metallic fizz.
bool AudioOutput::MixVoice(Voice& voice, float* stereo, int frames) {
  auto& clip = *voice.clip;
  auto channels = std::size_t(clip.channels), length = clip.samples.size() / channels;
  // Brings 16-bit samples into the range from -1 to 1: at volume 1, 16384 becomes 0.5.
  float loudness = voice.volume / 32768;
  for (int i = 0; i < frames; ++i) {
    if (voice.position >= double(length)) {
      if (!voice.loop || length == 0) return false;
      // Keeps the fraction, so that the loop stays in time: in a clip of 100 samples, 100.25 goes
      // on at 0.25.
      voice.position = std::fmod(voice.position, double(length));
    }
    // After the last sample comes the first one in a loop, or else the last one again.
    auto at = std::size_t(voice.position), next = at + 1 < length ? at + 1 : voice.loop ? 0 : at;
    float share = float(voice.position - double(at));
    auto mix = [&](std::size_t channel) {
      float from = clip.samples[at * channels + channel], to = clip.samples[next * channels + channel];
      return (from + (to - from) * share) * loudness;
    };
    stereo[i * 2] += mix(0);
    // With one channel this is channel 0 again, so both sides hear the same.
    stereo[i * 2 + 1] += mix(channels - 1);
    // At pitch 1, a clip with a rate of 22050 advances by half a sample per frame.
    voice.position += double(clip.rate) / Rate * voice.pitch;
  }
  return true;
}

}  // namespace Engine
