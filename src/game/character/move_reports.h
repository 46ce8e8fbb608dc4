#pragma once
#include <optional>

#include "engine/component.h"

namespace Game {

class CharacterMovementBase;

// Reports the position of a character that this client controls: ten times a second, and once when it stops. Hidden
// characters report nothing, since others take the first report in a match as the moment when the players are shown.
class MoveReports {
 public:
  ~MoveReports() { Stop(); }
  void Start(CharacterMovementBase& newMovement);
  void Stop();

  bool isEnabled = true;

 private:
  void Send();

  struct Pose {
    Engine::Vector3 position;
    Engine::Quaternion rotation;
  };
  Engine::Ref<CharacterMovementBase> movement;
  std::optional<Pose> last;
  bool saidThatItRests = false;
};

}  // namespace Game
