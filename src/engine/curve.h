#pragma once
#include <vector>

#include "engine/fields.h"

namespace Engine {

// A line through keys, each with the slopes at which it comes and goes; held before the first and after the last.
// Without keys it eases from 0 to 1.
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

// Colours between which it runs evenly.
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
