// Nodes that choose a target for the bot, and nodes that move it.
#include <stdexcept>

#include "game/basketball/ball/ball_state_machine.h"
#include "game/basketball/bots/behaviour_tree.h"
#include "game/basketball/court_reach.h"
#include "game/basketball/match/controllers.h"
#include "game/basketball/match/world_object_basketball.h"

namespace Game {

using Engine::Vector3;
using enum NodeState;

namespace {

// Makes one player after the other the target, until the child succeeds.
class FindTargetStart : public BotNode {
  void OnStart() override { Context().target = nullptr; }
  NodeState OnUpdate() override {
    // Each update begins with the first player again. Only `Success` ends the search, so the child
    // should give its answer within one update, as conditions above a `FindTargetEnd` do.
    for (auto* player : World().GetPlayers()) {
      if (player == &Bot()) continue;
      // Has to be set before the child runs, because the conditions below read it through
      // `Target()`. After a success it stays set for the nodes that follow.
      Context().target = player;
      if (UpdateChild() == Success) return Success;
    }
    Context().target = nullptr;
    return Failure;
  }
};

// Closes a chain of conditions below `FindTargetStart`. A condition without a child fails even if
// it is true, so this node supplies the success.
class FindTargetEnd : public BotNode {
  NodeState OnUpdate() override { return Success; }
};

// Takes the first match in the order of `GetPlayers`, not the nearest. If nobody asks for the
// ball, the target remains null.
class SetMyTeamMemberWhoRequestPassAsTarget : public BotNode {
  void OnStart() override { Context().target = nullptr; }
  NodeState OnUpdate() override {
    for (auto* player : World().GetPlayers()) {
      if (player == &Bot() || !player->IsMyTeam(Bot()) || !player->isPlayingPassRequestAnimation) continue;
      Context().target = player;
      return Success;
    }
    return Failure;
  }
};

class SetAreaAsMovePosition : public BotNode {
 public:
  FIELDS(BotNode, m_area)

 private:
  NodeState OnUpdate() override {
    constexpr float around = 1;
    auto* anchor = World().GetClosestPoisition(m_area, Bot().Position());
    // Fails if the bot is already in the area, and then leaves the former `moveToPosition` as it
    // was.
    if (!anchor || Util::ColliderToArea(Bot().Position()) == m_area) return Failure;
    Context().moveToPosition = anchor->GetPosition(around);
    return Success;
  }
  Area m_area = Area::NearTheBasket;
};

// Moves the bot, which stops when the node ends.
class MoveActionNode : public BotNode {
 protected:
  // Not pure, because `AddMoveNodes` also registers this class itself, and `AddNode` can't create
  // an abstract one. A zero vector means that the bot has arrived.
  virtual Vector3 Direction() const { throw std::logic_error("Invalid Node"); }
  Vector3 Towards(const Vector3& aim, float tolerance) const {
    return Util::GetDirection(Bot().Position(), aim, tolerance);
  }
  NodeState OnUpdate() override {
    if (!isMoving || !Controller()) return Failure;
    Vector3 direction = Direction();
    Controller()->MoveTo(direction);
    return direction == Vector3() ? Success : Running;
  }

 private:
  // A bot that is already there when the node starts gets `Failure`, while one that arrives later
  // gets `Success`.
  void OnStart() override { isMoving = Controller() && Direction() != Vector3(); }
  void OnStop() override {
    if (Controller()) Controller()->MoveTo({});
    isMoving = false;
  }
  bool isMoving = false;
};

class MoveToBall : public MoveActionNode {
  Vector3 Direction() const override {
    // Goes right up to a loose ball, but otherwise stops 1 away.
    return Towards(Bot().WorldInfo->Ball->Object().Position(), World().IsLooseBall(Bot()) ? 0.1f : 1);
  }
};
class MoveToGoalPost : public MoveActionNode {
  Vector3 Direction() const override { return Towards(Bot().WorldInfo->RimCenterPosPlane, 1); }
};
class MoveToMovePosition : public MoveActionNode {
  Vector3 Direction() const override { return Towards(Context().moveToPosition, 1); }
};

// Moves the bot between the target and the rim.
class MoveToTarget : public MoveActionNode {
  Vector3 Direction() const override {
    auto* target = Target();
    if (!target) return {};
    Vector3 toRim = Bot().WorldInfo->RimCenterPosPlane - target->Position();
    // The aim lies 1 from the target towards the rim: with the rim at x = 0 and the target at x =
    // 5, the bot goes to x = 4.
    return Towards(target->Position() + toRim.Normalized(), 0.5f);
  }
  // Without this check, losing the target on the way would count as arrival, since `Direction`
  // then returns a zero vector.
  NodeState OnUpdate() override { return Target() ? MoveActionNode::OnUpdate() : Failure; }
};

// Moves the bot behind the ball-out line, where a new attack begins.
class MoveToOut : public BotNode {
  NodeState OnUpdate() override {
    if (!Controller()) return Failure;
    // Leads from the rim through the bot, so it moves straight outwards. There is no spot to
    // reach: the node runs until the world no longer reports the ball-out line as enabled.
    Controller()->MoveTo(Util::GetDirection(Bot().WorldInfo->RimCenterPosPlane, Bot().Position(), 0));
    return World().IsEnabledBallOutLine() ? Running : Success;
  }
};

}  // namespace

void AddMoveNodes(BotNodeMakers& makers) {
  AddNode<FindTargetStart>(makers, "FindTargetStart");
  AddNode<FindTargetEnd>(makers, "FindTargetEnd");
  AddNode<SetMyTeamMemberWhoRequestPassAsTarget>(makers, "SetMyTeamMemberWhoRequestPassAsTarget");
  AddNode<SetAreaAsMovePosition>(makers, "SetAreaAsMovePosition");
  AddNode<MoveActionNode>(makers, "MoveActionNode");
  AddNode<MoveToBall>(makers, "MoveToBall");
  AddNode<MoveToGoalPost>(makers, "MoveToGoalPost");
  AddNode<MoveToMovePosition>(makers, "MoveToMovePosition");
  AddNode<MoveToTarget>(makers, "MoveToTarget");
  AddNode<MoveToOut>(makers, "MoveToOut");
}

}  // namespace Game
