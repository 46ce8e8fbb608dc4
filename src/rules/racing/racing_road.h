#pragma once
#include <array>
#include <vector>

#include "engine/fields.h"
#include "engine/spline.h"

namespace Game {

// A piece of a race track. Angles are in degrees, and positive for a corner to the right.
struct RacingRoadPiece : Engine::Record {
  FIELDS(Engine::Record, Id, Type, StraightLength, CornerAngle, CornerRadius, SlopeForward, SlopeSide)
  enum class RoadType { Straight, Corner };

  int Id = 0;
  RoadType Type = RoadType::Straight;
  float StraightLength = 0, CornerAngle = 0, CornerRadius = 0;
  float SlopeForward = 0, SlopeSide = 0;  // how steeply it climbs, and how much it is banked
};

// The middle line of a track. It starts at the origin and heads forward.
struct RacingRoad {
  Engine::Spline way;
  std::vector<Engine::Vector3> begins;  // where each piece begins
};
// The tangents are the directions from a knot to its two neighbours, with length 1.
RacingRoad LayRoad(const std::vector<RacingRoadPiece>& pieces, const Engine::Vector3& tangentIn = {0, 0, -1},
                   const Engine::Vector3& tangentOut = {0, 0, 1});

// Roads are built in chunks of ten metres, each with six rows of points. The last chunk may reach beyond the road's
// end.
struct RacingRoadChunk {
  static constexpr float Length = 10;
  static constexpr int Rows = 6;

  static int Count(const Engine::Spline& way);
  RacingRoadChunk(const Engine::Spline& way, int number);

  struct Row {
    Engine::Vector3 middle, right, up;
    // The point that lies `aside` metres to the right of the middle, or to the left if negative.
    Engine::Vector3 At(float aside) const { return middle + right * aside; }
  };
  std::array<Row, Rows> rows;
};

}  // namespace Game
