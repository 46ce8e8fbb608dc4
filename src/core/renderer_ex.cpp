#include "core/renderer_ex.h"

#include "engine/log.h"
#include "engine/scene_object.h"
#include "engine/world/skinned_mesh.h"

namespace Tavi {

void RendererEx::SetBones(Engine::SkinnedMesh& renderer, Engine::SceneObject& from,
                          const Engine::SkinnedMesh& bodyRenderer) {
  for (auto& bone : renderer.bones) {
    if (!bone) continue;
    auto name = bone->Name();
    bone = from.Find(name);
    if (!bone) Engine::Log::Error("not exists bone: " + name);
  }
  renderer.rootBone = bodyRenderer.rootBone;
  renderer.localBounds = bodyRenderer.localBounds;
}

}  // namespace Tavi
