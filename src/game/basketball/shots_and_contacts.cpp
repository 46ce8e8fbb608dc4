// Decisions that the states of a basketball player share: which shot fits, whom to mark, and who gives way in a
// contact.
#include "core/probability.h"
#include "core/value_ex.h"
#include "game/basketball/ball/ball_state_machine.h"
#include "game/basketball/basketball_character_state_machine.h"
#include "game/basketball/match/world_object_basketball.h"
#include "game/character/character_controller_base.h"

namespace Game {

using Engine::Vector3;
using Packet::BasketballPose;
using Machine = BasketBallCharacterStateMachine;
using StatDetail = TypeDesign::CharacterStatDetailType;
using Tavi::ProbabilityFloat;

// Expects a fraction from 0 to 1. Stats given in percent must be divided by 100 first.
static bool Draw(float probability) { return ProbabilityFloat{probability}.Generate(); }

// ---------- shots ----------

static bool MayShootFrom(const Machine& player, const BasketBallShootZoneDesign& zone) {
  float jump = player.GetStatDetail(StatDetail::BasketBall_Jump_ShootRange);
  // A maximum of 0 switches the range check off. The lower bound belongs to the zone and the upper
  // one doesn't, so a zone from 20 to 40 and one from 40 to 60 never both accept a stat of 40.
  if (zone.JumpStatMax > 0 && (jump < zone.JumpStatMin || jump >= zone.JumpStatMax)) return false;
  // A zone without a stat is open to everybody. Otherwise the stat is a percentage: 35 opens the
  // zone in 35 of 100 draws on average.
  return zone.TriggerProbabilityStat == StatDetail::None ||
         Draw(player.GetStatDetail(zone.TriggerProbabilityStat) / 100);
}

// The angle has no sign, so input to the left and to the right of the rim is treated alike. A
// player without a controller can't meet the requirement.
static bool HasInputFor(const Machine& player, const BasketBallShootDesign& shot) {
  if (!shot.IsRequiredInput) return true;
  auto* controller = player.GetController();
  return controller && controller->HasInput() &&
         Engine::Angle(controller->GetInput(), player.WayToRim()) <= shot.RequiredInputAngleToRim;
}

// Tries the zones at this position in ascending order of priority and takes the first that passes.
// The zones may draw random numbers, so two calls in the same situation can give different shots;
// a caller should keep the result. Null means that no zone fits.
DesignPtr<BasketBallShootDesign> BasketBallCharacterStateMachine::ChooseShoot() const {
  auto zones = WorldObjectBasketBall::GetZoneDesignsByPosition(Position());
  std::ranges::stable_sort(zones, {}, [](auto& zone) { return zone->Priority; });
  for (auto& zone : zones) {
    if (!MayShootFrom(*this, *zone)) continue;
    auto shots = DesignManager::GetBasketBallShootDesignsByZoneId(zone->Id);
    // Only the first shot of a zone is considered. If its input doesn't match, the search goes on
    // with the next zone, not with the next shot.
    if (!shots.empty() && HasInputFor(*this, *shots.front())) return shots.front();
  }
  return nullptr;
}

// ShootInfo must already hold a design. The result is the flight time from the place of release,
// not from where the player stands now.
float BasketBallCharacterStateMachine::CalculateShootTimeToRim(const Machine& owner) {
  auto& shot = *owner.ShootInfo.ShootDesign;
  auto& info = *owner.WorldInfo;
  Vector3 position = owner.PlanePosition();
  auto move = shot.GenerateMoveInfo(position, info.RimCenterPosPlane, false);
  // The player may still move before the release. With a start at 0.1, a stop at 0.8 and the
  // release at 0.5 seconds, they move for 0.4 seconds. A release before the start would give a
  // negative time, which becomes 0.
  if (move.velocity != Vector3())
    position += move.velocity * std::max(std::min(shot.ReleaseTimeSec, move.stopTime) - move.startTime, 0.f);
  // Values in the match info, if set, take precedence over those of the shot.
  float speed = info.ShootBallSpeed.value_or(shot.BallSpeed);
  auto range = info.TimeToRimMinMax.value_or(shot.TimeToRimMinMax);
  float time = Engine::Distance(position, info.RimCenterPosPlane) / speed;
  // A range of zero means no limits. Otherwise the time is clamped: with a range from 0.8 to 1.5
  // seconds, a distance of 6 at speed 10 takes 0.8 instead of 0.6 seconds.
  if (range == Engine::Vector2()) return time;
  return time < range.x ? range.x : std::min(time, range.y);
}

// Sends the ball sideways, 60 degrees off the given direction. Only the direction counts, since
// the vector is normalized.
Vector3 BasketBallCharacterStateMachine::GenerateStealBallVelocity(const Vector3& forward, bool isLeft) {
  constexpr float angle = 60, speed = 4;
  return Engine::Quaternion::FromEuler(0, isLeft ? -angle : angle, 0) * forward.Normalized() * speed;
}

// ---------- defence ----------

// The nearest opponent within `distance` whom `fits` accepts, or null.
template <class F>
static Machine* Nearest(const Machine& owner, float distance, F fits) {
  Machine* nearest = nullptr;
  for (auto* other : owner.WorldInfo->World->GetPlayers()) {
    if (owner.IsMyTeam(*other) || !fits(*other)) continue;
    float length = Engine::Distance(owner.PlanePosition(), other->Position());
    // The limit shrinks to the best distance so far. An opponent exactly at the original limit
    // still counts, and of two at the same distance the first in the list wins.
    if (length > distance || (nearest && length == distance)) continue;
    nearest = other;
    distance = length;
  }
  return nearest;
}

// The owner's own mark is left out, so that only team-mates can make an opponent unavailable.
static bool IsMarkedByTeam(const Machine& owner, const Machine& opponent) {
  for (auto* mate : owner.WorldInfo->World->GetPlayers())
    if (mate != &owner && owner.IsMyTeam(*mate) && mate->MarkedCharacter == &opponent) return true;
  return false;
}

static void Rest(Machine& owner) {
  owner.Mark(nullptr);
  owner.PoseChange(BasketballPose::Default);
}

static void KeepMarked(Machine& owner, const BasketBallDesign& design) {
  // This reference is taken before Rest, which asks for the mark to be removed, because the look
  // at the end still needs the opponent.
  Machine& marked = *owner.MarkedCharacter;
  if (Engine::Distance(owner.PlanePosition(), marked.PlanePosition()) >= design.DefenseDistanceNear) Rest(owner);
  // Until the server has ended the mark, the player still looks at the opponent.
  owner.LookAt(marked.PlanePosition());
}

// Meant to be called repeatedly while a state runs. An existing mark is kept or ended first; a new
// opponent is only sought without one. The player with the ball is left untouched.
void BasketBallCharacterStateMachine::SetDefense(Machine& owner) {
  if (!owner.IsControllable()) return;
  auto& ball = *owner.WorldInfo->Ball;
  if (ball.IsOwned(owner)) return;
  // With a loose ball, or one in the own team, there is nobody to defend against.
  if (!ball.IsOwned(false) || ball.IsOwnedMyTeam(owner)) return Rest(owner);
  auto design = DesignManager::GetBasketBallDesign();
  if (owner.MarkedCharacter) return KeepMarked(owner, *design);
  auto isFree = [&](const Machine& opponent) { return !IsMarkedByTeam(owner, opponent); };
  auto* near = Nearest(owner, design->DefenseDistanceNear, isFree);
  // Only the near search skips opponents whom a team-mate marks. With limits of 3 and 8, such an
  // opponent at distance 2 is still found by the far search: the player watches them in the far
  // pose, but doesn't mark them.
  auto* target = near ? near : Nearest(owner, design->DefenseDistanceFar, [](auto&) { return true; });
  if (!target) return owner.PoseChange(BasketballPose::Default);
  if (near) owner.Mark(near);
  owner.PoseChange(near ? BasketballPose::DefenceNear : BasketballPose::DefenceFar);
  owner.LookAt(target->PlanePosition());
}

// ---------- contacts ----------

// While nobody has the ball, only opponents who box out push others back.
static bool DetectCollisionFree(Machine& owner, const Machine& other, float chance) {
  using enum BasketBallCharacterStateType;
  // This draw follows the one in DetectCollision. At a chance of 0.6, a push therefore succeeds
  // with 0.6 * 0.6 = 0.36.
  if (owner.IsMyTeam(other) || !other.Is(Boxout) || !Draw(chance)) return false;
  owner.KnockBack(Packet::BasketballKnockBackType::Normal);
  return true;
}

static bool DetectCollisionKnockBack(Machine& owner, const CharacterCollisionInfo& contact, float chance,
                                     bool isPenetration) {
  auto design = DesignManager::GetBasketBallDesign();
  if (contact.AngleUnsigned() > (isPenetration ? design->PenetrationCollisionAngle : design->NormalCollisionAngle))
    return false;
  bool holdsBall = owner.WorldInfo->Ball->IsOwned(owner);
  // The player with the ball has no second draw: once DetectCollision has let the contact through,
  // the angle alone decides.
  if (!holdsBall && !Draw(chance)) return false;
  owner.KnockBack(holdsBall ? Packet::BasketballKnockBackType::Dribble : Packet::BasketballKnockBackType::Normal);
  return true;
}

static bool DetectCollisionScreen(Machine& owner, Machine& other, const CharacterCollisionInfo& contact, float chance) {
  if (!other.Is(BasketBallCharacterStateType::Screen)) return false;
  // While this timer runs, a contact makes the screen fail instead of stopping the owner.
  if (!other.ScreenInfo.TimerFail.IsExpired()) {
    other.ScreenFail(&owner);
    return false;
  }
  auto design = DesignManager::GetBasketBallDesign();
  // The contact must be on the front half of the screening player, and its angle for the owner
  // must lie between the two limits.
  if (contact.AngleUnsignedOther() > 90 || contact.AngleUnsigned() < design->ScreenThroughAngleMin ||
      contact.AngleUnsigned() > design->ScreenThroughAngleMax)
    return false;
  // The draw only chooses the reaction. Either way the screen has worked, and the result is true.
  if (Draw(chance))
    owner.KnockBack(Packet::BasketballKnockBackType::Normal);
  else
    owner.ScreenCollision(contact.AngleSigned < 0);
  return true;
}

// Returns whether the owner has reacted to a contact. Only a controllable player is checked, so
// each one decides about their own reaction.
bool BasketBallCharacterStateMachine::DetectCollision(Machine& owner, bool isPenetration) {
  auto* contact = owner.IsControllable() ? owner.GetController()->GetCharacterCollisionInfo() : nullptr;
  if (!contact || !owner.TimerCollision.IsExpired()) return false;
  // The pause starts before the outcome is known, so even a contact without effect holds off the
  // next check.
  owner.TimerCollision.SetRemainingTimeSec(DesignManager::GetBasketBallDesign()->CollisionCooltimeSec);
  auto* other = Of(contact->Other);
  if (!other) return false;
  auto& ball = *owner.WorldInfo->Ball;
  auto power = [&](const Machine& player) {
    return player.GetStatDetail(StatDetail::BasketBall_Power) * ball.GetLongHoldPenalty(player);
  };
  // With a power of 40 against 60, the chance to be pushed is 0.6. If both are 0, this division
  // has no valid result, but the check below returns before it is used.
  float mine = power(owner), theirs = power(*other), chance = theirs / (mine + theirs);
  // If neither has any power, nobody gives way.
  if (mine + theirs <= 0 || !Draw(chance)) return false;
  // Who has the ball decides which contacts matter: nobody, the owner's team, or the opponents,
  // against whom only a screen counts.
  if (!ball.IsOwned(false)) return DetectCollisionFree(owner, *other, chance);
  if (ball.IsOwnedMyTeam(owner)) return DetectCollisionKnockBack(owner, *contact, chance, isPenetration);
  return DetectCollisionScreen(owner, *other, *contact, chance);
}

// Empty means that there is no input, which differs from false: input straight at the rim has an
// angle of 0 and gives false.
std::optional<bool> BasketBallCharacterStateMachine::CalculatePenetrationDirection(const Machine& owner) {
  auto* controller = owner.GetController();
  if (!controller || !controller->HasInput()) return std::nullopt;
  return Engine::SignedAngle(owner.WayToRim(), controller->GetInput(), Vector3::Up()) < 0;
}

}  // namespace Game
