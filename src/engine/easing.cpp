/*
 * Computes all easings from one set of in curves. An out curve is the in curve turned around, 1 -
 * In(1 - t), and an in-out curve joins both at half size.
 */
#include "engine/easing.h"

#include <cmath>
#include <stdexcept>

#include "engine/maths.h"

namespace Engine {

namespace {

float Bounce(float t) {  // an out easing of four arcs, each lower than the one before
  constexpr float strength = 7.5625f, width = 2.75f;
  struct Arc {
    float end, middle, floor;
  };
  for (auto arc : {Arc{1, 0, 0}, Arc{2, 1.5f, 0.75f}, Arc{2.5f, 2.25f, 0.9375f}, Arc{2.75f, 2.625f, 0.984375f}})
    if (t < arc.end / width) {
      // For t = 0.5, the second arc applies: 0.5 - 1.5 / 2.75 is about -0.045, and the result
      // 0.766.
      t -= arc.middle / width;
      return strength * t * t + arc.floor;
    }
  return 1;
}

float Elastic(float t, float period) {
  // The ends are fixed, because the formula doesn't quite reach 0 at the start.
  if (t <= 0) return 0;
  if (t >= 1) return 1;
  return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - period / 4) * 2 * Pi / period);
}

// The in easings. With `both`, they use the constants for easings that go in and out.
float In(int kind, float t, bool both) {
  switch (kind) {
    case 1: {
      float over = 1.70158f * (both ? 1.525f : 1);
      return t * t * ((over + 1) * t - over);
    }
    case 2:
      return 1 - Bounce(1 - t);
    case 3:
      return 1 - std::sqrt(std::max(0.f, 1 - t * t));
    case 4:
      return t * t * t;
    case 5:
      return Elastic(t, both ? 0.45f : 0.3f);
    case 6:
      return t <= 0 ? 0 : std::exp2(10 * (t - 1));
    case 7:
      return t * t;
    case 8:
      return t * t * t * t;
    case 9:
      return t * t * t * t * t;
    case 10:
      return 1 - std::cos(Pi * t / 2);
  }
  throw std::invalid_argument("Invalid Easing Type");
}

}  // namespace

float Ease(EasingType type, float t) {
  int value = int(type);
  // Linear must be handled first, as its value lies above the in-out range.
  if (type == EasingType::Linear) return t;
  if (value < 0) return In(-value, t, false);
  if (value <= 10) return 1 - In(value, 1 - t, false);
  // InOutQuad is 17, so it uses kind 7: t = 0.25 gives 0.5 * 0.5 / 2 = 0.125, and t = 0.75 gives
  // 0.875.
  return t < 0.5f ? In(value - 10, t * 2, true) / 2 : 1 - In(value - 10, 2 - t * 2, true) / 2;
}

}  // namespace Engine
