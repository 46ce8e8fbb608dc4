#pragma once
#include <array>
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/maths.h"
#include "engine/render/canvas_painter.h"
#include "engine/render/matrix.h"

namespace Engine {

class Material;
class Mesh;

// What a camera shows behind the scene: a plain colour, or a sky in that colour.
enum class Background { Plain, Sky };

struct CameraView {
  int depth = 0;  // cameras with a higher one draw later
  Matrix4 view, projection;
  Rect viewport{{0, 0}, {1, 1}};  // in shares of the screen or texture
  Color skyColor{0.53f, 0.75f, 0.93f};
  Background background = Background::Sky;
  std::uint32_t cullingMask = ~0u;
  std::shared_ptr<Texture> target;  // an RGBA texture, whose pixels in memory don't change; null is the screen
  // Up to which distance the objects of each layer are drawn, or 0 for no limit. It is measured along the camera's
  // view, or from the camera in all directions if `areLayersSpherical`.
  std::array<float, 32> layerDistances{};
  bool areLayersSpherical = false;
};

struct SunLight {
  Vector3 direction{-0.45f, -0.8f, 0.4f};  // in which it shines
  Color color{1, 0.96f, 0.88f};            // multiplied with its intensity
  float shadowStrength = 1;
};

struct Fog {
  bool enabled = false;
  Color color{0.8f, 0.88f, 0.95f};
  float start = 30, end = 250;
};

struct PointLight {
  Vector3 position;
  Color color;
  float range;
};

struct MeshInstance {
  const Mesh* mesh;
  const Material* material;
  Matrix4 matrix;
  std::uint32_t layers = 1;  // bits; a camera shows the layers in its `cullingMask`
  bool castsShadow = true;
  bool isCompact = false;  // a part of a body, which a plain box can replace from afar
};

// A texture that shows a canvas. It is only painted again when the version has changed.
struct PaintedSurface {
  std::shared_ptr<Texture> texture;
  std::shared_ptr<const CanvasPainter> canvas;
  unsigned version;
};

// Everything that is drawn in a frame. The meshes and materials that it points to must live until `Renderer::Draw`
// returns.
struct Frame {
  // Keeps the memory of the lists for the next frame.
  void Clear();

  double time = 0;                  // game time, by which surfaces flash and blink
  std::vector<CameraView> cameras;  // in drawing order
  SunLight sun;
  Color ambient{0.5f, 0.5f, 0.5f};
  Fog fog;
  float night = 0;  // from 0 by day to 1 at night: how much stars, lamps and lit windows show
  std::vector<PointLight> lamps;
  std::vector<MeshInstance> meshes;
  std::vector<PaintedSurface> surfaces;
  CanvasPainter canvas;
  // These depend on the quality that the player has chosen.
  int samples = 4;  // per pixel
  bool hasBloom = false, hasSoftShadows = false;
};

}  // namespace Engine
