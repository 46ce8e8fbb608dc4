#pragma once
#include <string>

#include "engine/animation/animator.h"

namespace Game {

// Shows a flight over the city to players who have just made their character, and then takes them to their first world.
class Intro : public Engine::Component {
 public:
  FIELDS(Engine::Component, m_playableDirector, flight)

  // Replaces the present scenes by those of the intro.
  static void Load();
  void OnStart() override;

 private:
  Engine::Observable<Engine::Unit> Play();

  Engine::Ref<Engine::Animator> m_playableDirector;
  std::string flight;  // the clip's key
};

}  // namespace Game
