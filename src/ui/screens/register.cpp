/*
 * Registers the game's own UI component classes with the engine, as RegisterFramework does for the
 * framework's.
 */
#include "flow/register.h"

#include "ui/hud/item_panels.h"
#include "ui/hud/panel_interaction_icon.h"
#include "ui/hud/panel_render_target_camera.h"
#include "ui/hud/panel_user_input.h"
#include "ui/hud/small_panels.h"
#include "ui/screens/runtime_debug_logger.h"
#include "ui/screens/ui_main_menu.h"
#include "ui/screens/ui_manager_extension.h"
#include "ui/screens/user_reporter.h"

namespace Game {

void RegisterScreens() {
  using Engine::ComponentClasses;
  // The classes are template arguments, so a new one needs its header above as well as an entry
  // here. Framework classes belong in RegisterFramework's lists.
  ComponentClasses::Register<ButtonUIUserOpen, ItemGradeSelector, PanelCount, PanelFocusInputField, PanelIcon,
                             PanelIconWithCount, PanelInteractionIcon, PanelInteractionIconElement,
                             PanelItemInventoryElement, PanelLocalTime, PanelRenderTargetCamera, PanelUserInputDefault,
                             PanelUserInputDrawing, PanelUserMoney, RuntimeDebugLogger, UIMainMenu, UIManagerExtension,
                             UserProfile, UserReportForm, UserReporter, UserUIOpenButton>();
}

}  // namespace Game
