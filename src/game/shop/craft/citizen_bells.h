#pragma once
#include "core/sound_triggers.h"
#include "engine/component.h"
#include "engine/ref.h"

namespace Game {

// Tells the player's ear, wherever they walk, that something they make is ready, and that they are of a new level.
class CitizenBells : public Engine::Component {
 public:
  FIELDS(Engine::Component, ready, level)
  void OnStart() override;

 private:
  Engine::Child<Tavi::SoundTrigger> ready, level;
  int readyBefore = 0;
};

}  // namespace Game
