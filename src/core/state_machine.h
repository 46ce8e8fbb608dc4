#pragma once
#include <functional>
#include <initializer_list>
#include <map>
#include <memory>
#include <stdexcept>

#include "engine/component.h"

namespace Tavi {

// Executes its current state. T is the machine's own class, TEnum names its states.
template <class T, class TEnum>
class StateMachine : public Engine::Component {
 public:
  FIELDS(Engine::Component)

  class StateMachineState {
   public:
    // A state executes either each frame or in each physics step.
    StateMachineState(TEnum type, bool physicsStep) : type(type), physicsStep(physicsStep) {}
    virtual ~StateMachineState() = default;

    virtual void Enter(T& owner) = 0;
    virtual void Execute(T& owner) = 0;
    virtual void Exit(T& owner) = 0;

    TEnum Type() const { return type; }
    bool PhysicsStep() const { return physicsStep; }

    // Each state may have an enumeration of its own for its sub-states.
    int SubType() const { return subType; }
    template <class TSub>
    void ChangeSubState(TSub value) {
      subType = int(value);
    }
    template <class TSub>
    void RegisterSubState(TSub value, std::function<void(T&)> action) {
      if (!subStates.emplace(int(value), std::move(action)).second)
        throw std::invalid_argument("the sub-state is registered already");
    }
    void ExecuteSubState(T& owner) {
      auto found = subStates.find(subType);
      if (found != subStates.end()) found->second(owner);
    }

   private:
    TEnum type;
    bool physicsStep;
    int subType = -1;
    std::map<int, std::function<void(T&)>> subStates;
  };

  void Register(std::unique_ptr<StateMachineState> state) {
    TEnum type = state->Type();
    if (!states.try_emplace(type, std::move(state)).second)
      throw std::invalid_argument("the state is registered already");
  }
  // Changes the state at once, also if a state calls this while it executes. If the new state isn't registered, this
  // throws after leaving the old one.
  void ChangeState(TEnum type) {
    if (current) current->Exit(Owner());
    current = states.at(type).get();
    current->Enter(Owner());
  }
  template <class TSub>
  void ChangeSubState(TSub value) {
    if (current) current->ChangeSubState(value);
  }

  StateMachineState* CurrentState() const { return current; }
  bool Is(TEnum value) const { return current && current->Type() == value; }
  bool In(std::initializer_list<TEnum> values) const {
    for (TEnum value : values)
      if (Is(value)) return true;
    return false;
  }

  void OnUpdate() override { Execute(false); }
  void OnPhysicsStep() override { Execute(true); }

 private:
  T& Owner() { return static_cast<T&>(*this); }
  void Execute(bool physicsStep) {
    if (current && current->PhysicsStep() == physicsStep) current->Execute(Owner());
  }

  StateMachineState* current = nullptr;
  std::map<TEnum, std::unique_ptr<StateMachineState>> states;
};

}  // namespace Tavi
