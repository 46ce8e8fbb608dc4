#pragma once
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

namespace Tavi {

// The bytes of a received packet. Each copy keeps the whole frame in memory.
class Payload {
 public:
  Payload() = default;
  Payload(std::shared_ptr<const std::vector<std::uint8_t>> frame, std::size_t start)
      : frame(std::move(frame)), start(start) {}

  std::span<const std::uint8_t> Bytes() const {
    return frame ? std::span(*frame).subspan(start) : std::span<const std::uint8_t>();
  }
  const std::shared_ptr<const std::vector<std::uint8_t>>& Frame() const { return frame; }

 private:
  std::shared_ptr<const std::vector<std::uint8_t>> frame;
  std::size_t start = 0;
};

}  // namespace Tavi
