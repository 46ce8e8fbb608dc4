/*
 * Turns an object's trigger callbacks into observables: the first request adds a relay component
 * to the object, and later requests for either event share it, since `GetOrAdd` returns the one
 * already there.
 */
#include "engine/bodies/trigger_handler.h"

#include "engine/scene_object.h"
#include "engine/subject.h"

namespace Engine {

namespace {

class TriggerRelay : public Component, public TriggerHandler {
 public:
  void OnTriggerEnter(ColliderBase* other) override { entered.OnNext(other); }
  void OnTriggerExit(ColliderBase* other) override { exited.OnNext(other); }

  Subject<ColliderBase*> entered, exited;
};

}  // namespace

Observable<ColliderBase*> TriggerEntered(SceneObject& object) {
  return object.GetOrAdd<TriggerRelay>().entered.AsObservable();
}
Observable<ColliderBase*> TriggerExited(SceneObject& object) {
  return object.GetOrAdd<TriggerRelay>().exited.AsObservable();
}

}  // namespace Engine
