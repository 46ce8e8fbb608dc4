/*
 * Prepares the game before the first scene needs it. It names the component classes, switches off
 * collisions between certain layers, and fills the slots of UpwardCalls, through which the network
 * code reaches screens and worlds without knowing them. The functions in those slots look up their
 * manager when they are called, not when they are stored.
 */
#include "flow/register.h"

#include "character/character_object_default.h"
#include "character/register.h"
#include "core/constant.h"
#include "engine/bodies/physics.h"
#include "flow/chat/chatting_log.h"
#include "flow/chat/panel_chatting.h"
#include "flow/city/world_object_city.h"
#include "flow/quest/quest_panels.h"
#include "flow/quest/tutorial_area.h"
#include "flow/quest/tutorial_panels.h"
#include "flow/startup/option_panels.h"
#include "flow/startup/panel_login_select.h"
#include "flow/startup/panel_terms_popup.h"
#include "flow/startup/scene_startup_entry.h"
#include "flow/startup/scene_startup_launcher.h"
#include "flow/startup/scene_startup_world.h"
#include "flow/startup/system_instance.h"
#include "flow/world/gates.h"
#include "flow/world/presence.h"
#include "flow/world/world_manager.h"
#include "housing/land_object.h"
#include "net/upward_calls.h"
#include "ui/hud/item_panels.h"
#include "ui/hud/panel_interaction_icon.h"
#include "ui/hud/panel_render_target_camera.h"
#include "ui/hud/panel_user_input.h"
#include "ui/hud/small_panels.h"
#include "ui/screens/front_end_screens.h"
#include "ui/screens/runtime_debug_logger.h"
#include "ui/screens/ui_beginning_quest.h"
#include "ui/screens/ui_chatting_gm_notice.h"
#include "ui/screens/ui_city_main.h"
#include "ui/screens/ui_main_menu.h"
#include "ui/screens/ui_manager_extension.h"
#include "ui/screens/ui_navigation.h"
#include "ui/screens/ui_option.h"
#include "ui/screens/ui_popup_terms.h"
#include "ui/screens/ui_title.h"
#include "ui/screens/ui_tutorial.h"
#include "ui/screens/user_reporter.h"
#include "ui/ui_manager.h"

namespace Game {

using Tavi::UIManager;

// Each call takes one group: scenes, gates and world objects, then whole screens, small panels,
// chat, and last quests with navigation. A class has to be named here before the engine's registry
// can know it from this function.
static void RegisterComponents() {
  using Engine::ComponentClasses;
  ComponentClasses::Register<GateCityObject, GateZundTowerObject, LandObject, NavigationWaypointObject,
                             PanelLoginSelect, PanelOptionAccount, PanelOptionGame, PanelOptionGraphic,
                             PanelOptionService, PanelTermsPopup, SceneStartupEntry, SceneStartupLauncher,
                             SceneStartupWorld, SystemInstance, WorldObjectCity>();
  ComponentClasses::Register<UIChattingGMNotice, UICityMain, UIDownload, UIEmpty, UILoading, UIMainMenu,
                             UIManagerExtension, UIOption, UIPopupMaintenance, UIPopupTerms, UITitle, UITutorial,
                             RuntimeDebugLogger, UserReportForm, UserReporter>();
  ComponentClasses::Register<ButtonUIUserOpen, ItemGradeSelector, PanelCount, PanelFocusInputField, PanelIcon,
                             PanelIconWithCount, PanelInteractionIcon, PanelInteractionIconElement,
                             PanelItemInventoryElement, PanelLocalTime, PanelRenderTargetCamera, PanelUserInputDefault,
                             PanelUserInputDrawing, PanelUserMoney, UserProfile, UserUIOpenButton>();
  ComponentClasses::Register<ChattingManager, ChattingUIMessageElementUI, PanelChattingBasic, PanelSpeechBalloon,
                             ScrollViewChattingUIMessages>();
  ComponentClasses::Register<BeginningQuestElementUI, ButtonBeginningQuest, ButtonGuideInfo, ButtonNavigationCancel,
                             ButtonNavigationPopup, ButtonTutorial, PanelDialogue, PanelImageTutorial,
                             PanelQuestMission, ScrollViewBeginningQuest, TutorialAreaObject, UIBeginningQuest,
                             UINavigation, UINavigationPopup>();
  // WorldObject is the base from which worlds such as WorldObjectCity derive, so it goes in
  // through RegisterBase, apart from the classes above.
  ComponentClasses::RegisterBase<WorldObject>();
}

// Players pass through those who are busy with something, and furniture lets in who uses it.
static void SetLayers() {
  using Layer = Tavi::Constant::Layer;
  auto& layers = Engine::Physics::World().layers;
  // Two busy layers against three make six calls. CharacterIgnore with CharacterGhost comes up
  // twice, once in each order. Character against Character is not among them, so that pair keeps
  // its setting.
  for (int busy : {Layer::CharacterIgnore(), Layer::CharacterGhost()})
    for (int other : {Layer::Character(), Layer::CharacterIgnore(), Layer::CharacterGhost()})
      layers.SetCollide(busy, other, false);
  // This holds for CharacterGhost alone; CharacterIgnore keeps its setting towards furniture.
  layers.SetCollide(Layer::CharacterGhost(), Layer::Furniture(), false);
}

// A socket can close at a moment when there is no manager, no world or no player. Each step is
// therefore checked, and the call ends quietly at the first one that is missing.
static void TellAction() {
  auto* world = WorldManager::IsInstantiated() ? WorldManager::Instance().CurrentWorld() : nullptr;
  auto* player = world ? world->GetPlayer<CharacterObjectDefault>() : nullptr;
  if (player) player->Action().ActionWhenClosedSocket();
}

// The slots are simply assigned, so a second call would replace the functions rather than add to
// them. None of the lambdas captures anything, so they hold no object alive and depend on none
// that could go away.
static void ConnectNetwork() {
  auto& calls = Tavi::UpwardCalls::Current();
  calls.ShowWaiting = [] { UIManager::Instance().ShowWaiting(); };
  calls.BackWaiting = [](bool all) {
    // A waiting screen can only be taken away where a UIManager exists, so Instance is left alone
    // when there is none. ShowWaiting above has no such check, as it needs the manager to show
    // anything.
    if (UIManager::IsInstantiated()) UIManager::Instance().BackWaiting(all);
  };
  calls.ShowNetworkError = [](int code) { UIManager::Instance().ShowNetworkError(code); };
  calls.ShowServerError = [](bool restart, int code) { UIManager::Instance().ShowServerError(restart, code); };
  calls.ShowAuthError = [] { UIManager::Instance().ShowAuthError(); };
  // Without a manager no change can be under way, and the answer is false before Instance is
  // reached.
  calls.IsChangingWorld = [] { return WorldManager::IsInstantiated() && WorldManager::Instance().IsChangingWorld(); };
  // The flag is kept in the manager and not in a world, so it stays when the world changes.
  calls.SetIsGm = [](bool isGm) { WorldManager::Instance().IsGm = isGm; };
  calls.StartServerTime = [](long long time) { WorldManager::Instance().ServerTime.Start(time); };
  calls.ActionWhenClosedSocket = TellAction;
}

// Characters, presence and chat bring their own registration; the three steps between them are the
// static functions above.
void RegisterGame() {
  RegisterCharacter();
  RegisterComponents();
  SetLayers();
  ConnectNetwork();
  RegisterPresence();
  RegisterChat();
}

}  // namespace Game
