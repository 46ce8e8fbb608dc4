#pragma once
#include <deque>
#include <vector>

#include "game/racing/racing_car_controllers.h"
#include "game/racing/world_object_racing.h"
#include "support/game.h"

// People are late, and know only roughly what their thumbs will have done by then.
struct RaceSkill {
  float reactionSec = 0, foresight = 1;
  float tolerance = 1;  // degrees off the way before a thumb moves
  bool drifts = true;
};

// Where the thumbs of a driver are: they follow the middle of the road.
struct RaceThumbs {
  float turn = 0;
  bool isBraking = false;

  // With what was decided before, and is still to be done.
  static RaceThumbs On(const Game::CharacterControllerPlayerRacingCar& car, const RaceSkill& skill = {},
                       const std::deque<RaceThumbs>& decided = {});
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
  static Game::WorldObjectRacing* Race();
  static Game::CharacterControllerPlayerRacingCar& Car();

  static constexpr double Step = 1.0 / 30;
  // Thumbs on stick and brake follow the road for so many seconds, or until something happens.
  template <class F>
  bool DriveUntil(F condition, double seconds) {
    for (double passed = 0; passed < seconds; passed += Step) {
      if (condition()) return true;
      Steer();
      Frame(Step);
    }
    return condition();
  }
  void Drive(double seconds) {
    DriveUntil([] { return false; }, seconds);
  }
  // A third finger, over the area above the brake.
  void Swipe(Engine::Vector2 way);
  // Towards the goal, boosting whenever there is something to boost with. False when it takes longer.
  bool Finish(double seconds = 100);
  // How many metres the others are ahead, the first of them first.
  static std::vector<float> Others();

  RaceSkill skill;

 private:
  void Steer();

  RaceThumbs thumbs;
  std::deque<RaceThumbs> decided;
};
