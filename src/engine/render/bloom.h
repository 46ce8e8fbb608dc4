#pragma once
#include <memory>

#include "engine/render/gpu_program.h"

namespace Engine {

class DrawTarget;

// Makes bright places glow beyond their edges. At night, the glow is stronger, and less brightness is enough for it.
class Bloom {
 public:
  Bloom();
  ~Bloom();
  Bloom(const Bloom&) = delete;

  void AddTo(const DrawTarget& picture, float night);

 private:
  void Blur(const DrawTarget& from, const DrawTarget& to, float x, float y, float threshold);

  GpuProgram blur, copy;
  std::unique_ptr<DrawTarget> small, other;
  unsigned noVertices = 0;
};

}  // namespace Engine
