#pragma once
#include <deque>
#include <vector>

#include "game/racing/racing_car_controllers.h"
#include "game/racing/world_object_racing.h"
#include "support/game.h"

// How well a person drives: how late they react, and how well they foresee the effect of what their thumbs are still
// about to do.
struct RaceSkill {
  float reactionSec = 0, foresight = 1;
  float tolerance = 1;  // how many degrees off course before a thumb moves
  bool drifts = true;
};

// What a driver's thumbs do to follow the middle of the road.
struct RaceThumbs {
  float turn = 0;
  bool isBraking = false;

  // Decides what to do next. `decided` are earlier decisions that the thumbs haven't carried out yet.
  static RaceThumbs On(const Game::CharacterControllerPlayerRacingCar& car, const RaceSkill& skill = {},
                       const std::deque<RaceThumbs>& decided = {});
};

// A place on the current scene's road, in metres: `along` the road from its start, and `aside` to the right of its
// middle.
struct RoadPlace {
  float along, aside;
  static RoadPlace Of(const Engine::SceneObject& object);
};

// A game whose player races. `EnterRace` leads to the start of a race.
class PlayedRace : public PlayedGame {
 public:
  explicit PlayedRace(std::shared_ptr<Device> device = std::make_shared<Device>());
  // Walks from the city through the gate into the lobby.
  void GoToLobby();
  // Goes from the start of the game to the starting grid, with five other drivers.
  void EnterRace();
  static Game::WorldObjectRacing* Race();
  static Game::CharacterControllerPlayerRacingCar& Car();

  static constexpr double Step = 1.0 / 30;
  // Follows the road with stick and brake. Returns false if the condition doesn't hold within `seconds`.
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
  // Swipes with a third finger over the area above the brake.
  void Swipe(Engine::Vector2 way);
  // Drives to the finish, and boosts whenever possible. Returns false if that takes longer than `seconds`.
  bool Finish(double seconds = 100);
  // How many metres the other drivers are ahead, from the first to the last.
  static std::vector<float> Others();

  RaceSkill skill;

 private:
  void Steer();

  RaceThumbs thumbs;
  std::deque<RaceThumbs> decided;
};
