#pragma once
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

namespace Engine {

// The rows come from the bottom up, with 3 or 4 bytes for each pixel.
struct ImageData {
  int width = 0, height = 0;
  std::vector<std::uint8_t> bytes;
};

// Reads PNG and JPEG files, which it tells apart by their first bytes. Returns nothing if the file is broken, or if the
// image is wider or higher than `maxSize`. `channels` is the bytes for each pixel: 3 or 4.
std::optional<ImageData> DecodeImage(std::span<const std::uint8_t> file, int channels, int maxSize);
std::vector<std::uint8_t> EncodePng(std::span<const std::uint8_t> pixels, int width, int height, int channels);

}  // namespace Engine
