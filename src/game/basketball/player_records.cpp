/*
 * Keeps the facts about a player's current action: when it began, where, in which variant, and
 * what the server answered. A request stores what is known when the action starts, and a response
 * adds the packet's answer and sets IsSetResponse accordingly. Where a response is told that the
 * player is controllable, it leaves details such as position, angle or type as they are in the
 * record; for other players it reads them from the packet. Moments are seconds of the local engine
 * clock, so they can be compared with each other but not with another phone's.
 */
#include "game/basketball/player_records.h"

#include <algorithm>

#include "engine/clock.h"
#include "game/basketball/basketball_character_state_machine.h"
#include "game/basketball/match/world_object_basketball.h"
#include "net/packet_extension.h"
#include "net/schema/basketball_action.h"

namespace Game {

using Engine::Vector3;
using Tavi::PacketExtension::Read;

static float Now() { return float(Engine::Clock::Current().Time()); }
static float BlockHitDelay() { return DesignManager::GetBasketBallDesign()->BlockHitTimeSec; }

// Gives the seconds left until `moment` seconds after the answer. With an answer at 10 and a
// moment of 0.5, it returns 0.3 at 10.2, and a negative number once 10.5 has passed. AnswerTimeSec
// is set when a shot or a pass is answered.
float BasketBallCharacterStateInfo::AheadOfOthers(float moment) const { return AnswerTimeSec + moment - Now(); }

// ---------- shots ----------

void StateShootInfo::SetRequest(int shooterAngle, float timeSecToRim, const Vector3& position,
                                const BasketBallShootDesign::MoveInfo& moveInfo) {
  constexpr float assistTime = 2;
  ShootTimeSec = Now();
  ShooterAngle = shooterAngle;
  TimeSecToRim = timeSecToRim;
  Position = position;
  MoveInfo = moveInfo;
  // The two seconds run from the pass to the ball's release, not to the start of the shot. If the
  // release comes 0.5 s into the shot, the shot must start within 1.5 s of SetAssist, or the
  // passer is dropped. ShootDesign must therefore be chosen before this call.
  if (StopWatchAssist.DeltaTime() > assistTime - ShootDesign->ReleaseTimeSec) AssistUserIdx = -1;
}

// While people play, the server may get new tables. A shot that is only in those looks like another one from the same
// place.
static DesignPtr<BasketBallShootDesign> FindShot(int id, const Vector3& place) try {
  return DesignManager::GetBasketBallShootDesign(id);
} catch (const std::exception&) {
  // The first zone that has shots decides, and its first shot is taken. Zones without shots are
  // passed over.
  for (auto& zone : WorldObjectBasketBall::GetZoneDesignsByPosition(place))
    if (auto shots = DesignManager::GetBasketBallShootDesignsByZoneId(zone->Id); !shots.empty()) return shots.front();
  // If no zone has a shot either, the lookup's own exception goes on to the caller, so a normal
  // return always brings a shot.
  throw;
}

// With an outcome that is only in the new tables, a ball that goes on downwards falls through the net, and any other
// one bounces off the rim.
static DesignPtr<BasketBallGoalDesign> FindGoal(int id, const Vector3& freeVelocity) try {
  return DesignManager::GetBasketBallGoalDesign(id);
} catch (const std::exception&) {
  constexpr int clean = 0, back = 5;
  bool falls = freeVelocity.y < 0;
  // The packet's id is kept. A vertical speed of -3 gives a goal with `clean`, while 0 or more
  // gives a miss with `back`.
  return std::make_shared<const BasketBallGoalDesign>(id, falls, falls ? clean : back, 0.f, 0, 0);
}

void StateShootInfo::SetResponse(bool isControllable, const Packet::BasketballShootServerNotify& packet) {
  if (!isControllable) {
    Position = Read(packet.Position());
    // FindShot may search by place, so Position must be read before this.
    ShootDesign = FindShot(packet.ShootIndex(), Position);
    ShootTimeSec = Now();
    // Milliseconds become seconds: 850 gives 0.85, and -1 gives 0.
    TimeSecToRim = std::max(float(packet.GoalMsec()) / 1000, 0.f);  // negative for a ball without speed
    MoveInfo = {Read(packet.MoveVelocity()), Read(packet.MoveStartTime()), Read(packet.MoveStopTime())};
  }
  IsSetResponse = true;
  AnswerTimeSec = Now();
  // The speed points along the x axis before it is turned. FindGoal looks at the direction of the
  // result, so FreeVelocity must be ready before GoalDesign is looked up.
  auto turn = Engine::Quaternion::FromEuler(0, float(packet.FreeAngleY()), float(packet.FreeAngleX()));
  FreeVelocity = turn * Vector3{Read(packet.FreeSpeed()), 0, 0};
  GoalDesign = FindGoal(packet.GoalIndex(), FreeVelocity);
  MarkType = packet.MarkType();
  // The record is used again for later shots, so a block of the previous one must not carry over.
  IsBlocked = false;
}

// The shot counts as blocked at once, but the hit lies in the future. With a delay of 0.1 s, a
// call at 20 sets the hit to 20.1.
void StateShootInfo::SetShootBlocked() {
  IsBlocked = true;
  BlockHitTimeSec = Now() + BlockHitDelay();
}

// Without a passer, an earlier assist and its stopwatch stay as they are. SetRequest decides later
// whether that assist is still recent enough.
void StateShootInfo::SetAssist(const BasketBallCharacterStateMachine* passer) {
  if (!passer) return;
  StopWatchAssist.Start();
  AssistUserIdx = passer->UserIndex();
}

void StateShootFakeInfo::Set(int userIndex, bool isFake) {
  UserIndex = userIndex;
  IsSetResponse = true;
  IsFake = isFake;
}

// ---------- blocks, rebounds, passes and steals ----------

void StateBlockInfo::SetResponse(bool isControllable, const Packet::BasketballBlockingServerNotify& packet) {
  IsSetResponse = true;
  Success = packet.Success();
  if (isControllable) return;
  IsStrong = packet.IsStrong();
  IsLow = packet.IsLow();
  BallPosition = Read(packet.BallPosition());
  BallVelocity = Read(packet.BallVelocity());
}

void StateReboundInfo::SetResponse(bool isControllable, const Packet::BasketballReboundServerNotify& packet) {
  // Several players may reach the ball. A second answer tells each of them whether they get it.
  IsSetResponse = !packet.Success();
  // IsSuccess without IsSetResponse means that the player reached the ball but the result is still
  // open. A failure is final at once, and SetResponseDelayed settles the rest.
  IsSuccess = packet.Success();
  if (isControllable) return;
  Angle = Read(packet.RotationAngle());
  Type = TypeDesign::BasketBallReboundType(packet.ReboundIndex());
}

void StateReboundInfo::SetResponseDelayed(const Packet::BasketballReboundResultServerNotify& packet) {
  IsSetResponse = true;
  IsSuccess = packet.Success();
}

// There is no exception for a controllable player here: passer, receiver and the kind of pass are
// all taken from this answer.
void StatePassInfo::SetResponse(const Packet::BasketballPassServerNotify& packet,
                                BasketBallCharacterStateMachine* passer, BasketBallCharacterStateMachine* receiver) {
  IsSetResponse = true;
  AnswerTimeSec = Now();
  PasserCharacter = passer;
  ReceiverCharacter = receiver;
  PassType = packet.PassType();
  ReceiveType = packet.ReceiveType();
  PasserPosition = Read(packet.PassUserPosition());
  PassSpeedPlane = Read(packet.PassSpeedPlane());
  IsMiss = packet.IsMiss();
  IsNice = packet.NicePass();
  // The time for an interception is set anew for each pass, and the mark of an earlier
  // interception is cleared with it.
  TimerInterceptable.SetRemainingTimeSec(Read(packet.InterceptableTime()));
  IsIntecepted = false;
}

void StateStealInfo::SetResponse(bool isControllable, const Packet::BasketballStealServerNotify& packet) {
  IsSetResponse = true;
  IsSuccess = packet.Success();
  IsCatched = packet.Catched();
  if (isControllable) return;
  // Without a rotation the angle is emptied, so that one from an earlier steal isn't used again.
  // Readers must check that it has a value.
  Angle = packet.IsRotation() ? std::optional(Read(packet.RotationAngle())) : std::nullopt;
  BallPosition = Read(packet.BallPosition());
  BallVelocity = Read(packet.BallVelocity());
}

void StateInterceptInfo::SetResponse(bool isControllable, const Packet::BasketballInterceptServerNotify& packet,
                                     BasketBallCharacterStateMachine* passer,
                                     BasketBallCharacterStateMachine* receiver) {
  IsSetResponse = true;
  IsCatched = packet.Catched();
  if (isControllable) return;
  PasserCharacter = passer;
  ReceiverCharacter = receiver;
  PasserPosition = Read(packet.PassUserPosition());
  InterceptType = packet.InterceptType();
  BallPosition = Read(packet.BallPosition());
  BallVelocity = Read(packet.BallVelocity());
}

// ---------- penetration, screens and contacts ----------

void StateKnockBackInfo::SetResponse(bool isControllable, const Packet::BasketballKnockBackServerNotify& packet) {
  IsSetResponse = true;
  if (!isControllable) Type = packet.Type();
}

void StatePenetrationInfo::SetResponse(bool isControllable, const Packet::BasketballPenetrationServerNotify& packet) {
  IsSetResponse = true;
  if (!isControllable) Angle = Read(packet.RotationAngle());
}

// An empty `isLeft` means that the move was cancelled. IsLeft is then false, just as for a move to
// the right, so IsCancelled has to be checked first.
void StatePenetrationMoveInfo::SetRequest(int userIndex, bool isPostup, std::optional<bool> isLeft,
                                          float ignoreCollisionTimeSec) {
  UserIndex = userIndex;
  IsPostup = isPostup;
  IsCancelled = !isLeft;
  IsLeft = isLeft.value_or(false);
  // Collisions count from this moment on: a request at 30 with 0.25 s to ignore gives 30.25.
  // SetResponse doesn't change it.
  CollisionTimeSec = Now() + ignoreCollisionTimeSec;
}

void StatePenetrationMoveInfo::SetResponse(bool isControllable,
                                           const Packet::BasketballPenetrationMoveServerNotify& packet) {
  IsSetResponse = true;
  if (isControllable) return;
  IsPostup = packet.IsPostup();
  IsCancelled = packet.Cancelled();
  IsLeft = packet.Left();
}

void StateAnkleBreakInfo::SetChecking(int userIndex, BasketBallCharacterStateMachine* target, bool isLeft) {
  UserIndex = userIndex;
  PenetrationTarget = target;
  PenetrationIsLeft = isLeft;
  // `emplace` replaces the timer of an earlier check, so each check gets the full time.
  TimerChecking.emplace(false).SetRemainingTimeSec(DesignManager::GetBasketBallDesign()->AnkleBreakTimeSec);
}

void StateScreenInfo::SetRequest() {
  TimerFail.SetRemainingTimeSec(DesignManager::GetBasketBallDesign()->ScreenFailTimeSec);
}

}  // namespace Game
