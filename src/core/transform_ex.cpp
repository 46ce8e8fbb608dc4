/*
 * Changes the pose of scene objects and walks or destroys their children. The tree work runs over
 * a copied list of references, so the tree may change meanwhile. The coordinate setters read the
 * whole position, replace one part and write it back.
 */
#include "core/transform_ex.h"

#include <algorithm>

#include "core/value_ex.h"
#include "engine/ref.h"
#include "engine/scene_object.h"

namespace Tavi::TransformEx {

// Returns references, since destroying a child may also destroy others.
static std::vector<Engine::Ref<SceneObject>> ChildrenOf(const SceneObject& parent) {
  return {parent.Children().begin(), parent.Children().end()};
}

void ForEachRecursively(SceneObject& parent, const std::function<void(SceneObject&)>& action) {
  if (!action) return;
  // Taken before the action, so children that it adds to the parent are not visited, and those it
  // destroys are skipped below.
  auto children = ChildrenOf(parent);
  action(parent);
  for (auto& child : children)
    if (child) ForEachRecursively(*child, action);
}

static auto LastFirst(SceneObject& parent) {
  auto children = ChildrenOf(parent);
  std::ranges::reverse(children);
  return children;
}

void DestroyChildAll(SceneObject& parent) {
  // `Destroy` waits until the end of the frame, so the references stay valid during the loop.
  for (auto& child : LastFirst(parent)) child->Destroy();
}

void DestroyImmediateChildAll(SceneObject& parent) {
  // Destroying one child at once may take a later one with it, so each is checked first.
  for (auto& child : LastFirst(parent))
    if (child) child->DestroyNow();
}

void SetIdentityLocal(SceneObject& transform) {
  transform.SetLocalPosition(Vector3::Zero());
  transform.SetLocalRotation(Engine::Quaternion::Identity());
  transform.SetLocalScale(Vector3::One());
}

void SetLocalPositionY(SceneObject& transform, float value) {
  transform.SetLocalPosition(ValueEx::SetY(transform.LocalPosition(), value));
}
void SetLocalPositionZ(SceneObject& transform, float value) {
  transform.SetLocalPosition(ValueEx::SetZ(transform.LocalPosition(), value));
}
void SetWorldPositionX(SceneObject& transform, float value) {
  transform.SetPosition(ValueEx::SetX(transform.Position(), value));
}
void SetWorldPositionY(SceneObject& transform, float value) {
  transform.SetPosition(ValueEx::SetY(transform.Position(), value));
}
void SetWorldPositionZ(SceneObject& transform, float value) {
  transform.SetPosition(ValueEx::SetZ(transform.Position(), value));
}

}  // namespace Tavi::TransformEx
