#pragma once
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

namespace Engine {

// Rows from the bottom up, `channels` bytes for each pixel: 3 or 4.
struct ImageData {
  int width = 0, height = 0;
  std::vector<std::uint8_t> bytes;
};

// PNG or JPEG, told apart by their first bytes. Files come from anywhere: nothing for what is broken or larger than
// `maxSize` on a side.
std::optional<ImageData> DecodeImage(std::span<const std::uint8_t> file, int channels, int maxSize);
std::vector<std::uint8_t> EncodePng(std::span<const std::uint8_t> pixels, int width, int height, int channels);

}  // namespace Engine
