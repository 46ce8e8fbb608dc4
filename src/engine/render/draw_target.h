#pragma once

namespace Engine {

// Something to draw into: colour that can be shown as a texture, or smooth edges with depth.
class DrawTarget {
 public:
  enum class Kind { Scene, Picture, Shadow };

  DrawTarget(Kind kind, int width, int height, int samples = 0);
  ~DrawTarget();
  DrawTarget(const DrawTarget&) = delete;

  int Width() const { return width; }
  int Height() const { return height; }
  int Samples() const { return samples; }
  // From now on, drawing goes here, into all of it.
  void Use() const;
  // Its colours go to another frame of its size, and it is empty: what nobody needs never leaves a phone's chip.
  void MoveTo(unsigned otherFrame) const;
  unsigned Name() const { return frame; }
  unsigned Texture() const { return texture; }

 private:
  int width, height, samples;
  unsigned frame = 0, texture = 0, color = 0, depth = 0;
};

}  // namespace Engine
