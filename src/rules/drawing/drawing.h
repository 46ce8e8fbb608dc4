#pragma once
#include <optional>
#include <vector>

#include "core/dequeuable_stack.h"
#include "rules/drawing/drawing_message.h"
#include "rules/drawing/stroke_tools.h"

namespace Game {

enum class DrawingTool { Brush, Painter, Eraser, Spray, ColorPicker };

// A picture in the making. What the drawer's finger does comes out as messages; a second one that simulates them shows
// the same picture, pixel by pixel, and can undo as far.
class Drawing {
 public:
  static constexpr int UndoStackMaximum = 10;
  static constexpr float SmallestSize = 0.1f, LargestSize = 1;
  static constexpr int SeedCount = 1024;

  // The brush is a small picture; the seed decides what the spray does.
  Drawing(Vector2Int size, const Engine::Texture& brush, Vector2Int eraser, int randomSeed);
  // The built-in round brush and the usual eraser.
  explicit Drawing(int randomSeed);

  DrawingPage& Page() { return page; }
  const DrawingPage& Page() const { return page; }
  DrawingTool CurrentTool() const { return tool; }
  float Size() const { return size; }
  // These end a stroke that is still held: it belongs to what was chosen when it began.
  void SetTool(DrawingTool value);
  void SelectColor(const Engine::Color& value);
  void SetSize(float value);

  // In pixels of the page, which the press has to meet. Later points may lie anywhere.
  void OnPointerDown(Engine::Vector2 point);
  void OnPointerMove(Engine::Vector2 point);
  void OnPointerOut();
  void OnPointerUp();
  // The colour of the page under a point of it.
  Engine::Color ColorAt(Engine::Vector2 point) const;
  bool IsPressed() const { return path.has_value() || isPainting; }

  bool HasUndo() const { return undoStack.Count() > 0; }
  bool HasRedo() const { return redoStack.Count() > 0; }
  bool TryUndoRedo(bool ifUndo);
  void DoReset();

  // What the drawer has done since the last call.
  std::vector<DrawingMessage> TakeMessages() { return std::exchange(messages, {}); }
  // Repeats what another drawer has done. False, and nothing changes, when nobody can have done it.
  bool Simulate(const DrawingMessage& message);

 private:
  // The pixels of a change, with the colours that the page had before it or after it.
  using Change = std::vector<PixelData>;

  StrokeTool* ToolOf(DrawingTool wanted);
  void Follow(Vector2Int point);
  void EndStroke();
  void DoPaint(Vector2Int start);
  void PushUndo(Change change);
  void Reset();
  bool UndoRedo(bool ifUndo);
  void Send(DrawingCommandType type, int randomIndex, std::vector<std::uint8_t> bytes = {0});
  void SendStroke(DrawingTool strokeTool, const std::vector<Vector2Int>& points, int randomIndex);

  bool SimulateStroke(DrawingTool strokeTool, const DrawingMessage& message);
  bool SimulateFill(const DrawingMessage& message);

  DrawingPage page;
  BrushTool brush;
  EraserTool eraser;
  SprayTool spray;
  Tavi::DequeuableStack<Change> undoStack, redoStack;
  DrawingTool tool = DrawingTool::Brush;
  Ink color = 0x000000FF;
  float size = LargestSize;

  std::optional<StrokePath> path;  // of the stroke that is held
  bool isPainting = false;
  Vector2Int clickPosition;
  int randomIndexAtDragStart = 0;
  std::vector<DrawingMessage> messages;
  std::vector<std::uint8_t> received;  // the parts of a long stroke
};

}  // namespace Game
