// The conditions of bots. If one is true, its child runs.
#include "core/value_ex.h"
#include "game/basketball/ball/ball_state_machine.h"
#include "game/basketball/bots/behaviour_tree.h"
#include "game/basketball/court_reach.h"
#include "game/basketball/match/world_object_basketball.h"

namespace Game {

using Engine::Distance, Engine::Vector3;
using Tavi::ValueEx::SetZeroY;
using Machine = BasketBallCharacterStateMachine;

namespace {

enum class Sign { Greater, Less };
enum class AttatckState { MyTeam, Others };

// Derived classes supply `Test`, and this class turns the answer into a node state. A test that
// needs a target or a holder has to check for null itself.
class Condition : public BotNode {
 public:
  FIELDS(BotNode)

 protected:
  virtual bool Test() = 0;
  const BasketBallBallStateMachine& Ball() const { return *Bot().WorldInfo->Ball; }
  // The player who holds the ball, or held it last. May be null.
  Machine* LastHolder() const { return Ball().LastOwnedCharacter; }
  Vector3 BallOnFloor() const { return SetZeroY(Ball().Object().Position()); }
  // Both signs include the limit: a distance of 5 with a limit of 5 fits `Greater` as well as
  // `Less`.
  static bool Fits(float distance, Sign sign, float limit) {
    return sign == Sign::Greater ? distance >= limit : distance <= limit;
  }
  // Without a player, the answer is false for both teams, so `Others` isn't simply the opposite of
  // `MyTeam`.
  bool Belongs(const Machine* player, AttatckState team) const {
    return player && player->IsMyTeam(Bot()) == (team == AttatckState::MyTeam);
  }
  // Whether no opponent of `player` is within this distance.
  bool IsAlone(const Machine& player, float distance, const Machine* ignored = nullptr) const {
    // Distances are taken between plane positions, and an opponent at exactly `distance` already
    // counts as near. `ignored` is left out of the search, whatever its team.
    for (auto* other : World().GetPlayers())
      if (other != ignored && !other->IsMyTeam(player) &&
          Distance(other->PlanePosition(), player.PlanePosition()) <= distance)
        return false;
    return true;
  }

 private:
  // Tests again in each update, also while the child is running. A true condition passes on its
  // child's result, and without a child it fails too, since `UpdateChild` then returns `Failure`.
  // A chain of conditions therefore needs a last node that can succeed, such as `FindTargetEnd`.
  NodeState OnUpdate() override { return Test() ? UpdateChild() : NodeState::Failure; }
};

// A condition without parameters.
template <bool (*Ask)(const Machine& bot, const WorldObjectBasketBall& world)>
class Question : public Condition {
 public:
  FIELDS(Condition)

 private:
  bool Test() override { return Ask(Bot(), World()); }
};

bool OwnsBall(const Machine& bot, const WorldObjectBasketBall&) { return bot.WorldInfo->Ball->IsOwned(bot); }
bool IsPivot(const Machine& bot, const WorldObjectBasketBall&) { return bot.Pose == Packet::BasketballPose::Pivot; }
bool IsBallOut(const Machine&, const WorldObjectBasketBall& world) { return world.IsEnabledBallOutLine(); }
bool IsLooseBall(const Machine& bot, const WorldObjectBasketBall& world) { return world.IsLooseBall(bot); }
bool MayAskForPass(const Machine& bot, const WorldObjectBasketBall& world) {
  return world.IsEnablePassRequest(bot, false);
}
// Looks at the player who held the ball last, whatever the team, so it is also true while a mate
// or the bot itself shoots.
bool IsSomebodyShooting(const Machine& bot, const WorldObjectBasketBall&) {
  auto* last = bot.WorldInfo->Ball->LastOwnedCharacter.Get();
  return last && last->IsShooting(true);
}
bool MaySteal(const Machine& bot, const WorldObjectBasketBall& world) {
  auto* holder = bot.WorldInfo->Ball->LastOwnedCharacter.Get();
  if (!holder || !world.IsEnableSteal(bot, false)) return false;
  // Points from the holder to the bot. The area check gets both the vector and its length.
  Vector3 way = bot.PlanePosition() - holder->PlanePosition();
  return Util::IsInStealableArea(bot, way, way.Length());
}
// Judges the height at which the ball is predicted to be, not its present height. Without a
// prediction, the answer is false.
bool MayRebound(const Machine& bot, const WorldObjectBasketBall& world) {
  constexpr float ahead = 0.3f;
  auto ball = bot.WorldInfo->Ball->CalculatePredictedPosition(ahead);
  return ball && world.IsEnableRebound(bot, false) && DesignManager::GetBasketBallDesign()->IsReboundableHeight(*ball);
}
bool IsMateNearerToBall(const Machine& bot, const WorldObjectBasketBall& world) {
  Vector3 ball = SetZeroY(bot.WorldInfo->Ball->Object().Position());
  // The bot needs no exclusion from the loop, because it can't be nearer than itself. A tie
  // doesn't count: if the bot is 4 away, a mate at 3 makes this true, but a mate at 4 doesn't.
  for (auto* mate : world.GetPlayers())
    if (mate->IsMyTeam(bot) && Distance(mate->PlanePosition(), ball) < Distance(bot.PlanePosition(), ball)) return true;
  return false;
}

// Fails for either value of `team` while no target is chosen.
class CheckTargetsTeam : public Condition {
 public:
  FIELDS(Condition, team)

 private:
  bool Test() override { return Belongs(Target(), team); }
  AttatckState team = AttatckState::MyTeam;
};

// Goes by the last holder, so the answer stays the same while a pass or shot is in the air. Until
// somebody has held the ball, it fails for both teams.
class IsAttack : public Condition {
 public:
  FIELDS(Condition, team)

