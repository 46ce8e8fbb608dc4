#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/ref.h"

namespace Engine {

class Component;
struct ComponentClass;
class Scene;
class SceneObject;

// The components that take part in one step of the frame, in order of creation. In late updates, they are sorted by the
// `lateOrder` of their classes first.
class StepList {
 public:
  explicit StepList(bool isLate = false) : isLate(isLate) {}
  void Add(Component& component);
  void Remove(Component& component);
  // Components that join during the run wait for the next one. If one throws, that is logged, and the others still run.
  void Run(void (Component::*step)());

 private:
  struct Entry {
    int order;
    unsigned long id;
    Component* component;
  };
  static bool Before(const Entry& a, const Entry& b) { return a.order != b.order ? a.order < b.order : a.id < b.id; }
  Entry EntryOf(Component& component) const;
  void Tidy();

  std::vector<Entry> entries;
  bool isLate, unsorted = false;
  int removed = 0;
};

// Creates, starts, updates and destroys the objects and components of all scenes.
class Lifecycle {
 public:
  static Lifecycle& Current();

  // The stages of the frame, for the frame loop.
  void Start();
  void PhysicsStep();
  void Update();
  void LateUpdate();
  void DestroyDoomed();

  // Creates, enables or disables components as their own and their objects' switches say, parents first.
  void Settle(SceneObject& tree);
  void Settle(Component& component);

  void Doom(SceneObject& object);
  void Doom(Component& component);
  void DestroyNow(SceneObject& object);
  void DestroyNow(Component& component);

  // These only change the structure. Components are called by the next `Settle`. Objects outside of all scenes are
  // inactive, so that a tree can be built completely before it enters one.
  static SceneObject& New(std::string name);
  static Component& Attach(SceneObject& object, const ComponentClass& info);
  static void Link(SceneObject& object, SceneObject* parent, Scene* scene);
  // Links and settles the object, under the parent or else in the active scene.
  static void Enter(SceneObject& object, SceneObject* parent);

  // Frees the memory of destroyed objects and components. Must not be called from one of their callbacks.
  void FreeDestroyed();

 private:
  void UpdateFlags(SceneObject& object);
  void UpdatePresence(Component& component);
  void JoinSteps(Component& component, bool join);
  void Disable(Component& component);
  void End(Component& component);
  static void Forget(SceneObject& tree);
  static void SetScene(SceneObject& object, Scene* scene);

  StepList physicsSteps, updates, lateUpdates{true};
  std::vector<Ref<Component>> starting;
  std::vector<Ref<SceneObject>> doomedObjects;
  std::vector<Ref<Component>> doomedComponents;
  std::vector<std::unique_ptr<SceneObject>> destroyedObjects;
  std::vector<std::unique_ptr<Component>> destroyedComponents;
};

}  // namespace Engine
