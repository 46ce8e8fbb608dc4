// Small operations on scene objects and their trees. `SceneObject::Find` searches a tree by name, `SetLayerOfTree` sets
// its layers.
#pragma once
#include <functional>

#include "engine/maths.h"

namespace Engine {
class SceneObject;
}

namespace Tavi::TransformEx {

using Engine::SceneObject, Engine::Vector3;

// Calls the action for the parent and everything below it, parents before children.
void ForEachRecursively(SceneObject& parent, const std::function<void(SceneObject&)>& action);
// `DestroyChildAll` destroys the children at the end of the frame, `DestroyImmediateChildAll` at once.
void DestroyChildAll(SceneObject& parent);
void DestroyImmediateChildAll(SceneObject& parent);

void SetIdentityLocal(SceneObject& transform);
void SetLocalPositionY(SceneObject& transform, float value);
void SetLocalPositionZ(SceneObject& transform, float value);
void SetWorldPositionX(SceneObject& transform, float value);
void SetWorldPositionY(SceneObject& transform, float value);
void SetWorldPositionZ(SceneObject& transform, float value);
// These take one coordinate of a point.
inline void SetWorldPositionX(SceneObject& transform, const Vector3& value) { SetWorldPositionX(transform, value.x); }
inline void SetWorldPositionY(SceneObject& transform, const Vector3& value) { SetWorldPositionY(transform, value.y); }
inline void SetWorldPositionZ(SceneObject& transform, const Vector3& value) { SetWorldPositionZ(transform, value.z); }

}  // namespace Tavi::TransformEx
