#pragma once
#include "engine/bodies/trigger_handler.h"
#include "engine/canvas/button.h"

namespace Game {

// An area that shows its tutorial to players who enter it for the first time.
class TutorialAreaObject : public Engine::Component, public Engine::TriggerHandler {
 public:
  FIELDS(Engine::Component, tutorialId)
  void OnTriggerEnter(Engine::ColliderBase* other) override;
  void OnTriggerExit(Engine::ColliderBase* other) override;

 private:
  int tutorialId = 0;
};

// Shows the tutorial of the area again to players who have seen it.
class ButtonTutorial : public Engine::Component {
 public:
  FIELDS(Engine::Component, button)
  void OnStart() override;

 private:
  Engine::Ref<Engine::Button> button;
};

}  // namespace Game
