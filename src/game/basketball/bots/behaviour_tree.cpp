/*
 * Builds a bot's behaviour tree from JSON and runs it. `Make` finds the maker for each node's
 * name, sets the node's parameters and then creates its children in the same way. The constructor
 * binds one shared context to the whole tree, which has to happen before the first update, because
 * `Bot()`, `World()` and `Target()` read it. Each update enters at the root, and a node that has
 * ended or was aborted starts anew when it is next updated.
 */
#include "game/basketball/bots/behaviour_tree.h"

#include <nlohmann/json.hpp>
#include <stdexcept>

#include "engine/json_fields.h"
#include "engine/template_parts.h"
#include "game/basketball/ball/ball_world_info.h"
#include "game/basketball/basketball_character_state_machine.h"
#include "game/basketball/match/controllers.h"
#include "game/basketball/match/world_object_basketball.h"
#include "game/character/character_movement_default.h"

namespace Game {

// ---------- a node ----------

NodeState BotNode::Update() {
  if (!std::exchange(isStarted, true)) OnStart();
  auto state = OnUpdate();
  if (state == NodeState::Running) return state;
  isStarted = false;
  OnStop();
  return state;
}

// Calls `OnStop` even on nodes that haven't started, so each `OnStop` must cope with that.
void BotNode::Abort() {
  isStarted = false;
  OnStop();
  for (auto& child : children) child->Abort();
}

void BotNode::Bind(const std::shared_ptr<BotContext>& newContext) {
  context = newContext;
  for (auto& child : children) child->Bind(newContext);
}

WorldObjectBasketBall& BotNode::World() const { return *Bot().WorldInfo->World; }

CharacterControllerPlayerAIBasketball* BotNode::Controller() const {
  return Bot().Movement().GetController<CharacterControllerPlayerAIBasketball>();
}

// ---------- the tree ----------

static const BotNodeMakers& Makers() {
  static const BotNodeMakers makers = [] {
    BotNodeMakers all;
    for (auto* add : {AddGeneralNodes, AddConditionNodes, AddMoveNodes, AddActionNodes}) add(all);
    return all;
  }();
  return makers;
}

static std::unique_ptr<BotNode> Make(const nlohmann::json& file, const std::string& guid) {
  auto& name = file.at("is").get_ref<const std::string&>();
  auto maker = Makers().find(name);
  if (maker == Makers().end()) throw std::runtime_error("there is no thought named " + name);
  auto node = maker->second();
  node->guid = guid;
  auto parameters = file;
  parameters.erase("is");
  parameters.erase("children");
  Engine::ReadJson(parameters, Engine::FieldsOf(*node));
  // The guid is the path from the root: the root is "0", its third child "0.2", and that child's
  // second child "0.2.1".
  if (file.contains("children"))
    for (auto& child : file["children"])
      node->children.push_back(Make(child, guid + "." + std::to_string(node->children.size())));
  return node;
}

BehaviourTree::BehaviourTree(std::string_view text, const std::string& name, BasketBallCharacterStateMachine& bot)
    : root(Make(Engine::ParseWithParts(text, name), "0")), context(std::make_shared<BotContext>()) {
  context->stateMachine = bot;
  root->Bind(context);
}

void BehaviourTree::Update() {
  // Once the root ends with `Success` or `Failure`, later calls do nothing. A tree that has to go
  // on needs a root that keeps running, such as `Repeat`.
  if (state == NodeState::Running) state = root->Update();
}

void BehaviourTree::Abort() {
  if (root->IsStarted()) root->Abort();
}

}  // namespace Game
