/*
 * Connects the server's match pushes to the match that is running when they arrive.
 * HandleBasketballMatch registers one handler per packet type, and ForWorld wraps each of them
 * with the lookup of the current match. Almost all the work is then done by the match object
 * itself; a refused action is the exception and is dealt with here.
 */
#include "game/basketball/action_answers.h"
#include "game/basketball/match/world_object_basketball.h"
#include "net/push_handlers.h"
#include "net/schema/basketball.h"

namespace Game {

// Handles a push of type `T` while the player is in a match. At other times it is ignored.
template <class T, class F>
static void ForWorld(F handle) {
  // The match is looked up at each push and not captured, so the handlers can be registered before
  // a match exists and serve later ones too.
  Tavi::OnPush<T>([handle](const auto& packet) {
    if (auto* match = WorldObjectBasketBall::Current()) handle(*match, packet);
  });
}

// Ends an action that the server has refused.
static void OnError(WorldObjectBasketBall& match, const Packet::BasketballErrorServerNotify& packet) {
  using enum BasketBallCharacterStateType;
  auto* player = match.FindPlayer(packet.UserIndex());
  // A player who is receiving a pass or is in a ceremony is left in that state.
  if (player && !player->In({PassReceive, Ceremony})) player->Idle(true, false);
}

void HandleBasketballMatch() {
  using World = WorldObjectBasketBall;
  ForWorld<Packet::BasketballInitServerNotify>([](World& match, auto& packet) { match.InitFromServer(*packet); });
  // This handler passes on the shared pointer and not a reference, because the match needs the
  // packet again after its opening sequence.
  ForWorld<Packet::BasketballPlayResetServerNotify>([](World& match, auto& packet) { match.ResetFromServer(packet); });
  ForWorld<Packet::BasketballGoalServerNotify>([](World& match, auto& packet) { match.GoalFromServer(*packet); });
  ForWorld<Packet::BasketballTimeOverServerNotify>(
      [](World& match, auto& packet) { match.TimeOverFromServer(*packet); });
  ForWorld<Packet::BasketballAttackTimeClearServerNotify>(
      [](World& match, auto& packet) { match.AttackTimeClearFromServer(*packet); });
  ForWorld<Packet::BasketballBallClearServerNotify>([](World& match, auto&) { match.BallClearFromServer(); });
  ForWorld<Packet::BasketballEndServerNotify>([](World& match, auto& packet) { match.EndFromServer(packet); });
  ForWorld<Packet::BasketballErrorServerNotify>([](World& match, auto& packet) { OnError(match, *packet); });
  ForWorld<Packet::ContentsAISettingServerNotify>(
      [](World& match, auto& packet) { match.BindingCharacterControllersOnContentsAISetting(*packet); });
}

}  // namespace Game
