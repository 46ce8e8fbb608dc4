#include "flow/register.h"

#include "basketball_ai/match_screens.h"
#include "basketball_ai/qa_manager.h"

namespace Game {

void RegisterMatchScreens() {
  using Engine::ComponentClasses;
  ComponentClasses::RegisterBase<MatchNotice>();
  ComponentClasses::Register<QAManager, UIBasketBallEffectAttackDefenseChange, UIBasketBallEffectAttackTimeOver,
                             UIBasketBallEffectGameOver, UIBasketBallEffectGameOverBuzzerBeater,
                             UIBasketBallEffectGameStart, UIBasketBallEffectGoalIn, UIBasketBallEffectTimeOver,
                             UIBasketBallEnd, UIBasketBallEntry, UIBasketBallMain, UIBasketBallTeamLobby,
                             UILoadingBasketBall, UIMatchingWaitingReenter>();
}

}  // namespace Game
