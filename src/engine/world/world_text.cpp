#include "engine/world/world_text.h"

#include <algorithm>
#include <vector>

#include "engine/camera.h"
#include "engine/class_wide.h"
#include "engine/render/canvas_painter.h"
#include "engine/scene_object.h"
#include "engine/screen.h"

namespace Engine {

namespace {

struct Seen {
  WorldText* words;
  Vector3 place;
};

struct PresentWorldTexts {
  std::vector<WorldText*> all;
  std::vector<Seen> seen;  // room for those of a frame
};

}  // namespace

void WorldText::OnPresence(bool present) {
  auto& all = ClassWide<PresentWorldTexts>().all;
  if (present)
    all.push_back(this);
  else
    std::erase(all, this);
}

void WorldText::PaintAll(CanvasPainter& painter) {
  constexpr float SmallestShare = 0.021f;  // of the screen's height
  auto* camera = Camera::Main();
  if (!camera) return;
  auto& [all, seen] = ClassWide<PresentWorldTexts>();
  seen.clear();
  for (auto* words : all) {
    if (!(camera->cullingMask & 1u << words->Object().Layer())) continue;
    auto place = camera->WorldToScreen(words->Object().Position());
    if (place.z > camera->nearClip && place.z < words->maxDistance && !words->text.empty())
      seen.push_back({words, place});
  }
  std::ranges::sort(seen, std::greater(), [](auto& one) { return one.place.z; });
  float smallest = float(Screen::Current().Height()) * SmallestShare;
  painter.SetChangesSize(true);
  for (auto& [words, place] : seen) {
    auto above = camera->WorldToScreen(words->Object().Position() + camera->Object().Up() * words->size);
    words->Paint(painter, place, std::max(above.y - place.y, smallest));
  }
  painter.SetChangesSize(false);
  painter.SetTransform({});
  painter.SetAlpha(1);
}

// Laid out once: from near and far it is the same, only larger or smaller.
void WorldText::Paint(CanvasPainter& painter, const Vector3& place, float pixels) {
  constexpr float LaidOutSize = 32;
  if (laidOut != text || !layout) {
    TextStyle style{.size = LaidOutSize, .bold = true, .wraps = false};
    style.horizontal = style.vertical = TextAlign::Middle;
    layout.emplace(text, style, Vector2());
    laidOut = text;
  }
  float scale = pixels / LaidOutSize;
  painter.SetTransform(Transform2D::At(place.XY(), 0, {scale, scale}));
  constexpr float tooNear = 1;  // somebody before the camera would cover the screen with their name
  painter.SetAlpha(Clamp01(std::min((maxDistance - place.z) / (maxDistance * 0.2f), place.z - tooNear)));
  painter.TextOutline(*layout, {}, Color::FromHex(0x2B2233, 0.8f));
  painter.Text(*layout, {}, color);
}

}  // namespace Engine
