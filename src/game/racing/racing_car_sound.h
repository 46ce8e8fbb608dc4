#pragma once
#include "engine/audio/audio_source.h"

namespace Game {

class CharacterMovementBase;

// The engine of the player's own car, gear by gear.
class RacingCarSound : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void OnStart() override;
  void OnUpdate() override;

 private:
  Engine::Ref<Engine::AudioSource> source;
  Engine::Ref<CharacterMovementBase> movement;
};

}  // namespace Game
