#pragma once
#include <string>
#include <vector>

#include "engine/component.h"
#include "engine/maths.h"

namespace Engine {

class CanvasPainter;

// Words that float in the world, always turned to the viewer.
class WorldText : public Component {
 public:
  FIELDS(Component, text, size, color, maxDistance)

  std::string text;
  float size = 0.2f;  // of a letter, in metres
  Color color = Color::White();
  float maxDistance = 30;

  // Behind all canvases, the farthest first.
  static void PaintAll(CanvasPainter& painter);

 protected:
  void OnPresence(bool present) override;
};

}  // namespace Engine
