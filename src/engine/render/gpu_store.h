#pragma once
#include <memory>
#include <vector>

#include "engine/maths.h"
#include "engine/render/draw_counts.h"

namespace Engine {

class Mesh;
class Texture;

// OpenGL names whose owners have been destroyed. `GpuStore` deletes them while there is still an OpenGL context.
struct GpuGarbage {
  std::vector<unsigned> textures, buffers, arrays;
};

struct GpuTexture {
  std::weak_ptr<GpuGarbage> garbage;
  unsigned name = 0, version = 0;
  bool hasMipmaps = false;
  unsigned painted = 0;  // the version of the canvas that was last painted on it
  bool isPremultiplied = false;

  ~GpuTexture();
};

struct GpuMesh {
  // The vertex attributes from `FirstInstancePart` on belong to an instance, not to a vertex. Each has four numbers.
  static constexpr unsigned FirstInstancePart = 4, InstanceParts = 7;

  std::weak_ptr<GpuGarbage> garbage;
  unsigned array = 0, vertices = 0, indices = 0, version = 0;
  int count = 0;
  Color color;  // the average, as seen from the side

  ~GpuMesh();
};

// Blends what is drawn next over what is there already.
void UseBlending(bool isPremultiplied = false);

// Copies textures and meshes to the graphics card when they are first drawn, and again when they have changed.
class GpuStore {
 public:
  GpuStore();
  ~GpuStore();

  GpuTexture& Get(const Texture& texture);
  const GpuMesh& Get(const Mesh& mesh);
  // A single white pixel, in place of textures that are missing or destroyed.
  GpuTexture& White() { return Get(*white); }
  // Textures of meshes repeat, those of canvases end at their edges. Null binds the white pixel.
  const GpuTexture& Bind(int unit, const Texture* texture, bool repeats);
  void Collect();

  DrawCounts counts;  // of the last frame

 private:
  std::shared_ptr<GpuGarbage> garbage = std::make_shared<GpuGarbage>();
  std::unique_ptr<Texture> white;
  unsigned samplers[2][2][2];  // by whether they repeat, are bilinear, and have mipmaps
};

}  // namespace Engine
