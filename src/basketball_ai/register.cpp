/*
 * Enters the component classes of the basketball screens, lobbies and test tools into the engine's
 * registry. Two bases go in by RegisterBase, the others by Register in three groups: match, lobby
 * and QA. A new class needs both its header above and its name in a list; the compiler doesn't
 * notice a name left out.
 */
#include "flow/register.h"

#include "basketball_ai/effect_screens.h"
#include "basketball_ai/lobby/ui_basketball_position_select.h"
#include "basketball_ai/lobby/ui_basketball_team_lobby.h"
#include "basketball_ai/lobby/ui_matching_character_view.h"
#include "basketball_ai/lobby/ui_matching_waiting.h"
#include "basketball_ai/lobby/ui_team_lobby.h"
#include "basketball_ai/match_hud.h"
#include "basketball_ai/match_screens.h"
#include "basketball_ai/panel_basketball_navigation.h"
#include "basketball_ai/qa/qa_panels.h"
#include "basketball_ai/qa/simulators.h"
#include "basketball_ai/qa_manager.h"
#include "basketball_ai/result_screen.h"

namespace Game {

void RegisterMatchScreens() {
  using Engine::ComponentClasses;
  // MatchNotice has no screen id of its own; the notices derived from it have one each and name it
  // as their base in FIELDS.
  ComponentClasses::RegisterBase<MatchEffect, MatchNotice>();
  // The notices are listed one by one although their base is entered above, so a further notice
  // belongs in this list too.
  ComponentClasses::Register<BasketBallEntryTeamElement, BasketBallPersonalRecordElementUI, BasketBallResultElementUI,
                             PanelBasketBallEntryTeam, PanelBasketBallNavigation, PanelBasketBallNavigationElement,
                             ScrollBasketBallResult, MatchButton, PanelBasketBallScoreBoard, QAManager,
                             ScrollBasketBallScorePersonalRecord, UIBasketBallEffectAttackDefenseChange,
                             UIBasketBallEffectAttackTimeOver, UIBasketBallEffectGameOver,
                             UIBasketBallEffectGameOverBuzzerBeater, UIBasketBallEffectGameStart,
                             UIBasketBallEffectGoalIn, UIBasketBallEffectTimeOver, UIBasketBallEnd, UIBasketBallEntry,
                             UIBasketBallMain, UIBasketBallTeamLobby, UILoadingBasketBall, UIMatchingWaitingReenter>();
  // Parts are listed beside the screens that hold them: UITeamLobby, for example, has a
  // PanelMatchingMode as its child.
  ComponentClasses::Register<BasketBallStatElement, MatchingModeElementUI, PanelBasketBallStartCountDown,
                             PanelBasketballMatchingWating, PanelCharacterPreviewBasketBallTeamLobby, PanelMatchingMode,
                             ScrollViewMatchingMode, ScrollViewTeamPosition, TeamPositionElementUI,
                             UIBasketBallPositionSelect, UIMatchingCharacterView, UIMatchingWaiting,
                             UIMatchingWaitingOtherPlayer, UITeamLobby>();
  // No condition guards the test tools: wherever this function runs, they are registered like the
  // rest.
  ComponentClasses::Register<BasketBallBlockSimulator, BasketBallEffectTester, BasketBallInterceptSimulator,
                             BasketBallShootSimulator, MovePositionInfomation, PanelQA, PanelQABasketBall,
                             PanelQADefault, PanelQAGMCommand, PanelQAMove, WorldObjectBasketBallSimulator>();
}

}  // namespace Game
