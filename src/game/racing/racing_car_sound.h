#pragma once
#include "engine/audio/audio_source.h"

namespace Game {

// The sound of a car's engine, gear by gear. It gets louder the nearer the car is.
class RacingCarSound : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void OnStart() override;
  void OnUpdate() override;

 private:
  Engine::Ref<Engine::AudioSource> source;
  Engine::Vector3 place;
  float volume = 0, speed = 0;
};

}  // namespace Game
