/*
 * Makes the startup components and the character creation world known by name to the rest of the
 * program. RegisterStartup has to run before scenes that hold these components are loaded, and a
 * new component of this folder needs a place in its list.
 */
#include "game/register.h"

#include "game/startup/front_end_screens.h"
#include "game/startup/intro.h"
#include "game/startup/option_panels.h"
#include "game/startup/panel_login_select.h"
#include "game/startup/panel_terms_popup.h"
#include "game/startup/scene_startup_character_create.h"
#include "game/startup/scene_startup_entry.h"
#include "game/startup/scene_startup_launcher.h"
#include "game/startup/scene_startup_world.h"
#include "game/startup/system_instance.h"
#include "game/startup/ui_option.h"
#include "game/startup/ui_popup_terms.h"
#include "game/startup/ui_title.h"
#include "game/world/world_kinds.h"

namespace Game {

void RegisterStartup() {
  using Engine::ComponentClasses;
  ComponentClasses::Register<Intro, PanelLoginSelect, PanelOptionAccount, PanelOptionGame, PanelOptionGraphic,
                             PanelOptionService, PanelTermsPopup, SceneStartupCharacterCreate, SceneStartupEntry,
                             SceneStartupLauncher, SceneStartupWorld, SystemInstance, UIDownload, UIEmpty, UILoading,
                             UIOption, UIPopupMaintenance, UIPopupTerms, UITitle, WorldObjectCharacterCreate>();
  // The world consists of two scenes. SceneStartupCharacterCreate looks for "_Env" in the name to
  // do its setup, so that part must stay in one of them.
  WorldKinds::Add(
      Packet::ServerTypeEnum::CharCreateScene, {},
      {.scenes = {"CharacterCreate/CharacterCreate", "CharacterCreate/CharacterCreate_Env"}, .needsUser = false});
}

}  // namespace Game
