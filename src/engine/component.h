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
//   OnStart        once, at the start of the next frame, before its first physics step or update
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
  // Its canvas object has got another size.
  virtual void OnRectSizeChanged() {}
  virtual void VisitFields(FieldVisitor&) {}

  // Its object was made for a field of another component, without a file that says how it looks.
  virtual void OnMadeForField() {}

  SceneObject& Object() const { return *object; }
  const ComponentClass& Class() const { return *info; }

  // Its own switch; whether it runs depends on its object too.
  bool IsEnabled() const { return enabled; }
  void SetEnabled(bool value);
  // Active, enabled and not about to be destroyed.
  bool IsPresent() const { return present; }

  // Ends the subscription when this component is destroyed. Called by `subscription.AddTo(this)`.
  void Own(Subscription subscription) { subscriptions.Own(std::move(subscription)); }

  // It ends when this component is destroyed or its object deactivated.
  Subscription StartRoutine(Routine routine);

  // At the end of the frame, as is usual.
  void Destroy();
  // Inside the call: for components that are replaced by another of their kind.
  void DestroyNow();

 protected:
  // For the engine's own components: whether the world (physics, canvas, audio) should know this one now. Turns false
  // as soon as destruction is asked for, OnDisable follows at the end of the frame.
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
