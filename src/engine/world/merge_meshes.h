#pragma once
#include <memory>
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
  bool isPaint = false;  // made of the parts named "paint"
};

// The meshes of a tree that stands still, as seen from its root. Far fewer things to draw.
std::vector<MergedMesh> MergeMeshes(const SceneObject& tree);

}  // namespace Engine
