/*
 * Moves basketball characters frame by frame: derives speed from pose, defence and stats, turns
 * them gradually, and notes which opponent they touch. The player's controller leaves the stepping
 * to its base class and supplies speed and facing. The bot's controller lets its behaviour tree
 * think on every fifth frame, keeps the last input from MoveTo, and steers that around other
 * characters before moving. Both clear their contact at the start of an update and refill it from
 * mover hits. Reports about players of other clients also tell the match how late they arrived.
 */
#include "game/basketball/match/controllers.h"

#include <algorithm>
#include <cmath>

#include "core/constant.h"
#include "engine/bodies/physics.h"
#include "engine/clock.h"
#include "game/basketball/ball/ball_state_machine.h"
#include "game/basketball/bots/behaviour_tree.h"
#include "game/basketball/match/world_object_basketball.h"
#include "game/character/character_movement_default.h"
#include "game/character/character_object_default.h"
#include "game/world/world_manager.h"

namespace Game {

using Engine::Vector3;
using Machine = BasketBallCharacterStateMachine;
using Stat = TypeDesign::CharacterStatDetailType;

// ---------- what the player and bots have in common ----------

static float GetDefenseFarSpeed(const BasketBallDesign& design, float angle) {
  // Stays 0 up to 90 degrees from forward and reaches 1 at 180. Moving at 135 degrees gives (135 -
  // 90) / 90 = 0.5, halfway between the two speeds.
  float back = std::clamp((angle - 90) / 90, 0.0f, 1.0f);
  return std::lerp(design.MovingDefenseFarSpeed, design.MovingDefenseFarBackSpeed, back);
}

float GetBasketBallSpeed(const Machine& player, const Vector3& input, float& rate) {
  auto design = DesignManager::GetBasketBallDesign();
  // Also writes `rate`, which the caller gets back. Stats are percentages: 20 gives 1.2.
  auto hastened = [&](Stat stat) { return rate = 1 + player.GetStatDetail(stat) / 100; };
  if (player.WorldInfo->Ball->IsOwned(player) && player.Pose == Packet::BasketballPose::Dribble) {
    // The two dribble stats add up instead of multiplying: 10 and 20 give 1 + 0.1 + 0.2 = 1.3.
    rate = hastened(Stat::BasketBall_Dribble_Speed) + player.GetStatDetail(Stat::BasketBall_Speed_Dribble) / 100;
    return rate * design->MovingDribbleSpeed;
  }
  if (player.IsDefenseNear()) return hastened(Stat::BasketBall_Speed_DefenseNear) * design->MovingDefenseNearSpeed;
  if (player.IsDefenseFar())
    return hastened(Stat::BasketBall_Speed_DefenseFar) *
           GetDefenseFarSpeed(*design, Engine::Angle(input, player.Object().Forward()));
  // Stats don't count in a screen collision or a box-out, so the animation keeps its normal pace
  // there.
  rate = 1;
  if (player.Is(Machine::StateType::ScreenCollision)) return design->MovingNormalSpeed / 2;
  if (player.Is(Machine::StateType::Boxout)) return design->MovingBoxoutSpeed;
  return hastened(Stat::BasketBall_Speed_Loose) * design->MovingNormalSpeed;
}

// Returns where the player faces after `deltaTime`, since turning towards `velocity` takes time.
static Vector3 TurnTowards(const Machine& player, const Vector3& velocity, float deltaTime) {
  auto design = DesignManager::GetBasketBallDesign();
  // The largest turn in degrees for this step. It grows with the step's length, so the turning
  // speed doesn't depend on the frame rate.
  float most = deltaTime * (design->RotationalCoeffA * player.GetStatDetail(Stat::BasketBall_Speed_Dribble) +
                            design->RotationalCoeffB);
  auto forward = player.Object().Forward();
  float angle = Engine::SignedAngle(forward, velocity, Vector3::Up());
  // Clamping the signed angle turns the short way round and never past the goal: with `most` at
  // 10, an angle of -35 turns by -10, and one of 4 turns by 4.
  return Engine::Quaternion::AngleAxis(std::clamp(angle, -most, most), Vector3::Up()) * forward;
}

// Notes an opponent whose body or spread arms the player touches. For bots, this phone's player only counts while
// setting a screen: merely standing in their way mustn't decide matches.
static void NoteContact(std::optional<CharacterCollisionInfo>& contact, const Machine& player,
                        const Engine::MoverHit& hit) {
  auto* other = hit.collider->Object().GetInParents<Machine>();
  if (!other || player.IsMyTeam(*other)) return;
  // A later hit in the same frame replaces an earlier one.
  if (other->Object().Tag() == Tavi::Constant::Tag::Character || other->Is(Machine::StateType::Screen))
    contact.emplace(*player.Parent(), *other->Parent());
}

// ---------- the player ----------

void CharacterControllerPlayerBasketball::OnUpdate() {
  // Has to come before the base class's update, or hits reported during that update would be
  // wiped.
  contact.reset();
  CharacterControllerPlayer::OnUpdate();
}

Vector3 CharacterControllerPlayerBasketball::CalculateForward(const Vector3& velocity, float deltaTime) {
  return TurnTowards(*Object().Get<Machine>(), velocity, deltaTime);
}

void CharacterControllerPlayerBasketball::OnMoverHit(const Engine::MoverHit& hit) {
  CharacterControllerPlayer::OnMoverHit(hit);
  NoteContact(contact, *Object().Get<Machine>(), hit);
}

// ---------- players whom other clients control ----------

void CharacterControllerNetworkBasketball::MoveSync(bool isStop, double serverTime, const Vector3& position,
                                                    const Engine::Quaternion& rotation, const Vector3& velocity,
                                                    MoveState moveState, float movingAnimSpeedRate) {
  CharacterControllerNetwork::MoveSync(isStop, serverTime, position, rotation, velocity, moveState,
                                       movingAnimSpeedRate);
  // The age of the report feeds the match clock, which may begin an overdue play right here.
  if (auto* match = WorldObjectBasketBall::Current())
    match->CatchUp(WorldManager::Instance().ServerTime.CurrentTime() - serverTime);
}

// ---------- steering around others ----------

float ObstacleAvoidSteeringBehaviour::DangerOf(const Vector3& ray, float interest) const {
  constexpr float tooNear = 1;
  auto hit = Engine::Physics::World().Raycast({m_parent->Position() + Vector3::Up(), ray}, m_detectRadius,
                                              {.layers = 1u << Tavi::Constant::Layer::Character()});
  if (!hit) return interest <= 0 ? 1 : 0;
  // With a radius of 2, a character 1.5 away gives (2 - 1.5) / 2 = 0.25. At a distance of 1 or
  // less the danger jumps to 1, which cancels even a full weight.
  return hit->distance <= tooNear ? 1 : (m_detectRadius - hit->distance) / m_detectRadius;
}

Vector3 ObstacleAvoidSteeringBehaviour::CalculateDirection(const Vector3& desired) {
  Vector3 way;
  for (int i = 0; i < numberOfRay; ++i) {
    auto ray = Engine::Quaternion::AngleAxis(float(i) * 360 / numberOfRay, Vector3::Up()) * Vector3::Forward();
    float interest = Engine::Dot(desired, ray);
    // A direction starts with its last weight if that was higher, so that the bot doesn't waver between two ways.
    auto& kept = m_interest[std::size_t(i)];
    // With an interest of 0.7, a last weight of 0.9 and a danger of 0.25, the new weight is 0.65.
    // A direction that no longer leads towards the goal loses its last weight at once.
    kept = std::clamp((interest <= 0 ? 0 : std::max(interest, kept)) - DangerOf(ray, interest), 0.0f, 1.0f);
    way += ray * kept;
  }
  way = way.Normalized();
  // If the weights are all zero or cancel out, the bot keeps its last way instead of stopping.
  if (way != Vector3()) m_currentDirection = way;
  return m_currentDirection;
}

// ---------- bots ----------

CharacterControllerPlayerAIBasketball::CharacterControllerPlayerAIBasketball() = default;
// Defined here because the unique_ptr needs the complete BehaviourTree to delete it, and the
// header only declares that class.
CharacterControllerPlayerAIBasketball::~CharacterControllerPlayerAIBasketball() = default;

void CharacterControllerPlayerAIBasketball::OnBind(std::unique_ptr<BehaviourTree> newTree) {
  Movement().SetMovementType(CharacterMovementBase::Type::CapsuleController);
  player = Object().Get<Machine>();
  tree = std::move(newTree);
}

// The server won't answer an action that the bot has begun on this phone, so the bot goes back to idle.
void CharacterControllerPlayerAIBasketball::LetGo() {
  // Taken before Bind hands the movement to another controller, so that nothing after that call
  // reads this object's members.
  auto& bot = *player;
  Bind<CharacterControllerNetworkBasketball>(Movement());
  bot.Idle(true, false);
}

void CharacterControllerPlayerAIBasketball::OnStart() {
  constexpr float detectRadius = 2;
  // Run dereferences `steering`, so this has to happen before the first update with input.
  steering.emplace(Object(), detectRadius);
  reports.Start(Movement());
}

void CharacterControllerPlayerAIBasketball::OnDestroy() { reports.Stop(); }

void CharacterControllerPlayerAIBasketball::MoveTo(const Vector3& input) {
  // NoUpdate freezes the input, even against the timeout in OnUpdate, since that clears it through
  // this method.
  if (useInput == UseInputType::NoUpdate) return;
  m_input = input;
  if (HasInput()) m_lastInputTime = Engine::Clock::Current().Time();
}

void CharacterControllerPlayerAIBasketball::OnUpdate() {
  constexpr int framesAThought = 5;
  constexpr float noInputTolerance = 0.5f;
  contact.reset();
  // At 30 frames a second, a thought comes about every 0.17 seconds, well within the half second
  // for which an input lasts.
  if (++frames % framesAThought == 0 && tree) Think();
  if (useInput != UseInputType::NoUpdate) Run();
  if (HasInput() && Engine::Clock::Current().Time() - m_lastInputTime > noInputTolerance) MoveTo({});
}

void CharacterControllerPlayerAIBasketball::Think() {
  auto& world = *player->WorldInfo->World;
  if (world.isAiPlayerEnabled && !world.isEnd)
    tree->Update();
  else
    tree->Abort();
}

void CharacterControllerPlayerAIBasketball::Run() {
  constexpr float gravity = -20;
  float seconds = Engine::Clock::Current().DeltaTime(), rate = 1;
  Vector3 velocity;
  if (IsInputed()) {
    // The speed depends on the wanted direction, not on the detour. The call also sets `rate`,
    // which stays 1 for a bot without input.
    velocity = GetBasketBallSpeed(*player, m_input, rate) * steering->CalculateDirection(m_input.Normalized());
    Object().SetRotation(Engine::Quaternion::LookRotation(TurnTowards(*player, velocity, seconds)));
  }
  // Builds on the last vertical speed, so that a fall accelerates: a step of 0.05 seconds adds -1.
  // It comes after the turn, which works with the flat velocity.
  velocity.y = Movement().Velocity.y + gravity * seconds;
  Movement().MovePhysicsByVelocity(velocity, false, rate);
}

void CharacterControllerPlayerAIBasketball::OnMoverHit(const Engine::MoverHit& hit) {
  NoteContact(contact, *player, hit);
}

}  // namespace Game
