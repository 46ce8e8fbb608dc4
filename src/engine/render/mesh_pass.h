#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "engine/render/draw_target.h"
#include "engine/render/gpu_program.h"
#include "engine/render/matrix.h"

namespace Engine {

class GpuStore;
class Mesh;
struct CameraView;
struct Frame;
struct MeshInstance;
struct PointLight;

// Draws the meshes of a frame as one camera sees them: alike things together, then the transparent ones from far to
// near.
class MeshPass {
 public:
  explicit MeshPass(GpuStore& store);
  ~MeshPass();

  // `height` is the picture's, in pixels. Shadows are those of the sun, around what the camera looks at.
  void DrawShadows(const Frame& frame, const CameraView& camera, int height);
  void Draw(const Frame& frame, const CameraView& camera, int height, bool hasShadows);

 private:
  struct Item {
    std::uint64_t order, look;  // what has the same look and is next to each other, is drawn in one go
    const MeshInstance* instance;
    const Mesh* mesh;
  };

  // As the graphics card reads it.
  struct InstanceData {
    float rows[3][4];
    Color tint, glow;  // the glow's alpha: whether it is lit
    float uvScale[4];
    Color shade;  // its alpha: how grey it is
  };

  const Mesh& FormOf(const MeshInstance& instance, float height, bool forShadows) const;
  InstanceData DataOf(const Item& item, const Frame& frame, bool forShadows);
  void Pick(const Frame& frame, const CameraView& camera, const Matrix4& viewProjection, float coarseness,
            bool forShadows);
  std::uint64_t LookOf(const MeshInstance& instance, const Mesh& mesh, bool forShadows);
  void PrepareMeshes(bool softShadows);
  void SetLight(GpuProgram& program, const Frame& frame, const CameraView& camera);
  void SetLamps(const Frame& frame, const CameraView& camera);
  void DrawSky(const Frame& frame, const CameraView& camera);
  void DrawItems(const std::vector<Item>& items, bool withLooks, const Frame& frame);
  static void PointTo(std::size_t first);

  GpuStore& store;
  GpuProgram shadows, sky;
  std::optional<GpuProgram> meshes;
  bool hasSoftShadows = false;
  std::optional<DrawTarget> shadowMap;
  Matrix4 shadowMatrix;
  // Room for the lists of a picture.
  std::vector<Item> solid, transparent;
  std::vector<InstanceData> data;
  std::vector<std::pair<float, const PointLight*>> nearestLamps;
  unsigned instances = 0, noVertices = 0;
  std::shared_ptr<const Mesh> block;  // with soft edges: parts of bodies that are far away
};

}  // namespace Engine
