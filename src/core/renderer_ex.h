#pragma once

namespace Engine {
class SceneObject;
class SkinnedMesh;
}  // namespace Engine

namespace Tavi::RendererEx {

// Attaches clothes or hair to the joints of a body, which it finds by name below `from`, and lets them follow the
// body's shape.
void SetBones(Engine::SkinnedMesh& renderer, Engine::SceneObject& from, const Engine::SkinnedMesh& bodyRenderer);

}  // namespace Tavi::RendererEx
