#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// Sound in memory: one or two channels of samples from -1 to 1.
struct AudioClip {
  std::string name;
  int rate = 44100, channels = 1;
  std::vector<float> samples;

  float Length() const { return float(samples.size()) / float(rate * channels); }

  // From the bytes of a WAV file. Throws on anything else.
  static std::shared_ptr<const AudioClip> Decode(std::string_view wav, std::string name);
};

}  // namespace Engine
