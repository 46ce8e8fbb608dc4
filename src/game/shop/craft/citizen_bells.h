#pragma once
#include "core/sound_triggers.h"
#include "engine/component.h"
#include "engine/ref.h"

namespace Game {

// Plays a sound when something that the player makes is ready, and when they reach a new level.
class CitizenBells : public Engine::Component {
 public:
  FIELDS(Engine::Component, ready, level)
  void OnStart() override;

 private:
  Engine::Child<Tavi::SoundTrigger> ready, level;
  int readyBefore = 0;
};

}  // namespace Game
