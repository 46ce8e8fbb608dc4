#pragma once
#include <memory>

#include "engine/canvas/image.h"

namespace Tavi {

// Sets the height of an image, by its width and the proportions of its texture.
class RawImageControl : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void SetTexture(std::shared_ptr<Engine::Texture> texture);

 protected:
  void Fit(const Engine::Texture* texture);
};

// Does the same for a texture that other code sets.
class RawImageHeight : public RawImageControl {
 public:
  FIELDS(RawImageControl)
  void OnLateUpdate() override;

 private:
  const Engine::Texture* current = nullptr;
};

}  // namespace Tavi
