#pragma once
#include <memory>

#include "engine/canvas/button.h"
#include "rules/design/type_design.h"
#include "ui/ui.h"

namespace Tavi {
class TcpClient;
}

namespace Game {

// Stays until the server has found other players, or this player cancels.
class UIMatchingWaiting : public Tavi::UIUser {
 public:
  FIELDS(UIUser, buttonCancel)
  void Set(TypeDesign::MatchingMode mode);
  void OnStart() override;

 private:
  void Cancel();
  void GiveUp();

  Engine::Child<Engine::Button> buttonCancel;
  Engine::SerialSubscription disposable;
  std::weak_ptr<Tavi::TcpClient> connection;  // to the world in which the search began
};

// Covers the game while it waits for other players to arrive. The game closes it.
class UIMatchingWaitingOtherPlayer : public Tavi::UIUser {
 public:
  FIELDS(UIUser)
  void OnStart() override;
};

}  // namespace Game
