#pragma once

namespace Engine {

// How much work a frame gives the graphics card. On a phone, each draw call and each change of texture costs more than
// a hundred triangles.
struct DrawCounts {
  int calls = 0, textures = 0;
  long triangles = 0;
};

}  // namespace Engine
