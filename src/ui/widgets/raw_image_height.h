#pragma once
#include <memory>

#include "engine/canvas/image.h"

namespace Tavi {

// Gives a picture the height that its shape asks for.
class RawImageControl : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void SetTexture(std::shared_ptr<Engine::Texture> texture);

 protected:
  void Fit(const Engine::Texture* texture);
};

// The same, whoever sets the texture.
class RawImageHeight : public RawImageControl {
 public:
  FIELDS(RawImageControl)
  void OnLateUpdate() override;

 private:
  const Engine::Texture* current = nullptr;
};

}  // namespace Tavi
