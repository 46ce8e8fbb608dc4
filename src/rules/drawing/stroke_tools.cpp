/*
 * Turns the points of a stroke into changed pixels. `Begin` sets colour and size, `Follow` stamps
 * the tool's shape at each point and along the line to it, and `End` hands over the old colours
 * for undo. The tools differ in `FillPixels`, and they share the page's acted marks, which let a
 * stroke write a pixel only once. `FindRegion` borrows the same marks for filling an area, so it
 * must not run in the middle of a stroke.
 */
#include "rules/drawing/stroke_tools.h"

#include <algorithm>
#include <utility>

#include "engine/random.h"
#include "engine/render/texture.h"

namespace Game {

static float Distance(Vector2Int a, Vector2Int b) {
  return Engine::Vector2(float(b.x - a.x), float(b.y - a.y)).Length();
}

// A refused point isn't stored, but its distance stays in `length`. Once a joined stroke is too
// long, it therefore refuses all further points.
bool StrokePath::Add(Vector2Int point) {
  if (isJoined && !points.empty()) length += Distance(points.back(), point);
  if (points.size() == MaxPoints || length > MaxLength) return false;
  points.push_back(point);
  return true;
}

void StrokeTool::Begin(Ink newColor, float newSize, Vector2Int newPenUp) {
  color = newColor;
  size = newSize;
  penUp = newPenUp;
  isPenUp = true;
  undoDatas.clear();
  // Must come after `size` is set, since the brush scales its shape by it.
  Resize();
}

void StrokeTool::Follow(Vector2Int point) {
  // The next point then starts afresh with a full stamp, and no line is drawn across the gap. For
  // a tool that isn't joined, this is a point like the others.
  if (IsJoined() && point == penUp) {
    isPenUp = true;
    return;
  }
  bool isNew = std::exchange(isPenUp, false) || !IsJoined();
  if (!isNew) {
    auto from = Engine::Vector2(float(last.x), float(last.y));
    auto way = Engine::Vector2(float(point.x - last.x), float(point.y - last.y));
    float length = way.Length();
    auto extent = page.Size();
    // Stamps about one pixel apart, from `last` up to just before `point`. From (0, 0) to (3, 4)
    // the length is 5, which gives (0, 0), (0, 0), (1, 1), (1, 2) and (2, 3). The outline is
    // enough here, because the line began with a full stamp and each step moves it so little. If
    // the point hasn't moved, the loop doesn't run and nothing is divided by zero.
    for (float step = 0; step < length; ++step) {
      auto at = way * (step / length) + from;
      // Another player's page can be much larger. No tool reaches this page from that far away.
      if (int(at.x) < 2 * extent.x && int(at.y) < 2 * extent.y) FillPixels({int(at.x), int(at.y)}, true);
    }
  }
  FillPixels(point, !isNew);
  last = point;
}

std::vector<PixelData> StrokeTool::End() {
  page.ClearActed();
  page.Apply();
  return std::exchange(undoDatas, {});
}

void StrokeTool::SetPixel(Vector2Int at) {
  // The old colour has to be read before it is overwritten. Callers check `IsFree` first, so each
  // pixel is recorded once, with its colour from before the stroke.
  undoDatas.push_back({at, page.GetPixel(at)});
  page.SetPixel(at, color);
  page.SetActed(at);
}

BrushTool::BrushTool(DrawingPage& page, const Engine::Texture& shape) : StrokeTool(page) {
  int width = shape.Width(), height = shape.Height();
  auto isEmpty = [&](int x, int y) {
    return x < 0 || y < 0 || x >= width || y >= height || shape.GetPixel(x, y).r == 0;
  };
  auto isOutline = [&](int x, int y) {
    // Looks at the 3 x 3 block around the pixel: side 5, for example, is the one to the right.
    // Places outside the picture count as empty, so a shape that touches the picture's edge has an
    // outline there too.
    for (int side = 0; side < 9; ++side)
      if (isEmpty(x + side % 3 - 1, y + side / 3 - 1)) return true;
    return false;
  };
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      if (isEmpty(x, y)) continue;
      Vector2Int fromMiddle{x - width / 2, y - height / 2};
      full.original.push_back(fromMiddle);
      if (isOutline(x, y)) border.original.push_back(fromMiddle);
    }
}

