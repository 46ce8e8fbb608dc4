#pragma once
#include <optional>

#include "engine/component.h"

namespace Game {

class CharacterMovementBase;

// Tells the others where a character goes whom this client moves: ten times a second, and once that it rests. Hidden
// characters report nothing: in a match, the others conclude from the first report when the first play begins.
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
