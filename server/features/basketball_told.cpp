// Actions that need no decision: the referee passes them on to the clients.
#include "server/features/basketball_referee.h"

namespace Server {

// The one handler here that uses its sender: it goes into the options as the exception, so the
// client that reports the pose doesn't get its own report back. The other handlers pass empty
// options and so name no exception.
void BasketballReferee::Hear(int sender, const Packet::BasketballPoseChangeClientNotify& a) {
  Say<Packet::BasketballPoseChangeServerNotify>({.except = sender}, a.UserIndex(), a.Pose());
}

// The sender stays unnamed because nothing here depends on it. The packet itself carries the index
// of the acting player, and that index is what goes out to the clients. The handlers below work in
// the same way.
void BasketballReferee::Hear(int, const Packet::BasketballPassRequestClientNotify& a) {
  Say<Packet::BasketballPassRequestServerNotify>({}, a.UserIndex());
}

void BasketballReferee::Hear(int, const Packet::BasketballKnockBackClientNotify& a) {
  Say<Packet::BasketballKnockBackServerNotify>({}, a.UserIndex(), a.Type());
}

void BasketballReferee::Hear(int, const Packet::BasketballPenetrationClientNotify& a) {
  Say<Packet::BasketballPenetrationServerNotify>({}, a.UserIndex(), a.RotationAngle());
}

void BasketballReferee::Hear(int, const Packet::BasketballPenetrationMoveClientNotify& a) {
  Say<Packet::BasketballPenetrationMoveServerNotify>({}, a.UserIndex(), a.Cancelled(), a.Left(), a.IsPostup());
}

void BasketballReferee::Hear(int, const Packet::BasketballAnkleBreakClientNotify& a) {
  Say<Packet::BasketballAnkleBreakServerNotify>({}, a.UserIndex(), a.MarkedUserIndex(), a.RotationAngle(), a.IsStrong(),
                                                a.Left());
  // The buff goes to the marked user, not to the one whose index the packet gives as the actor.
  // Its length in seconds comes from the basketball design table.
  Encourage(a.MarkedUserIndex(), Game::DesignManager::GetBasketBallDesign()->BuffAnkleBreakTimeSec);
}

void BasketballReferee::Hear(int, const Packet::BasketballScreenClientNotify& a) {
  Say<Packet::BasketballScreenServerNotify>({}, a.UserIndex(), a.Screen());
}

void BasketballReferee::Hear(int, const Packet::BasketballScreenFailClientNotify& a) {
  Say<Packet::BasketballScreenFailServerNotify>({}, a.UserIndex(), a.ScreenUserIndex());
}

void BasketballReferee::Hear(int, const Packet::BasketballScreenCollisionClientNotify& a) {
  Say<Packet::BasketballScreenCollisionServerNotify>({}, a.UserIndex(), a.Left());
}

void BasketballReferee::Hear(int, const Packet::BasketballPivotRotationClientNotify& a) {
  Say<Packet::BasketballPivotRotationServerNotify>({}, a.UserIndex(), a.Type());
}

void BasketballReferee::Hear(int, const Packet::BasketballPostupAttackClientNotify& a) {
  Say<Packet::BasketballPostupAttackServerNotify>({}, a.UserIndex(), a.Enable(), a.Left());
}

void BasketballReferee::Hear(int, const Packet::BasketballPostupDefendClientNotify& a) {
  Say<Packet::BasketballPostupDefendServerNotify>({}, a.UserIndex(), a.TargetUserIndex(), a.Enable());
}

void BasketballReferee::Hear(int, const Packet::BasketballPostupActionClientNotify& a) {
  Say<Packet::BasketballPostupActionServerNotify>({}, a.UserIndex(), a.TargetUserIndex(), a.Action(), a.Direction());
  // Postup actions are all passed on, but only a knockdown by collision also gives a buff. Here it
  // goes to the acting user and not to the target, the other way round than for an ankle break,
  // and it has a duration of its own in the design table.
  if (a.Action() == Packet::BasketballPostupActionType::CollisionKnockdown)
    Encourage(a.UserIndex(), Game::DesignManager::GetBasketBallDesign()->BuffPostupTimeSec);
}

void BasketballReferee::Hear(int, const Packet::BasketballBoxoutClientNotify& a) {
  Say<Packet::BasketballBoxoutServerNotify>({}, a.UserIndex(), a.Enable());
}

}  // namespace Server
