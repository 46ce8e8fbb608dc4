#pragma once
#include "engine/observable.h"

namespace Engine {

class ColliderBase;
class SceneObject;

// Implemented by components beside a collider. They are told what it touches, if one of the two colliders is a trigger.
// The other collider is null if it has been destroyed meanwhile.
class TriggerHandler {
 public:
  virtual void OnTriggerEnter(ColliderBase*) {}
  virtual void OnTriggerStay(ColliderBase*) {}
  virtual void OnTriggerExit(ColliderBase*) {}
};

// Trigger events for code that isn't a component of the object itself.
Observable<ColliderBase*> TriggerEntered(SceneObject& object);
Observable<ColliderBase*> TriggerExited(SceneObject& object);

}  // namespace Engine
