#pragma once
#include <optional>

#include "game/data/model/appearance_models.h"
#include "ui/widgets/image_dynamic.h"

namespace Game {

// The icon of a part of the face or body: a fixed image, and over it one that takes the colour.
class PanelIconCharacterAppearance : public Engine::Component {
 public:
  FIELDS(Engine::Component, imageBG, imageTint)

  // Uses the design's own colour unless another is given.
  void Set(const CharacterAppearanceDesign& design, std::optional<Engine::Color> color = {});
  void Set(const CharacterAppearanceModel& model);
  void SetColor(const Engine::Color& color) { imageTint->SetColor(color); }
  void Clear();

 private:
  Engine::Child<Tavi::ImageDynamic> imageBG, imageTint;
};

}  // namespace Game
