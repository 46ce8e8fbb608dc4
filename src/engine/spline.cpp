/*
 * Turns a share of the path's length into a place on it. The constructor samples the curves in
 * small steps and adds up the straight distances between samples. At searches this table for the
 * step that contains the wanted length, and AtCurve evaluates the curve there.
 */
#include "engine/spline.h"

#include <algorithm>

namespace Engine {

Spline::Spline(std::vector<SplineKnot> through) : knots(std::move(through)) {
  if (knots.size() < 2) return;
  lengths.push_back(0);
  Vector3 last = knots.front().position;
  for (int step = 1; step <= int(knots.size() - 1) * StepsPerCurve; ++step) {
    Vector3 next = AtCurve(float(step) / StepsPerCurve).position;
    lengths.push_back(lengths.back() + (next - last).Length());
    last = next;
  }
}

Spline::Place Spline::At(float share) const {
  if (knots.empty()) return {};
  if (knots.size() == 1)
    return {knots[0].position, knots[0].rotation * Vector3::Up(), knots[0].rotation * Vector3::Forward()};
  float way = share * Length(), inside = std::clamp(way, 0.f, Length());
  // The first and last entries are left out of the search, so that after[-1] and after[0] both
  // exist.
  auto after = std::upper_bound(lengths.begin() + 1, lengths.end() - 1, inside);
  float step = after[0] - after[-1], part = step > 0 ? (inside - after[-1]) / step : 0;
  // With lengths 0, 2 and 6, a way of 3 gives index 2 and part 0.25, which is step 1.25.
  Place place = AtCurve((float(after - lengths.begin() - 1) + part) / StepsPerCurve);
  place.position += place.forward * (way - inside);
  return place;
}

Spline::Place Spline::AtCurve(float t) const {
  // The very end has no curve of its own: with four knots, t = 3 becomes curve 2 with a local t of
  // 1.
  auto first = std::min(std::size_t(t), knots.size() - 2);
  auto &from = knots[first], &to = knots[first + 1];
  t -= float(first);
  float s = 1 - t;
  Vector3 a = from.position, b = a + from.rotation * from.tangentOut;
  Vector3 d = to.position, c = d + to.rotation * to.tangentIn;
  Vector3 way = (b - a) * (s * s) + (c - b) * (2 * s * t) + (d - c) * (t * t);
  // If a knot has no tangent, the direction comes from the other control points.
  if (way.Length() < 1e-5f) way = t < 0.5f ? c - a : d - b;
  if (way.Length() < 1e-5f) way = d - a;
  Place place;
  place.position = a * (s * s * s) + b * (3 * s * s * t) + c * (3 * s * t * t) + d * (t * t * t);
  if (way.Length() >= 1e-5f) place.forward = way.Normalized();
  Vector3 up = Slerp(from.rotation, to.rotation, t) * Vector3::Up();
  up = up - place.forward * Dot(up, place.forward);
  if (up.Length() >= 1e-5f) place.up = up.Normalized();
  return place;
}

}  // namespace Engine
