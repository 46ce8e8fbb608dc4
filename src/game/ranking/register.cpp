/*
 * Registers the component classes of the boards, the lists and the ranking screen, and hooks up
 * the push with the player's own rank. RegisterGame calls it once at the start.
 */
#include "game/register.h"

#include "game/ranking/ranking_board.h"
#include "game/ranking/ranking_requests.h"
#include "game/ranking/ui_contents_ranking.h"

namespace Game {

void RegisterRanking() {
  Engine::ComponentClasses::Register<CharacterActionObjectContentsRanking, ContentsListElementUI,
                                     ContentsRankingElementUI, PanelRankingObject, PanelUserRanking,
                                     RankingObjectElementUI, RankingPreviewUpdateArea, ScrollViewContentsList,
                                     ScrollViewContentsRanking, UIContentsRanking>();
  HandleRanking();
}

}  // namespace Game