// In a small brush, several pixels fall into the same place. One of them is enough.
void BrushTool::Resize() {
  for (auto* pixels : {&full, &border}) {
    auto& resized = pixels->resized;
    resized.clear();
    for (auto& pixel : pixels->original) resized.push_back({int(size * float(pixel.x)), int(size * float(pixel.y))});
    // `unique` only drops equal neighbours, so the pixels must be sorted. At size 0.5, the offsets
    // -1, 0 and 1 all become 0.
    std::ranges::sort(resized, {}, [](auto& at) { return std::pair(at.y, at.x); });
    resized.erase(std::unique(resized.begin(), resized.end()), resized.end());
  }
}

void BrushTool::FillPixels(Vector2Int position, bool outline) {
  for (auto& pixel : outline ? border.resized : full.resized) {
    Vector2Int at{position.x + pixel.x, position.y + pixel.y};
    // Pages give every pixel an alpha of 255, so the ink needs the same before they are compared.
    // Pixels that already have the colour stay out of the undo data.
    if (IsFree(at) && page.GetPixel(at) != (color | 255)) SetPixel(at);
  }
}

void EraserTool::Erase(Vector2Int at) {
  if (IsFree(at)) SetPixel(at);
}

void EraserTool::FillPixels(Vector2Int position, bool outline) {
  // Replaces the colour that `Begin` was given.
  color = DrawingPage::ClearColor;
  int width = int(size * float(extent.x)), height = int(size * float(extent.y));
  Vector2Int low{position.x - width / 2, position.y - height / 2};
  for (int y = 0; y < height; ++y) {
    bool isWhole = !outline || y == 0 || y == height - 1;
    // Rows between the first and the last only need their two ends: at width 5, x is 0 and then 4.
    // The minimum of 1 keeps the loop moving when the width is 1.
    for (int x = 0; x < width; x += isWhole ? 1 : std::max(width - 1, 1)) Erase({low.x + x, low.y + y});
  }
}

SprayTool::SprayTool(DrawingPage& page, int seed) : StrokeTool(page) {
  Engine::Random random{std::uint64_t(seed)};
  for (auto& point : randomPoints) point = random.InsideUnitCircle();
}

Vector2Int SprayTool::GetRandomPoint(int radius) {
  auto point = randomPoints[std::size_t(randomPointIndex)] * float(radius);
  // Moves on for every dot, even one that then lands beside the page. That way the index depends
  // only on the stroke and not on the page's content.
  randomPointIndex = (randomPointIndex + 1) % RandomPointSize;
  return {int(point.x), int(point.y)};
}

void SprayTool::FillPixels(Vector2Int position, bool) {
  constexpr float Radius = 16, DefaultFactor = 0.00736f, MinimumFactor = 0.0736f;
  // At size 1 the radius is 3 + 12 = 15 and the count 3 + 1 = 4, so a stamp tries 60 dots. Each
  // ring spreads its dots over its whole disc, which makes the spray denser towards the middle.
  int radius = int(Radius * 0.2f) + int(Radius * 0.8f * size);
  int count = int(Radius * Radius * 0.2f * MinimumFactor) + int(float(radius * radius) * 0.8f * DefaultFactor);
  for (int ring = 0; ring < radius; ++ring)
    for (int i = 0; i < count; ++i) {
      auto point = GetRandomPoint(ring);
      Vector2Int at{position.x + point.x, position.y + point.y};
      if (IsFree(at)) SetPixel(at);
    }
}

std::vector<Vector2Int> FindRegion(DrawingPage& page, Vector2Int start) {
  std::vector<Vector2Int> region, spreading{start};
  // `start` must lie on the page, as its colour is read without a check.
  Ink seed = page.GetPixel(start);
  auto belongs = [&](Vector2Int at) { return page.Contains(at) && !page.IsActed(at) && page.GetPixel(at) == seed; };
  // Fills row by row. For each run of matching pixels right above or below a row, one of them is enough to go on from.
  while (!spreading.empty()) {
    auto at = spreading.back();
    spreading.pop_back();
    // A run that was filled in the meantime may have taken this pixel already.
    if (!belongs(at)) continue;
    while (belongs({at.x - 1, at.y})) --at.x;
    bool isAbove = false, isBelow = false;
    for (; belongs(at); ++at.x) {
      page.SetActed(at);
      region.push_back(at);
      // Only the first pixel of a run is pushed. If the row above matches at x = 1, 2 and 4, it
      // pushes 1 and 4.
      for (auto [y, wasThere] : {std::pair(at.y + 1, &isAbove), std::pair(at.y - 1, &isBelow)}) {
        bool isThere = belongs({at.x, y});
        if (isThere && !*wasThere) spreading.push_back({at.x, y});
        *wasThere = isThere;
      }
    }
  }
  page.ClearActed();
  return region;
}

}  // namespace Game
