#pragma once
#include <optional>
#include <string>

#include "engine/component.h"
#include "engine/maths.h"
#include "engine/render/text_layout.h"

namespace Engine {

class CanvasPainter;

// Words that float in the world, always turned to the viewer.
class WorldText : public Component {
 public:
  FIELDS(Component, text, size, color, maxDistance)

  std::string text;
  float size = 0.2f;  // of a letter, in metres; far away it stays as large as can be read
  Color color = Color::White();
  float maxDistance = 30;

  // Behind all canvases, the farthest first.
  static void PaintAll(CanvasPainter& painter);

 protected:
  void OnPresence(bool present) override;

 private:
  void Paint(CanvasPainter& painter, const Vector3& place, float pixels);

  std::string laidOut;  // this text
  std::optional<TextLayout> layout;
};

}  // namespace Engine
