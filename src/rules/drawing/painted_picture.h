#pragma once
#include <memory>
#include <string_view>
#include <vector>

#include "engine/fields.h"
#include "rules/drawing/drawing.h"

namespace Game {

// The strokes of a finished picture, in the order in which they were painted.
struct PaintedPicture : Engine::Record {
  struct Stroke : Engine::Record {
    FIELDS(Engine::Record, tool, color, size, points, undo)
    DrawingTool tool = DrawingTool::Brush;
    Engine::Color color;
    float size = 0.3f;
    std::vector<Engine::Vector2> points;  // in pixels of the page
    bool undo = false;                    // takes the previous stroke back instead of painting

    void Draw(Drawing& drawing) const;
  };

  FIELDS(Engine::Record, strokes)
  std::vector<Stroke> strokes;

  static PaintedPicture Parse(std::string_view json);
};

}  // namespace Game
