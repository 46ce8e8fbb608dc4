#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// Sound in memory: one or two channels of samples. Minutes of music take half the room that floats would.
struct AudioClip {
  std::string name;
  int rate = 44100, channels = 1;
  std::vector<std::int16_t> samples;

  float Length() const { return float(samples.size()) / float(rate * channels); }

  // From the bytes of a WAV file. Throws on anything else.
  static std::shared_ptr<const AudioClip> Decode(std::string_view wav, std::string name);
};

}  // namespace Engine
