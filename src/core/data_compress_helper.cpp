/*
 * Compresses and inflates byte buffers with zlib, each call on a stream state of its own. Point
 * lists take the same path: they're packed into four bytes a point before compression, and read
 * back four bytes at a time after inflation. Failures surface as exceptions.
 */
#include "core/data_compress_helper.h"

#include <zlib.h>

#include <algorithm>
#include <memory>
#include <stdexcept>

#include "core/value_ex.h"

namespace Tavi {

// A negative number means data without a header.
static constexpr int rawWindowBits = -15;

DataCompressHelper::Bytes DataCompressHelper::Compress(std::span<const std::uint8_t> buffer) {
  z_stream stream{};
  if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, rawWindowBits, 8, Z_DEFAULT_STRATEGY) != Z_OK)
    throw std::runtime_error("compressing failed");
  // From here on the zlib state is freed on every way out, including the throws below.
  std::unique_ptr<z_stream, decltype(&deflateEnd)> end(&stream, deflateEnd);
  // `deflateBound` gives the worst-case size, so a single call with Z_FINISH can complete the
  // stream, and any other result than Z_STREAM_END is an error.
  Bytes result(deflateBound(&stream, buffer.size()));
  stream.next_in = const_cast<Bytef*>(buffer.data());
  stream.avail_in = uInt(buffer.size());
  stream.next_out = result.data();
  stream.avail_out = uInt(result.size());
  if (deflate(&stream, Z_FINISH) != Z_STREAM_END) throw std::runtime_error("compressing failed");
  result.resize(stream.total_out);
  return result;
}

DataCompressHelper::Bytes DataCompressHelper::Decompress(std::span<const std::uint8_t> buffer) {
  z_stream stream{};
  if (inflateInit2(&stream, rawWindowBits) != Z_OK) throw std::runtime_error("inflating failed");
  std::unique_ptr<z_stream, decltype(&inflateEnd)> end(&stream, inflateEnd);
  // A first guess that the loop enlarges: 10 bytes get 64, 1000 bytes get 4000.
  Bytes result(std::clamp<std::size_t>(buffer.size() * 4, 64, LargestResult));
  stream.next_in = const_cast<Bytef*>(buffer.data());
  stream.avail_in = uInt(buffer.size());
  for (;;) {
    // Computed anew in each round, since the resize below may move the data.
    stream.next_out = result.data() + stream.total_out;
    stream.avail_out = uInt(result.size() - stream.total_out);
    int state = inflate(&stream, Z_NO_FLUSH);
    if (state == Z_STREAM_END) break;
    // Z_OK with room left in the output means that the input ended before the stream did.
    if (state != Z_OK || stream.avail_out) throw std::runtime_error("the bytes aren't one whole Deflate stream");
    if (result.size() == LargestResult) throw std::length_error("the bytes inflate to more than 16 MiB");
    result.resize(std::min(result.size() * 2, LargestResult));
  }
  result.resize(stream.total_out);
  return result;
}

DataCompressHelper::Bytes DataCompressHelper::CompressFromList(std::span<const Vector2Int> points) {
  Bytes packed;
  packed.reserve(points.size() * 4);
  for (auto& point : points) {
    auto bytes = ValueEx::GetBytes(point);
    packed.insert(packed.end(), bytes.begin(), bytes.end());
  }
  return Compress(packed);
}

std::vector<Vector2Int> DataCompressHelper::DecompressToList(std::span<const std::uint8_t> buffer) {
  auto packed = Decompress(buffer);
  if (packed.size() % 4) throw std::runtime_error("the points' bytes are cut short");
  std::vector<Vector2Int> points;
  points.reserve(packed.size() / 4);
  for (std::size_t at = 0; at < packed.size(); at += 4) points.push_back(ValueEx::FromBytes(packed, at));
  return points;
}

}  // namespace Tavi
