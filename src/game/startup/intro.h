#pragma once
#include <string>

#include "engine/animation/animator.h"

namespace Game {

// A flight over the city, between the making of a character and their first step there.
class Intro : public Engine::Component {
 public:
  FIELDS(Engine::Component, m_playableDirector, flight)

  // Leaves whatever is shown for it.
  static void Load();
  void OnStart() override;

 private:
  Engine::Observable<Engine::Unit> Play();

  Engine::Ref<Engine::Animator> m_playableDirector;
  std::string flight;  // the clip's key
};

}  // namespace Game
