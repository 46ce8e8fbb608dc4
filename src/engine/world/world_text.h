#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/component.h"
#include "engine/maths.h"
#include "engine/render/text_layout.h"

namespace Engine {

class CanvasPainter;

// Text that floats in the world and always faces the camera.
class WorldText : public Component {
 public:
  FIELDS(Component, text, size, color, maxDistance, givesWay)

  std::string text;
  float size = 0.2f;  // height of a letter in metres; from afar, the text is drawn larger to stay readable
  Color color = Color::White();
  float maxDistance = 30;
  bool givesWay = false;  // fades out where it would overlap nearer text that also gives way

  // Paints the texts of all objects, the farthest first. Must be called before canvases are painted on top.
  static void PaintAll(CanvasPainter& painter);

 protected:
  void OnPresence(bool present) override;

 private:
  struct Seen {
    WorldText* words;
    Vector3 place;
    float scale;
  };
  struct Present;
  static void MakeRoom(std::vector<Seen>& seen);
  void LayOut();
  Rect Box(const Seen& seen) const;
  void Paint(CanvasPainter& painter, const Seen& seen);

  std::string laidOut;  // the text for which `layout` was made
  std::optional<TextLayout> layout;
  float shown = 1;
};

}  // namespace Engine
