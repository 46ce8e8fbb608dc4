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

// Draws the meshes of a frame as a camera sees them: first the opaque ones, with many alike in one draw call, then the
// transparent ones from far to near.
class MeshPass {
 public:
  explicit MeshPass(GpuStore& store);
  ~MeshPass();

  // Draws the sun's shadow map for the surroundings of what the camera looks at. In both functions, `height` is that of
  // the camera's image in pixels.
  void DrawShadows(const Frame& frame, const CameraView& camera, int height);
  void Draw(const Frame& frame, const CameraView& camera, int height, bool hasShadows);

 private:
  struct Item {
    std::uint64_t order, look;  // neighbours in the list with the same look share a draw call
    const MeshInstance* instance;
    const Mesh* mesh;
  };

  // The vertex attributes of an instance, in the order of the shader.
  struct InstanceData {
    float rows[3][4];
    Color tint, glow;  // the glow's alpha is 1 if light falls on the material
    float uvScale[4];
    Color shade;  // its alpha is how grey the colours are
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
  // Lists for the current frame. They are members to keep their memory.
  std::vector<Item> solid, transparent;
  std::vector<InstanceData> data;
  std::vector<std::pair<float, const PointLight*>> nearestLamps;
  unsigned instances = 0, noVertices = 0;
  std::shared_ptr<const Mesh> block;  // a box that stands for parts of bodies that are far away
};

}  // namespace Engine
