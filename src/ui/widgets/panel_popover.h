/*
 * Declares a panel that stays open while it is selected, and a dropdown that opens it by a button.
 */
#pragma once
#include "core/ui_events.h"
#include "engine/canvas/button.h"
#include "engine/canvas/pointer_event.h"

namespace Tavi {

// A panel that closes when the player touches anything else.
class PanelPopover : public Engine::Component, public Engine::SelectHandler {
 public:
  FIELDS(Engine::Component)

  virtual void Show();
  void Hide();

  void OnStart() override;
  // Nothing to do, as the panel is already active when it selects itself.
  void OnSelect() override {}
  void OnDeselect(Engine::PointerEvent* cause) override;
};

class PanelDropdown : public Engine::Component {
 public:
  FIELDS(Engine::Component, button, panelPopover)
  void OnStart() override;
  void Hide();

 protected:
  // Both references may be empty; the methods test them.
  Engine::Ref<Engine::Button> button;
  Engine::Ref<PanelPopover> panelPopover;
};

}  // namespace Tavi
