#pragma once
#include <memory>

#include "engine/render/gpu_program.h"

namespace Engine {

class DrawTarget;

// Lets what is bright shine over its edges; more so at night, when it takes less to be bright.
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
