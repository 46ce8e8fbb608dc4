// The states of a post-up, in which an attacker backs towards the rim and a defender holds against them. Also the
// states of pivoting on one foot, and of boxing out opponents below the rim.
#include <cmath>

#include "core/probability.h"
#include "engine/clock.h"
#include "engine/log.h"
#include "game/basketball/action_requests.h"
#include "game/basketball/ball/ball_state_machine.h"
#include "game/basketball/match/world_object_basketball.h"
#include "game/basketball/states/player_state.h"
#include "game/character/character_controller_base.h"
#include "game/character/character_movement_default.h"

namespace Game {

using Engine::Quaternion, Engine::Vector3;
using Packet::BasketballPivotRotationType, Packet::BasketballPose;
using enum BasketBallCharacterStateType;
using Action = Packet::BasketballPostupActionType;
using StealTiming = TypeDesign::BasketBallStealTiming;

namespace {

// An action moves the player towards the rim with `speed` for `until` seconds, and lasts for `end` seconds.
struct Push {
  // With {0.5, -0.5, 0.8}, the player moves 0.25 away from the rim in half a second, then stands
  // until 0.8 seconds. An empty Push moves nobody and ends the action in its first Execute.
  float until = 0, speed = 0, end = 0;
};

// Turns off collisions for two players who push each other. Only used on their own phones.
class Bodies {
 public:
  // Keeps the other player, so that Recover restores the same one even if the state's own info has
  // dropped its target by then. Without an opponent, only the owner's layer changes.
  void Ignore(BasketBallCharacterStateMachine& owner, BasketBallCharacterStateMachine* other) {
    target = other;
    owner.Movement().ChangeLayerIgnore();
    if (target) target->Movement().ChangeLayerIgnore();
  }
  void Recover(BasketBallCharacterStateMachine& owner) {
    owner.Movement().RecoverLayer();
    if (target) target->Movement().RecoverLayer();
    target = nullptr;
  }

 private:
  BasketBallPlayer target;
};

// ---------- the attacker ----------

class StatePostupAttackBegin : public PlayerState {
 public:
  StatePostupAttackBegin() : PlayerState(PostupAttackBegin) {}

  void Enter(Machine& owner) override {
    stopWatch.Start();
    if (owner.IsControllable()) {
      // Set before the packet goes out, since the packet carries PostupAttackInfo.
      owner.PostupAttackInfo.IsLeft = owner.IsDribbleLeft();
      PacketHandlerWorld::BasketballPostupAttackClientNotify(owner.PostupAttackInfo);
      // Both rotations are fixed on entry, so the turn runs evenly between them: after 0.15 of the
      // 0.3 seconds it is half done. The cap at 1 in Execute keeps a late frame from going past
      // the end.
      startRotation = owner.Object().Rotation();
      stopRotation = Towards(-owner.WayToRim());  // with the back to the rim
    }
    owner.SetStealTiming(StealTiming::Normal);
    owner.AnimatePostupAttack(true);
  }
  void Execute(Machine& owner) override {
    constexpr float turning = 0.3f;
    float time = stopWatch.DeltaTime();
    if (owner.IsControllable())
      owner.Object().SetRotation(Engine::Slerp(startRotation, stopRotation, std::min(time / turning, 1.f)));
    if (time >= turning) owner.ChangeState(PostupAttackIdle);
  }
  void Exit(Machine& owner) override { owner.SetStealTiming(StealTiming::None); }

 private:
  Quaternion startRotation, stopRotation;
};

// The hub of the attack. The begin state and finished actions lead here, and from here the
// attacker either starts the next push or ends the post-up.
class StatePostupAttackIdle : public PlayerState {
 public:
  StatePostupAttackIdle() : PlayerState(PostupAttackIdle) {}

  void Enter(Machine& owner) override { owner.SetStealTiming(StealTiming::Normal); }
  void Exit(Machine& owner) override { owner.SetStealTiming(StealTiming::None); }
  void Execute(Machine& owner) override {
    // Comes before the check for control, so that clients which merely watch this player also
    // leave once the info is disabled.
    if (!owner.PostupAttackInfo.IsEnabled) return owner.ChangeState(PostupAttackEnd);
    if (!owner.IsControllable()) return;
    bool isFarEnough = owner.WayToRim().Length() >= DesignManager::GetBasketBallDesign()->PostupMinDistanceToRim;
    if (!isFarEnough || !owner.WorldInfo->Ball->IsOwned(owner)) return GiveUp(owner);
    if (PushesToRim(owner)) Begin(owner);
  }

