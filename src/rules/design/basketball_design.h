// The numbers that basketball is tuned with, in metres, seconds and degrees.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/maths.h"
#include "rules/design/design_table.h"
#include "rules/design/type_design.h"

namespace Game {

// Areas of the court, by their distance from the basket.
enum class Area { NearTheBasket, LowPost, HighPost };

// The settings that hold for the whole match.
struct BasketBallDesign {
  explicit BasketBallDesign(const TableRow& row);

  // How long everybody stands on the court before a play begins. The first time, the players are introduced.
  static constexpr float ResetTimeSec(bool isFirst) { return isFirst ? 9.5f : 3.5f; }
  static constexpr float AttackTimeSec = 18;
  static constexpr float ReboundMaxHeight = 3.1f;
  // Whether a loose ball is low enough to be picked up from the floor. Empty while it is high enough for a rebound.
  std::optional<bool> IsLowLooseBall(float ballHeight) const;
  bool IsReboundableHeight(const Engine::Vector3& ballPos) const;
  float BlockHighJumpDuration() const { return BlockHighJumpTimeSecEnd - BlockHighJumpTimeSecBegin; }
  float BlockHighDownDuration() const { return BlockHighDownTimeSecEnd - BlockHighDownTimeSecBegin; }
  float BlockLowJumpDuration() const { return BlockLowJumpTimeSecEnd - BlockLowJumpTimeSecBegin; }
  float BlockLowDownDuration() const { return BlockLowDownTimeSecEnd - BlockLowDownTimeSecBegin; }

  float ColliderRadiusNormal, ColliderRadiusDefenseNear;
  float MovingNormalSpeed, MovingDribbleSpeed, MovingDefenseNearSpeed, MovingDefenseFarSpeed, MovingDefenseFarBackSpeed,
      MovingBoxoutSpeed;
  float RotationalCoeffA, RotationalCoeffB;
  float DefenseDistanceFar, DefenseDistanceNear;
  float ReboundMinHeight;
  float PassChoosingReceiverAngle, PassOverDistance, PassChestSpeed, PassOverSpeed, PassOverDettachTime,
      PassOverEndTime;
  float StealDistance;
  float NormalCollisionAngle;
  float DribbleCollisionAngle;
  float PenetrationTimeSec, PenetrationIgnoreCollisionTimeSec, PenetrationCollisionAngle, PenetrationAngle;
  float AnkleBreakDistanceNear, AnkleBreakDistanceFar, AnkleBreakAngle, AnkleBreakTimeSec;
  float ScreenFailTimeSec, ScreenThroughAngleMin, ScreenThroughAngleMax;
  float LooseLowMaxHeight, LooseBallDistance;
  float BlockLowDistanceMax, BlockHitTimeSec, BlockHighJumpTimeSecBegin, BlockHighJumpTimeSecEnd,
      BlockHighDownTimeSecBegin, BlockHighDownTimeSecEnd, BlockLowJumpTimeSecBegin, BlockLowJumpTimeSecEnd,
      BlockLowDownTimeSecBegin, BlockLowDownTimeSecEnd, BlockKeepMarkTimeSec;
  float PostupMinDistanceToRim;
  float InterceptAngle;
  float CollisionCooltimeSec;
  float LongHoldPenaltyTimeSec, LongHoldPenaltyValue;
  float GravityBallDefault, GravityBallShoot;
  float BuffNicePassTimeSec, BuffAnkleBreakTimeSec, BuffPostupTimeSec;
  float DivingCatchMoveTimeSec, DivingCatchMoveSpeed, DivingCatchStandTimeSec, DivingCatchMaxDistance;
};

struct BasketBallShootDesign {
  using ShootMoveType = TypeDesign::BasketBallShootMoveType;

  explicit BasketBallShootDesign(const TableRow& row);

  // Whether this is a dunk or a layup, which ends at the rim.
  bool IsPushingOtherCharacter() const;
  bool UseHighStrongBlock() const { return IsPushingOtherCharacter(); }
  // A random velocity for a blocked ball.
  static Engine::Vector3 GenerateBlockVelocity(const Engine::Vector3& forward, bool isStrong);

  struct MoveInfo {
    Engine::Vector3 velocity;
    float startTime = 0, stopTime = 0;
  };
  // How the shooter moves during the shot: up to the release, or after it if `inLanding`. Heights are ignored.
  MoveInfo GenerateMoveInfo(const Engine::Vector3& shooter, const Engine::Vector3& rim, bool inLanding) const;

  int Id;
  TypeDesign::BasketBallShootType ShootType;
  bool IsLeft;
  TypeDesign::BasketBallBlockReactionType BlockReaction;
  bool UseFake, IsLookedRim;
  int ZoneId, AnimId;
  float ReleaseTimeSec, LandingTimeSec;
  float BlockAngle, BlockBeginTimeSec, BlockEndTimeSec, BlockMovableBeginTimeSec, BlockMovableEndTimeSec;
  ShootMoveType MoveType;
  float MoveDistanceToRim, MoveDistance, MoveStartTimeSec, MoveStopTimeSec;
  bool IsRequiredInput;
  float RequiredInputAngleToRim, BallSpeed;
  Engine::Vector2 TimeToRimMinMax;  // both are 0 if there are no limits
};

struct BasketBallShootZoneDesign {
  explicit BasketBallShootZoneDesign(const TableRow& row);

  // Throws for a collider that belongs to no area.
  static Area ColliderNameToArea(const std::string& name);

  int Id, Priority;
  float JumpStatMin, JumpStatMax;
  TypeDesign::CharacterStatDetailType TriggerProbabilityStat;
  std::string ColliderName;
  Area AreaType;
};

struct BasketBallGoalDesign {
  explicit BasketBallGoalDesign(const TableRow& row);
  BasketBallGoalDesign(int id, bool success, int rimPositionId, float rimBoundTime, int rimBoundAnimationId, int zone);

  bool IsClean() const { return RimPositionId == 0; }
  // Where the ball hits the rim, relative to the rim's centre.
  Engine::Vector3 RimPositionOffset() const;

  int Id;
  bool Success;
  int RimPositionId;
  float RimBoundTime;
  int RimBoundAnimationId, ZoneIdTest;
};

struct BasketBallStealDesign {
  explicit BasketBallStealDesign(const TableRow& row);

  struct Window {
    float begin, end;
  };
  // The window in game time, counted from now.
  Window CalculateTime() const;

  TypeDesign::BasketBallStealTiming StealTiming;
  float BeginTimeSec, EndTimeSec;
};

namespace DesignManager {

Engine::Observable<Engine::Unit> LoadBasketBall();

DesignPtr<BasketBallDesign> GetBasketBallDesign();
// These two throw when there is no such id.
DesignPtr<BasketBallShootDesign> GetBasketBallShootDesign(int id);
DesignPtr<BasketBallGoalDesign> GetBasketBallGoalDesign(int id);
std::vector<DesignPtr<BasketBallShootDesign>> GetBasketBallShootDesignsByZoneId(int id);
DesignPtr<BasketBallShootZoneDesign> GetBasketBallShootZoneDesign(const std::string& name);
const std::vector<DesignPtr<BasketBallGoalDesign>>& GetBasketBallGoalDesigns();
// Replaces the goal with the same id, so that the shot simulator can try one out.
void SetBasketBallGoalDesignQA(const BasketBallGoalDesign& design);
DesignPtr<BasketBallStealDesign> GetBasketBallStealDesign(TypeDesign::BasketBallStealTiming stealTiming);

}  // namespace DesignManager

}  // namespace Game
