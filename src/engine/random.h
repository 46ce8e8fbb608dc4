#pragma once
#include <cstdint>

#include "engine/maths.h"

namespace Engine {

// Random numbers. The same seed gives the same sequence on every phone.
class Random {
 public:
  // The generator that the whole game shares.
  static Random& Current();

  explicit Random(std::uint64_t seed = 0x9E3779B97F4A7C15u) : state(seed) {}
  void SetSeed(std::uint64_t seed) { state = seed; }

  std::uint32_t Next();
  // These include both ends. `Value` is between 0 and 1.
  float Value() { return float(Next() >> 8) / float((1u << 24) - 1); }
  float Range(float min, float max) { return min + (max - min) * Value(); }
  // Excludes `max`. Returns `min` if the range is empty.
  int Range(int min, int max);
  Vector2 InsideUnitCircle();

 private:
  std::uint64_t state;
};

}  // namespace Engine
