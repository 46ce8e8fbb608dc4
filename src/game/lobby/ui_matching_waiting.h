#pragma once
#include "engine/canvas/button.h"
#include "rules/design/type_design.h"
#include "ui/ui.h"

namespace Game {

// Stays until the server has found the others, or the player has had enough.
class UIMatchingWaiting : public Tavi::UIUser {
 public:
  FIELDS(UIUser, buttonCancel)
  void Set(TypeDesign::MatchingMode mode);
  void OnStart() override;

 private:
  void Cancel();

  Engine::Child<Engine::Button> buttonCancel;
  Engine::SerialSubscription disposable;
};

// Lies over the place of the game while others arrive. The game takes it away.
class UIMatchingWaitingOtherPlayer : public Tavi::UIUser {
 public:
  FIELDS(UIUser)
  void OnStart() override;
};

}  // namespace Game
