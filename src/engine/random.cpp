/*
 * Produces random numbers by adding a constant to a 64-bit state and mixing the bits of the sum.
 * Everything else draws from Next, so the number of calls decides what follows.
 */
#include "engine/random.h"

#include <chrono>

#include "engine/class_wide.h"

namespace Engine {

namespace {
struct Shared {
  Random random{std::uint64_t(std::chrono::steady_clock::now().time_since_epoch().count())};
};
}  // namespace

Random& Random::Current() { return ClassWide<Shared>().random; }

std::uint32_t Random::Next() {
  state += 0x9E3779B97F4A7C15u;
  std::uint64_t mixed = state;
  mixed = (mixed ^ (mixed >> 30)) * 0xBF58476D1CE4E5B9u;
  mixed = (mixed ^ (mixed >> 27)) * 0x94D049BB133111EBu;
  return std::uint32_t((mixed ^ (mixed >> 31)) >> 32);
}

int Random::Range(int min, int max) {
  // Unsigned subtraction also holds spans that are too large for an int.
  if (max <= min) return min;
  // Numbers above the last whole multiple of the span would make small results more likely.
  std::uint32_t span = std::uint32_t(max) - std::uint32_t(min), limit = UINT32_MAX - UINT32_MAX % span;
  // For a span of 10, the limit is 4294967290, and the six numbers from there on are drawn again.
  std::uint32_t number = Next();
  while (number >= limit) number = Next();
  return int(std::uint32_t(min) + number % span);
}

Vector2 Random::InsideUnitCircle() {
  // About 79% of the points in the square lie within the circle, so this rarely takes many rounds.
  for (;;) {
    Vector2 point{Range(-1.f, 1.f), Range(-1.f, 1.f)};
    if (point.SquaredLength() <= 1) return point;
  }
}

}  // namespace Engine
