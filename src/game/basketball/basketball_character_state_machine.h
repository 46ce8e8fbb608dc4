#pragma once
#include "core/state_machine.h"
#include "engine/animation/animator.h"
#include "engine/scene_object.h"
#include "engine/subscription.h"
#include "game/basketball/player_records.h"

namespace Engine {
class BoxCollider;
}

namespace Game {

class BasketBallMarker;
class CharacterControllerBase;
class CharacterMovementDefault;
class CharacterObjectBase;
class CharacterObjectDefault;
class UserNameObjectBasketBall;
struct BasketBallBallWorldInfo;

enum class BasketBallCharacterStateType {
  Idle,
  Ceremony,
  ShootPhase1,
  ShootPhase2,
  ShootBlocked,
  Block,
  Rebound,
  Pass,
  PassReceive,
  Steal,
  KnockBack,
  Penetration,
  PenetrationMove,
  AnkleBreak,
  Screen,
  ScreenFail,
  ScreenCollision,
  CatchLooseBall,
  CatchLooseBallDiving,
  PivotRotation,
  PostupAttackBegin,
  PostupAttackIdle,
  PostupAttackAction,
  PostupAttackEnd,
  PostupDefendBegin,
  PostupDefendIdle,
  PostupDefendAction,
  Boxout,
  Intercept
};

// A player in a match: this phone's player, somebody else, or a bot. On the client that controls the player, an action
// begins here: its state tells the server, and waits for the answer. All other clients begin the action with that
// answer.
class BasketBallCharacterStateMachine
    : public Tavi::StateMachine<BasketBallCharacterStateMachine, BasketBallCharacterStateType> {
 public:
  FIELDS(StateMachine, colliderDefense, marker)
  using StateType = BasketBallCharacterStateType;

  static BasketBallCharacterStateMachine* Of(const CharacterObjectBase* character);

  // ---------- identity and position ----------
  CharacterObjectDefault* Parent() const { return parent; }
  CharacterMovementDefault& Movement() const { return *movement; }
  CharacterControllerBase* GetController() const;
  // Whether this client controls the player. It controls this phone's own player, and some of the bots.
  bool IsControllable() const;
  int UserIndex() const;
  // The position in the team, such as point guard.
  TypeDesign::ContentsPosition ContentsPosition() const;
  // 0 if the player's position lacks this stat.
  float GetStatDetail(TypeDesign::CharacterStatDetailType type) const;
  Engine::Vector3 Position() const { return Object().Position(); }
  // Both ignore heights: their `y` is 0.
  Engine::Vector3 PlanePosition() const;
  Engine::Vector3 WayToRim() const;
  void LookAt(const Engine::Vector3& planePosition);
  Engine::SceneObject* BoneHead() const { return boneHead; }
  Engine::SceneObject* BoneBall() const { return boneBall; }
  BasketBallMarker* Marker() const { return marker; }
  UserNameObjectBasketBall* FloatingUserName() const { return floatingUserName; }

  // ---------- queries ----------
  bool IsMyTeam(const BasketBallCharacterStateMachine& other) const { return other.IsHomeTeam == IsHomeTeam; }
  bool IsShooting(bool includeFake) const;
  bool InPostupAttack() const;
  // Whether the pose is that of a player who has the ball and may still dribble.
  bool IsReadyToPlay() const;
  bool IsDefenseNear() const;
  bool IsDefenseFar() const;
  TypeDesign::BasketBallStealTiming GetStealTiming() const;

  // ---------- actions: each starts at once, for a button, a behaviour tree or another state ----------
  void Idle(bool useTriggerIdle, bool isImmediately);
  void Ceremony(StateCeremonyInfo::Type type, int value);
  void Shoot();
  void ShootFake(bool fake);
  void Block();
  void Rebound();
  void Pass();
  void Steal();
  void KnockBack(Packet::BasketballKnockBackType type);
  void Penetration();
  void SetCheckingAnkleBreak(BasketBallCharacterStateMachine* target, bool isLeft);
  void AnkleBreak(float angle, bool isStrong, bool isLeft);
  void Screen(bool enable);
  void ScreenFail(BasketBallCharacterStateMachine* source);
  void ScreenCollision(bool isLeft);
  void CatchLooseBall(bool isLow);
  void CatchLooseBallDiving();
  void PivotRotation(Packet::BasketballPivotRotationType type);
  void PostupAttack(bool enable);
  void PostupDefend(BasketBallCharacterStateMachine* target, bool enable);
  void Boxout(bool enable);
  void Intercept(BasketBallCharacterStateMachine* passer, BasketBallCharacterStateMachine* receiver,
                 const Engine::Vector3& passerPosition, Packet::BasketballInterceptType type);
  void PassRequest();

  void PoseChange(Packet::BasketballPose pose);
  // Asks the server to let this player mark `target`, or nobody if it is null.
  void Mark(BasketBallCharacterStateMachine* target);
  void MarkFromServer(BasketBallCharacterStateMachine* target);
  void ClearMark();
  void AttachBall(bool effect);
  void SetStealTiming(TypeDesign::BasketBallStealTiming timing);
  void SetActiveColliderDefense(bool active);
  // Dribbles with the hand that is farther from the rim, so that the body covers the ball.
  static void ChangeDribbleHand(BasketBallCharacterStateMachine& owner);

  // ---------- shots, defence, contacts ----------
  // The shot that the player would make from here, or null if none fits.
  DesignPtr<BasketBallShootDesign> ChooseShoot() const;
  static float CalculateShootTimeToRim(const BasketBallCharacterStateMachine& owner);
  static Engine::Vector3 GenerateStealBallVelocity(const Engine::Vector3& forward, bool isLeft);
  static void SetDefense(BasketBallCharacterStateMachine& owner);
  // Handles a contact with an opponent. True if that has put the player into another state.
  static bool DetectCollision(BasketBallCharacterStateMachine& owner, bool isPenetration);
  // True if the stick points to the left of the rim. Empty if nobody touches it.
  static std::optional<bool> CalculatePenetrationDirection(const BasketBallCharacterStateMachine& owner);

  // ---------- the animator ----------
  void AnimateIdle(bool isImmediately);
  void AnimateCeremony(StateCeremonyInfo::Type type, int value);
  void AnimatePose();
  void AnimateDribbleLeft(bool left);
  bool IsDribbleLeft() const;
  void SetAnimateSpeed(float rate);
  void AnimateShootPhase1();
  void AnimateShootPhase2();
  void AnimateShootFakeExit();
  void AnimateShootBlocked();
  void AnimateBlock(bool strong, bool isLow);
  void AnimateRebound(TypeDesign::BasketBallReboundType type);
  void AnimatePass(Packet::BasketballPassType type);
  void AnimatePassReceiveReady(Packet::BasketballReceiveType type);
  void AnimatePassReceive(Packet::BasketballReceiveType type);
  void AnimateSteal();
  void AnimateKnockBack(Packet::BasketballKnockBackType type);
  void AnimatePenetration();
  void AnimatePenetrationMove(bool isPostup, bool left);
  void AnimateAnkleBreak(bool isStrong, bool left);
  void AnimateScreen();
  void AnimateScreenFail();
  void AnimateScreenCollision(bool left);
  void AnimateCatchLooseBall(bool low);
  void AnimateCatchLooseBallDiving(bool isStand, bool isCatched);
  void AnimatePivotRotation();
  void AnimatePostupAttack(bool begin);
  void AnimatePostupDefend();
  void AnimatePostupAttackAction();
  void AnimatePostupDefendAction();
  void AnimateBoxout();
  void AnimateIntercept();
  void AnimatePassRequest();
  // Blends the upper body's layer in or out. It shows gestures and passes, while the legs do something else.
  void SetAnimatorLayerUpperWeight(float weight, float duration);

  // ---------- state that the actions share ----------
  std::shared_ptr<BasketBallBallWorldInfo> WorldInfo;
  bool IsHomeTeam = false;
  // True in simulators, which have no server to tell.
  bool IsSimulator = false;
  // Whether a request would be answered now. In simulators, this is always true.
  bool IsHeard() const;
  Packet::BasketballPose Pose = Packet::BasketballPose::Default;
  BasketBallPlayer MarkedCharacter, RequestedMarkedCharacter;
  bool IsKeepMark = false;
  bool PassRequested = false, isPlayingPassRequestAnimation = false;
  bool IgnorePenetrationCooltime = false;
  Tavi::Timer TimerPenetration{false}, TimerSceen{false}, TimerPassRequest{false}, TimerPostupAction{false},
      TimerCollision{false};

  StateIdleInfo IdleInfo;
  StateCeremonyInfo CeremonyInfo;
  StateShootInfo ShootInfo;
  StateShootFakeInfo ShootFakeInfo;
  StateBlockInfo BlockInfo;
  StateReboundInfo ReboundInfo;
  StatePassInfo PassInfo;
  StateStealInfo StealInfo;
  StateKnockBackInfo KnockBackInfo;
  StatePenetrationInfo PenetrationInfo;
  StatePenetrationMoveInfo PenetrationMoveInfo;
  StateAnkleBreakInfo AnkleBreakInfo;
  StateScreenInfo ScreenInfo;
  StateScreenFailInfo ScreenFailInfo;
  StateScreenCollisionInfo ScreenCollisionInfo;
  StateCatchLooseBallInfo CatchLooseBallInfo;
  StateCatchLooseBallDivingInfo CatchLooseBallDivingInfo;
  StatePivotRotationInfo PivotRotationInfo;
  StatePostupAttackInfo PostupAttackInfo;
  StatePostupDefendInfo PostupDefendInfo;
  StatePostupActionInfo PostupActionInfo;
  StateInterceptInfo InterceptInfo;

  void OnCreate() override;
  void OnStart() override;

 private:
  void Animate(Engine::NameId trigger, std::initializer_list<int> values = {});

  Engine::Ref<Engine::BoxCollider> colliderDefense;
  Engine::Ref<BasketBallMarker> marker;
  Engine::Ref<CharacterObjectDefault> parent;
  Engine::Ref<CharacterMovementDefault> movement;
  Engine::Ref<Engine::Animator> animator;
  Engine::Ref<Engine::SceneObject> boneHead, boneBall;
  Engine::Ref<UserNameObjectBasketBall> floatingUserName;
  TypeDesign::BasketBallStealTiming stealTiming = TypeDesign::BasketBallStealTiming::None;
  BasketBallStealDesign::Window stealTimingDuration{0, 3600};
  Engine::SerialSubscription disposableAnimWeight;
};

}  // namespace Game