 private:
  static constexpr float Pause = 0.2f;

  // The info is cleared before it is sent, so the packet already tells of the end and no longer
  // names a defender.
  static void GiveUp(Machine& owner) {
    owner.PostupAttackInfo.IsEnabled = false;
    owner.PostupAttackInfo.Target = nullptr;
    PacketHandlerWorld::BasketballPostupAttackClientNotify(owner.PostupAttackInfo);
    owner.ChangeState(PostupAttackEnd);
  }

  // The stick must point within 45 degrees to either side of the way to the rim. HasInput is asked
  // first, because a stick at rest has no direction to compare.
  static bool PushesToRim(const Machine& owner) {
    constexpr float cone = 45;
    auto& controller = *owner.GetController();
    return owner.TimerPostupAction.IsExpired() && controller.HasInput() &&
           Engine::Angle(controller.GetInput(), owner.WayToRim()) <= cone;
  }

  static void Begin(Machine& owner) {
    auto action = Choose(owner);
    // A stop has no state of its own. The attacker stays in idle, and the timer blocks the next
    // draw for 0.2 seconds, even if the stick is still held.
    if (action == Action::CollisionStop) return void(owner.TimerPostupAction.SetRemainingTimeSec(Pause));
    // Must be filled before the change of state, because the action state sends it and picks its
    // push from it.
    owner.PostupActionInfo = {action, owner.WayToRim().Normalized()};
    owner.ChangeState(PostupAttackAction);
  }

  // Draws what comes of the push. The stronger player wins more often.
  static Action Choose(const Machine& owner) {
    auto* defender = owner.PostupAttackInfo.Target.Get();
    // Nobody resists, so the attacker simply moves: 0.6 for 0.8 seconds, which is 0.48 towards the
    // rim.
    if (!defender) return Action::Move;
    auto power = [&](const Machine& player) {
      return player.GetStatDetail(TypeDesign::CharacterStatDetailType::BasketBall_Power) *
             owner.WorldInfo->Ball->GetLongHoldPenalty(player);
    };
    float mine = power(owner), theirs = power(*defender);
    // The chance that the defender holds. With a power of 60 against 40 it is 0.4. Two players
    // without any power get an even draw instead of a division by zero.
    float chance = mine + theirs > 0 ? theirs / (mine + theirs) : 0.5f;
    Tavi::ProbabilityFloat draw{chance};
    // If the defender does not hold, a second draw with the same chance decides how badly they
    // lose. At 0.4, the attacker moves ahead in 0.6 * 0.4 = 24% of pushes and knocks the defender
    // down in 0.6 * 0.6 = 36%.
    if (!draw.Generate()) return draw.Generate() ? Action::CollisionMoveFront : Action::CollisionKnockdown;
    // The weights add up to 1 for any chance. At 0.4 they are 0.4 for moving back, 0.6 / 1.5 = 0.4
    // for a stop and 0.6 / 3 = 0.2 for a pivot. A stronger defender thus drives the attacker back
    // more often.
    Tavi::ProbabilityFloatStack<Action> held;
    held.Add(chance, Action::CollisionMoveBack);
    held.Add((1 - chance) / 1.5f, Action::CollisionStop);
    held.Add((1 - chance) / 3, Action::CollisionPivot);
    return held.Generate();
  }
};

// Plays the one action drawn in idle and then returns there. The controlling client moves the
// player, while the others run the same times for the animation.
class StatePostupAttackAction : public PlayerState {
 public:
  StatePostupAttackAction() : PlayerState(PostupAttackAction) {}

