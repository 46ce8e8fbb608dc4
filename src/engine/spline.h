#pragma once
#include <vector>

#include "engine/fields.h"

namespace Engine {

// A point that a spline runs through. Tangents are in the knot's own space.
struct SplineKnot : Record {
  FIELDS(Record, position, tangentIn, tangentOut, rotation)
  Vector3 position, tangentIn, tangentOut;
  Quaternion rotation;
};

// A smooth path through knots, made of cubic Bézier curves. A place on it is given as a share of its length, from 0 to
// 1, so that equal steps are equally long. Beyond its ends, the path goes straight on.
class Spline {
 public:
  Spline() = default;
  explicit Spline(std::vector<SplineKnot> knots);

  struct Place {
    Vector3 position, up{0, 1, 0}, forward{0, 0, 1};  // both directions have a length of 1
  };
  Place At(float share) const;
  float Length() const { return lengths.empty() ? 0 : lengths.back(); }
  const std::vector<SplineKnot>& Knots() const { return knots; }

 private:
  static constexpr int StepsPerCurve = 64;
  // `t` counts curves: 2.5 is in the middle of the third.
  Place AtCurve(float t) const;

  std::vector<SplineKnot> knots;
  std::vector<float> lengths;  // from the beginning to each step
};

}  // namespace Engine
