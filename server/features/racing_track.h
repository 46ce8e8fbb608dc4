#pragma once
#include <filesystem>
#include <vector>

#include "engine/spline.h"
#include "rules/racing/racing_car_driving.h"

namespace Server {

// The race track as the game's own scenes describe it. Places on it are metres along the middle of the road, from the
// grid on.
class RacingTrack {
 public:
  explicit RacingTrack(const std::filesystem::path& assets);

  // How cars drive here, by the template that all of them are made from.
  const Game::RacingCarOption& Car() const { return car; }
  const std::vector<Engine::Pose>& Grid() const { return grid; }
  float Goal() const { return goal; }
  // Also before the grid and after the whole ring.
  Engine::Spline::Place At(float metres) const;
  // How much the road turns there, in degrees a metre; to the right is positive.
  float BendAt(float metres) const;
  // The way from one place to the next, the shorter way round. Whoever drives on gains, whoever turns back loses.
  float Way(float from, const Engine::Vector3& to) const;
  // So far right of the road's middle there.
  float Aside(float metres, const Engine::Vector3& position) const;

 private:
  float Locate(const Engine::Vector3& position) const;

  Game::RacingCarOption car;
  Engine::Spline way;
  std::vector<Engine::Vector3> middle;  // every few metres
  std::vector<Engine::Pose> grid;
  float start = 0, goal = 0;
};

}  // namespace Server
