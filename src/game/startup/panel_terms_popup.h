#pragma once
#include "engine/canvas/button.h"
#include "engine/scene_object.h"

namespace Game {

// One of the texts that a player agrees to.
class PanelTermsPopup : public Engine::Component {
 public:
  FIELDS(Engine::Component, buttonClose)

  void Set() { Object().SetActive(true); }
  void OnStart() override {
    buttonClose->Clicked().Subscribe([this] { Object().SetActive(false); }).AddTo(this);
  }

 private:
  Engine::Child<Engine::Button> buttonClose;
};

}  // namespace Game
