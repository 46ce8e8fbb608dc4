#pragma once
#include <cstdint>
#include <span>
#include <vector>

#include "core/vector2_int.h"

namespace Tavi {

// Raw Deflate (no header, no checksum), and the packed form of a stroke's points. Callable from any thread.
class DataCompressHelper {
 public:
  using Bytes = std::vector<std::uint8_t>;

  static Bytes Compress(std::span<const std::uint8_t> buffer);
  // Throws if the buffer isn't one whole stream, or if the result is larger than `LargestResult`.
  static Bytes Decompress(std::span<const std::uint8_t> buffer);

  // Only the low 16 bits of each coordinate are kept.
  static Bytes CompressFromList(std::span<const Vector2Int> points);
  static std::vector<Vector2Int> DecompressToList(std::span<const std::uint8_t> buffer);

  // Other players' data is decompressed, too, and a few bytes must not fill the memory.
  static constexpr std::size_t LargestResult = 16 << 20;
};

}  // namespace Tavi
