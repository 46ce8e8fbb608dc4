/*
 * Turns the bytes of a WAV file into 16-bit samples with one or two channels. SDL loads and
 * converts them in a buffer of its own, from which they are copied into the clip. The sample rate
 * stays that of the file.
 */
#include "engine/audio/audio_clip.h"

#include <SDL.h>

#include <algorithm>
#include <stdexcept>

namespace Engine {

std::shared_ptr<const AudioClip> AudioClip::Decode(std::string_view wav, std::string name) {
  SDL_AudioSpec spec;
  Uint8* bytes = nullptr;
  Uint32 size = 0;
  if (!SDL_LoadWAV_RW(SDL_RWFromConstMem(wav.data(), int(wav.size())), 1, &spec, &bytes, &size))
    throw std::runtime_error(name + ": " + SDL_GetError());
  auto clip = std::make_shared<AudioClip>();
  clip->name = std::move(name);
  clip->rate = spec.freq;
  clip->channels = spec.channels > 1 ? 2 : 1;

  SDL_AudioCVT convert;
  SDL_BuildAudioCVT(&convert, spec.format, spec.channels, spec.freq, AUDIO_S16SYS, Uint8(clip->channels), spec.freq);
  // The samples are converted in place, which may take a larger buffer in between.
  convert.buf = static_cast<Uint8*>(SDL_realloc(bytes, size * std::size_t(std::max(convert.len_mult, 1))));
  // `len_cvt` is preset for files that need no conversion, since nothing else would set it then.
  convert.len = convert.len_cvt = int(size);
  if (convert.needed) SDL_ConvertAudio(&convert);
  auto* samples = reinterpret_cast<std::int16_t*>(convert.buf);
  // `len_cvt` counts bytes: 400 of them are 200 samples.
  clip->samples.assign(samples, samples + std::size_t(convert.len_cvt) / sizeof *samples);
  SDL_FreeWAV(convert.buf);
  return clip;
}

}  // namespace Engine
