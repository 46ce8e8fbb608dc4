/*
 * Registers the festival's component classes with the engine and installs the handler for the
 * points that the server pushes.
 */
#include "game/register.h"

#include "game/festival/cbt_event_panels.h"
#include "game/festival/cbt_event_requests.h"
#include "game/festival/ui_cbt_event.h"

namespace Game {

void RegisterFestival() {
  Engine::ComponentClasses::Register<ButtonCBTEvent, CbtBasketballNaviButton, PanelEventNotification, UICBTEvent,
                                     UIPopupCodeEvent>();
  HandleCBTEvent();
}

}  // namespace Game
