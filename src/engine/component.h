#pragma once
#include <string_view>
#include <vector>

#include "engine/component_class.h"
#include "engine/fields.h"
#include "engine/ref.h"
#include "engine/subscription.h"

namespace Engine {

class Routine;
class SceneObject;

// Does one thing for its scene object. The engine calls the steps that a class overrides:
//   OnCreate       once, when the object is first active; inside the call that made or activated it
//   OnEnable       each time it becomes active and enabled; OnDisable each time it ceases to be
//   OnStart        once, before its first physics step or update, but not inside the call that enables it
//   OnPhysicsStep  every 0.02 s; OnUpdate every frame; OnLateUpdate after all updates and change notices
//   OnDestroy      once, if it was created; its subscriptions end right after
class Component : public Referable {
 public:
  Component();
  ~Component() override;

  virtual void OnCreate() {}
  virtual void OnEnable() {}
  virtual void OnStart() {}
  virtual void OnPhysicsStep() {}
  virtual void OnUpdate() {}
  virtual void OnLateUpdate() {}
  virtual void OnDisable() {}
  virtual void OnDestroy() {}
  // The size of its canvas object has changed.
  virtual void OnRectSizeChanged() {}
  virtual void VisitFields(FieldVisitor&) {}

  // Gives the component its default look, when it is made for a `Child` field or marked as "themed" in a file.
  virtual void OnMadeForField() {}

  SceneObject& Object() const { return *object; }
  const ComponentClass& Class() const { return *info; }

  // The component's own switch. A component only runs while its object is active, too.
  bool IsEnabled() const { return enabled; }
  void SetEnabled(bool value);
  // Active, enabled and not about to be destroyed.
  bool IsPresent() const { return present; }

  // Ends the subscription when this component is destroyed. Called by `subscription.AddTo(this)`.
  void Own(Subscription subscription) { subscriptions.Own(std::move(subscription)); }

  // The routine ends when this component is destroyed or its object is deactivated.
  Subscription StartRoutine(Routine routine);

  // Destroys the component at the end of the frame.
  void Destroy();
  // Destroys the component inside the call, so that another of its class can take its place at once.
  void DestroyNow();

 protected:
  // The engine's own components override this to register with physics, canvases or audio, and to leave them when it is
  // called with false. They leave as soon as destruction is asked for, while `OnDisable` follows at the end of the
  // frame.
  virtual void OnPresence(bool) {}

 private:
  friend class SceneObject;
  friend class Lifecycle;
  friend class StepList;

  SceneObject* object = nullptr;
  const ComponentClass* info = nullptr;
  SubscriptionSet subscriptions, routines;
  unsigned long id;
  bool enabled = true, doomed = false;
  bool created = false, running = false, started = false, present = false;
  bool dying = false, destroyed = false;
};

}  // namespace Engine
