#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// A sound in memory, with one or two channels. For minutes of music, 16-bit samples save half the memory that floats
// would take.
struct AudioClip {
  std::string name;
  int rate = 44100, channels = 1;
  std::vector<std::int16_t> samples;

  float Length() const { return float(samples.size()) / float(rate * channels); }

  // Reads the bytes of a WAV file. Throws if they are anything else.
  static std::shared_ptr<const AudioClip> Decode(std::string_view wav, std::string name);
};

}  // namespace Engine
