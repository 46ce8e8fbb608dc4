#pragma once
#include <memory>
#include <string>
#include <vector>

namespace Engine {

class Material;
class Mesh;
class SceneObject;

// Meshes that look alike except for their colours, merged into one. If the colours differ, they are stored in the
// vertices.
struct MergedMesh {
  std::shared_ptr<const Mesh> mesh;
  std::shared_ptr<const Material> material;
  bool castsShadow = true;
  std::string part;  // the common name of its parts, if parts of this name were to stay apart
};

// Merges the meshes of a tree whose parts don't move against each other, to save draw calls. Parts with a name in
// `apart` aren't merged with others, and get their colour from the material. Trees of the same shapes share their
// merged meshes. Bodies, which have no thin parts, also get a simpler mesh to be shown from afar.
std::vector<MergedMesh> MergeMeshes(const SceneObject& tree, const std::vector<std::string>& apart,
                                    bool areBodies = false);
// Replaces all meshes of the tree by the merged ones.
void ShowMerged(SceneObject& tree, const std::vector<MergedMesh>& merged);
// Merges the meshes of a tree, and shows them instead of its own. Parts that have components other than meshes,
// colliders and lamps may move, so each of them is merged separately. Inactive parts are left as they are.
void MergeStill(SceneObject& tree);

}  // namespace Engine
