#pragma once
#include <memory>

#include "engine/component.h"
#include "engine/observable.h"
#include "rules/design/appearance_design.h"

namespace Engine {
class SkinnedMesh;
class Template;
}  // namespace Engine

namespace Game {

class CharacterObjectDefault;

class CharacterHairObject : public Engine::Component {
 public:
  // The difference between the hair's colour and that of its shadows: hue in degrees, saturation and value in percent.
  static constexpr float ColorOffsetMinH = -39, ColorOffsetMinS = 32, ColorOffsetMinV = -50;

  static Engine::Observable<CharacterHairObject*> Create(const CharacterAppearanceDesign& design,
                                                         const Engine::Color& color, CharacterObjectDefault& parent);

  void SetColor(const Engine::Color& color);
  // Null if the model has no mesh.
  Engine::SkinnedMesh* Renderer() const { return renderer; }

 private:
  Engine::Ref<Engine::SkinnedMesh> renderer;
  std::shared_ptr<const Engine::Template> original;  // keeps the template loaded for others who wear it
};

}  // namespace Game
