/*
 * Sets up what the city needs before anyone enters it. It names the component classes, starts the
 * handlers for the event, the rankings and the basketball team, and describes the city to
 * WorldKinds by its server type, its scenes and its requests.
 */
#include "flow/register.h"

#include "flow/city/basketball_team_requests.h"
#include "flow/city/cbt_event_panels.h"
#include "flow/city/cbt_event_requests.h"
#include "flow/city/ranking_board.h"
#include "flow/city/ranking_requests.h"
#include "flow/city/ui_cbt_event.h"
#include "flow/city/ui_city_main.h"
#include "flow/city/ui_contents_enter_popup.h"
#include "flow/city/ui_contents_ranking.h"
#include "flow/city/world_object_city.h"
#include "flow/world/world_kinds.h"
#include "housing/land_requests.h"

namespace Game {

void RegisterCity() {
  using Engine::ComponentClasses;
  ComponentClasses::Register<ButtonCBTEvent, CbtBasketballNaviButton, PanelEventNotification, UICBTEvent,
                             UIContentsEnterPopup, UIPopupCodeEvent>();
  ComponentClasses::Register<CharacterActionObjectContentsRanking, ContentsListElementUI, ContentsRankingElementUI,
                             PanelRankingObject, PanelUserRanking, RankingObjectElementUI, RankingPreviewUpdateArea,
                             ScrollViewContentsList, ScrollViewContentsRanking, UICityMain, UIContentsRanking,
                             WorldObjectCity>();
  HandleCBTEvent();
  HandleRanking();
  HandleBasketballTeam();
  // The requests are given as functions, so registering sends nothing. The scene names are folder
  // and file, the same pairs that WorldScenes builds: "City" with "_Env" gives City/City_Env.
  WorldKinds::Add(Packet::ServerTypeEnum::WorldServer, {},
                  {.scenes = {"City/City", "City/City_Env"},
                   .requests = {PacketHandlerWorld::Land::LandListInfoClient,
                                [] { return PacketHandlerWorld::CBTEvent::BetaReferralCodeCheckClient().AsUnit(); }}});
}

}  // namespace Game
