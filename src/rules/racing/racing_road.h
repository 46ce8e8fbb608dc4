#pragma once
#include <array>
#include <vector>

#include "engine/fields.h"
#include "engine/spline.h"

namespace Game {

// A stretch of a race track. Angles in degrees; a corner to the right is positive.
struct RacingRoadPiece : Engine::Record {
  FIELDS(Engine::Record, Id, Type, StraightLength, CornerAngle, CornerRadius, SlopeForward, SlopeSide)
  enum class RoadType { Straight, Corner };

  int Id = 0;
  RoadType Type = RoadType::Straight;
  float StraightLength = 0, CornerAngle = 0, CornerRadius = 0;
  float SlopeForward = 0, SlopeSide = 0;  // its climb, and its bank
};

// The way through the middle of a track's pieces, which starts at the origin and heads forward.
struct RacingRoad {
  Engine::Spline way;
  std::vector<Engine::Vector3> begins;  // of each piece
};
// Tangents of length 1, as seen from a knot.
RacingRoad LayRoad(const std::vector<RacingRoadPiece>& pieces, const Engine::Vector3& tangentIn = {0, 0, -1},
                   const Engine::Vector3& tangentOut = {0, 0, 1});

// Roads are built in lengths of ten metres, each through six places; the last one may reach past the road's end.
struct RacingRoadChunk {
  static constexpr float Length = 10;
  static constexpr int Rows = 6;

  static int Count(const Engine::Spline& way);
  RacingRoadChunk(const Engine::Spline& way, int number);

  struct Row {
    Engine::Vector3 middle, right, up;
    // So many metres right of the middle, or left of it.
    Engine::Vector3 At(float aside) const { return middle + right * aside; }
  };
  std::array<Row, Rows> rows;
};

}  // namespace Game
