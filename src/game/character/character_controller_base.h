#pragma once
#include <cmath>
#include <memory>

#include "game/character/character_movement_base.h"

namespace Game {

enum class ControllerType { Player, Network, AI, PlayerAI };

// With `NoInput`, the player can't steer, but the character still falls. With `NoUpdate`, an action controls its
// position.
enum class UseInputType { Yes, NoInput, NoUpdate };

// Another character that this one touches. Angles are seen from above: 0 is straight ahead, positive is to the right.
struct CharacterCollisionInfo {
  CharacterCollisionInfo(CharacterObjectBase& me, CharacterObjectBase& other);

  Engine::Ref<CharacterObjectBase> Other;
  float AngleSigned, AngleSignedOther;
  float AngleUnsigned() const { return std::abs(AngleSigned); }
  float AngleUnsignedOther() const { return std::abs(AngleSignedOther); }
};

// Decides where a character goes. Each character has one.
class CharacterControllerBase : public Engine::Component {
 public:
  virtual ControllerType Type() const = 0;
  // The direction in which the character wants to go, in world space. Its length is at most 1.
  virtual Engine::Vector3 GetInput() const { return {}; }
  virtual void UseInput(UseInputType) {}
  virtual const CharacterCollisionInfo* GetCharacterCollisionInfo() const { return nullptr; }

  CharacterMovementBase& Movement() const { return *movement; }
  bool IsPlayer() const { return Type() == ControllerType::Player; }
  // Whether this client controls the character, and reports its movement to the others.
  bool IsControllable() const { return IsPlayer() || Type() == ControllerType::PlayerAI; }
  bool HasInput() const { return GetInput().Length() >= 1e-5f; }

  // Replaces the character's controller. The old one is destroyed first.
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
