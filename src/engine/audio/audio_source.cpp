/*
 * Plays a clip through `AudioOutput`, with the component's own address as the key of its voice.
 * `IsPlaying` goes by the clock and doesn't ask the output. Volume and pitch may thus still be
 * sent after the voice has ended, which the output ignores.
 */
#include "engine/audio/audio_source.h"

#include "engine/audio/audio_output.h"
#include "engine/clock.h"

namespace Engine {

void AudioSource::SetClip(std::shared_ptr<const AudioClip> value) {
  // The voice holds the old clip itself and would go on playing it.
  Stop();
  clip = std::move(value);
}

void AudioSource::Play() {
  if (!clip) return;
  playing = true;
  startedAt = Clock::Current().RealTime();
  AudioOutput::Current().Play(this, clip, loop, HeardVolume());
}

void AudioSource::Stop() {
  if (!playing) return;
  playing = false;
  AudioOutput::Current().Stop(this);
}

bool AudioSource::IsPlaying() const {
  return playing && clip && (loop || Clock::Current().RealTime() - startedAt < clip->Length());
}

void AudioSource::SetVolume(float value) {
  volume = value;
  UpdateVoice();
}

void AudioSource::SetPitch(float value) {
  if (playing) AudioOutput::Current().SetPitch(this, value);
}

void AudioSource::SetMute(bool value) {
  mute = value;
  UpdateVoice();
}

void AudioSource::UpdateVoice() {
  if (playing) AudioOutput::Current().SetVolume(this, HeardVolume());
}

void AudioSource::OnPresence(bool present) {
  if (!present) Stop();
}

}  // namespace Engine
