#pragma once
#include <array>
#include <vector>

#include "engine/maths.h"
#include "rules/drawing/drawing_page.h"

namespace Game {

// The points of a stroke as they are recorded and sent. A point that equals the size of the drawer's page lifts the
// pen.
class StrokePath {
 public:
  // Limits that no finger comes near, so that a few bytes from another player can't keep a phone busy.
  static constexpr std::size_t MaxPoints = 100'000;
  static constexpr float MaxLength = 1'000'000;

  explicit StrokePath(bool isJoined) : isJoined(isJoined) {}

  // False if the stroke gets too long.
  bool Add(Vector2Int point);
  const std::vector<Vector2Int>& Points() const { return points; }

 private:
  bool isJoined;
  std::vector<Vector2Int> points;
  float length = 0;
};

// Stamps its shape along a stroke. The same points give the same pixels on every phone.
class StrokeTool {
 public:
  explicit StrokeTool(DrawingPage& page) : page(page) {}
  virtual ~StrokeTool() = default;

  // `newPenUp` is the point that lifts the pen.
  void Begin(Ink newColor, float newSize, Vector2Int newPenUp);
  void Follow(Vector2Int point);
  // Returns the pixels that the stroke has changed.
  std::vector<PixelData> End();

  // Whether the points are joined by a line.
  virtual bool IsJoined() const { return true; }

 protected:
  // Called when a stroke begins and `size` is set.
  virtual void Resize() {}
  virtual void FillPixels(Vector2Int position, bool outline) = 0;
  void SetPixel(Vector2Int at);
  bool IsFree(Vector2Int at) const { return page.Contains(at) && !page.IsActed(at); }

  DrawingPage& page;
  Ink color = DrawingPage::ClearColor;
  float size = 1;

 private:
  Vector2Int last, penUp;
  bool isPenUp = true;
  std::vector<PixelData> undoDatas;
};

// Stamps the shape of a small picture: all of its pixels that have any red.
class BrushTool : public StrokeTool {
 public:
  BrushTool(DrawingPage& page, const Engine::Texture& shape);

 protected:
  void Resize() override;
  void FillPixels(Vector2Int position, bool outline) override;

 private:
  struct Pixels {
    std::vector<Vector2Int> original, resized;  // relative to the picture's middle
  };
  Pixels full, border;
};

// Stamps a rect in the colour of an empty page.
class EraserTool : public StrokeTool {
 public:
  EraserTool(DrawingPage& page, Vector2Int extent) : StrokeTool(page), extent(extent) {}

 protected:
  void FillPixels(Vector2Int position, bool outline) override;

 private:
  void Erase(Vector2Int at);

  Vector2Int extent;
};

// Stamps random dots. The seed and the index at the start of the stroke decide which ones.
class SprayTool : public StrokeTool {
 public:
  static constexpr int RandomPointSize = 1024;

  SprayTool(DrawingPage& page, int seed);

  bool IsJoined() const override { return false; }
  int RandomPointIndex() const { return randomPointIndex; }
  void SetupRandomPointIndex(int index) { randomPointIndex = index; }

 protected:
  void FillPixels(Vector2Int position, bool outline) override;

 private:
  Vector2Int GetRandomPoint(int radius);

  std::array<Engine::Vector2, RandomPointSize> randomPoints;
  int randomPointIndex = 0;
};

// All pixels that have the same colour as `start` and are connected to it.
std::vector<Vector2Int> FindRegion(DrawingPage& page, Vector2Int start);

}  // namespace Game
