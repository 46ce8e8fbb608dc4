#pragma once
#include "engine/observable.h"

namespace Engine {

class ColliderBase;
class SceneObject;

// Implemented by components beside a collider. Called when it enters another collider, stays in it, or leaves it, if
// one of the two is a trigger. The argument is the other collider, or null if that has been destroyed meanwhile.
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
