#pragma once
#include <optional>

#include "game/data/model/appearance_models.h"
#include "ui/widgets/image_dynamic.h"

namespace Game {

// The picture of a part of a face or body: what is always the same, and over it what takes the colour.
class PanelIconCharacterAppearance : public Engine::Component {
 public:
  FIELDS(Engine::Component, imageBG, imageTint)

  // In the design's own colour unless another is given.
  void Set(const CharacterAppearanceDesign& design, std::optional<Engine::Color> color = {});
  void Set(const CharacterAppearanceModel& model);
  void SetColor(const Engine::Color& color) { imageTint->SetColor(color); }
  void Clear();

 private:
  Engine::Child<Tavi::ImageDynamic> imageBG, imageTint;
};

}  // namespace Game
