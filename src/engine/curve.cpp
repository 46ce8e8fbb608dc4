/*
 * Evaluates curves and gradients by finding the two keys around a time and blending between them.
 * Keys must be sorted by time, since the search stops at the first later one.
 */
#include "engine/curve.h"

namespace Engine {

// The index of the first key after the time.
template <class Key>
static std::size_t Next(const std::vector<Key>& keys, float time) {
  std::size_t next = 0;
  while (next < keys.size() && keys[next].time <= time) ++next;
  return next;
}

float Curve::Evaluate(float time) const {
  if (keys.empty()) {
    float t = Clamp01(time);
    return t * t * (3 - 2 * t);
  }
  std::size_t next = Next(keys, time);
  if (next == 0) return keys.front().value;
  if (next == keys.size()) return keys.back().value;
  auto &a = keys[next - 1], &b = keys[next];
  // The key before is at or before the time and the next one after it, so the width is above 0.
  float width = b.time - a.time, t = (time - a.time) / width, t2 = t * t, t3 = t2 * t;
  // Slopes are per unit of time while t runs from 0 to 1, hence the factor width.
  return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * width * a.out + (3 * t2 - 2 * t3) * b.value +
         (t3 - t2) * width * b.in;
}

Color Gradient::Evaluate(float time) const {
  if (keys.empty()) return Color::White();
  std::size_t next = Next(keys, time);
  if (next == 0) return keys.front().color;
  if (next == keys.size()) return keys.back().color;
  auto &a = keys[next - 1], &b = keys[next];
  return Lerp(a.color, b.color, (time - a.time) / (b.time - a.time));
}

}  // namespace Engine
