#pragma once
#include <cstdint>

#include "engine/maths.h"

namespace Engine {

// Chance, with the same run of numbers for the same seed on every phone.
class Random {
 public:
  // The one that the game shares.
  static Random& Current();

  explicit Random(std::uint64_t seed = 0x9E3779B97F4A7C15u) : state(seed) {}
  void SetSeed(std::uint64_t seed) { state = seed; }

  std::uint32_t Next();
  // Both ends included.
  float Value() { return float(Next() >> 8) / float((1u << 24) - 1); }
  float Range(float min, float max) { return min + (max - min) * Value(); }
  // The upper end excluded; `min` when there is nothing between them.
  int Range(int min, int max);
  Vector2 InsideUnitCircle();

 private:
  std::uint64_t state;
};

}  // namespace Engine
