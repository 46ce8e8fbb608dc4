/*
 * Registers the screens, panels and scene starters that come before the first real world, and
 * describes the character creation world to WorldKinds.
 */
#include "flow/register.h"

#include "flow/startup/front_end_screens.h"
#include "flow/startup/intro.h"
#include "flow/startup/option_panels.h"
#include "flow/startup/panel_login_select.h"
#include "flow/startup/panel_terms_popup.h"
#include "flow/startup/scene_startup_character_create.h"
#include "flow/startup/scene_startup_entry.h"
#include "flow/startup/scene_startup_launcher.h"
#include "flow/startup/scene_startup_world.h"
#include "flow/startup/system_instance.h"
#include "flow/startup/ui_option.h"
#include "flow/startup/ui_popup_terms.h"
#include "flow/startup/ui_title.h"
#include "flow/world/world_kinds.h"

namespace Game {

void RegisterStartup() {
  using Engine::ComponentClasses;
  ComponentClasses::Register<Intro, PanelLoginSelect, PanelOptionAccount, PanelOptionGame, PanelOptionGraphic,
                             PanelOptionService, PanelTermsPopup, SceneStartupCharacterCreate, SceneStartupEntry,
                             SceneStartupLauncher, SceneStartupWorld, SystemInstance, UIDownload, UIEmpty, UILoading,
                             UIOption, UIPopupMaintenance, UIPopupTerms, UITitle, WorldObjectCharacterCreate>();
  // A newcomer has no character yet, so needsUser is false, in line with RequestWorldInfo, which
  // asks for no user info on this server type. No requests are listed either. The second scene
  // carries the "_Env" for which SceneStartupCharacterCreate waits.
  WorldKinds::Add(
      Packet::ServerTypeEnum::CharCreateScene, {},
      {.scenes = {"CharacterCreate/CharacterCreate", "CharacterCreate/CharacterCreate_Env"}, .needsUser = false});
}

}  // namespace Game