  void Enter(Machine& owner) override {
    auto& info = owner.PostupAttackInfo;
    stopWatch.Start();
    // Taken once, so that the push stays on a straight line.
    direction = owner.WayToRim().Normalized();
    // Sent before a knockdown clears the target below, so that the packet still names the
    // defender.
    if (owner.IsControllable()) PacketHandlerWorld::BasketballPostupActionClientNotify(info, owner.PostupActionInfo);
    // Also has to come before the target is cleared, or Recover would not know whose layer to
    // restore.
    if (IsPlayer(owner)) bodies.Ignore(owner, info.Target);
    // A defender who was knocked down no longer resists. While the target stays empty, Choose
    // returns Move for further pushes.
    if (owner.IsControllable() && owner.PostupActionInfo.Action == Action::CollisionKnockdown && info.Target) {
      info.Target->Movement().RecoverLayer();
      info.Target = nullptr;
    }
    owner.AnimatePostupAttackAction();
  }

  void Execute(Machine& owner) override {
    float time = stopWatch.DeltaTime();
    auto push = PushOf(owner.PostupActionInfo.Action);
    // The push of a pivot is empty, so this runs in the first Execute, which also leaves the
    // state. The pose matters later: the end state allows no drive in the Pivot pose.
    if (owner.PostupActionInfo.Action == Action::CollisionPivot && owner.IsControllable()) {
      owner.PoseChange(BasketballPose::Pivot);
      owner.PostupAttack(false);
    }
    if (owner.IsControllable() && time <= push.until)
      owner.Movement().MovePhysicsByVelocity(direction * push.speed, false, 1);
    if (time >= push.end) owner.ChangeState(PostupAttackIdle);
  }

  // The layers are restored here and not at the end of Execute, so that an action that is cut
  // short restores them too. The timer keeps a held stick from starting the next push at once.
  void Exit(Machine& owner) override {
    constexpr float pause = 0.2f;
    if (IsPlayer(owner)) bodies.Recover(owner);
    if (owner.IsControllable()) owner.TimerPostupAction.SetRemainingTimeSec(pause);
  }

 private:
  // The entries for moving front and back match those in StatePostupDefendAction. Change them
  // together, or the two players drift apart.
  static Push PushOf(Action action) {
    switch (action) {
      case Action::Move:
        return {0.8f, 0.6f, 0.8f};
      case Action::CollisionMoveFront:
      case Action::CollisionKnockdown:
        return {0.5f, 0.5f, 0.8f};
      case Action::CollisionMoveBack:
        return {0.5f, -0.5f, 0.8f};
      case Action::CollisionPivot:
      case Action::CollisionStop:
        return {};
    }
    // Only a value outside the enum gets here. The empty push then ends the action at once.
    Engine::Log::Error("unknown action");
    return {};
  }

  Vector3 direction;
  Bodies bodies;
};

class StatePostupAttackEnd : public PlayerState {
 public:
  StatePostupAttackEnd() : PlayerState(PostupAttackEnd) {}

  void Enter(Machine& owner) override {
    stopWatch.Start();
    if (owner.IsControllable()) PacketHandlerWorld::BasketballPostupAttackClientNotify(owner.PostupAttackInfo);
    owner.SetStealTiming(StealTiming::Normal);
    owner.AnimatePostupAttack(false);
  }

