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

// Lets players use a piece of furniture: holds the clips for it, and the place that the character takes.
class CharacterActionObjectFurniture : public InteractableObjectBase {
 public:
  FIELDS(InteractableObjectBase, m_characterPivot, startAnimation, idleAnimation, endAnimation, IdleClampAnimations,
         HeightOffset, isLoopAnimation)

  Type GetInteractionType() const override { return Type::Furniture; }
  void DoInteraction() override;
  void OnStart() override;

  // Asset keys of clips, empty where there is none. `IdleClampAnimations` are up to three that are played now and then.
  std::string startAnimation, idleAnimation, endAnimation;
  std::vector<std::string> IdleClampAnimations;
  // How far the character's name and the camera rise.
  float HeightOffset = 0;
  // If false, the action ends once the clip has been played.
  bool isLoopAnimation = true;

 private:
  void DoInteractionPost() override;

  Engine::Ref<Engine::SceneObject> m_characterPivot;
  Engine::Ref<FurnitureObject> furnitureObject;
  Engine::Ref<Engine::ColliderBase> cachedCollider;
};

// Moves parts of a piece while somebody uses it, such as a door or a lid.
class FurnitureActionTween : public Tavi::TweenGroup {
 public:
  FIELDS(TweenGroup)
};

// A part of the piece that its user holds, such as a bottle.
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
