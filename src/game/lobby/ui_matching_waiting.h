#pragma once
#include "engine/canvas/button.h"
#include "rules/design/type_design.h"
#include "ui/ui.h"

namespace Game {

// Stays until the server has found other players, or this player cancels.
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

// Covers the game while it waits for other players to arrive. The game closes it.
class UIMatchingWaitingOtherPlayer : public Tavi::UIUser {
 public:
  FIELDS(UIUser)
  void OnStart() override;
};

}  // namespace Game
