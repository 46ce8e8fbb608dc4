// Functions for components and objects that may be null.
#pragma once
#include "engine/log.h"
#include "engine/scene_object.h"

namespace Tavi {

// These act on the object that the component belongs to.
namespace ComponentEx {

inline void SetActive(Engine::Component* component, bool active) {
  if (!component) return Engine::Log::Error("Component is null");
  component->Object().SetActive(active);
}
// `DestroySafe` destroys the object at the end of the frame, `DestroyImmediateSafe` at once.
inline void DestroySafe(Engine::Component* component) {
  if (component) component->Object().Destroy();
}
inline void DestroyImmediateSafe(Engine::Component* component) {
  if (component) component->Object().DestroyNow();
}

}  // namespace ComponentEx

namespace SceneObjectEx {

inline void DestroySafe(Engine::SceneObject* object) {
  if (object) object->Destroy();
}
inline void DestroyImmediateSafe(Engine::SceneObject* object) {
  if (object) object->DestroyNow();
}

}  // namespace SceneObjectEx

}  // namespace Tavi
