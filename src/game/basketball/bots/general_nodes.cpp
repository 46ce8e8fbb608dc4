// Nodes that decide which of their children run, and when.
#include "core/debugger.h"
#include "engine/clock.h"
#include "engine/random.h"
#include "game/basketball/bots/behaviour_tree.h"
#include "game/basketball/court_reach.h"

namespace Game {

using enum NodeState;

namespace {

float Now() { return float(Engine::Clock::Current().Time()); }

// Runs one child after the other, as long as they end with `goesOnAfter`. A child that still runs goes on in the next
// update.
template <NodeState goesOnAfter>
class InTurn : public BotNode {
 public:
  FIELDS(BotNode)

 private:
  void OnStart() override { current = 0; }
  NodeState OnUpdate() override {
    for (; current < children.size(); ++current)
      if (auto state = children[current]->Update(); state != goesOnAfter) return state;
    return goesOnAfter;
  }
  std::size_t current = 0;
};

using Selector = InTurn<Failure>;
using Sequencer = InTurn<Success>;

// Runs the first child that doesn't fail. Each update begins with the first child again, so that a more important one
// interrupts the one that runs.
class Priority : public BotNode {
 public:
  FIELDS(BotNode)

 private:
  void OnStart() override { running = nullptr; }
  NodeState OnUpdate() override {
    for (auto& child : children) {
      auto state = child->Update();
      if (state != Failure) {
        // The interrupted child has just stopped the bot, so the new one has to move it again.
        return TurnTo(child.get()) && state == Running ? child->Update() : state;
      }
      if (child.get() == running) TurnTo(nullptr);
    }
    return Failure;
  }
  // Ends the child that ran before. Otherwise, it would later go on where it was interrupted, such as in a pause.
  bool TurnTo(BotNode* next) {
    auto* left = std::exchange(running, next);
    if (!left || left == next) return false;
    left->Abort();
    return true;
  }

  BotNode* running = nullptr;
};

// Runs its child again and again, whatever the result.
class Repeat : public BotNode {
 public:
  FIELDS(BotNode)

 private:
  NodeState OnUpdate() override {
    UpdateChild();
    return Running;
  }
};

class Timeout : public BotNode {
 public:
  FIELDS(BotNode, seconds)

 private:
  void OnStart() override { start = Now(); }
  NodeState OnUpdate() override {
    if (Now() - start <= seconds) return UpdateChild();
    if (!children.empty() && children.front()->IsStarted()) children.front()->Abort();
    return Failure;
  }
  float seconds = 1, start = 0;
};

// Gives its child a weight for `RandomSelectorByChance`.
class ChanceNode : public BotNode {
 public:
  FIELDS(BotNode, chance)
  int chance = 1;

 private:
  void OnStart() override {
    Tavi::Debugger::Assert(Tavi::LogCategory::Default, chance > 0, "Chance Should be Greater Than 0");
  }
  NodeState OnUpdate() override { return UpdateChild(); }
};

class RandomSelectorByChance : public BotNode {
 public:
  FIELDS(BotNode)

 private:
  static int ChanceOf(const BotNode& child) {
    auto* weighted = dynamic_cast<const ChanceNode*>(&child);
    if (!weighted) Tavi::Debugger::Log(Tavi::LogCategory::Default, "Child Node must be ChanceNode");
    return weighted ? std::max(weighted->chance, 0) : 0;
  }
  void OnStart() override {
    int sum = 0;
    for (auto& child : children) sum += ChanceOf(*child);
    current = sum > 0 ? Engine::Random::Current().Range(0, sum) : 0;
  }
  NodeState OnUpdate() override {
    int sum = 0;
    for (auto& child : children) {
      auto* weighted = dynamic_cast<ChanceNode*>(child.get());
      sum += weighted ? std::max(weighted->chance, 0) : 0;
      if (current < sum) return child->Update();
    }
    return Failure;
  }
  int current = 0;
};

class WaitRange : public BotNode {
 public:
  FIELDS(BotNode, durationMin, durationMax)

 private:
  void OnStart() override { end = Now() + Engine::Random::Current().Range(durationMin, durationMax); }
  NodeState OnUpdate() override { return Now() > end ? Success : Running; }
  float durationMin = 0, durationMax = 1, end = 0;
};

// Succeeds once, and then fails until `m_expireTimeSec` has passed.
class IsCoolTimeExpired : public BotNode {
 public:
  FIELDS(BotNode, m_expireTimeSec)

 private:
  NodeState OnUpdate() override {
    auto& times = Context().lastUpdatedTime;
    if (!Util::IsActionCoolTimeExpired(times, guid, m_expireTimeSec)) return Failure;
    times[guid] = Now();
    return Success;
  }
  float m_expireTimeSec = 1;
};

}  // namespace

void AddGeneralNodes(BotNodeMakers& makers) {
  AddNode<Selector>(makers, "Selector");
  AddNode<Priority>(makers, "Priority");
  AddNode<Sequencer>(makers, "Sequencer");
  AddNode<Repeat>(makers, "Repeat");
  AddNode<Timeout>(makers, "Timeout");
  AddNode<ChanceNode>(makers, "ChanceNode");
  AddNode<RandomSelectorByChance>(makers, "RandomSelectorByChance");
  AddNode<WaitRange>(makers, "WaitRange");
  AddNode<IsCoolTimeExpired>(makers, "IsCoolTimeExpired");
}

}  // namespace Game
