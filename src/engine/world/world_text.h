#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/component.h"
#include "engine/maths.h"
#include "engine/render/text_layout.h"

namespace Engine {

class CanvasPainter;

// Words that float in the world, always turned to the viewer.
class WorldText : public Component {
 public:
  FIELDS(Component, text, size, color, maxDistance, givesWay)

  std::string text;
  float size = 0.2f;  // of a letter, in metres; far away it stays as large as can be read
  Color color = Color::White();
  float maxDistance = 30;
  bool givesWay = false;  // fades where it would lie over nearer words

  // Behind all canvases, the farthest first.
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

  std::string laidOut;  // this text
  std::optional<TextLayout> layout;
  float shown = 1;
};

}  // namespace Engine
