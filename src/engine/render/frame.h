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

// What a camera finds behind its things: what was drawn before, its plain colour, or a sky in that colour.
enum class Background { Keep, Plain, Sky };

struct CameraView {
  int depth = 0;  // higher ones draw later
  Matrix4 view, projection;
  Rect viewport{{0, 0}, {1, 1}};  // as shares of what it draws into
  Color skyColor{0.53f, 0.75f, 0.93f};
  Background background = Background::Sky;
  std::uint32_t cullingMask = ~0u;
  std::shared_ptr<Texture> target;  // RGBA; the screen when there is none. Its pixels in memory stay as they are.
  // How far away the things of each layer are still drawn; 0 for as far as all else. By distance, or else by depth.
  std::array<float, 32> layerDistances{};
  bool areLayersSpherical = false;
};

struct SunLight {
  Vector3 direction{-0.45f, -0.8f, 0.4f};  // where it shines to
  Color color{1, 0.96f, 0.88f};            // times its intensity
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
  std::uint32_t layers = 1;  // bits, met by a camera's mask
  bool castsShadow = true;
  bool isCompact = false;  // a part of a body: from afar, a plain box in its colour looks like it
};

// A texture that shows a canvas. It is painted when the version is new.
struct PaintedSurface {
  std::shared_ptr<Texture> texture;
  std::shared_ptr<const CanvasPainter> canvas;
  unsigned version;
};

// All that one picture shows. It is drawn within the call: what it points to needs to live no longer.
struct Frame {
  // Keeps the room of its lists for the next picture.
  void Clear();

  double time = 0;                  // of the game: surfaces flash and blink by it
  std::vector<CameraView> cameras;  // in drawing order
  SunLight sun;
  Color ambient{0.5f, 0.5f, 0.5f};
  Fog fog;
  float night = 0;  // 1 in the dark: how much stars, lamps and lit windows show
  std::vector<PointLight> lamps;
  std::vector<MeshInstance> meshes;
  std::vector<PaintedSurface> surfaces;
  CanvasPainter canvas;
  // The player's choice of beauty or speed.
  int samples = 4;  // for each pixel
  bool hasBloom = false, hasSoftShadows = false;
};

}  // namespace Engine
