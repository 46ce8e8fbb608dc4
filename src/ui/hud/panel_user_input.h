// The controls over the world: those that fit what the player is doing.
#pragma once
#include <memory>
#include <string>

#include "engine/canvas/button.h"
#include "net/schema/types.h"

namespace Engine {
class InputActionSet;
}

namespace Game {

// A declaration is enough, since Show only takes a reference to the player; a source that uses the
// player needs the full class.
class CharacterObjectDefault;

class PanelUserInputDefault : public Engine::Component {
 public:
  FIELDS(Engine::Component, panelStick, panelIdle, panelAction, panelActionVehicle, buttonEnter, buttonActionExit,
         buttonActionExitVehicle)

  void ExitAction();
  void OnStart() override;

 private:
  void Show(CharacterObjectDefault& player, Packet::CharacterActionType action);

  Engine::Ref<Engine::SceneObject> panelStick, panelIdle, panelAction, panelActionVehicle;
  Engine::Ref<Engine::Button> buttonEnter, buttonActionExit, buttonActionExitVehicle;
  // Stands apart from the panels and buttons above: it is not listed in FIELDS.
  Engine::SubscriptionSet whileActing;
};

}  // namespace Game
