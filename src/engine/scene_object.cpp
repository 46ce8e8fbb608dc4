/*
 * Implements the tree of scene objects and their poses. Changes of parent or activity go through
 * `Lifecycle`, which links the objects and settles the result. The local pose is what is stored;
 * the world pose is a cache that `World` fills on demand from the ancestors. Setters for world
 * values convert them to local ones, and each local setter ends in `PoseChanged`, which marks the
 * caches of the tree as stale and notifies listeners.
 */
#include "engine/scene_object.h"

#include <algorithm>
#include <stdexcept>

#include "engine/copy_tree.h"
#include "engine/field_binder.h"
#include "engine/lifecycle.h"
#include "engine/rect_transform.h"
#include "engine/scene.h"

namespace Engine {

SceneObject& SceneObject::Create(std::string name, SceneObject* parent) {
  auto& made = Lifecycle::New(std::move(name));
  Lifecycle::Enter(made, parent);
  return made;
}

SceneObject& SceneObject::Copy(SceneObject* newParent) const {
  SceneObject& made = CopyTree(*this);
  Lifecycle::Enter(made, newParent);
  return made;
}

SceneObject::~SceneObject() {
  for (auto* child : children) delete child;
}

void SceneObject::SetLayer(int value) {
  if (layer == value) return;
  layer = value;
  // Walks a copy of the list, so that listeners can be added or removed inside the call.
  for (auto* listener : std::vector(poseListeners)) listener->OnPoseChanged();
}

void SceneObject::SetLayerOfTree(int value) {
  SetLayer(value);
  for (auto* child : children) child->SetLayerOfTree(value);
}

void SceneObject::SetActive(bool value) {
  if (activeSelf == value) return;
  activeSelf = value;
  Lifecycle::Current().Settle(*this);
}

void SceneObject::Destroy() { Lifecycle::Current().Doom(*this); }
void SceneObject::DestroyNow() { Lifecycle::Current().DestroyNow(*this); }

std::vector<SceneObject*>& SceneObject::Siblings() const { return parent ? parent->children : scene->roots; }

void SceneObject::SetParent(SceneObject* newParent, bool keepWorldPose) {
  if (newParent == parent) return;
  // An object counts as its own descendant, so this refuses the object itself as well as anything
  // below it. Either would close a loop in the tree.
  if (newParent && newParent->IsDescendantOf(*this)) throw std::logic_error(name + " can't be its own ancestor");
  // A copy, not a reference, because `World()` returns a cache that is overwritten once the object
  // has a new parent.
  WorldPose before = World();
  Lifecycle::Link(*this, newParent, newParent ? newParent->scene : scene);
  if (keepWorldPose) {
    SetPose(before.position, before.rotation);
    // The scale is divided axis by axis: a world scale of 6 under a parent with scale 2 gives a
    // local scale of 3.
    Vector3 outer = parent ? parent->Scale() : Vector3::One(), scale = localScale;
    // If the new parent's scale is 0, its child's scale stays as it is.
    for (int axis : {0, 1, 2})
      if (outer[axis] != 0) scale[axis] = before.scale[axis] / outer[axis];
    SetLocalScale(scale);
  }
  Lifecycle::Current().Settle(*this);
}

int SceneObject::SiblingIndex() const {
  auto& siblings = Siblings();
  return int(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void SceneObject::SetSiblingIndex(int index) {
  auto& siblings = Siblings();
  // Taken out first, so the index counts among the other siblings. In a list of three, 5 is
  // clamped to 2, the last place, and -1 to 0.
  std::erase(siblings, this);
  siblings.insert(siblings.begin() + std::clamp(index, 0, int(siblings.size())), this);
  if (rect) rect->SiblingsChanged();
}

bool SceneObject::IsDescendantOf(const SceneObject& ancestor) const {
  for (auto* at = this; at; at = at->parent)
    if (at == &ancestor) return true;
  return false;
}

void SceneObject::SurviveSceneLoads() {
  // The object enters the surviving scene as a root, so a child leaves its parent first and keeps
  // its world pose.
  if (parent) SetParent(nullptr);
  Lifecycle::Link(*this, nullptr, &Scenes::Current().Surviving());
}

// Checks all children before going below any of them, so a direct child wins over a deeper
// namesake in an earlier branch. After that, each child's branch is searched completely before the
// next.
static SceneObject* FindBelow(const SceneObject& object, std::string_view name) {
  for (auto* child : object.Children())
    if (child->Name() == name) return child;
  for (auto* child : object.Children())
    if (auto* found = FindBelow(*child, name)) return found;
  return nullptr;
}

SceneObject* SceneObject::Find(std::string_view wanted) { return name == wanted ? this : FindBelow(*this, wanted); }

Component& SceneObject::Add(const ComponentClass& info) {
  auto& component = Lifecycle::Attach(*this, info);
  if (BindFields(component))
    Lifecycle::Current().Settle(*this);
  else
    Lifecycle::Current().Settle(component);
  return component;
}

// ---------- pose ----------

void SceneObject::SetLocalPosition(const Vector3& value) {
  localPosition = value;
  if (rect) rect->PositionWritten();
  PoseChanged();
}

void SceneObject::SetLocalRotation(const Quaternion& value) {
  localRotation = value;
  PoseChanged();
}

void SceneObject::SetLocalScale(const Vector3& value) {
  localScale = value;
  PoseChanged();
}

void SceneObject::SetPosition(const Vector3& value) {
  // `Outer` is null for a root and for an object with its own space. For these, local and world
  // values are the same.
  if (auto* outer = Outer())
    SetLocalPosition(outer->ToLocal(value));
  else
    SetLocalPosition(value);
}

void SceneObject::SetRotation(const Quaternion& value) {
  // `World` multiplies the parent's rotation by the local one, so the parent's inverse must stand
  // on the left to undo it.
  SetLocalRotation(Outer() ? Outer()->Rotation().Inverse() * value : value);
}

void SceneObject::SetPose(const Vector3& position, const Quaternion& rotation) {
  SetPosition(position);
  SetRotation(rotation);
}

void SceneObject::SetHasOwnSpace(bool value) {
  if (hasOwnSpace == value) return;
  hasOwnSpace = value;
  PoseChanged();
}

Vector3 SceneObject::ToWorld(const Vector3& local) const {
  auto& pose = World();
  // Scales, then rotates, then moves; `ToLocal` undoes these in reverse order. At position (1, 0,
  // 0) with scale 2 and no rotation, (3, 0, 0) becomes (7, 0, 0).
  return pose.position + pose.rotation * (pose.scale * local);
}

Vector3 SceneObject::ToLocal(const Vector3& point) const {
  auto& pose = World();
  Vector3 turned = pose.rotation.Inverse() * (point - pose.position);
  // All points along an axis with scale 0 coincide, so its coordinate becomes 0 instead of
  // infinity or NaN.
  auto divide = [](float a, float b) { return b == 0 ? 0 : a / b; };
  return {divide(turned.x, pose.scale.x), divide(turned.y, pose.scale.y), divide(turned.z, pose.scale.z)};
}

const SceneObject::WorldPose& SceneObject::World() const {
  // Stale ancestors are refreshed first, through the recursion. The returned reference points to
  // the cache, so a later refresh changes what its holder sees.
  if (worldIsStale) {
    if (auto* around = Outer()) {
      auto& outer = around->World();
      world = {around->ToWorld(localPosition), outer.rotation * localRotation, outer.scale * localScale};
    } else {
      world = {localPosition, localRotation, localScale};
    }
    worldIsStale = false;
  }
  return world;
}

// While the world pose is stale, nobody has read it since the last change. So the poses below it are stale, too, and
// the listeners have been notified already.
void SceneObject::PoseChanged() {
  if (worldIsStale) return;
  // Set before the listeners are called, so that one that reads the pose gets the new value, not
  // the old cache.
  worldIsStale = true;
  for (auto* listener : poseListeners) listener->OnPoseChanged();
  // Children with their own space don't depend on this pose, so their branches stay as they are.
  for (auto* child : children)
    if (!child->hasOwnSpace) child->PoseChanged();
}

}  // namespace Engine
