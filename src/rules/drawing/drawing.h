#pragma once
#include <optional>
#include <vector>

#include "core/dequeuable_stack.h"
#include "rules/drawing/drawing_message.h"
#include "rules/drawing/stroke_tools.h"

namespace Game {

enum class DrawingTool { Brush, Painter, Eraser, Spray, ColorPicker };

// A picture that is being drawn. It turns what the finger does into messages. Another `Drawing` that simulates these
// shows exactly the same pixels, and can undo the same steps.
class Drawing {
 public:
  static constexpr int UndoStackMaximum = 10;
  static constexpr float SmallestSize = 0.1f, LargestSize = 1;
  static constexpr float LargestSizeOfOthers = 2;  // in other builds of the game
  static constexpr int SeedCount = 1024;

  // `brush` is a small picture of the brush's shape. Drawings with the same seed spray the same dots.
  Drawing(Vector2Int size, const Engine::Texture& brush, Vector2Int eraser, int randomSeed);
  // Uses the built-in round brush, and the usual sizes.
  explicit Drawing(int randomSeed, Vector2Int size = {128, 128});

  DrawingPage& Page() { return page; }
  const DrawingPage& Page() const { return page; }
  DrawingTool CurrentTool() const { return tool; }
  float Size() const { return size; }
  // These end a stroke that is being drawn, since a stroke keeps the tool, colour and size that it began with.
  void SetTool(DrawingTool value);
  void SelectColor(const Engine::Color& value);
  void SetSize(float value);

  // Points are in pixels of the page. Those beside it are moved to its edge.
  void OnPointerDown(Engine::Vector2 point);
  void OnPointerMove(Engine::Vector2 point);
  void OnPointerOut();
  void OnPointerUp();
  // For the colour picker.
  Engine::Color ColorAt(Engine::Vector2 point) const;
  bool IsPressed() const { return path.has_value() || isPainting; }

  bool HasUndo() const { return undoStack.Count() > 0; }
  bool HasRedo() const { return redoStack.Count() > 0; }
  bool TryUndoRedo(bool ifUndo);
  void DoReset();

  // The messages since the last call.
  std::vector<DrawingMessage> TakeMessages() { return std::exchange(messages, {}); }
  // Repeats what another player has drawn, as far as it lies on this page. Gives false for a message that can't be
  // repeated: the page stays as it is, but if the message was a step, it can be undone, as on the drawer's phone.
  bool Simulate(const DrawingMessage& message);

 private:
  // The pixels that a step has changed. On the undo stack they have their colours from before it, on the redo stack
  // those from after it.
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

  std::optional<StrokePath> path;  // the stroke that is being drawn
  bool isPainting = false;
  Vector2Int clickPosition;
  int randomIndexAtDragStart = 0;
  std::vector<DrawingMessage> messages;
  std::vector<std::uint8_t> received;  // the parts of a long stroke that have arrived so far
  Vector2Int drawersPage;              // the size of the other player's page, as far as their strokes have shown it
};

}  // namespace Game
