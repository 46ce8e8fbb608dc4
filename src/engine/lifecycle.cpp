#include "engine/lifecycle.h"

#include <algorithm>

#include "engine/class_wide.h"
#include "engine/component.h"
#include "engine/log.h"
#include "engine/rect_transform.h"
#include "engine/scene.h"
#include "engine/scene_object.h"

namespace Engine {

namespace {

// Logs what a component throws, so that the others are still called.
void Call(Component& component, void (Component::*step)()) {
  try {
    (component.*step)();
  } catch (const std::exception& error) {
    Log::Exception(error);
  }
}

void CollectComponents(SceneObject& tree, std::vector<Component*>& found) {
  for (auto& component : tree.Components()) found.push_back(component.get());
  for (auto* child : tree.Children()) CollectComponents(*child, found);
}

std::vector<Component*> ComponentsOf(SceneObject& tree) {
  std::vector<Component*> found;
  CollectComponents(tree, found);
  return found;
}

}  // namespace

// ---------- steps ----------

StepList::Entry StepList::EntryOf(Component& component) const {
  return {isLate ? component.Class().lateOrder : 0, component.id, &component};
}

void StepList::Add(Component& component) {
  Entry entry = EntryOf(component);
  unsorted |= !entries.empty() && Before(entry, entries.back());
  entries.push_back(entry);
}

void StepList::Remove(Component& component) {
  auto found =
      unsorted ? entries.begin() : std::lower_bound(entries.begin(), entries.end(), EntryOf(component), Before);
  found = std::find_if(found, entries.end(), [&](auto& entry) { return entry.component == &component; });
  if (found == entries.end()) return;
  found->component = nullptr;
  ++removed;
}

void StepList::Tidy() {
  if (removed) std::erase_if(entries, [](auto& entry) { return !entry.component; });
  if (unsorted) std::sort(entries.begin(), entries.end(), Before);
  removed = 0;
  unsorted = false;
}

void StepList::Run(void (Component::*step)()) {
  Tidy();
  std::size_t count = entries.size(), i = 0;
  while (i < count) try {
      for (; i < count; ++i)
        if (auto* component = entries[i].component) (component->*step)();
    } catch (const std::exception& error) {
      Log::Exception(error);
      ++i;
    }
}

// ---------- the frame's stages ----------

Lifecycle& Lifecycle::Current() { return ClassWide<Lifecycle>(); }

void Lifecycle::Start() {
  // Components that are made by a start step start in the same stage, so that all have started before the first update.
  for (std::size_t i = 0; i < starting.size(); ++i) {
    Component* component = starting[i];
    if (!component || component->started || !component->present) continue;
    component->started = true;
    JoinSteps(*component, true);
    if (component->info->steps & ComponentClass::Start) Call(*component, &Component::OnStart);
  }
  starting.clear();
}

void Lifecycle::PhysicsStep() { physicsSteps.Run(&Component::OnPhysicsStep); }
void Lifecycle::Update() { updates.Run(&Component::OnUpdate); }
void Lifecycle::LateUpdate() { lateUpdates.Run(&Component::OnLateUpdate); }

void Lifecycle::DestroyDoomed() {
  for (std::size_t i = 0; i < doomedComponents.size(); ++i)
    if (Component* component = doomedComponents[i]) DestroyNow(*component);
  doomedComponents.clear();
  for (std::size_t i = 0; i < doomedObjects.size(); ++i)
    if (SceneObject* object = doomedObjects[i]) DestroyNow(*object);
  doomedObjects.clear();
  FreeDestroyed();
}

void Lifecycle::FreeDestroyed() {
  while (!destroyedObjects.empty() || !destroyedComponents.empty()) {
    auto objects = std::move(destroyedObjects);
    auto components = std::move(destroyedComponents);
    destroyedObjects.clear();
    destroyedComponents.clear();
  }
}

// ---------- activity ----------

void Lifecycle::UpdateFlags(SceneObject& object) {
  auto* parent = object.parent;
  bool active = object.activeSelf && (parent ? parent->active : object.scene != nullptr);
  bool doomed = object.doomedSelf || (parent && parent->doomed);
  if (active != object.active && object.rect) {
    object.rect->SiblingsChanged();
    object.rect->MarkLayoutDirty();  // layouts leave out inactive objects
  }
  object.active = active;
  object.doomed = doomed;
  for (auto* child : object.children) UpdateFlags(*child);
}

void Lifecycle::Settle(SceneObject& tree) {
  UpdateFlags(tree);
  for (auto* component : ComponentsOf(tree)) Settle(*component);
}

void Lifecycle::Settle(Component& component) {
  if (component.destroyed) return;
  auto& object = *component.object;
  bool living = !component.doomed && !object.doomed;
  if (object.active && living && !component.created) {
    component.created = true;
    Call(component, &Component::OnCreate);
  }
  bool run = object.active && component.enabled;
  if (run && living && !component.running && !component.destroyed) {
    component.running = true;
    UpdatePresence(component);
    Call(component, &Component::OnEnable);
  } else if (!run) {
    Disable(component);
  }
  UpdatePresence(component);
}

void Lifecycle::Disable(Component& component) {
  if (!component.running) return;
  component.running = false;
  UpdatePresence(component);
  Call(component, &Component::OnDisable);
  if (!component.object->active || component.doomed || component.object->doomed) component.routines.Clear();
}

void Lifecycle::UpdatePresence(Component& component) {
  bool present = component.running && !component.doomed && !component.object->doomed && !component.destroyed;
  if (present == component.present) return;
  component.present = present;
  if (component.started)
    JoinSteps(component, present);
  else if (present && component.info->steps)
    starting.push_back(component);
  component.OnPresence(present);
}

void Lifecycle::JoinSteps(Component& component, bool join) {
  auto update = join ? &StepList::Add : &StepList::Remove;
  int steps = component.info->steps;
  if (steps & ComponentClass::PhysicsStep) (physicsSteps.*update)(component);
  if (steps & ComponentClass::Update) (updates.*update)(component);
  if (steps & ComponentClass::LateUpdate) (lateUpdates.*update)(component);
}

// ---------- destruction ----------

void Lifecycle::Doom(SceneObject& object) {
  if (object.doomedSelf) return;
  object.doomedSelf = true;
  doomedObjects.push_back(object);
  UpdateFlags(object);
  if (object.rect) object.rect->SiblingsChanged();
  for (auto* component : ComponentsOf(object)) UpdatePresence(*component);
}

void Lifecycle::Doom(Component& component) {
  if (component.doomed) return;
  component.doomed = true;
  doomedComponents.push_back(component);
  UpdatePresence(component);
}

void Lifecycle::End(Component& component) {
  if (component.created) {
    component.created = false;
    Call(component, &Component::OnDestroy);
  }
  component.subscriptions.Clear();
}

void Lifecycle::DestroyNow(SceneObject& object) {
  if (object.dying) return;
  object.dying = true;
  object.doomedSelf = true;
  UpdateFlags(object);
  auto components = ComponentsOf(object);
  for (auto* component : components) UpdatePresence(*component);
  for (auto* component : components) Disable(*component);
  for (auto* component : components) End(*component);
  if (object.destroyed) return;  // a callback destroyed an ancestor, and this with it
  std::erase(object.Siblings(), &object);
  if (object.rect) object.rect->SiblingsChanged();
  Forget(object);
  destroyedObjects.emplace_back(&object);
}

// Ends all references into the tree. Called after the last callback, since callbacks may still use them.
void Lifecycle::Forget(SceneObject& tree) {
  tree.destroyed = true;
  tree.EndReferences();
  for (auto& component : tree.components) {
    component->destroyed = true;
    component->subscriptions.Clear();
    component->EndReferences();
  }
  for (auto* child : tree.children) Forget(*child);
}

void Lifecycle::DestroyNow(Component& component) {
  if (component.destroyed || component.dying) return;
  component.dying = true;
  component.doomed = true;
  UpdatePresence(component);
  Disable(component);
  End(component);
  if (component.destroyed) return;
  component.destroyed = true;
  component.EndReferences();
  auto& components = component.object->components;
  auto found = std::find_if(components.begin(), components.end(), [&](auto& c) { return c.get() == &component; });
  destroyedComponents.push_back(std::move(*found));
  components.erase(found);
}

// ---------- structure ----------

SceneObject& Lifecycle::New(std::string name) { return *new SceneObject(std::move(name)); }

void Lifecycle::Enter(SceneObject& object, SceneObject* parent) {
  Link(object, parent, parent ? parent->scene : &Scenes::Current().Active());
  Current().Settle(object);
}

void Lifecycle::Link(SceneObject& object, SceneObject* parent, Scene* scene) {
  if (object.parent || object.scene) std::erase(object.Siblings(), &object);
  if (object.rect) object.rect->SiblingsChanged();
  object.parent = parent;
  SetScene(object, scene);
  if (parent || scene) object.Siblings().push_back(&object);
  object.PoseChanged();
  if (object.rect) object.rect->ParentChanged();
}

void Lifecycle::SetScene(SceneObject& object, Scene* scene) {
  object.scene = scene;
  for (auto* child : object.children) SetScene(*child, scene);
}

Component& Lifecycle::Attach(SceneObject& object, const ComponentClass& info) {
  auto made = info.make();
  made->object = &object;
  made->info = &info;
  auto& component = *made;
  object.components.push_back(std::move(made));
  if (auto* rect = dynamic_cast<RectTransform*>(&component)) {
    object.rect = rect;
    rect->ParentChanged();
  }
  return component;
}

}  // namespace Engine
