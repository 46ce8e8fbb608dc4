// The controls that a player has in the world, depending on what they are doing.
#pragma once
#include <memory>
#include <string>

#include "engine/canvas/button.h"
#include "net/schema/types.h"

namespace Game {

class CharacterObjectDefault;

class PanelUserInputDefault : public Engine::Component {
 public:
  FIELDS(Engine::Component, inputAction, useInputActionShowOnly, panelStick, panelIdle, panelAction, panelActionVehicle,
         buttonEnter, buttonActionExit, buttonActionExitVehicle)

  void ExitAction();
  void OnStart() override;

 private:
  void Show(CharacterObjectDefault& player, Packet::CharacterActionType action);

  std::string inputAction = "Assets/Local/Input/Walk.json";
  bool useInputActionShowOnly = false;  // whether the controls also work under another screen
  Engine::Ref<Engine::SceneObject> panelStick, panelIdle, panelAction, panelActionVehicle;
  Engine::Ref<Engine::Button> buttonEnter, buttonActionExit, buttonActionExitVehicle;
  Engine::SubscriptionSet whileActing;
};

// Switches on the input actions of the drawing screen, which has none of the buttons above.
class PanelUserInputDrawing : public Engine::Component {
 public:
  FIELDS(Engine::Component, inputAction)
  void OnStart() override;

 private:
  std::string inputAction = "Assets/Local/Input/Walk.json";
};

}  // namespace Game
