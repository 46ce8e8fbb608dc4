#pragma once
#include <string>
#include <vector>

#include "core/tween_handler.h"
#include "game/character/interactable_object_base.h"

namespace Engine {
class ColliderBase;
}

namespace Game {

class FurnitureObject;

// Where a piece of furniture is used: its clips, and the place that the character takes.
class CharacterActionObjectFurniture : public InteractableObjectBase {
 public:
  FIELDS(InteractableObjectBase, m_characterPivot, startAnimation, idleAnimation, endAnimation, IdleClampAnimations,
         HeightOffset, isLoopAnimation)

  Type GetInteractionType() const override { return Type::Furniture; }
  void DoInteraction() override;
  void OnStart() override;

  // Keys of clips; empty where there is none. The special ones are played now and then, at most three.
  std::string startAnimation, idleAnimation, endAnimation;
  std::vector<std::string> IdleClampAnimations;
  // What name and camera rise by.
  float HeightOffset = 0;
  // Otherwise it is over once the clip has been played.
  bool isLoopAnimation = true;

 private:
  void DoInteractionPost() override;

  Engine::Ref<Engine::SceneObject> m_characterPivot;
  Engine::Ref<FurnitureObject> furnitureObject;
  Engine::Ref<Engine::ColliderBase> cachedCollider;
};

// What moves on a piece while somebody uses it: a door, a lid.
class FurnitureActionTween : public Tavi::TweenGroup {
 public:
  FIELDS(TweenGroup)
};

// Something of the piece that its user holds.
class FurnitureAttachObject : public Engine::Component {
 public:
  FIELDS(Engine::Component, m_hand, delayAttach, delayDetach)
  enum class Hand { Catch_R_Ball, RightHand, LeftHand, CH_socket_01 };

  void Attach(Engine::SceneObject& character, float elapsedTimeSec);
  void Detach(float elapsedTimeSec);
  void OnCreate() override;

 private:
  void AttachToTarget(Engine::SceneObject& character);
  void DetachFromTarget();

  Hand m_hand = Hand::RightHand;
  float delayAttach = 0, delayDetach = 0;
  Engine::Ref<Engine::SceneObject> parentOrigin;
  Engine::Pose origin;
  Engine::SerialSubscription disposable;
};

}  // namespace Game
