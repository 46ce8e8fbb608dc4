#pragma once
#include "engine/observable.h"

namespace Engine {

class ColliderBase;
class SceneObject;

// Components beside a collider hear what it touches, if one of the two is a trigger. The other reads as none when it
// has been destroyed meanwhile.
class TriggerHandler {
 public:
  virtual void OnTriggerEnter(ColliderBase*) {}
  virtual void OnTriggerStay(ColliderBase*) {}
  virtual void OnTriggerExit(ColliderBase*) {}
};

// For those who watch the trigger of another object.
Observable<ColliderBase*> TriggerEntered(SceneObject& object);
Observable<ColliderBase*> TriggerExited(SceneObject& object);

}  // namespace Engine
