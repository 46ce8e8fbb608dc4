/*
 * Lays the pieces of a track end to end as the knots of one spline, and cuts a finished spline
 * into chunks of points. LayRoad feeds the pieces in order to a Layer, which starts with one knot
 * at the origin. Each piece takes its position and heading from the last knot, so a change to one
 * piece moves all that follow. RacingRoadChunk needs only the spline, not the pieces.
 */
#include "rules/racing/racing_road.h"

#include <cmath>

namespace Game {

using Engine::Quaternion;
using Engine::SplineKnot;
using Engine::Vector3;

namespace {

float Rise(const Vector3& from, const Vector3& to, float slope) {
  Vector3 way = to - from;
  return Vector3(way.x, 0, way.z).Length() * std::tan(slope * Engine::DegToRad);
}

class Layer {
 public:
  Layer(const Vector3& tangentIn, const Vector3& tangentOut) : in(tangentIn), out(tangentOut) {
    knots.push_back({{}, {}, in, out, {}});
  }

  void Add(const RacingRoadPiece& piece) {
    if (piece.Type == RacingRoadPiece::RoadType::Straight)
      AddStraight(piece);
    else
      AddCorner(piece);
  }

  std::vector<SplineKnot> knots;

 private:
  // Only the yaw is passed on, so the bank or climb of a knot doesn't tilt the piece that starts
  // there.
  static Quaternion HeadingOf(const SplineKnot& knot) { return Quaternion::FromEuler(0, knot.rotation.Euler().y, 0); }
  // Between -180 and 180: a bank of 5 degrees to the left must not read as one of 355 to the right.
  static float RollOf(const SplineKnot& knot) { return std::remainder(knot.rotation.Euler().z, 360.f); }

  void Add(const Vector3& position, const Quaternion& rotation, const Vector3& tangentIn, const Vector3& tangentOut) {
    knots.push_back({{}, position, tangentIn, tangentOut, rotation});
  }

  void AddStraight(const RacingRoadPiece& piece) {
    float length = piece.StraightLength;
    auto heading = HeadingOf(knots.back());
    Vector3 from = knots.back().position, to = from + heading * Vector3(0, 0, length);
    to.y += Rise(from, to, piece.SlopeForward);
    // The knot where the straight begins was added before this length was known, so its tangent is
    // set now. A straight of 60 m gets 10 m at both ends.
    knots.back().tangentOut = out * (length / 6);
    Add(to, heading * Quaternion::FromEuler(0, 0, -piece.SlopeSide), in * (length / 6), out);
  }

  void AddCorner(const RacingRoadPiece& piece) {
    constexpr float knotsInQuarterTurn = 10;
    auto heading = HeadingOf(knots.back());
    float roll = RollOf(knots.back()), side = piece.CornerAngle < 0 ? -1.f : 1.f;
    Vector3 arm{side * piece.CornerRadius, 0, 0}, centre = knots.back().position + heading * arm;
    // A corner of 45 degrees gets 5 knots, and one of 3 degrees still gets one.
    int count = std::max(1, Engine::RoundToInt(std::abs(piece.CornerAngle) / 90 * knotsInQuarterTurn));
    for (int i = 1; i <= count; ++i) {
      float share = float(i) / float(count);
      auto turned = heading * Quaternion::FromEuler(0, share * piece.CornerAngle, 0);
      Vector3 from = knots.back().position, to = centre - turned * arm;
      float rise = Rise(from, to, piece.SlopeForward);
      to.y += rise;
      // The centre climbs along, since `to` is measured from it; otherwise each knot would lie
      // just one rise above the corner's beginning.
      centre.y += rise;
      float tangent = (to - from).Length() / 3;
      Add(to, turned * Quaternion::FromEuler(-piece.SlopeForward, 0, Engine::Lerp(roll, -piece.SlopeSide, share)),
          in * tangent, out * tangent);
    }
  }

  Vector3 in, out;
};

}  // namespace

RacingRoad LayRoad(const std::vector<RacingRoadPiece>& pieces, const Vector3& tangentIn, const Vector3& tangentOut) {
  Layer layer(tangentIn, tangentOut);
  RacingRoad road;
  for (auto& piece : pieces) {
    // Taken before the piece is laid, so `begins[i]` belongs to `pieces[i]`.
    road.begins.push_back(layer.knots.back().position);
    layer.Add(piece);
  }
  road.way = Engine::Spline(std::move(layer.knots));
  return road;
}

int RacingRoadChunk::Count(const Engine::Spline& way) { return int(std::ceil(way.Length() / Length)); }

RacingRoadChunk::RacingRoadChunk(const Engine::Spline& way, int number) {
  float share = Length / way.Length();
  for (int i = 0; i < Rows; ++i) {
    // Rows lie 2 m apart, and the last row of a chunk falls on the first row of the next, so that
    // chunks meet without a gap.
    auto place = way.At((float(number) + float(i) / (Rows - 1)) * share);
    rows[std::size_t(i)] = {place.position, Engine::Cross(place.up, place.forward), place.up};
  }
}

}  // namespace Game
