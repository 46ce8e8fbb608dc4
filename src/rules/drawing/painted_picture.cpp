/*
 * Reads a picture's strokes from JSON and replays each one on a drawing through the pointer calls
 * that a finger would cause.
 */
#include "rules/drawing/painted_picture.h"

#include <nlohmann/json.hpp>

#include "engine/json_fields.h"

namespace Game {

void PaintedPicture::Stroke::Draw(Drawing& drawing) const {
  if (undo) {
    drawing.TryUndoRedo(true);
    return;
  }
  // A stroke without points leaves the drawing's tool, colour and size as they were.
  if (points.empty()) return;
  drawing.SetTool(tool);
  drawing.SelectColor(color);
  drawing.SetSize(size);
  drawing.OnPointerDown(points.front());
  for (auto point : points) drawing.OnPointerMove(point);
  drawing.OnPointerUp();
}

// Text that isn't valid JSON makes `parse` throw.
PaintedPicture PaintedPicture::Parse(std::string_view json) {
  PaintedPicture picture;
  Engine::ReadJson(nlohmann::json::parse(json), Engine::FieldsOf(picture));
  return picture;
}

}  // namespace Game
