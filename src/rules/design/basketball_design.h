// The tuning of basketball: metres, seconds and degrees.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/maths.h"
#include "rules/design/design_table.h"
#include "rules/design/type_design.h"

namespace Game {

// Of the court, seen from the basket.
enum class Area { NearTheBasket, LowPost, HighPost };

// What holds for the whole match.
struct BasketBallDesign {
  explicit BasketBallDesign(const TableRow& row);

  // How long everybody stands on the court before a play begins. The first time, the players are introduced.
  static constexpr float ResetTimeSec(bool isFirst) { return isFirst ? 9.5f : 3.5f; }
  static constexpr float AttackTimeSec = 18;
  static constexpr float ReboundMaxHeight = 3.1f;
  // None while the ball is higher than a rebound begins.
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

  // Shots that end at the rim.
  bool IsPushingOtherCharacter() const;
  bool UseHighStrongBlock() const { return IsPushingOtherCharacter(); }
  // Where a blocked ball flies, by chance.
  static Engine::Vector3 GenerateBlockVelocity(const Engine::Vector3& forward, bool isStrong);

  struct MoveInfo {
    Engine::Vector3 velocity;
    float startTime = 0, stopTime = 0;
  };
  // How the shooter moves meanwhile; both points lie on the floor.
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
  Engine::Vector2 TimeToRimMinMax;  // both 0 for no bounds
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
  // Where the ball meets the rim, from its centre.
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
  // In game time, when armed now.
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
// For tests of shots: takes the place of the one with its id.
void SetBasketBallGoalDesignQA(const BasketBallGoalDesign& design);
DesignPtr<BasketBallStealDesign> GetBasketBallStealDesign(TypeDesign::BasketBallStealTiming stealTiming);

}  // namespace DesignManager

}  // namespace Game
