/*
 * Checks which rotation a hover board takes from its direction of travel and the ground's normal.
 * Every case asks the same board, and no result is set on it, so the cases do not build on each
 * other.
 */
#include <gtest/gtest.h>

#include "engine/scene_object.h"
#include "game/character/vehicles/vehicle_objects.h"
#include "support/test_app.h"

using Engine::Quaternion, Engine::Vector3;

TEST(HoverBoard, TiltsWithTheGroundButNeverRolls) {
  TestApp app;
  auto& board = Engine::SceneObject::Create("board").Add<Game::VehicleObjectHoverBoard>();
  // Ground that rises by 20 degrees along z. Riding up it pitches the board by -20, which reads as
  // 340.
  auto uphill = Quaternion::FromEuler({-20, 0, 0}) * Vector3::Up();
  struct Case {
    Vector3 forward, normal, angles;
    float seconds;
  };
  // The last case has too little time: of a turn of 90 degrees, 0.05 s allows 45.
  for (auto& [forward, normal, angles, seconds] : {
           Case{{0, 0, 3}, Vector3::Up(), {0, 0, 0}, 1},
           Case{{2, 0, 0}, Vector3::Up(), {0, 90, 0}, 1},
           Case{{0, 0, 1}, uphill, {340, 0, 0}, 1},
           Case{{1, 0, 0}, uphill, {0, 90, 0}, 1},  // across the slope
           Case{{0, 0, 1}, {}, {0, 0, 0}, 1},       // not on any ground yet
           Case{{1, 0, 0}, Vector3::Up(), {0, 45, 0}, 0.05f},
       }) {
    auto turned = board.CalculateRotation(forward, normal, seconds);
    EXPECT_LT(Engine::Angle(turned, Quaternion::FromEuler(angles)), 0.5f)
        << turned.Euler().x << " " << turned.Euler().y;
  }
}