 private:
  bool Test() override { return Belongs(LastHolder(), team); }
  AttatckState team = AttatckState::MyTeam;
};

// Compares a measured distance with the limit. Derived classes only supply `Measure`, and return
// nothing if there is nothing to measure to.
class DistanceNode : public Condition {
 public:
  FIELDS(Condition, m_distance, m_sign)

 protected:
  virtual std::optional<float> Measure() const = 0;

 private:
  bool Test() override {
    auto distance = Measure();
    // A missing distance fails with either sign. It must not be replaced by 0, which would fit
    // each `Less` with a limit of 0 or more.
    return distance && Fits(*distance, m_sign, m_distance);
  }
  float m_distance = 0;
  Sign m_sign = Sign::Greater;
};

class DistanceFromBall : public DistanceNode {
  // The ball's height is left out, so a ball high above the bot's head counts as close.
  std::optional<float> Measure() const override { return Distance(Bot().PlanePosition(), BallOnFloor()); }
};
class DistanceFromGoalPost : public DistanceNode {
  std::optional<float> Measure() const override {
    return Distance(Bot().Position(), Bot().WorldInfo->RimCenterPosPlane);
  }
};
class DistanceFromTarget : public DistanceNode {
  std::optional<float> Measure() const override {
    auto* target = Target();
    return target ? std::optional(Distance(Bot().PlanePosition(), target->PlanePosition())) : std::nullopt;
  }
};

class DoesTargetOwnBall : public Condition {
  bool Test() override { return Target() && Ball().IsOwned(*Target()); }
};

// Also applies after the ball has left the holder's hands: it is the last holder's present
// position that counts, not the ball's.
class IsBallOwnerOnArea : public Condition {
 public:
  FIELDS(Condition, area)

 private:
  bool Test() override { return LastHolder() && Util::ColliderToArea(LastHolder()->Position()) == area; }
  Area area = Area::NearTheBasket;
};

class IsTargetOnArea : public Condition {
 public:
  FIELDS(Condition, m_area)

 private:
  bool Test() override { return Target() && Util::ColliderToArea(Target()->Position()) == m_area; }
  Area m_area = Area::NearTheBasket;
};

// The limit itself is included: with `m_leftTime` at 5, the child runs from the moment when 5
// remains.
class IsLeftAttackTimeLesserThan : public Condition {
 public:
  FIELDS(Condition, m_leftTime)

 private:
  bool Test() override { return World().RemainingTimeAttackForUI() <= m_leftTime; }
  float m_leftTime = 0;
};

class IsLeftGameTimeLesserThan : public Condition {
 public:
  FIELDS(Condition, m_leftTime)

 private:
  bool Test() override { return World().RemainingTimeGameForUI() <= m_leftTime; }
  float m_leftTime = 0;
};

class NoOtherTeamInRange : public Condition {
 public:
  FIELDS(Condition, m_distance)

 private:
  bool Test() override { return IsAlone(Bot(), m_distance); }
  float m_distance = 0;
};

// Asks whether the target is free, for example to receive a pass or to be left unguarded by the
// bot.
class IsNoTargetsEnemyInRange : public Condition {
 public:
  FIELDS(Condition, m_distance, m_includeMyCharacter)

 private:
  // If the bot is an opponent of the target, it counts as one unless `m_includeMyCharacter` is
  // false. Suppose that the bot is 1 away from the target, the next opponent 4 away, and
  // `m_distance` is 3: the test fails with true and passes with false.
  bool Test() override { return Target() && IsAlone(*Target(), m_distance, m_includeMyCharacter ? nullptr : &Bot()); }
  float m_distance = 0;
  bool m_includeMyCharacter = true;
};

}  // namespace

// The strings are what the trees' files use, and some differ from the names in the code. Classes
// and functions can be renamed freely, but a file that uses a string no longer listed here makes
// `Make` throw.
void AddConditionNodes(BotNodeMakers& makers) {
  AddNode<CheckTargetsTeam>(makers, "CheckTargetsTeam");
  AddNode<DistanceFromBall>(makers, "DistanceFromBall");
  AddNode<DistanceFromGoalPost>(makers, "DistanceFromGoalPost");
  AddNode<DistanceFromTarget>(makers, "DistanceFromTarget");
  AddNode<DoesTargetOwnBall>(makers, "DoesTargetOwnBall");
  AddNode<IsAttack>(makers, "IsAttack");
  AddNode<IsBallOwnerOnArea>(makers, "IsBallOwnerOnArea");
  AddNode<IsLeftAttackTimeLesserThan>(makers, "IsLeftAttackTimeLesserThan");
  AddNode<IsLeftGameTimeLesserThan>(makers, "IsLeftGameTimeLesserThan");
  AddNode<IsNoTargetsEnemyInRange>(makers, "IsNoTargetsEnemyInRange");
  AddNode<IsTargetOnArea>(makers, "IsTargetOnArea");
  AddNode<NoOtherTeamInRange>(makers, "NoOtherTeamInRange");
  AddNode<Question<IsBallOut>>(makers, "IsBallOut");
  AddNode<Question<IsLooseBall>>(makers, "IsLooseBall");
  AddNode<Question<IsMateNearerToBall>>(makers, "IsBallCloserToMyTeamThanMe");
  AddNode<Question<IsPivot>>(makers, "IsPivot");
  AddNode<Question<IsSomebodyShooting>>(makers, "IsOtherTeamShooting");
  AddNode<Question<MayAskForPass>>(makers, "IsEnablePassRequest");
  AddNode<Question<MayRebound>>(makers, "IsBallInReboundableHeight");
  AddNode<Question<MaySteal>>(makers, "IsInStealableArea");
  AddNode<Question<OwnsBall>>(makers, "IsOwnBall");
}

}  // namespace Game
