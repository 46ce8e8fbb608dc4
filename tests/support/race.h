#pragma once
#include "character/racing/racing_car_controllers.h"
#include "character/racing/world_object_racing.h"
#include "support/game.h"

// Where the thumbs of a practised driver are: they follow the middle of the road.
struct RaceThumbs {
  float turn = 0;
  bool isBraking = false;

  static RaceThumbs On(const Game::CharacterControllerPlayerRacingCar& car);
};

// On the road of the current scene: metres from where it begins, and to the right of its middle.
struct RoadPlace {
  float along, aside;
  static RoadPlace Of(const Engine::SceneObject& object);
};

// A race: the player has come through the city's gate, and the car stands on the grid.
class PlayedRace : public PlayedGame {
 public:
  explicit PlayedRace(std::shared_ptr<Device> device = std::make_shared<Device>());
  // From the city through its gate.
  void GoToLobby();
  // All the way to the grid, with five others.
  void EnterRace();
  // Without drivers, if so many players come.
  void EnterRaceOf(int cars);
  static Game::WorldObjectRacing* Race();
  static Game::CharacterControllerPlayerRacingCar& Car();

  // Thumbs on stick and brake follow the road for so many seconds, or until something happens.
  template <class F>
  bool DriveUntil(F condition, double seconds) {
    constexpr double step = 1.0 / 30;
    for (double passed = 0; passed < seconds; passed += step) {
      if (condition()) return true;
      Steer();
      Frame(step);
    }
    return condition();
  }
  void Drive(double seconds) {
    DriveUntil([] { return false; }, seconds);
  }

 private:
  void Steer();

  RaceThumbs thumbs;
};
