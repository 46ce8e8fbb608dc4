#pragma once

namespace Engine {

// What the graphics card was given for a picture. Each call and each change of texture costs a phone more than a
// hundred triangles.
struct DrawCounts {
  int calls = 0, textures = 0;
  long triangles = 0;
};

}  // namespace Engine
