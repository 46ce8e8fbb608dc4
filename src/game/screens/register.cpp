/*
 * Makes the component classes of the screens folder known to the engine in a single call.
 */
#include "game/register.h"

#include "game/screens/item_panels.h"
#include "game/screens/panel_interaction_icon.h"
#include "game/screens/panel_render_target_camera.h"
#include "game/screens/panel_user_input.h"
#include "game/screens/runtime_debug_logger.h"
#include "game/screens/small_panels.h"
#include "game/screens/ui_main_menu.h"
#include "game/screens/ui_manager_extension.h"
#include "game/screens/user_reporter.h"

namespace Game {

void RegisterScreens() {
  using Engine::ComponentClasses;
  // The names are in alphabetical order, and a new component of this folder belongs in the list
  // too. The includes above provide the full definition of each class, which a mere forward
  // declaration wouldn't.
  ComponentClasses::Register<ButtonUIUserOpen, ItemGradeSelector, PanelCount, PanelFocusInputField, PanelIcon,
                             PanelIconWithCount, PanelInteractionIcon, PanelInteractionIconElement,
                             PanelItemInventoryElement, PanelLocalTime, PanelRenderTargetCamera, PanelUserInputDefault,
                             PanelUserInputDrawing, PanelUserMoney, RuntimeDebugLogger, UIMainMenu, UIManagerExtension,
                             UserProfile, UserReportForm, UserReporter, UserUIOpenButton>();
}

}  // namespace Game
