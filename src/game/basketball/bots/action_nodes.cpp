// The actions of bots. They are allowed under the same conditions as the buttons of a person.
#include "game/basketball/bots/behaviour_tree.h"
#include "game/basketball/court_reach.h"
#include "game/basketball/match/controllers.h"
#include "game/basketball/match/world_object_basketball.h"

namespace Game {

using enum BasketBallCharacterStateType;
using enum NodeState;
using StateType = BasketBallCharacterStateType;

namespace {

// Runs as long as the bot is busy with the action. If the action isn't allowed now, the node succeeds at once.
class ActionNode : public BotNode {
 protected:
  virtual void Act() = 0;
  virtual bool IsActing() const = 0;
  NodeState OnUpdate() override { return IsActing() ? Running : Success; }

 private:
  void OnStart() override { Act(); }
};

template <void (WorldObjectBasketBall::*Begin)(BasketBallCharacterStateMachine&), StateType State>
class Do : public ActionNode {
  void Act() override { (World().*Begin)(Bot()); }
  bool IsActing() const override { return Bot().Is(State); }
};

class ShootNode : public ActionNode {
  void Act() override { World().Shoot(Bot()); }
  bool IsActing() const override { return Bot().IsShooting(true); }
};

class ShootFeint : public ActionNode {
  void Act() override { World().ShootFake(Bot(), true); }
  bool IsActing() const override { return Bot().IsShooting(true); }
};

class PassRequest : public ActionNode {
  void Act() override { World().PassRequest(Bot()); }
  bool IsActing() const override { return false; }
};

// Points the bot's stick at the target, who thereby becomes the receiver of the pass.
class PassToTarget : public ActionNode {
  void Act() override {
    if (!Target()) return;
    if (Controller()) Controller()->MoveTo(Util::GetDirection(Bot().Position(), Target()->Position(), 0));
    World().Pass(Bot());
  }
  bool IsActing() const override { return Bot().Is(StateType::Pass); }
  NodeState OnUpdate() override {
    if (!Target()) return Failure;
    if (IsActing()) return Running;
    Context().target = nullptr;
    return Success;
  }
  void OnStop() override {
    if (Controller()) Controller()->MoveTo({});
  }
};

}  // namespace

void AddActionNodes(BotNodeMakers& makers) {
  AddNode<Do<&WorldObjectBasketBall::Block, StateType::Block>>(makers, "Blocking");
  AddNode<Do<&WorldObjectBasketBall::Pass, StateType::Pass>>(makers, "Pass");
  AddNode<Do<&WorldObjectBasketBall::Rebound, StateType::Rebound>>(makers, "Rebound");
  AddNode<Do<&WorldObjectBasketBall::Steal, StateType::Steal>>(makers, "Steal");
  AddNode<PassRequest>(makers, "PassRequest");
  AddNode<PassToTarget>(makers, "PassToTarget");
  AddNode<ShootNode>(makers, "Shoot");
  AddNode<ShootFeint>(makers, "ShootFeint");
}

}  // namespace Game
