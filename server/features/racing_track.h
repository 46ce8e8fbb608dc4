#pragma once
#include <filesystem>
#include <vector>

#include "engine/spline.h"
#include "rules/racing/racing_car_driving.h"

namespace Server {

// The race track as the game's own scenes describe it. Places on it are metres along the middle of the road, starting
// at the grid.
class RacingTrack {
 public:
  explicit RacingTrack(const std::filesystem::path& assets);

  // How cars drive here, read from the template that all of them are made from.
  const Game::RacingCarOption& Car() const { return car; }
  const std::vector<Engine::Pose>& Grid() const { return grid; }
  float Goal() const { return goal; }
  // The track is a ring, so places before the grid and beyond the end count, too.
  Engine::Spline::Place At(float metres) const;
  // How much the road turns there, in degrees per metre. Positive is to the right.
  float BendAt(float metres) const;
  // How far it is from one place to another, the shorter way round. Negative is backwards.
  float Way(float from, const Engine::Vector3& to) const;
  // How far the position lies to the right of the road's middle there.
  float Aside(float metres, const Engine::Vector3& position) const;

 private:
  float Locate(const Engine::Vector3& position) const;

  Game::RacingCarOption car;
  Engine::Spline way;
  std::vector<Engine::Vector3> middle;  // a point every few metres
  std::vector<Engine::Pose> grid;
  float start = 0, goal = 0;
};

}  // namespace Server
