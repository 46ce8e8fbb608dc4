#pragma once
#include <memory>
#include <vector>

#include "server/features/racing_track.h"
#include "server/person.h"

namespace Server {

// Of a car on the road: how far it has come, how far right of the middle it drives, and how fast.
struct RacingSpot {
  float driven = 0, aside = 0, speed = 0;
};

// A car that the server drives by everybody's rules: bends fill its nitro, and it boosts where the road is
// straight. Nobody drives alone: who is far ahead saves the nitro and takes it easy.
class RacingDriver {
 public:
  // Who starts at the front is the quickest; who starts at the back is easier to beat.
  RacingDriver(const RacingTrack& track, std::shared_ptr<Person> person, const Engine::Pose& slot, int number);

  int User() const { return person->UserIndex(); }
  const RacingSpot& Spot() const { return spot; }
  // Among these players.
  void Drive(float seconds, const std::vector<RacingSpot>& players, std::int64_t now);

 private:
  struct Manner;

  float Ahead(const std::vector<RacingSpot>& players) const;
  void UpdateNitro(float seconds, bool isInAHurry);
  float GoodSpeed() const;
  float GoodLane(const std::vector<RacingSpot>& players) const;
  void Report(std::int64_t now) const;

  static const Manner manners[];

  const RacingTrack& track;
  std::shared_ptr<Person> person;
  const Manner& manner;
  RacingSpot spot;
  float lane, nitro = 0;
  bool isBoosting = false;
};

}  // namespace Server
