/*
 * Lays short lists of pieces with LayRoad, then checks the knots of the curve, samples taken along
 * it and the chunks built from it. Roads start at the origin heading along +z. A positive corner
 * angle turns towards +x.
 */
#include "rules/racing/racing_road.h"

#include <gtest/gtest.h>

using namespace Game;
using Engine::Vector3;

namespace {

RacingRoadPiece Straight(float length, float climb = 0, float bank = 0) {
  RacingRoadPiece piece;
  piece.StraightLength = length;
  piece.SlopeForward = climb;
  piece.SlopeSide = bank;
  return piece;
}
RacingRoadPiece Corner(float angle, float radius, float climb = 0, float bank = 0) {
  auto piece = Straight(0, climb, bank);
  piece.Type = RacingRoadPiece::RoadType::Corner;
  piece.CornerAngle = angle;
  piece.CornerRadius = radius;
  return piece;
}
Vector3 EndOf(const RacingRoad& road) { return road.way.Knots().back().position; }
float Off(const Vector3& a, const Vector3& b) { return (a - b).Length(); }

}  // namespace

TEST(RacingRoad, LaysStraights) {
  auto road = LayRoad({Straight(100), Straight(50, 45)});
  auto& knots = road.way.Knots();
  ASSERT_EQ(knots.size(), 3u);
  EXPECT_EQ(knots[1].position, Vector3(0, 0, 100));
  EXPECT_LT(Off(knots[0].tangentOut, {0, 0, 100 / 6.f}), 1e-4);
  EXPECT_LT(Off(knots[1].tangentIn, {0, 0, -100 / 6.f}), 1e-4);
  // Length counts along the ground: 50 at 45 degrees moves z by 50 and climbs 50 * tan 45 = 50.
  EXPECT_LT(Off(knots[2].position, {0, 50, 150}), 1e-3);
  EXPECT_EQ(road.begins[1], knots[1].position);
}

TEST(RacingRoad, HasAKnotForEachNineDegreesOfACorner) {
  struct {
    float angle;
    std::size_t knots;
  } cases[] = {{90, 10}, {45, 5}, {27, 3}, {4, 1}, {-90, 10}};
  // A short bend still gets one knot; the extra one is the road's start.
  for (auto [angle, knots] : cases) EXPECT_EQ(LayRoad({Corner(angle, 60)}).way.Knots().size(), knots + 1) << angle;
  EXPECT_LT(Off(EndOf(LayRoad({Corner(90, 60)})), {60, 0, 60}), 1e-3);
  EXPECT_LT(Off(EndOf(LayRoad({Corner(-90, 60)})), {-60, 0, 60}), 1e-3);
  auto round = LayRoad({Corner(90, 60, 3), Corner(270, 60, 3)});
  EXPECT_NEAR(EndOf(round).y, 2 * Engine::Pi * 60 * std::tan(3 * Engine::DegToRad), 0.2) << "it climbs all the way";
  EXPECT_NEAR(round.way.Length(), 2 * Engine::Pi * 60, 1);
}

TEST(RacingRoad, BanksBothWaysAndNeverTurnsOver) {
  for (float bank : {5.f, -5.f}) {
    auto road = LayRoad({Straight(50), Corner(90, 60, 0, bank), Corner(90, 60), Straight(50)});
    for (float at = 0; at <= 1; at += 0.01f) EXPECT_GT(road.way.At(at).up.y, 0.99f) << bank << " at " << at;
    // Knot 0 is the start, 1 ends the straight and ten belong to the first corner, so 11 is where
    // the banked corner meets the level one.
    auto middle = road.way.Knots()[11];
    EXPECT_EQ((middle.rotation * Vector3::Right()).y<0, bank> 0) << "it leans into the bend";
  }
}

TEST(RacingRoad, IsBuiltInChunksOfTenMetres) {
  auto road = LayRoad({Straight(95)});
  EXPECT_EQ(RacingRoadChunk::Count(road.way), 10);
  RacingRoadChunk last(road.way, 9);
  EXPECT_LT(Off(last.rows[0].middle, {0, 0, 90}), 0.01);
  // Rows are 2 apart, so row 5 of the chunk that starts at 90 lies at 100, though the road ends at
  // 95.
  EXPECT_LT(Off(last.rows[5].At(7), {7, 0, 100}), 0.01) << "it reaches past the end";
}
