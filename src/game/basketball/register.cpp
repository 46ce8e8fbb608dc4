/*
 * Enters basketball into the program's tables: its component classes, its handlers for actions and
 * for the match, and the kind of world it is played in. `RegisterBasketball` is the single entry
 * point. The classes are named one by one as template arguments, so a new component of this game
 * has to be added to one of the lists by hand.
 */
#include "game/register.h"

#include "game/basketball/action_answers.h"
#include "game/basketball/ball/ball_picture.h"
#include "game/basketball/ball/ball_state_machine.h"
#include "game/basketball/match/court_objects.h"
#include "game/basketball/match/world_object_basketball.h"
#include "game/basketball/qa/qa_manager.h"
#include "game/basketball/qa/qa_panels.h"
#include "game/basketball/qa/simulators.h"
#include "game/basketball/screens/effect_screens.h"
#include "game/basketball/screens/match_hud.h"
#include "game/basketball/screens/panel_basketball_navigation.h"
#include "game/basketball/screens/result_screen.h"
#include "game/world/world_kinds.h"
#include "ui/ui_ids.h"

namespace Game {

void RegisterBasketball() {
  using Engine::ComponentClasses;
  ComponentClasses::Register<BasketBallBallPicture, BasketBallBallStateMachine, BasketBallCharacterStateMachine,
                             BasketBallGoalPost, BasketBallMarker, BasketBallPosition, BasketBallUserPositionIcon,
                             UserNameObjectBasketBall, WorldObjectBasketBall>();
  // `MatchEffect` is the shared parent of the effect screens and the entry screen, so it is
  // entered as a base, while the screens themselves stand in the next list.
  ComponentClasses::RegisterBase<MatchEffect>();
  ComponentClasses::Register<
      BasketBallEntryTeamElement, BasketBallPersonalRecordElementUI, BasketBallResultElementUI, MatchButton,
      PanelBasketBallEntryTeam, PanelBasketBallNavigation, PanelBasketBallNavigationElement, PanelBasketBallScoreBoard,
      ScrollBasketBallResult, ScrollBasketBallScorePersonalRecord, UIBasketBallEffectAttackDefenseChange,
      UIBasketBallEffectAttackTimeOver, UIBasketBallEffectGameOver, UIBasketBallEffectGameOverBuzzerBeater,
      UIBasketBallEffectGameStart, UIBasketBallEffectGoalIn, UIBasketBallEffectTimeOver, UIBasketBallEnd,
      UIBasketBallEntry, UIBasketBallMain>();
  // `BasketBallSimulator` isn't in this list, since its pure virtual methods keep it from being
  // created. The simulators that fill them in are.
  ComponentClasses::Register<BasketBallBlockSimulator, BasketBallEffectTester, BasketBallInterceptSimulator,
                             BasketBallShootSimulator, MovePositionInfomation, PanelQA, PanelQABasketBall,
                             PanelQADefault, PanelQAGMCommand, PanelQAMove, QAManager,
                             WorldObjectBasketBallSimulator>();
  HandleBasketballActions();
  HandleBasketballMatch();
  // The server type and the contents type together say which world this describes.
  WorldKinds::Add(Packet::ServerTypeEnum::ContentsServer, Packet::MatchingContentsType::Basketball,
                  {.scenes = {"BasketBall/BasketBall", "BasketBall/BasketBall2_Env"},
                   .loadingScreen = Tavi::UIUserType::LoadingBasketBall,
                   .hidesLoadingItself = true});
}

}  // namespace Game
