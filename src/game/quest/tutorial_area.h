#pragma once
#include "engine/bodies/trigger_handler.h"
#include "engine/canvas/button.h"

namespace Game {

// A corner of the world that explains itself to those who come for the first time.
class TutorialAreaObject : public Engine::Component, public Engine::TriggerHandler {
 public:
  FIELDS(Engine::Component, tutorialId)
  void OnTriggerEnter(Engine::ColliderBase* other) override;
  void OnTriggerExit(Engine::ColliderBase* other) override;

 private:
  int tutorialId = 0;
};

// Shows a finished tutorial again, in its corner.
class ButtonTutorial : public Engine::Component {
 public:
  FIELDS(Engine::Component, button)
  void OnStart() override;

 private:
  Engine::Ref<Engine::Button> button;
};

}  // namespace Game
