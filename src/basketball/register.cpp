/*
 * Makes basketball part of the app: its component classes enter the engine's registry, the
 * handlers for server answers are installed, and a world kind is added under the pair of contents
 * server and basketball.
 */
#include "flow/register.h"

#include "basketball/action_answers.h"
#include "basketball/ball/ball_state_machine.h"
#include "basketball/match/court_objects.h"
#include "basketball/match/world_object_basketball.h"
#include "flow/world/world_kinds.h"

namespace Game {

void RegisterBasketball() {
  using Engine::ComponentClasses;
  ComponentClasses::Register<BasketBallBallStateMachine, BasketBallCharacterStateMachine, BasketBallGoalPost,
                             BasketBallMarker, BasketBallPosition, BasketBallUserPositionIcon, UserNameObjectBasketBall,
                             WorldObjectBasketBall>();
  // Both are meant to run once, at the app's start, so this function must run once too.
  HandleBasketballActions();
  HandleBasketballMatch();
  WorldKinds::Add(Packet::ServerTypeEnum::ContentsServer, Packet::MatchingContentsType::Basketball,
                  {.scenes = {"BasketBall/BasketBall", "BasketBall/BasketBall2_Env"},
                   .loadingScreen = Tavi::UIUserType::LoadingBasketBall,
                   .hidesLoadingItself = true});
}

}  // namespace Game
