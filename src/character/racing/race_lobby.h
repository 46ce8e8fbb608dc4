// The way from the city's gate onto the grid, until players can choose whom they drive against.
#pragma once
#include "engine/canvas/button.h"
#include "engine/canvas/text.h"
#include "rules/design/type_design.h"
#include "ui/ui.h"

namespace Game {

class UITeamLobby : public Tavi::UIUser {
 public:
  FIELDS(UIUser, textMessage, buttonPlay, buttonBack)
  Tavi::ScreenId GetId() const override { return Tavi::UIUserType::TeamLobby; }
  void OnStart() override;

 private:
  Engine::Child<Engine::Text> textMessage;
  Engine::Child<Engine::Button> buttonPlay, buttonBack;
};

// Stays until there are others to drive against, or the player has had enough.
class UIMatchingWaiting : public Tavi::UIUser {
 public:
  FIELDS(UIUser, textMessage, buttonCancel)
  Tavi::ScreenId GetId() const override { return Tavi::UIUserType::MatchingWaiting; }
  void Set(TypeDesign::MatchingMode mode);
  void OnStart() override;

 private:
  void Cancel();

  Engine::Child<Engine::Text> textMessage;
  Engine::Child<Engine::Button> buttonCancel;
  Engine::SerialSubscription cancelling;
};

// Lies over the grid while others arrive.
class UIMatchingWaitingOtherPlayer : public Tavi::UIUser {
 public:
  FIELDS(UIUser, textMessage)
  Tavi::ScreenId GetId() const override { return Tavi::UIUserType::MatchingWaitingOtherPlayer; }
  void OnStart() override;

 private:
  Engine::Child<Engine::Text> textMessage;
};

}  // namespace Game
