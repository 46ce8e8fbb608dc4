#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/maths.h"

namespace Engine {

class SceneObject;

// The look of all widgets that no file lays out: a handful of colours, two text sizes, rounded panels, wide margins.
struct Theme {
  static constexpr Color Ink = Color::FromHex(0x26324B);
  static constexpr Color Quiet = Color::FromHex(0x7A869E);
  static constexpr Color Paper = Color::FromHex(0xFFFFFF);
  static constexpr Color Mist = Color::FromHex(0xEEF2F8);
  static constexpr Color Accent = Color::FromHex(0x2F6BFF);

  static constexpr float TextSize = 26;
  static constexpr float TitleSize = 38;
  static constexpr float Radius = 20;
  static constexpr float Margin = 24;
  static constexpr float Gap = 14;
  static constexpr Vector2 ControlSize{300, 72};

  // The caption of a widget by the name of its field: "buttonStartGame" becomes "Start Game".
  static std::string CaptionOf(std::string_view fieldName);
  // Arranges the widgets that were created for fields in columns, in the order of the fields.
  static void Arrange(SceneObject& owner, const std::vector<SceneObject*>& made);
};

}  // namespace Engine
