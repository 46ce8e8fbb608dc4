#pragma once
#include "engine/canvas/text.h"
#include "game/racing/racing_car_controllers.h"
#include "ui/ui.h"
#include "ui/widgets/on_screen_controls.h"
#include "ui/widgets/panel_progress.h"

namespace Game {

class WorldObjectRacing;

// The controls and displays of a race.
class UIRacingMain : public Tavi::UIUser {
 public:
  FIELDS(UIUser, inputAction, textSpeed, textAcceleration, textSteer, textDrivingState, textNitro, textBoost,
         textRecord, panelNitro, finish)
  void Init(WorldObjectRacing& world, CharacterObjectBase& player);
  void OnStart() override;
  void OnUpdate() override;

 private:
  std::string inputAction = "Assets/Local/Input/Race.json";
  Engine::Child<Engine::Text> textSpeed, textAcceleration, textSteer, textDrivingState, textNitro, textBoost,
      textRecord;
  Engine::Child<Tavi::PanelProgress> panelNitro;
  Engine::Ref<Engine::SceneObject> finish;  // shown once the car has passed the goal
  Engine::Ref<CharacterMovementBase> movement;
  Engine::Ref<CharacterControllerPlayerRacingCar> car;
};

// Presses its button while a finger swipes up over it, or down if `isOn` is set.
class PanelRacingBoostControl : public Tavi::OnScreenControl,
                                public Engine::PotentialDragHandler,
                                public Engine::DragHandler {
 public:
  FIELDS(OnScreenControl, isOn)
  void OnPotentialDrag(Engine::PointerEvent& event) override { event.useDragThreshold = false; }
  void OnDrag(Engine::PointerEvent& event) override;

 private:
  bool isOn = false;
};

}  // namespace Game
