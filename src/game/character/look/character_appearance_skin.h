#pragma once
#include "engine/maths.h"
#include "engine/ref.h"

namespace Engine {
class SkinnedMesh;
}

namespace Game {

// Slots of the body's material.
enum BodyMaterialIndex { PlayerBody, PlayerFace };

class CharacterAppearanceSkin {
 public:
  // From the skin's colour to that of its shadows: hue in degrees, saturation and value in percent.
  static constexpr float ColorOffsetMinH = -39, ColorOffsetMinS = 40, ColorOffsetMinV = -10;

  CharacterAppearanceSkin() = default;
  explicit CharacterAppearanceSkin(Engine::SkinnedMesh* renderer);

  void SetColor(const Engine::Color& color);

 private:
  Engine::Ref<Engine::SkinnedMesh> renderer;
};

}  // namespace Game
