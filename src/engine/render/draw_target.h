#pragma once

namespace Engine {

// A frame buffer to draw into. A `Scene` has colours and depth, and can have several samples per pixel. A `Picture` has
// a texture with its colours, a `Shadow` one with its depth.
class DrawTarget {
 public:
  enum class Kind { Scene, Picture, Shadow };

  DrawTarget(Kind kind, int width, int height, int samples = 0);
  ~DrawTarget();
  DrawTarget(const DrawTarget&) = delete;

  int Width() const { return width; }
  int Height() const { return height; }
  int Samples() const { return samples; }
  // Sends the next draw calls here, with a viewport of the whole size.
  void Use() const;
  // Copies the colours to another frame buffer of the same size, and discards its own content. This way, a phone's
  // graphics chip needn't write the content to memory.
  void MoveTo(unsigned otherFrame) const;
  unsigned Name() const { return frame; }
  unsigned Texture() const { return texture; }

 private:
  int width, height, samples;
  unsigned frame = 0, texture = 0, color = 0, depth = 0;
};

}  // namespace Engine
