/*
 * Ties a panel's visibility to the selection: `Show` activates and selects it, and losing the
 * selection to a touch outside hides it. `PanelDropdown` opens such a panel from a button.
 */
#include "ui/widgets/panel_popover.h"

#include "engine/canvas/event_system.h"
#include "engine/scene_object.h"
#include "engine/timers.h"

namespace Tavi {

void PanelPopover::Show() {
  Object().SetActive(true);
  // Without the selection there would be no deselection to close the panel.
  Engine::EventSystem::Current().Select(&Object());
}

void PanelPopover::Hide() { Object().SetActive(false); }

void PanelPopover::OnStart() {
  auto* screen = &Object();
  Engine::Merge<Engine::Unit>(
      {OnUIShowAsObservable(screen), OnUIBlurAsObservable(screen), OnUIHideAsObservable(screen)})
      .Subscribe([this] { Hide(); })
      .AddTo(this);
}

void PanelPopover::OnDeselect(Engine::PointerEvent* cause) {
  // A deselection that no pointer caused leaves the panel open.
  if (!cause) return;
  bool inside = cause->hit && cause->hit->IsDescendantOf(Object());
  // This waits a frame, since the selection can't be changed while it is changing.
  Engine::AfterFrames()
      .Subscribe([this, inside] {
        if (!inside) return Hide();
        // Takes the selection back after a touch inside, so that the next touch outside is
        // noticed.
        Engine::EventSystem::Current().Select(&Object());
      })
      .AddTo(this);
}

void PanelDropdown::OnStart() {
  if (button)
    button->Clicked()
        .Subscribe([this] {
          if (panelPopover) panelPopover->Show();
        })
        .AddTo(this);
}

void PanelDropdown::Hide() {
  if (panelPopover) panelPopover->Hide();
}

}  // namespace Tavi
