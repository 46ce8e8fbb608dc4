/*
 * Paints floating texts at the screen positions of their objects. Each frame, `PaintAll` collects
 * the texts in view of the main camera, `MakeRoom` updates how visible they are, and the rest is
 * painted from far to near. `LayOut` has to run before `Box` and `Paint`, which both read the
 * layout.
 */
#include "engine/world/world_text.h"

#include <algorithm>

#include "engine/camera.h"
#include "engine/class_wide.h"
#include "engine/clock.h"
#include "engine/render/canvas_painter.h"
#include "engine/scene_object.h"
#include "engine/screen.h"

namespace Engine {

static constexpr float LaidOutSize = 32;
static constexpr float TooNear = 1;  // metres; a name right in front of the camera would cover the screen

struct WorldText::Present {
  std::vector<WorldText*> all;
  std::vector<Seen> seen;  // kept between frames to save allocations
};

void WorldText::OnPresence(bool present) {
  auto& all = ClassWide<Present>().all;
  if (present)
    all.push_back(this);
  else
    std::erase(all, this);
}

void WorldText::PaintAll(CanvasPainter& painter) {
  constexpr float SmallestShare = 0.021f;  // of the screen's height
  auto* camera = Camera::Main();
  if (!camera) return;
  auto& [all, seen] = ClassWide<Present>();
  seen.clear();
  float smallest = float(Screen::Current().Height()) * SmallestShare, largestName = 2 * smallest;
  for (auto* words : all) {
    if (!(camera->cullingMask & 1u << words->Object().Layer())) continue;
    auto place = camera->WorldToScreen(words->Object().Position());
    // `place.z` is the distance, so this also drops texts behind the camera.
    if (place.z <= TooNear || place.z >= words->maxDistance || words->text.empty()) continue;
    auto above = camera->WorldToScreen(words->Object().Position() + camera->Object().Up() * words->size);
    words->LayOut();
    // Measures the height in pixels between the text's place and a point one letter higher. On a
    // screen 1000 pixels high, the result is at least 21, and at most 42 for texts that give way;
    // dividing by the laid out size of 32 makes it a scale.
    float size = std::max(above.y - place.y, smallest);
    seen.push_back({words, place, (words->givesWay ? std::min(size, largestName) : size) / LaidOutSize});
  }
  MakeRoom(seen);
  // `MakeRoom` leaves another order behind, so sorting has to wait until after it.
  std::ranges::sort(seen, std::greater(), [](auto& one) { return one.place.z; });
  painter.SetChangesSize(true);
  for (auto& each : seen)
    if (each.words->shown > 0) each.words->Paint(painter, each);
  // Resets the painter, because the canvases are painted with the same one next.
  painter.SetChangesSize(false);
  painter.SetTransform({});
  painter.SetAlpha(1);
}

// Fades out texts that would overlap nearer ones. Of two at about the same distance, the one that is already visible
// stays.
void WorldText::MakeRoom(std::vector<Seen>& seen) {
  constexpr float perSecond = 5, sideBySide = 1;
  // A fully visible text counts as one metre nearer: at 10.5 metres it gets the key 9.5, and goes
  // before a hidden one at 10.
  std::ranges::sort(seen, {}, [](auto& one) { return one.place.z - one.words->shown * sideBySide; });
  std::vector<Rect> taken;
  taken.reserve(seen.size());
  for (auto& each : seen) {
    auto& words = *each.words;
    if (!words.givesWay) continue;
    auto box = words.Box(each);
    // Only texts that found room block others. One that is fading out doesn't, although it can
    // still be seen for up to 0.2 seconds.
    bool isFree = std::ranges::none_of(taken, [&](auto& other) { return other.Overlaps(box); });
    if (isFree) taken.push_back(box);
    float step = perSecond * Clock::Current().DeltaTime();
    words.shown = Clamp01(words.shown + (isFree ? step : -step));
  }
}

// Lays the text out only once, since its distance only changes the scale.
void WorldText::LayOut() {
  if (laidOut == text && layout) return;
  TextStyle style{.size = LaidOutSize, .bold = true, .wraps = false};
  style.horizontal = style.vertical = TextAlign::Middle;
  layout.emplace(text, style, Vector2());
  laidOut = text;
}

Rect WorldText::Box(const Seen& seen) const {
  auto& rendered = layout->Rendered();
  return {seen.place.XY() + rendered.min * seen.scale, rendered.size * seen.scale};
}

void WorldText::Paint(CanvasPainter& painter, const Seen& seen) {
  float distance = seen.place.z;
  painter.SetTransform(Transform2D::At(seen.place.XY(), 0, {seen.scale, seen.scale}));
  // Fades over the last fifth of the range and the first metre beyond `TooNear`; the smaller value
  // counts. With a range of 30, the alpha is 0.5 at 27 metres, from 3 / 6, and also at 1.5 metres.
  painter.SetAlpha(shown * Clamp01(std::min((maxDistance - distance) / (maxDistance * 0.2f), distance - TooNear)));
  painter.TextOutline(*layout, {}, Color::FromHex(0x2B2233, 0.8f));
  painter.Text(*layout, {}, color);
}

}  // namespace Engine
