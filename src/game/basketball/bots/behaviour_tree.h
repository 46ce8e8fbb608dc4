#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/fields.h"
#include "game/basketball/player_records.h"

namespace Game {

class CharacterControllerPlayerAIBasketball;
class WorldObjectBasketBall;

enum class NodeState { Running, Failure, Success };

// What all nodes of one bot's tree share.
struct BotContext {
  BasketBallPlayer stateMachine;                 // the bot
  BasketBallPlayer target;                       // the player whom the current branch has chosen, or null
  std::map<std::string, float> lastUpdatedTime;  // by `BotNode::guid`
  Engine::Vector3 moveToPosition;
};

// A node of a behaviour tree, such as an action or a condition. Its fields are the parameters that the tree's file
// sets.
class BotNode {
 public:
  virtual ~BotNode() = default;
  virtual void VisitFields(Engine::FieldVisitor&) {}

  NodeState Update();
  // Ends the node and all below it.
  void Abort();
  bool IsStarted() const { return isStarted; }
  void Bind(const std::shared_ptr<BotContext>& newContext);

  std::string guid;  // its position in the tree, such as "0.2.1"
  std::vector<std::unique_ptr<BotNode>> children;

 protected:
  virtual void OnStart() {}
  virtual void OnStop() {}
  virtual NodeState OnUpdate() = 0;

  NodeState UpdateChild() { return children.empty() ? NodeState::Failure : children.front()->Update(); }
  BotContext& Context() const { return *context; }
  BasketBallCharacterStateMachine& Bot() const { return *context->stateMachine; }
  BasketBallCharacterStateMachine* Target() const { return context->target; }
  WorldObjectBasketBall& World() const;
  // Null if another client controls the bot.
  CharacterControllerPlayerAIBasketball* Controller() const;

 private:
  std::shared_ptr<BotContext> context;
  bool isStarted = false;
};

// Decides how a bot plays. The file names each node's class, its parameters and its children, and may include other
// files:
//
//   {"is": "Selector", "children": [{"is": "IsOwnBall", "children": [{"is": "Shoot"}]}, {"is": "MoveToBall"}]}
class BehaviourTree {
 public:
  // Each bot needs its own tree. Throws if the file names an unknown class.
  BehaviourTree(std::string_view text, const std::string& name, BasketBallCharacterStateMachine& bot);

  void Update();
  void Abort();
  const BotContext& Context() const { return *context; }

 private:
  std::unique_ptr<BotNode> root;
  std::shared_ptr<BotContext> context;
  NodeState state = NodeState::Running;
};

// Functions that create nodes, by the names that a file may use.
using BotNodeMaker = std::function<std::unique_ptr<BotNode>()>;
using BotNodeMakers = std::map<std::string, BotNodeMaker, std::less<>>;
void AddGeneralNodes(BotNodeMakers& makers);
void AddConditionNodes(BotNodeMakers& makers);
void AddMoveNodes(BotNodeMakers& makers);
void AddActionNodes(BotNodeMakers& makers);

template <class T>
void AddNode(BotNodeMakers& makers, const char* name) {
  makers[name] = [] { return std::make_unique<T>(); };
}

}  // namespace Game
