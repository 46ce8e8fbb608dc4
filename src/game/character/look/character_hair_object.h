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

// Hair that somebody wears.
class CharacterHairObject : public Engine::Component {
 public:
  // From the hair's colour to that of its shadows: hue in degrees, saturation and value in percent.
  static constexpr float ColorOffsetMinH = -39, ColorOffsetMinS = 32, ColorOffsetMinV = -50;

  static Engine::Observable<CharacterHairObject*> Create(const CharacterAppearanceDesign& design,
                                                         const Engine::Color& color, CharacterObjectDefault& parent);

  void SetColor(const Engine::Color& color);
  // None if the model has nothing to show.
  Engine::SkinnedMesh* Renderer() const { return renderer; }

 private:
  Engine::Ref<Engine::SkinnedMesh> renderer;
  std::shared_ptr<const Engine::Template> original;  // shared by all who wear it
};

}  // namespace Game
