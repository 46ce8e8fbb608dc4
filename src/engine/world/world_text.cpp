#include "engine/world/world_text.h"

#include <algorithm>

#include "engine/camera.h"
#include "engine/class_wide.h"
#include "engine/render/canvas_painter.h"
#include "engine/render/text_layout.h"
#include "engine/scene_object.h"
#include "engine/screen.h"

namespace Engine {

struct PresentWorldTexts {
  std::vector<WorldText*> all;
};

void WorldText::OnPresence(bool present) {
  auto& all = ClassWide<PresentWorldTexts>().all;
  if (present)
    all.push_back(this);
  else
    std::erase(all, this);
}

void WorldText::PaintAll(CanvasPainter& painter) {
  auto* camera = Camera::Main();
  if (!camera) return;
  struct Seen {
    const WorldText* words;
    Vector3 place;
  };
  std::vector<Seen> seen;
  for (auto* words : ClassWide<PresentWorldTexts>().all) {
    auto place = camera->WorldToScreen(words->Object().Position());
    if (place.z > camera->nearClip && place.z < words->maxDistance && !words->text.empty())
      seen.push_back({words, place});
  }
  std::ranges::sort(seen, std::greater(), [](auto& one) { return one.place.z; });
  // Readable also from afar, and on any ground.
  const float smallest = Screen::Current().Size().y * 0.028f;
  const Color outline = Color::FromHex(0x26324B);
  for (auto& [words, place] : seen) {
    auto above = camera->WorldToScreen(words->Object().Position() + camera->Object().Up() * words->size);
    TextStyle style;
    style.size = std::max(above.y - place.y, smallest);
    style.bold = true;
    style.wraps = false;
    style.horizontal = style.vertical = TextAlign::Middle;
    Vector2 box = TextLayout::PreferredSize(words->text, style), min = Vector2(place.x, place.y) - box * 0.5f;
    TextLayout layout(words->text, style, box);
    painter.SetTransform({});
    painter.SetAlpha(std::min((words->maxDistance - place.z) / (words->maxDistance * 0.2f), 1.0f));
    for (Vector2 side : {Vector2(1, 1), Vector2(1, -1), Vector2(-1, 1), Vector2(-1, -1)})
      painter.Text(layout, min + side * (style.size * 0.055f), outline);
    painter.Text(layout, min, words->color);
  }
  painter.SetAlpha(1);
}

}  // namespace Engine
