#pragma once
#include <memory>
#include <vector>

#include "server/features/racing_track.h"
#include "server/person.h"

namespace Server {

// Where a car is: metres along the road, metres to the right of its middle, and metres per second.
struct RacingSpot {
  float driven = 0, aside = 0, speed = 0;
};

// A car that the server drives. As with players, bends fill its nitro. It boosts while it is behind, and waits a little
// when it is far ahead, so that nobody drives alone.
class RacingDriver {
 public:
  // `number` is the place on the grid. The cars at the front are the quickest, those at the back are easier to beat.
  RacingDriver(const RacingTrack& track, std::shared_ptr<Person> person, const Engine::Pose& slot, int number);

  int User() const { return person->UserIndex(); }
  const RacingSpot& Spot() const { return spot; }
  // Drives on for some seconds, and reports the new place to everybody.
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
