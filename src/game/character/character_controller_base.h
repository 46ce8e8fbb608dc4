#pragma once
#include <cmath>
#include <memory>

#include "game/character/character_movement_base.h"

namespace Game {

enum class ControllerType { Player, Network, AI, PlayerAI };

// NoInput: it still falls. NoUpdate: an action holds the character where it is.
enum class UseInputType { Yes, NoInput, NoUpdate };

// Another character in touch with this one, seen from above: 0 is straight ahead, positive to the right.
struct CharacterCollisionInfo {
  CharacterCollisionInfo(CharacterObjectBase& me, CharacterObjectBase& other);

  Engine::Ref<CharacterObjectBase> Other;
  float AngleSigned, AngleSignedOther;
  float AngleUnsigned() const { return std::abs(AngleSigned); }
  float AngleUnsignedOther() const { return std::abs(AngleSignedOther); }
};

// Decides where a character goes. There is one on each.
class CharacterControllerBase : public Engine::Component {
 public:
  virtual ControllerType Type() const = 0;
  // In the world, at most 1 long.
  virtual Engine::Vector3 GetInput() const { return {}; }
  virtual void UseInput(UseInputType) {}
  virtual const CharacterCollisionInfo* GetCharacterCollisionInfo() const { return nullptr; }

  CharacterMovementBase& Movement() const { return *movement; }
  bool IsPlayer() const { return Type() == ControllerType::Player; }
  // This client decides, and tells the others.
  bool IsControllable() const { return IsPlayer() || Type() == ControllerType::PlayerAI; }
  bool HasInput() const { return GetInput().Length() >= 1e-5f; }

  // In place of the one before, whose end comes first.
  template <class T, class... A>
  static T& Bind(CharacterMovementBase& movement, A&&... parameter) {
    Remove(movement);
    auto& controller = movement.Object().Add<T>();
    controller.movement = movement;
    movement.SetController(&controller);
    controller.OnBind(std::forward<A>(parameter)...);
    return controller;
  }

 private:
  static void Remove(CharacterMovementBase& movement);

  Engine::Ref<CharacterMovementBase> movement;
};

}  // namespace Game