  // If the player touches the stick, a drive follows.
  void Execute(Machine& owner) override {
    constexpr float turning = 0.5f;
    if (stopWatch.DeltaTime() < turning) return;
    // The order matters: the controller is read last, after it is clear that this client controls
    // the player.
    bool drives = owner.IsControllable() && owner.WorldInfo->Ball->IsOwned(owner) &&
                  owner.Pose != BasketballPose::Pivot && owner.GetController()->HasInput();
    if (!drives) return owner.Idle(true, false);
    // Staying in this state repeats the check in the next frame. If the stick is released in the
    // meantime, the player goes to idle instead.
    if (!owner.IsHeard()) return;  // the run would never be answered
    // The old move is cleared and the new request filled in before the packet and the next state
    // use it.
    owner.PenetrationMoveInfo.Clear();
    owner.PenetrationMoveInfo.SetRequest(owner.UserIndex(), true, Machine::CalculatePenetrationDirection(owner),
                                         DesignManager::GetBasketBallDesign()->PenetrationIgnoreCollisionTimeSec);
    PacketHandlerWorld::BasketballPenetrationMoveClientNotify(owner.PenetrationMoveInfo);
    owner.ChangeState(PenetrationMove);
  }
  void Exit(Machine& owner) override { owner.SetStealTiming(StealTiming::None); }
};

// ---------- the defender ----------

class StatePostupDefendBegin : public PlayerState {
 public:
  StatePostupDefendBegin() : PlayerState(PostupDefendBegin) {}
  // This state passes straight on to idle. The change comes last, so that the packet, the turn and
  // the animation belong to the begin state.
  void Enter(Machine& owner) override {
    auto& info = owner.PostupDefendInfo;
    if (owner.IsControllable()) {
      PacketHandlerWorld::BasketballPostupDefendClientNotify(info);
      if (info.Target) owner.LookAt(info.Target->PlanePosition());
    }
    owner.AnimatePostupDefend();
    owner.ChangeState(PostupDefendIdle);
  }
};

// Clients leave once the info is disabled. The controlling client also watches the attacker and
// ends the defence when they are gone or no longer in a post-up.
class StatePostupDefendIdle : public PlayerState {
 public:
  StatePostupDefendIdle() : PlayerState(PostupDefendIdle) {}
  void Execute(Machine& owner) override {
    auto& info = owner.PostupDefendInfo;
    if (!info.IsEnabled) return owner.Idle(true, false);
    if (owner.IsControllable() && (!info.Target || !info.Target->InPostupAttack())) owner.PostupDefend(nullptr, false);
  }
};

// The defender's half of a push, along the direction stored in PostupActionInfo. Except after a
// knockdown, it leads back to the defender's idle state.
class StatePostupDefendAction : public PlayerState {
 public:
  StatePostupDefendAction() : PlayerState(PostupDefendAction) {}

  void Enter(Machine& owner) override {
    stopWatch.Start();
    if (IsPlayer(owner)) bodies.Ignore(owner, owner.PostupDefendInfo.Target);
    owner.AnimatePostupDefendAction();
  }

  void Execute(Machine& owner) override {
    auto action = owner.PostupActionInfo.Action;
    bool isDown = action == Action::CollisionKnockdown;
    auto push = PushOf(action);
    float time = stopWatch.DeltaTime();
    if (owner.IsControllable() && time <= push.until) {
      // A gap of 0.2 turns a push of 0.5 into 0.3, and -0.5 into -0.7, so the attacker catches up
      // or is followed faster. A defender who is knocked down flies free of the attacker, at 1 for
      // 1.2 seconds.
      float speed = isDown ? push.speed : push.speed - GapToMarked(owner);
      owner.Movement().MovePhysicsByVelocity(owner.PostupActionInfo.Direction * speed, false, 1);
    }
    if (time < push.end) return;
    if (!isDown) return owner.ChangeState(PostupDefendIdle);
    // No return to idle after a knockdown: the controlling client ends the defence altogether.
    if (owner.IsControllable()) owner.PostupDefend(nullptr, false);
  }

  void Exit(Machine& owner) override {
    if (IsPlayer(owner)) bodies.Recover(owner);
  }

 private:
  static Push PushOf(Action action) {
    switch (action) {
      case Action::CollisionMoveFront:
        return {0.5f, 0.5f, 0.8f};
      case Action::CollisionMoveBack:
        return {0.5f, -0.5f, 0.8f};
      case Action::CollisionKnockdown:
        return {1.2f, 1, 1.2f};
      // The defender does not move for these, and the state ends in its first Execute.
      case Action::Move:
      case Action::CollisionPivot:
      case Action::CollisionStop:
        return {};
    }
    Engine::Log::Error("unknown action");
    return {};
  }

  // How much slower the defender moves, so that they stay in touch with the attacker.
  static float GapToMarked(const Machine& owner) {
    auto* marked = owner.MarkedCharacter.Get();
    if (!marked) return 0;
    float distance = Engine::Distance(marked->PlanePosition(), owner.PlanePosition());
    float radius = owner.Movement().GetColliderRadius();
    // Below one radius, the root would be taken of a negative number.
    if (distance < radius) return 0;
    // This is zero at a distance of two radii, where two bodies of the same size just touch. With
    // a radius of 0.5, a distance of 1.3 gives 1.2 - 0.866 = 0.334. Anything closer than two radii
    // counts as no gap.
    return std::max(std::sqrt(distance * distance - radius * radius) - radius * std::sqrt(3.f), 0.f);
  }

