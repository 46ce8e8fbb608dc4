#pragma once
#include <memory>
#include <string>
#include <vector>

namespace Engine {

class Material;
class Mesh;
class SceneObject;

// What looks alike but for its colour, as one mesh. The colours are in its corners.
struct MergedMesh {
  std::shared_ptr<const Mesh> mesh;
  std::shared_ptr<const Material> material;
  bool castsShadow = true;
  std::string part;  // made of the parts of this name, if they stay apart
};

// The meshes of a tree that stands still, as seen from its root. Far fewer things to draw. Parts of the given names
// stay apart from the others, and their material keeps their colour. Trees of the same shapes share their meshes. Those
// of bodies, which have no thin parts, get one more form for afar.
std::vector<MergedMesh> MergeMeshes(const SceneObject& tree, const std::vector<std::string>& apart,
                                    bool areBodies = false);
// From now on the tree shows these instead of its own.
void ShowMerged(SceneObject& tree, const std::vector<MergedMesh>& merged);
// Both at once. Parts that may move or appear, since they are inactive or have components of their own besides meshes,
// colliders and lamps, stay apart, and are merged for themselves.
void MergeStill(SceneObject& tree);

}  // namespace Engine
