#pragma once
#include <array>
#include <cstdint>

namespace Engine {

inline constexpr uint32_t AllLayers = ~0u;

// Which of the 32 layers collide with each other. By default, all do.
class LayerMatrix {
 public:
  LayerMatrix() { rows.fill(AllLayers); }

  bool Collide(int a, int b) const { return rows[a] >> b & 1; }
  void SetCollide(int a, int b, bool collide) {
    Set(a, b, collide);
    Set(b, a, collide);
  }
  bool operator==(const LayerMatrix&) const = default;

 private:
  void Set(int row, int layer, bool collide) {
    uint32_t bit = 1u << layer;
    rows[row] = collide ? rows[row] | bit : rows[row] & ~bit;
  }

  std::array<uint32_t, 32> rows;
};

}  // namespace Engine
