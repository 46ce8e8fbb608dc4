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
  BasketBallPlayer target;                       // whom the current branch is about
  std::map<std::string, float> lastUpdatedTime;  // by the nodes' numbers
  Engine::Vector3 moveToPosition;
};

// One step of a bot's thoughts. Its fields are the parameters that a tree's file sets.
class BotNode {
 public:
  virtual ~BotNode() = default;
  virtual void VisitFields(Engine::FieldVisitor&) {}

  NodeState Update();
  // Whatever runs in it ends.
  void Abort();
  bool IsStarted() const { return isStarted; }
  void Bind(const std::shared_ptr<BotContext>& newContext);

  std::string guid;  // its place in the tree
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
  // None when somebody else steers the bot.
  CharacterControllerPlayerAIBasketball* Controller() const;

 private:
  std::shared_ptr<BotContext> context;
  bool isStarted = false;
};

// How a bot plays. The file names each node's class, its parameters and its children, and may be made of other files:
//
//   {"is": "Selector", "children": [{"is": "IsOwnBall", "children": [{"is": "Shoot"}]}, {"is": "MoveToBall"}]}
class BehaviourTree {
 public:
  // A tree of one's own for each bot. Throws on a class that nobody knows.
  BehaviourTree(std::string_view text, const std::string& name, BasketBallCharacterStateMachine& bot);

  void Update();
  void Abort();
  const BotContext& Context() const { return *context; }

 private:
  std::unique_ptr<BotNode> root;
  std::shared_ptr<BotContext> context;
  NodeState state = NodeState::Running;
};

// The classes that a file may name.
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
