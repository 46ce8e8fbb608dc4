/*
 * Forwards to the mesh itself: the joints come from one object, the shape from another mesh.
 */
#include "core/renderer_ex.h"

#include "engine/world/skinned_mesh.h"

namespace Tavi {

void RendererEx::SetBones(Engine::SkinnedMesh& renderer, Engine::SceneObject& from,
                          const Engine::SkinnedMesh& bodyRenderer) {
  renderer.SetBones(from);
  renderer.FollowShapes(bodyRenderer);
}

}  // namespace Tavi
