#pragma once

namespace Engine {
class SceneObject;
class SkinnedMesh;
}  // namespace Engine

namespace Tavi::RendererEx {

// Hangs clothes or hair on a body's joints, which are found by their names below `from`, and lets them grow with it.
void SetBones(Engine::SkinnedMesh& renderer, Engine::SceneObject& from, const Engine::SkinnedMesh& bodyRenderer);

}  // namespace Tavi::RendererEx