  Bodies bodies;
};

// ---------- pivots ----------

class StatePivotRotation : public PlayerState {
 public:
  StatePivotRotation() : PlayerState(PivotRotation) {}

  void Enter(Machine& owner) override {
    stopWatch.Start();
    // In degrees per second: Right90 gives 90 / 0.4 = 225, Left180 gives -450.
    angleVelocity = AngleOf(owner.PivotRotationInfo.Type) / Seconds;
    if (owner.IsControllable()) PacketHandlerWorld::BasketballPivotRotationClientNotify(owner.PivotRotationInfo);
    owner.SetStealTiming(StealTiming::Normal);
    owner.AnimatePivotRotation();
  }
  void Execute(Machine& owner) override {
    // Scaled by the frame time, so the speed of the turn does not depend on the frame rate. There
    // is no check for control here, so each client turns the player itself.
    float turn = angleVelocity * Engine::Clock::Current().DeltaTime();
    owner.Object().SetRotation(Quaternion::FromEuler(0, turn, 0) * owner.Object().Rotation());
    if (stopWatch.DeltaTime() >= Seconds) owner.Idle(true, false);
  }
  void Exit(Machine& owner) override { owner.SetStealTiming(StealTiming::None); }

 private:
  static constexpr float Seconds = 0.4f;
  // Positive is to the right, as in AngleFrom. An unknown type gives 0: the player keeps their
  // rotation but still spends the 0.4 seconds.
  static float AngleOf(BasketballPivotRotationType type) {
    switch (type) {
      case BasketballPivotRotationType::Right90:
        return 90;
      case BasketballPivotRotationType::Right180:
        return 180;
      case BasketballPivotRotationType::Left90:
        return -90;
      case BasketballPivotRotationType::Left180:
        return -180;
    }
    return 0;
  }

  float angleVelocity = 0;
};

// ---------- boxouts ----------

class StateBoxout : public PlayerState {
 public:
  StateBoxout() : PlayerState(Boxout) {}

  void Enter(Machine& owner) override {
    if (owner.IsControllable()) {
      PacketHandlerWorld::BasketballBoxoutClientNotify(owner.UserIndex(), true);
      // Exit sets this back to NoInput, so the two calls belong together.
      owner.GetController()->UseInput(UseInputType::Yes);
    }
    if (IsPlayer(owner)) {
      // The player can run through opponents, unless these box out, too.
      for (auto* opponent : Opponents(owner))
        if (!opponent->Is(Boxout)) opponent->Movement().ChangeLayerIgnore();
      // The player's own body keeps its usual layer, and an earlier change does not carry over
      // into the boxout.
      owner.Movement().RecoverLayer();
    }
    owner.AnimateBoxout();
  }
  // Nothing here ends the boxout. The change to another state has to come from outside.
  void Execute(Machine& owner) override {
    if (owner.IsControllable()) owner.LookAt(owner.WorldInfo->RimCenterPosPlane);
  }
  void Exit(Machine& owner) override {
    if (owner.IsControllable()) owner.GetController()->UseInput(UseInputType::NoInput);
    if (IsPlayer(owner))
      for (auto* opponent : Opponents(owner)) opponent->Movement().RecoverLayer();
  }

 private:
  static std::vector<Machine*> Opponents(const Machine& owner) {
    // This is a copy, so removing teammates does not touch the world's own list.
    auto players = owner.WorldInfo->World->GetPlayers();
    std::erase_if(players, [&](auto* each) { return each->IsMyTeam(owner); });
    return players;
  }
};

}  // namespace

// Each machine gets its own instance of these states. Their fields therefore belong to one player,
// but they outlive a single visit, so Enter has to set them anew.
void AddPostupStates(BasketBallCharacterStateMachine& machine) {
  AddStates<StatePostupAttackBegin, StatePostupAttackIdle, StatePostupAttackAction, StatePostupAttackEnd,
            StatePostupDefendBegin, StatePostupDefendIdle, StatePostupDefendAction, StatePivotRotation, StateBoxout>(
      machine);
}

}  // namespace Game
