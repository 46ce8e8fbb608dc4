// Handles the server's answers to players' actions. The client that controls the player has already begun the action,
// and only needs the outcome. On all others, the answer begins it.
#include "game/basketball/action_answers.h"

#include "core/debugger.h"
#include "game/basketball/ball/ball_state_machine.h"
#include "game/basketball/match/court_objects.h"
#include "game/basketball/match/world_object_basketball.h"
#include "game/character/character_movement_default.h"
#include "game/world/world_manager.h"
#include "net/packet_extension.h"
#include "net/push_handlers.h"
#include "net/schema/basketball.h"
#include "net/schema/basketball_action.h"

namespace Game {

using Machine = BasketBallCharacterStateMachine;
using Packet::BasketballPostupActionType;
using enum BasketBallCharacterStateType;
using IconType = BasketBallMarker::IconType;
using Tavi::PacketExtension::Read;

static WorldObjectBasketBall* Match() { return WorldObjectBasketBall::Current(); }
// Null if there is no match, or no such player in it.
static Machine* Find(int userIndex) {
  auto* match = Match();
  return match ? match->FindPlayer(userIndex) : nullptr;
}
static void ShowIcon(const Machine* player, IconType icon) {
  if (player && player->Marker()) player->Marker()->ShowIcon(icon);
}

// Gives the ball to a player who passes or shoots, in case this phone was asleep when they got it.
static void TakeUnseen(Machine& player) {
  auto& ball = *player.WorldInfo->Ball;
  if (!player.IsControllable() && !ball.IsOwned(player)) ball.Own(player, false);
}

// Gives the ball to a player who has caught it, but isn't reaching for it on this phone: it doesn't know yet that
// another client controls the player now, or the player has begun something else.
static void TakeUnlessReaching(Machine& player, BasketBallCharacterStateType reaching) {
  if (!player.Is(reaching)) player.WorldInfo->Ball->Own(player, true);
}

// ---------- shots ----------

// If the tables have neither the shot nor another one from that place, the player stops shooting.
void ShootFromServer(Machine& player, const Packet::BasketballShootServerNotify& packet) try {
  player.ShootInfo.SetResponse(player.IsControllable(), packet);
  if (player.IsControllable()) return;
  TakeUnseen(player);
  player.ShootFakeInfo.Clear();
  player.ChangeState(ShootPhase1);
} catch (const std::exception& error) {
  Tavi::Debugger::LogException(error);
  player.Idle(true, false);
}

static void ShootFakeFromServer(Machine& player, const Packet::BasketballShootFakeServerNotify& packet) {
  if (player.IsControllable()) return;
  player.ShootFakeInfo.Set(packet.UserIndex(), packet.Fake());
  if (!packet.Fake()) return;
  // The news may be so late that this phone already shows a real shot. But the player has kept the ball, unless
  // somebody has knocked it away.
  auto& ball = *player.WorldInfo->Ball;
  if (ball.LastOwnedCharacter == &player && ball.In({BasketBallBallStateType::Shoot, BasketBallBallStateType::Rim})) {
    ball.Own(player, false);
    player.WorldInfo->World->AttackTimeResume(player);
  }
  if (player.Is(ShootPhase2)) player.Idle(true, false);
}

void BlockFromServer(Machine& player, const Packet::BasketballBlockingServerNotify& packet) {
  player.BlockInfo.SetResponse(player.IsControllable(), packet);
  if (!player.IsControllable()) player.ChangeState(Block);
  if (!packet.Success()) return;
  for (auto* other : player.WorldInfo->World->GetPlayers())
    if (other->Is(ShootPhase2)) other->ShootInfo.SetShootBlocked();
}

static void ReboundFromServer(Machine& player, const Packet::BasketballReboundServerNotify& packet) {
  player.ReboundInfo.SetResponse(player.IsControllable(), packet);
  if (!player.IsControllable()) player.ChangeState(Rebound);
}

static void ReboundResultFromServer(Machine& player, const Packet::BasketballReboundResultServerNotify& packet) {
  player.ReboundInfo.SetResponseDelayed(packet);
  if (packet.Success()) TakeUnlessReaching(player, Rebound);
}

// ---------- passes ----------

// Lets the ball fly although the player isn't passing on this phone: see `TakeUnlessReaching`.
static void PassUnseen(Machine& passer, Machine& receiver) {
  auto& ball = *passer.WorldInfo->Ball;
  auto& info = receiver.PassInfo;
  if (!ball.IsOwned(passer)) ball.Own(passer, false);
  ball.Pass(passer, receiver, info.PassType, info.ReceiveType, info.PasserPosition, info.PassSpeedPlane,
            info.TimerInterceptable.RemainingSecClamp());
}

// If the server names a receiver who isn't there, the player stops passing.
void PassFromServer(const Packet::BasketballPassServerNotify& packet, Machine* passer, Machine* receiver) {
  if (!receiver) {
    if (passer) passer->Idle(true, false);
    return;
  }
  if (passer) TakeUnseen(*passer);
  if (passer) passer->PassInfo.SetResponse(packet, passer, receiver);
  if (passer && !passer->IsControllable()) passer->ChangeState(Pass);
  receiver->PassInfo.SetResponse(packet, passer, receiver);
  if (passer && !passer->Is(Pass)) PassUnseen(*passer, *receiver);
  if (packet.NicePass()) ShowIcon(receiver, IconType::NicePass);
  receiver->ChangeState(PassReceive);
}

static void OnPass(const Packet::BasketballPassServerNotify& packet) {
  PassFromServer(packet, Find(packet.UserIndex()), Find(packet.ReceiveUserIndex()));
}

static void PassRequestFromServer(Machine& player, const Packet::BasketballPassRequestServerNotify&) {
  if (!player.IsControllable()) player.PassRequested = true;
}

void InterceptFromServer(const Packet::BasketballInterceptServerNotify& packet, Machine* player, Machine* passer,
                         Machine* receiver) {
  for (auto* each : {passer, receiver})
    if (each) each->PassInfo.SetIntercepted();
  if (!player) return;
  player->InterceptInfo.SetResponse(player->IsControllable(), packet, passer, receiver);
  if (!player->IsControllable()) player->ChangeState(Intercept);
}

static void OnIntercept(const Packet::BasketballInterceptServerNotify& packet) {
  InterceptFromServer(packet, Find(packet.UserIndex()), Find(packet.PassUserIndex()), Find(packet.ReceiveUserIndex()));
}

// ---------- steals and loose balls ----------

// Whether the player has caught the ball, but is still reaching for it on this phone.
static bool IsAboutToHoldBall(const Machine& player) {
  if (player.WorldInfo->Ball->IsOwned(player)) return false;
  return (player.Is(Rebound) && player.ReboundInfo.IsSetResponse && player.ReboundInfo.IsSuccess) ||
         (player.Is(CatchLooseBall) && player.CatchLooseBallInfo.IsCatched) ||
         (player.Is(CatchLooseBallDiving) && player.CatchLooseBallDivingInfo.IsCatched);
}

static void StealFromServer(Machine& player, const Packet::BasketballStealServerNotify& packet) {
  auto& ball = *player.WorldInfo->Ball;
  // A phone that wakes up hears of a catch and of the steal that followed at the same time. The victim must stop
  // reaching for the ball, or they would take it back.
  if (packet.Success())
    for (auto* other : Match()->GetPlayers())
      if (IsAboutToHoldBall(*other)) other->Idle(true, false);
  player.StealInfo.SetResponse(player.IsControllable(), packet);
  if (!player.IsControllable()) player.StealInfo.BallOwner = ball.LastOwnedCharacter;
  if (packet.Success() && packet.Catched()) ball.Own(player, true);
  if (!player.IsControllable()) player.ChangeState(Steal);
}

static void CatchLooseBallFromServer(Machine& player, const Packet::BasketballCatchLooseBallServerNotify& packet) {
  player.CatchLooseBallInfo.IsSetResponse = true;
  player.CatchLooseBallInfo.IsCatched = packet.Catched();
  if (!player.IsControllable()) {
    player.CatchLooseBallInfo.IsLow = packet.IsLow();
    player.ChangeState(CatchLooseBall);
  }
  if (packet.Catched()) TakeUnlessReaching(player, CatchLooseBall);
}

static void CatchLooseBallDivingFromServer(Machine& player,
                                           const Packet::BasketballCatchLooseBallDivingServerNotify& packet) {
  player.CatchLooseBallDivingInfo.IsSetResponse = true;
  player.CatchLooseBallDivingInfo.IsCatched = packet.Catched();
  if (!player.IsControllable()) player.ChangeState(CatchLooseBallDiving);
  if (packet.Catched()) TakeUnlessReaching(player, CatchLooseBallDiving);
}

// ---------- penetration, knock-backs and pivots ----------

static void KnockBackFromServer(Machine& player, const Packet::BasketballKnockBackServerNotify& packet) {
  if (player.Is(PassReceive)) return;
  player.KnockBackInfo.SetResponse(player.IsControllable(), packet);
  if (!player.IsControllable()) player.ChangeState(KnockBack);
}

static void PenetrationFromServer(Machine& player, const Packet::BasketballPenetrationServerNotify& packet) {
  player.PenetrationInfo.SetResponse(player.IsControllable(), packet);
  if (player.IsControllable()) return;
  player.PenetrationMoveInfo.Clear();
  player.ChangeState(Penetration);
}

static void PenetrationMoveFromServer(Machine& player, const Packet::BasketballPenetrationMoveServerNotify& packet) {
  player.PenetrationMoveInfo.SetResponse(player.IsControllable(), packet);
  if (!player.IsControllable() && !packet.Cancelled()) player.ChangeState(PenetrationMove);
  if (packet.Cancelled() || packet.IsPostup()) return;
  // Opponents who mark the player may stumble.
  for (auto* other : Match()->GetPlayers())
    if (other->IsControllable() && other->MarkedCharacter == &player && other->Is(Idle))
      other->SetCheckingAnkleBreak(&player, packet.Left());
}

static void AnkleBreakFromServer(Machine& player, const Packet::BasketballAnkleBreakServerNotify& packet) {
  if (!player.IsControllable()) player.AnkleBreak(Read(packet.RotationAngle()), packet.IsStrong(), packet.Left());
  ShowIcon(Find(packet.MarkedUserIndex()), IconType::AnkleBreak);
}

static void PivotRotationFromServer(Machine& player, const Packet::BasketballPivotRotationServerNotify& packet) {
  if (!player.IsControllable()) player.PivotRotation(packet.Type());
}

// ---------- contacts ----------

static void ScreenFromServer(Machine& player, const Packet::BasketballScreenServerNotify& packet) {
  if (player.Is(PassReceive) || player.IsControllable()) return;
  if (!packet.Screen()) return player.Idle(true, false);
  player.ScreenInfo.SetRequest();
  player.ChangeState(Screen);
}

static void ScreenFailFromServer(const Packet::BasketballScreenFailServerNotify& packet) {
  auto *screener = Find(packet.ScreenUserIndex()), *source = Find(packet.UserIndex());
  if (!screener || screener->Is(PassReceive) || (source && source->IsControllable())) return;
  screener->ScreenFail(source);
}

static void ScreenCollisionFromServer(Machine& player, const Packet::BasketballScreenCollisionServerNotify& packet) {
  if (player.Is(PassReceive)) return;
  player.ScreenCollisionInfo.IsSetResponse = true;
  if (player.IsControllable()) return;
  player.ScreenCollisionInfo.IsLeft = packet.Left();
  player.ChangeState(ScreenCollision);
}

static void PostupAttackFromServer(Machine& player, const Packet::BasketballPostupAttackServerNotify& packet) {
  if (player.IsControllable()) return;
  player.PostupAttackInfo = {packet.UserIndex(), packet.Enable(), packet.Left(), nullptr};
  if (packet.Enable()) player.ChangeState(PostupAttackBegin);
}

static void PostupDefendFromServer(const Packet::BasketballPostupDefendServerNotify& packet) {
  auto *defender = Find(packet.UserIndex()), *attacker = Find(packet.TargetUserIndex());
  if (defender) defender->PostupDefendInfo.IsEnabled = packet.Enable();
  if (defender && !defender->IsControllable()) {
    defender->PostupDefendInfo.Target = packet.Enable() ? attacker : nullptr;
    packet.Enable() ? defender->ChangeState(PostupDefendBegin) : defender->Idle(true, false);
  }
  if (attacker) attacker->PostupAttackInfo.Target = packet.Enable() ? defender : nullptr;
}

static void PostupActionFromServer(const Packet::BasketballPostupActionServerNotify& packet) {
  auto *attacker = Find(packet.UserIndex()), *defender = Find(packet.TargetUserIndex());
  for (auto* each : {attacker, defender})
    if (each) each->PostupActionInfo = {packet.Action(), Read(packet.Direction())};
  if (attacker && packet.Action() == BasketballPostupActionType::CollisionKnockdown)
    ShowIcon(attacker, IconType::PostupKnockdown);
  if (attacker && !attacker->IsControllable()) attacker->ChangeState(PostupAttackAction);
  if (defender) defender->ChangeState(PostupDefendAction);
}

static void BoxoutFromServer(Machine& player, const Packet::BasketballBoxoutServerNotify& packet) {
  if (player.IsControllable()) return;
  if (packet.Enable()) return player.ChangeState(Boxout);
  auto* mine = Match()->GetMatchPlayer();
  if (mine && mine->Is(Boxout)) player.Movement().ChangeLayerIgnore();
  player.Idle(true, false);
}

// ---------- poses and marks ----------

static void PoseChangeFromServer(Machine& player, const Packet::BasketballPoseChangeServerNotify& packet) {
  if (&player == Match()->GetMatchPlayer() || player.IsControllable()) return;
  if (std::exchange(player.Pose, packet.Pose()) != packet.Pose()) player.AnimatePose();
}

static void MarkRefused(const Packet::BasketballMarkServer& packet) {
  auto* mine = Match() ? Match()->GetMatchPlayer() : nullptr;
  if (mine && !packet.Result()) mine->MarkFromServer(mine->MarkedCharacter);
}

static void MarkFromServer(Machine& player, const Packet::BasketballMarkServerNotify& packet) {
  player.MarkFromServer(Find(packet.TargetUserIndex()));
}

// ---------- registration of the handlers ----------

// Registers handlers for packets about one player. Packets about a player who isn't there are skipped.
template <class... T>
static void ForPlayer(void (*... handle)(Machine&, const T&)) {
  (Tavi::OnPush<T>([handle](const auto& packet) {
     if (auto* player = Find(packet->UserIndex())) handle(*player, *packet);
   }),
   ...);
}

// Registers handlers for packets about several players, who may be missing.
template <class... T>
static void ForMatch(void (*... handle)(const T&)) {
  (Tavi::OnPush<T>([handle](const auto& packet) { handle(*packet); }), ...);
}

void HandleBasketballActions() {
  ForPlayer(PoseChangeFromServer, ShootFromServer, ShootFakeFromServer, CatchLooseBallFromServer,
            CatchLooseBallDivingFromServer, BlockFromServer, ReboundFromServer, ReboundResultFromServer,
            StealFromServer, KnockBackFromServer, PenetrationFromServer, PenetrationMoveFromServer,
            AnkleBreakFromServer, ScreenFromServer, ScreenCollisionFromServer, PivotRotationFromServer,
            PostupAttackFromServer, BoxoutFromServer, PassRequestFromServer, MarkFromServer);
  ForMatch(OnPass, ScreenFailFromServer, PostupDefendFromServer, PostupActionFromServer, OnIntercept, MarkRefused);
}

}  // namespace Game
