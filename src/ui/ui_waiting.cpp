/*
 * Each `Set` hides the spinner and restarts its half-second delay, or with `noSpinner` cancels it.
 */
#include "ui/ui_waiting.h"

#include "engine/scene_object.h"
#include "engine/timers.h"

namespace Tavi {

void UIWaiting::Set(bool noSpinner) {
  pending.Dispose();
  spinner->SetActive(false);
  if (noSpinner) return;
  pending = Engine::After(0.5).Subscribe([this] {
    if (spinner) spinner->SetActive(true);
  });
}

}  // namespace Tavi
