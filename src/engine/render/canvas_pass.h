/*
 * Holds the GPU buffers and the shader program for drawing canvases, and refers to a texture store
 * that must exist as long as it draws.
 */
#pragma once
#include "engine/render/gpu_program.h"

namespace Engine {

class CanvasPainter;
class GpuStore;
struct CanvasBatch;

// Draws what a `CanvasPainter` has recorded.
class CanvasPass {
 public:
  explicit CanvasPass(GpuStore& store);
  ~CanvasPass();

  void Draw(const CanvasPainter& canvas, int width, int height);

 private:
  void Fill(const CanvasPainter& canvas);
  void SetMasks(const CanvasBatch& batch);

  GpuStore& store;
  GpuProgram program;
  unsigned array = 0, vertices = 0, indices = 0;
  // Quads that the index buffer covers, which never shrinks.
  int indexedQuads = 0;
};

}  // namespace Engine
