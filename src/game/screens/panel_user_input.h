// The controls over the world: those that fit what the player is doing.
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
  bool useInputActionShowOnly = false;  // else another screen over this one takes the controls away
  Engine::Ref<Engine::SceneObject> panelStick, panelIdle, panelAction, panelActionVehicle;
  Engine::Ref<Engine::Button> buttonEnter, buttonActionExit, buttonActionExitVehicle;
  Engine::SubscriptionSet whileActing;
};

// The same on the drawing screen, which has no other controls of its own.
class PanelUserInputDrawing : public Engine::Component {
 public:
  FIELDS(Engine::Component, inputAction)
  void OnStart() override;

 private:
  std::string inputAction = "Assets/Local/Input/Walk.json";
};

}  // namespace Game
