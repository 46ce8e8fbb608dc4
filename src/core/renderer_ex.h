#pragma once

namespace Engine {
class SceneObject;
class SkinnedMesh;
}  // namespace Engine

namespace Tavi::RendererEx {

// Hangs clothes or hair on another skeleton: each bone is replaced by the one of the same name below `from`.
void SetBones(Engine::SkinnedMesh& renderer, Engine::SceneObject& from, const Engine::SkinnedMesh& bodyRenderer);

}  // namespace Tavi::RendererEx
