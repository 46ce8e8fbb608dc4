// Records of what a basketball player does: what was chosen, what was sent to the server, and what it answered. Each
// player has one record for each kind of action. `Clear` only resets `UserIndex` and `IsSetResponse`.
#pragma once
#include <optional>

#include "core/timers.h"
#include "engine/ref.h"
#include "net/schema/types.h"
#include "rules/design/basketball_design.h"

namespace Packet {
// Only declared here, since the records take these packets by reference. Code that reads their
// fields has to include the schema of the basketball actions.
struct BasketballShootServerNotify;
struct BasketballBlockingServerNotify;
struct BasketballReboundServerNotify;
struct BasketballReboundResultServerNotify;
struct BasketballPassServerNotify;
struct BasketballStealServerNotify;
struct BasketballKnockBackServerNotify;
struct BasketballPenetrationServerNotify;
struct BasketballPenetrationMoveServerNotify;
struct BasketballInterceptServerNotify;
}  // namespace Packet

namespace Game {

class BasketBallCharacterStateMachine;
using BasketBallPlayer = Engine::Ref<BasketBallCharacterStateMachine>;

// The derived records don't bring a `Clear` of their own, so their fields keep the values of the
// last action until something overwrites them. A leftover `IsSuccess` or `BallPosition` alone says
// nothing about the current action.
struct BasketBallCharacterStateInfo {
  // The simulators number their first player 0, so a 0 here doesn't prove that the record is
  // empty.
  int UserIndex = 0;
  bool IsSetResponse = false;
  float AnswerTimeSec = 0;  // only set for shots and passes
  void Clear() {
    UserIndex = 0;
    IsSetResponse = false;
  }
  // In how many seconds the other clients reach `moment`, which counts from the start of the action. They only begin it
  // with the server's answer.
  float AheadOfOthers(float moment) const;
};

struct StateIdleInfo {
  bool UseTrigger = false, IsImmediately = false;
};

struct StateCeremonyInfo {
  enum class Type { Goal, GoalLoss, Victory, Lose, BuzzerBeater };
  Type CeremonyType = Type::Goal;
  int Value = 0;  // which variant of the animation
};

// Filled in two steps: `SetRequest` takes what the shooter chose, `SetResponse` what the server
// sent. `ShootDesign` and `TimeSecToRim` can be read between the two, and the simulated shooters
// build their packets that way: 1.5 seconds to the rim become a `GoalMsec` of 1500.
struct StateShootInfo : BasketBallCharacterStateInfo {
  DesignPtr<BasketBallShootDesign> ShootDesign;
  float ShootTimeSec = 0;
  int ShooterAngle = 0;
  float TimeSecToRim = 0;
  Engine::Vector3 Position;
  BasketBallShootDesign::MoveInfo MoveInfo;  // how the shooter moves up to the release
  Engine::Vector3 FreeVelocity;              // the ball's velocity when it leaves the rim
  DesignPtr<BasketBallGoalDesign> GoalDesign;
  Packet::BasketballMarkTypeEnum MarkType = Packet::BasketballMarkTypeEnum::None;
  bool IsBlocked = false;
  float BlockHitTimeSec = 0;
  Tavi::StopWatch StopWatchAssist{false};
  // Starts at -1, because 0 can be a real player.
  int AssistUserIdx = -1;

