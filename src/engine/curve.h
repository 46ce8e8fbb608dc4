#pragma once
#include <vector>

#include "engine/fields.h"

namespace Engine {

// A smooth curve through keys. `in` and `out` are its slopes before and after each key. Outside of the keys, the first
// or last value stays. Without keys, the curve eases from 0 to 1.
struct Curve : Record {
  FIELDS(Record, keys)

  struct Key : Record {
    FIELDS(Record, time, value, in, out)
    float time = 0, value = 0, in = 0, out = 0;

    Key() = default;
    Key(float time, float value, float in = 0, float out = 0) : time(time), value(value), in(in), out(out) {}
  };
  std::vector<Key> keys;

  Curve() = default;
  Curve(std::vector<Key> keys) : keys(std::move(keys)) {}
  float Evaluate(float time) const;
};

// Fades evenly from the colour of each key to the next.
struct Gradient : Record {
  FIELDS(Record, keys)

  struct Key : Record {
    FIELDS(Record, time, color)
    float time = 0;
    Color color;
  };
  std::vector<Key> keys;

  Color Evaluate(float time) const;
};

}  // namespace Engine
