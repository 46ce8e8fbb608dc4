#pragma once
#include <memory>
#include <vector>

#include "engine/maths.h"
#include "engine/render/draw_counts.h"

namespace Engine {

class Mesh;
class Texture;

// Names whose owners are gone. They are freed while the context is there, and never after it.
struct GpuGarbage {
  std::vector<unsigned> textures, buffers, arrays;
};

struct GpuTexture {
  std::weak_ptr<GpuGarbage> garbage;
  unsigned name = 0, version = 0;
  bool hasSmallerCopies = false;
  unsigned painted = 0;      // the version of the canvas on it
  bool isDrawnInto = false;  // its colours are multiplied with their alpha

  ~GpuTexture();
};

struct GpuMesh {
  // Behind the vertices' own values come those of each thing that is drawn, in parts of four numbers.
  static constexpr unsigned FirstInstancePart = 4, InstanceParts = 7;

  std::weak_ptr<GpuGarbage> garbage;
  unsigned array = 0, vertices = 0, indices = 0, version = 0;
  int count = 0;
  Color color;  // of its corners, on average

  ~GpuMesh();
};

// Over what is there already. What was drawn into a texture has its colours multiplied with their alpha before.
void UseBlending(bool isMultiplied = false);

// Copies textures and meshes to the graphics card, when they are drawn for the first time or have changed.
class GpuStore {
 public:
  GpuStore();
  ~GpuStore();

  GpuTexture& Get(const Texture& texture);
  const GpuMesh& Get(const Mesh& mesh);
  // A single white pixel for what has no texture.
  GpuTexture& White() { return Get(*white); }
  // Textures of meshes repeat, those of canvases end at their edges.
  const GpuTexture& Bind(int unit, const Texture* texture, bool repeats);
  void Collect();

  DrawCounts counts;  // by those who draw with it

 private:
  std::shared_ptr<GpuGarbage> garbage = std::make_shared<GpuGarbage>();
  std::unique_ptr<Texture> white;
  unsigned samplers[2][2][2];  // repeats, bilinear, has smaller copies
};

}  // namespace Engine
