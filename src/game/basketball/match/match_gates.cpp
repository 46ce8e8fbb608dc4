// Decides which actions a player may begin now. That depends on who has the ball, on the player's position in the team,
// and on cooldowns.
#include "game/basketball/ball/ball_state_machine.h"
#include "game/basketball/match/world_object_basketball.h"

namespace Game {

using Machine = BasketBallCharacterStateMachine;
using enum BasketBallSituationType;
using ContentsPosition = TypeDesign::ContentsPosition;

// The answer is seen from `owner`, so one held ball is Owned for its holder, OwnedMyTeam for the
// teammates and Defense for the opponents. The holder is tested before the wider ownership check,
// since that one would report the holder as a mere teammate or defender. A ball that has had no
// holder yet is Free for everybody.
BasketBallSituationType WorldObjectBasketBall::GetSituation(const Machine& owner) const {
  auto* last = ball->LastOwnedCharacter.Get();
  if (!last) return Free;
  if (ball->IsOwned(owner)) return Owned;
  if (ball->IsOwned(false)) return last->IsMyTeam(owner) ? OwnedMyTeam : Defense;
  // In the second half of a shot's flight, everybody may try for the rebound.
  if (!ball->Is(BasketBallBallStateType::Shoot) || ball->TimerReboundableInShooting.IsExpired()) return Free;
  // A shot early in its flight still belongs to the side of its last holder. Opponents therefore
  // get Defense, which lets them block. Once the rebound timer expires, the same players get Free
  // and can rebound but no longer block.
  return last->IsMyTeam(owner) ? OwnedMyTeam : Defense;
}

// These conditions are shared by the strict gates. An action doesn't begin while the game clock
// stands, while another action is running, or while the world connection isn't verified.
bool WorldObjectBasketBall::IsEnableActionTightly(const Machine& owner) const {
  return !TimerGame.IsPaused() && owner.Is(BasketBallCharacterStateType::Idle) && IsHeard();
}

static bool Plays(const Machine& player, std::initializer_list<ContentsPosition> positions) {
  return std::find(positions.begin(), positions.end(), player.ContentsPosition()) != positions.end();
}

// `loosely` lifts the clock, idle, connection and `extra` conditions, but the situation must match
// in either mode. With the right situation, `loosely` true and `extra` false, the result is true.
// Callers compute `extra` before the call, so it must be valid to evaluate even when it isn't
// used.
bool WorldObjectBasketBall::IsOpen(const Machine& owner, BasketBallSituationType situation, bool loosely,
                                   bool extra) const {
  return GetSituation(owner) == situation && (loosely || (IsEnableActionTightly(owner) && extra));
}

bool WorldObjectBasketBall::IsEnableShoot(const Machine& owner, bool loosely) const {
  return IsOpen(owner, Owned, loosely);
}
bool WorldObjectBasketBall::IsEnableBlock(const Machine& owner, bool loosely) const {
  return IsOpen(owner, Defense, loosely);
}
bool WorldObjectBasketBall::IsEnableRebound(const Machine& owner, bool loosely) const {
  return IsOpen(owner, Free, loosely);
}
bool WorldObjectBasketBall::IsEnablePass(const Machine& owner, bool loosely) const {
  return IsOpen(owner, Owned, loosely);
}
bool WorldObjectBasketBall::IsEnableSteal(const Machine& owner, bool loosely) const {
  return IsOpen(owner, Defense, loosely);
}

// Power forwards and centres back in with a post-up. All other positions drive past their opponent instead.
bool WorldObjectBasketBall::IsEnablePenetration(const Machine& owner, bool loosely) const {
  // The position is tested outside IsOpen, so a loose check still refuses the wrong position,
  // while it does ignore the cooldown.
  return !Plays(owner, {ContentsPosition::BasketBall_PowerFoward, ContentsPosition::BasketBall_Center}) &&
         IsOpen(owner, Owned, loosely, owner.TimerPenetration.IsExpired() && owner.IsReadyToPlay());
}
bool WorldObjectBasketBall::IsEnablePostup(const Machine& owner, bool loosely) const {
  // A player exactly at the minimum distance counts as far enough.
  bool isFarEnough = owner.WayToRim().Length() >= DesignManager::GetBasketBallDesign()->PostupMinDistanceToRim;
  return Plays(owner, {ContentsPosition::BasketBall_PowerFoward, ContentsPosition::BasketBall_Center}) &&
         IsOpen(owner, Owned, loosely, isFarEnough && owner.IsReadyToPlay());
}
bool WorldObjectBasketBall::IsEnableScreen(const Machine& owner, bool loosely) const {
  return IsOpen(owner, OwnedMyTeam, loosely, owner.TimerSceen.IsExpired());
}
bool WorldObjectBasketBall::IsEnableBoxout(const Machine& owner, bool loosely) const {
  // Boxing out needs a free ball, just like the rebound, so both open at the same moment for these
  // three positions.
  return Plays(owner, {ContentsPosition::BasketBall_SmallFoward, ContentsPosition::BasketBall_PowerFoward,
                       ContentsPosition::BasketBall_Center}) &&
         IsOpen(owner, Free, loosely);
}
bool WorldObjectBasketBall::IsEnablePassRequest(const Machine& owner, bool loosely) const {
  return IsOpen(owner, OwnedMyTeam, loosely, owner.TimerPassRequest.IsExpired());
}
bool WorldObjectBasketBall::IsEnableCatchLooseBallDiving(const Machine& owner, bool loosely) const {
  return Plays(owner, {ContentsPosition::BasketBall_PointGuard}) && IsOpen(owner, Free, loosely);
}

// ---------- beginning actions, if they are possible ----------

bool WorldObjectBasketBall::Shoot(Machine& owner) {
  // The gate comes before the line check, so the ball-out effect plays just for a player who could
  // otherwise shoot. Both refusals return false.
  if (!IsEnableShoot(owner, false)) return false;
  if (isEnabledBallOutLine) {
    PlayBallOutEffect();
    return false;
  }
  owner.Shoot();
  return true;
}

void WorldObjectBasketBall::Block(Machine& owner) {
  if (IsEnableBlock(owner, false)) owner.Block();
}
void WorldObjectBasketBall::Rebound(Machine& owner) {
  if (IsEnableRebound(owner, false)) owner.Rebound();
}
void WorldObjectBasketBall::Pass(Machine& owner) {
  if (IsEnablePass(owner, false)) owner.Pass();
}
void WorldObjectBasketBall::Steal(Machine& owner) {
  if (IsEnableSteal(owner, false)) owner.Steal();
}
void WorldObjectBasketBall::PassRequest(Machine& owner) {
  if (IsEnablePassRequest(owner, false)) owner.PassRequest();
}
void WorldObjectBasketBall::CatchLooseBallDiving(Machine& owner) {
  if (IsEnableCatchLooseBallDiving(owner, false)) owner.CatchLooseBallDiving();
}

// Shows an icon at a player whose action is still on cooldown.
static void ShowUnlessReady(const Machine& owner, const Tavi::Timer& timer) {
  if (!timer.IsExpired() && owner.Marker()) owner.Marker()->ShowIcon(BasketBallMarker::IconType::Unactable);
}

void WorldObjectBasketBall::Penetration(Machine& owner) {
  // The icon depends on the cooldown alone, so it comes before the gate, which would refuse
  // without showing anything.
  ShowUnlessReady(owner, owner.TimerPenetration);
  if (IsEnablePenetration(owner, false)) owner.Penetration();
}

void WorldObjectBasketBall::Screen(Machine& owner, bool enable) {
  if (enable) ShowUnlessReady(owner, owner.TimerSceen);
  // Ending a screen skips the gate. A player who is no longer idle, or whose team has lost the
  // ball, would otherwise be unable to let go. Post-up and box-out below follow the same rule.
  if (!enable || IsEnableScreen(owner, false)) owner.Screen(enable);
}
void WorldObjectBasketBall::Postup(Machine& owner, bool enable) {
  if (!enable || IsEnablePostup(owner, false)) owner.PostupAttack(enable);
}
void WorldObjectBasketBall::Boxout(Machine& owner, bool enable) {
  if (!enable || IsEnableBoxout(owner, false)) owner.Boxout(enable);
}

}  // namespace Game
