#include "game/racing/racing_car_controllers.h"

#include <utility>

#include "core/constant.h"
#include "engine/bodies/rigid_body.h"
#include "engine/clock.h"
#include "engine/input/input_action.h"
#include "engine/log.h"
#include "engine/text_format.h"
#include "game/world/world_manager.h"

namespace Game {

using Engine::Physics;
using Engine::Quaternion;
using Engine::Vector3;
using Tavi::Constant;

// Finds only what cars drive on, since gates, walls and other cars are triggers.
static constexpr Engine::QueryFilter Solid{.triggers = false};
static constexpr Vector3 Down{0, -1, 0};

// ---------- the player's own car ----------

void CharacterControllerPlayerRacingCar::OnBind(Parameter newParameter) {
  Movement().SetMovementType(CharacterMovementBase::Type::RigidBody);
  parameter = std::move(newParameter);
  movementRacingCar = dynamic_cast<CharacterMovementRacingCar&>(Movement());
  parent = dynamic_cast<CharacterObjectRacingCar*>(Movement().Parent());
  driving.emplace(*Object().Get<CharacterObjectRacingCarOption>());
}

bool CharacterControllerPlayerRacingCar::IsOnGround() const {
  constexpr float above = 0.5f, reach = 1;
  return Physics::World().Raycast({Object().Position() + Vector3(0, above, 0), Down}, reach, Solid).has_value();
}

int CharacterControllerPlayerRacingCar::CountTiresOnField() const {
  constexpr float reach = 10;
  int count = 0;
  for (auto& wheel : movementRacingCar->WheelTransforms()) {
    auto hit = Physics::World().Raycast({wheel->Position(), Down}, reach, Solid);
    auto* ground = hit ? Physics::ComponentOf(*hit->collider) : nullptr;
    count += ground && ground->Object().Tag() != Constant::Tag::RacingRoad;
  }
  return count;
}

// Remembers swipes, since one may begin and end between two physics steps.
void CharacterControllerPlayerRacingCar::OnUpdate() {
  wantsBoost |= parameter.InputBoostOn->IsHeld();
  wantsNoBoost |= parameter.InputBoostOff->IsHeld();
}

RacingCarDriving::Thumbs CharacterControllerPlayerRacingCar::ReadThumbs() {
  OnUpdate();
  return {parameter.InputMove->Axis(), parameter.InputBreak->IsHeld(), std::exchange(wantsBoost, false),
          std::exchange(wantsNoBoost, false)};
}

void CharacterControllerPlayerRacingCar::OnPhysicsStep() {
  auto& option = *Object().Get<CharacterObjectRacingCarOption>();
  auto& body = movementRacingCar->Rigidbody();
  Physics::World().gravity = {0, option.Gravity, 0};
  RacingCarDriving::Surroundings around;
  around.isOnGround = IsOnGround();
  around.tireCountOnField = around.isOnGround ? CountTiresOnField() : 0;
  if (colliderWall) around.wall = {colliderWall->Object().Forward(), isLeftColliderWall};
  if (touchedCar) GiveWay(*touchedCar);
  touchedCar = nullptr;
  auto thumbs = ReadThumbs();
  auto next = driving->Step(thumbs, around, {body.Velocity(), body.AngularVelocity(), Object().Rotation()},
                            Engine::Clock::Current().PhysicsTime(), float(Engine::Clock::PhysicsStep));
  colliderWall = nullptr;
  movementRacingCar->MovePhysicsByVelocity(next.velocity, false, 1);
  movementRacingCar->SetAngularVelocity(next.angularVelocity);

  bool isStop = next.velocity == Vector3();
  float pitch = thumbs.isBreak ? option.SuspensionByBreak : 0,
        roll = driving->CurrentSteer() * option.SuspensionBySteer;
  parent->SetSuspenstion(isStop ? Quaternion() : Quaternion::FromEuler(pitch, 0, roll));
  parent->EnableSkidMark(!isStop && around.isOnGround && driving->IsDrifting());
  parent->EnableBoostFlames(driving->BoostOn);
}

void CharacterControllerPlayerRacingCar::TestRestart() {
  driving->NitroGauge = 0;
  rounds = 0;
  StopWatch.Start();  // the start gate only does this for the first start
  movementRacingCar->Rigidbody().SetVelocity({});
  movementRacingCar->SetAngularVelocity({});
}

void CharacterControllerPlayerRacingCar::OnTriggerEnter(Engine::ColliderBase* other) {
  if (!other) return;
  // Turning back at the start, or rolling over it once more after the goal, doesn't change the time.
  if (other->Object().Name() == "GateStart" && !std::exchange(hasStarted, true)) StopWatch.Start();
  if (other->Object().Name() == "GateEnd") PassGoal(other->Object().Forward());
  if (other->Object().Tag() == Constant::Tag::Character) touchedCar = other;
}

// The goal isn't far behind the start. A driver who turns back there passes it in the wrong direction, and once more
// after turning round again. Neither counts as a finish.
void CharacterControllerPlayerRacingCar::PassGoal(const Vector3& way) {
  rounds += Dot(movementRacingCar->Rigidbody().Velocity(), way) < 0 ? -1 : 1;
  if (rounds > 0) StopWatch.Pause();
}

void CharacterControllerPlayerRacingCar::GiveWay(Engine::ColliderBase& other) {
  constexpr float runUp = 10, distance = 0.5f;
  Vector3 position = movementRacingCar->Rigidbody().Object().Position();
  Vector3 way = (other.Object().Position() - position).Normalized();
  if (way == Vector3()) return;  // there is no side to give way to
  // Nobody is pushed through a wall.
  Vector3 wayOut;
  if (colliderWall) wayOut = colliderWall->Object().Right() * (isLeftColliderWall ? -1.f : 1.f);
  auto& box = movementRacingCar->BoxCollider();
  Vector3 centre = box.Record()->at.position, from = centre - way * runUp;
  for (auto& hit : Physics::World().BoxCastAll({from, Object().Rotation()}, box.Size() * 0.5f, way, runUp)) {
    if (hit.collider != other.Record()) continue;
    Vector3 aside = from + way * (hit.distance - distance) - centre;
    return movementRacingCar->MovePosition(position + aside - wayOut * std::max(Dot(aside, wayOut), 0.f));
  }
}

void CharacterControllerPlayerRacingCar::OnTriggerStay(Engine::ColliderBase* other) {
  if (!other) return;
  auto& wall = other->Object();
  bool isLeft = wall.Tag() == Constant::Tag::RacingWallLeft;
  if (!isLeft && wall.Tag() != Constant::Tag::RacingWallRight) return;
  // Of several walls, the one furthest ahead counts.
  auto* held = colliderWall ? &colliderWall->Object() : nullptr;
  if (held && Dot(wall.Position() - held->Position(), held->Forward()) <= 0) return;
  colliderWall = other;
  isLeftColliderWall = isLeft;
}

// ---------- another player's car ----------

static float AgeOf(double serverTime) {
  constexpr double oldest = 1;  // if a report seems older, its sender's clock is wrong
  double age = WorldManager::Instance().ServerTime.CurrentTime() - serverTime;
  if (age < 0) Engine::Log::Info(Engine::Format("MoveSync: {0}", age));
  return float(std::clamp(age, 0.0, oldest));
}

void CharacterControllerNetworkRacingCar::MoveSync(bool isStop, double serverTime, const Vector3& position,
                                                   const Quaternion& rotation, const Vector3& velocity,
                                                   MoveState moveState, float movingAnimSpeedRate) {
  constexpr float cruiseSec = 0.3f;
  // This frame already moves the car along the new path, so it needs less than `ReachSec` for the rest.
  float ahead = AgeOf(serverTime) + std::max(ReachSec - Engine::Clock::Current().DeltaTime(), 0.f);
  auto target = isStop ? position : position + velocity * ahead;
  auto leg = [&](const Vector3& speed, float seconds) {
    return MovementPath{speed, rotation, moveState, movingAnimSpeedRate, seconds, seconds};
  };
  movementPaths = {isStop ? leg({}, Stop) : leg(velocity, cruiseSec),
                   leg((target - Object().Position()) / ReachSec, ReachSec)};
}

}  // namespace Game
