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

// A smooth way through knots: cubic Bézier curves, one after the other. Places on it are named by their share of its
// length, so that even steps lie evenly. Past its ends it goes straight on.
class Spline {
 public:
  Spline() = default;
  explicit Spline(std::vector<SplineKnot> knots);

  struct Place {
    Vector3 position, up{0, 1, 0}, forward{0, 0, 1};  // the last two of length 1
  };
  Place At(float share) const;
  float Length() const { return lengths.empty() ? 0 : lengths.back(); }
  const std::vector<SplineKnot>& Knots() const { return knots; }

 private:
  static constexpr int StepsPerCurve = 64;
  // `t` counts curves: 2.5 is in the middle of the third.
  Place AtCurve(float t) const;

  std::vector<SplineKnot> knots;
  std::vector<float> lengths;  // up to each step
};

}  // namespace Engine
