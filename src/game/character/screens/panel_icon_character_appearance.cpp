/*
 * Fills the two layers of an appearance icon from a design or from a model, and tints the upper
 * layer.
 */
#include "game/character/screens/panel_icon_character_appearance.h"

namespace Game {

void PanelIconCharacterAppearance::Set(const CharacterAppearanceDesign& design, std::optional<Engine::Color> color) {
  imageBG->Set(design.GetIconPath(false), true);
  imageTint->Set(design.GetIconPath(true), true);
  SetColor(color.value_or(design.Color));
}

void PanelIconCharacterAppearance::Set(const CharacterAppearanceModel& model) {
  // A model's colour counts only if its design can be coloured. Otherwise the empty optional
  // selects the design's colour.
  Set(*model.Design, model.Design->HasColor() ? std::optional(model.Color) : std::nullopt);
}

void PanelIconCharacterAppearance::Clear() {
  imageBG->Clear();
  imageTint->Clear();
}

}  // namespace Game
