#pragma once
#include <map>
#include <vector>

#include "engine/world/mesh_renderer.h"

namespace Engine {

// A mesh that belongs to a skeleton: clothes and hair are made for one and given to another.
class SkinnedMesh : public MeshRenderer {
 public:
  FIELDS(MeshRenderer, bones, rootBone)

  std::vector<Ref<SceneObject>> bones;
  Ref<SceneObject> rootBone;
  Bounds localBounds;

  // 0 to 100.
  float BlendShapeWeight(int shape) const {
    auto found = blendShapes.find(shape);
    return found == blendShapes.end() ? 0 : found->second;
  }
  void SetBlendShapeWeight(int shape, float weight) { blendShapes[shape] = weight; }

 private:
  std::map<int, float> blendShapes;
};

}  // namespace Engine
