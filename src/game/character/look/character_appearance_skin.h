#pragma once
#include "engine/maths.h"
#include "engine/ref.h"

namespace Engine {
class SkinnedMesh;
}

namespace Game {

// The material slots of the body.
enum BodyMaterialIndex { PlayerBody, PlayerFace };

class CharacterAppearanceSkin {
 public:
  // The difference between the skin's colour and that of its shadows: hue in degrees, saturation and value in percent.
  static constexpr float ColorOffsetMinH = -39, ColorOffsetMinS = 40, ColorOffsetMinV = -10;

  CharacterAppearanceSkin() = default;
  explicit CharacterAppearanceSkin(Engine::SkinnedMesh* renderer);

  void SetColor(const Engine::Color& color);

 private:
  Engine::Ref<Engine::SkinnedMesh> renderer;
};

}  // namespace Game
