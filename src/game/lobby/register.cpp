/*
 * Makes the lobby known to the engine and the network layer. It registers the component classes of
 * the lobby's screens and their parts, then installs the handlers for the server's pushes about
 * basketball teams.
 */
#include "game/register.h"

#include "game/lobby/basketball_team_requests.h"
#include "game/lobby/match_screens.h"
#include "game/lobby/ui_basketball_position_select.h"
#include "game/lobby/ui_basketball_team_lobby.h"
#include "game/lobby/ui_contents_enter_popup.h"
#include "game/lobby/ui_matching_character_view.h"
#include "game/lobby/ui_matching_waiting.h"
#include "game/lobby/ui_team_lobby.h"

namespace Game {

void RegisterLobby() {
  using Engine::ComponentClasses;
  // Plain list data such as MatchingModeElement isn't registered, because it is not a component;
  // its row class MatchingModeElementUI is.
  ComponentClasses::Register<BasketBallStatElement, MatchingModeElementUI, PanelBasketBallStartCountDown,
                             PanelBasketballMatchingWating, PanelCharacterPreviewBasketBallTeamLobby, PanelMatchingMode,
                             ScrollViewMatchingMode, ScrollViewTeamPosition, TeamPositionElementUI,
                             UIBasketBallPositionSelect, UIBasketBallTeamLobby, UIContentsEnterPopup,
                             UILoadingBasketBall, UIMatchingCharacterView, UIMatchingWaiting,
                             UIMatchingWaitingOtherPlayer, UIMatchingWaitingReenter, UITeamLobby>();
  HandleBasketballTeam();
}

}  // namespace Game