  void SetRequest(int shooterAngle, float timeSecToRim, const Engine::Vector3& position,
                  const BasketBallShootDesign::MoveInfo& moveInfo);
  // Throws if the tables have neither the shot nor another one from that place.
  void SetResponse(bool isControllable, const Packet::BasketballShootServerNotify& packet);
  // Belongs to the record of the shooter, not of the blocker: the block simulator calls it on the
  // shooter once the packet reports success.
  void SetShootBlocked();
  void SetAssist(const BasketBallCharacterStateMachine* passer);
};

struct StateShootFakeInfo : BasketBallCharacterStateInfo {
  bool IsFake = false;
  void Set(int userIndex, bool isFake);
};

// `IsBlockable`, `IsStrong`, `IsLow` and the ball's position and velocity can be read as soon as
// the player has started to block, before any answer. The block simulator copies them into its
// packet.
struct StateBlockInfo : BasketBallCharacterStateInfo {
  bool IsBlockable = false, IsStrong = false, IsLow = false;
  Engine::Vector3 BallPosition, BallVelocity;
  bool Success = false;
  void SetResponse(bool isControllable, const Packet::BasketballBlockingServerNotify& packet);
};

// A rebound is answered by two kinds of packet, one for each of the two methods. Until a result is
// in, a false `IsSuccess` doesn't mean that the rebound has failed.
struct StateReboundInfo : BasketBallCharacterStateInfo {
  bool InArea = false;
  float Angle = 0;
  TypeDesign::BasketBallReboundType Type{};
  bool IsSuccess = false;
  void SetResponse(bool isControllable, const Packet::BasketballReboundServerNotify& packet);
  void SetResponseDelayed(const Packet::BasketballReboundResultServerNotify& packet);
};

// The types, the passer's position, the speed and the interceptable time are there once the pass
// has begun. The passing bot sends them back unchanged as the server's answer.
struct StatePassInfo : BasketBallCharacterStateInfo {
  BasketBallPlayer PasserCharacter, ReceiverCharacter;
  Packet::BasketballPassType PassType{};
  Packet::BasketballReceiveType ReceiveType{};
  Engine::Vector3 PasserPosition;
  float PassSpeedPlane = 0, InterceptableTime = 0;
  bool AlwaysMissQA = false, IsMiss = false, IsNice = false;
  Tavi::Timer TimerInterceptable{false};
  bool IsIntecepted = false;
  void SetResponse(const Packet::BasketballPassServerNotify& packet, BasketBallCharacterStateMachine* passer,
                   BasketBallCharacterStateMachine* receiver);
  void SetIntercepted() { IsIntecepted = true; }
};

struct StateStealInfo : BasketBallCharacterStateInfo {
  BasketBallPlayer BallOwner;
  bool InArea = false;
  TypeDesign::BasketBallStealTiming Timing = TypeDesign::BasketBallStealTiming::None;
  // Empty means that there is no angle, which an angle of 0 couldn't express.
  std::optional<float> Angle;
  Engine::Vector3 BallPosition, BallVelocity;
  bool IsSuccess = false, IsCatched = false;
  void SetResponse(bool isControllable, const Packet::BasketballStealServerNotify& packet);
};

struct StateKnockBackInfo : BasketBallCharacterStateInfo {
  Packet::BasketballKnockBackType Type{};
  bool IsOwnedBall = false;
  void SetResponse(bool isControllable, const Packet::BasketballKnockBackServerNotify& packet);
};

struct StatePenetrationInfo : BasketBallCharacterStateInfo {
  float Angle = 0;
  void SetResponse(bool isControllable, const Packet::BasketballPenetrationServerNotify& packet);
};

struct StatePenetrationMoveInfo : BasketBallCharacterStateInfo {
  bool IsPostup = false, IsCancelled = false, IsLeft = false;
  float CollisionTimeSec = 0;  // game time at which the player starts to collide with others
  // `isLeft` may be empty while `IsLeft` is a plain bool, so the record alone can't show that no
  // side was given.
  void SetRequest(int userIndex, bool isPostup, std::optional<bool> isLeft, float ignoreCollisionTimeSec);
  void SetResponse(bool isControllable, const Packet::BasketballPenetrationMoveServerNotify& packet);
};

// `ClearChecking` drops only the timer. The target and the side stay as they were, so they count
// only while there is a timer.
struct StateAnkleBreakInfo {
  int UserIndex = 0;
  BasketBallPlayer PenetrationTarget;
  bool PenetrationIsLeft = false;
  std::optional<Tavi::Timer> TimerChecking;
  float Angle = 0;
  bool IsStrong = false, IsLeft = false;
  void SetChecking(int userIndex, BasketBallCharacterStateMachine* target, bool isLeft);
  void ClearChecking() { TimerChecking.reset(); }
  // True once the timer has run out, not while it runs. With a timer of half a second, this is
  // false for that half second and true after it, until `ClearChecking`. Without a timer it is
  // false.
  bool IsCheckingTime() const { return TimerChecking && TimerChecking->IsExpired(); }
};

struct StateScreenInfo {
  Tavi::Timer TimerFail{false};  // while it runs, a contact makes the screen fail
  void SetRequest();
};

struct StateScreenFailInfo {
  BasketBallPlayer Source;
};

struct StateScreenCollisionInfo : BasketBallCharacterStateInfo {
  bool IsLeft = false;
};

struct StateCatchLooseBallInfo : BasketBallCharacterStateInfo {
  bool IsLow = false, IsCatched = false;
};

struct StateCatchLooseBallDivingInfo : BasketBallCharacterStateInfo {
  bool IsCatchable = false, IsCatched = false;
};

// This record and the two for postup attack and defence have a `UserIndex` of their own but not
// the common base, so they have neither `IsSetResponse` nor `Clear`.
struct StatePivotRotationInfo {
  int UserIndex = 0;
  Packet::BasketballPivotRotationType Type{};
};

struct StatePostupAttackInfo {
  int UserIndex = 0;
  bool IsEnabled = false, IsLeft = false;
  BasketBallPlayer Target;
};

struct StatePostupDefendInfo {
  int UserIndex = 0;
  BasketBallPlayer Target;
  bool IsEnabled = false;
};

struct StatePostupActionInfo {
  Packet::BasketballPostupActionType Action{};
  Engine::Vector3 Direction;
};

// The players, the type and the ball's position and velocity are already set when the player
// enters the intercept state. The simulator relies on that when it builds its packet from them.
struct StateInterceptInfo : BasketBallCharacterStateInfo {
  BasketBallPlayer PasserCharacter, ReceiverCharacter;
  Engine::Vector3 PasserPosition;
  Packet::BasketballInterceptType InterceptType{};
  Engine::Vector3 BallPosition, BallVelocity;
  bool IsCatched = false;
  void SetResponse(bool isControllable, const Packet::BasketballInterceptServerNotify& packet,
                   BasketBallCharacterStateMachine* passer, BasketBallCharacterStateMachine* receiver);
};

}  // namespace Game
