#pragma once
#include <memory>

#include "server/features/racing_track.h"
#include "server/person.h"

namespace Server {

// A car that the server drives: in the lane of its place on the grid, as fast as a good player, and a little faster or
// slower, so that nobody drives alone.
class RacingDriver {
 public:
  // Who starts at the front likes to be far ahead, who starts at the back is easier to beat.
  RacingDriver(const RacingTrack& track, std::shared_ptr<Person> person, const Engine::Pose& slot, int number);

  int User() const { return person->UserIndex(); }
  float Driven() const { return driven; }
  // With how far the first and the last of the players have come.
  void Drive(float seconds, float first, float last, std::int64_t now);

 private:
  float GoodSpeed() const;
  void Report(std::int64_t now) const;

  const RacingTrack& track;
  std::shared_ptr<Person> person;
  int number;
  float driven, lane, speed = 0;
};

}  // namespace Server
