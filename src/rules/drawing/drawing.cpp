/*
 * Keeps a page of pixels that is changed in two ways: by the pointer of the player who draws, and
 * by messages that repeat another player's drawing. A pointer's points go to a StrokeTool and into
 * path; when the stroke ends, it is packed into messages and its changed pixels go onto undoStack.
 * Simulate takes such messages and runs the same tools, fill, reset and undo. Both sides must
 * count the same undo steps, since an undo message doesn't say which step it means and simply
 * takes the latest.
 */
#include "rules/drawing/drawing.h"

#include <algorithm>
#include <cmath>

#include "core/data_compress_helper.h"
#include "core/value_ex.h"
#include "engine/log.h"
#include "engine/render/texture.h"

namespace Game {

using Tavi::DataCompressHelper;
using enum DrawingCommandType;

namespace {

// The default brush, a white disc made at the first call and kept until the program ends.
const Engine::Texture& RoundBrush() {
  static const auto brush = [] {
    constexpr int Width = 16;
    auto made = std::make_unique<Engine::Texture>(Width, Width, Engine::PixelFormat::RGB);
    for (int y = 0; y < Width; ++y)
      for (int x = 0; x < Width; ++x) {
        // Twice the distance from the centre, which lies between pixels 7 and 8, so that whole
        // numbers suffice. The corner gives 225 + 225 = 450, more than 256, and stays out; pixel
        // (0, 7) gives 225 + 1 = 226 and is in.
        int right = 2 * x + 1 - Width, up = 2 * y + 1 - Width;
        if (right * right + up * up <= Width * Width) made->SetPixel(x, y, Engine::Color::White());
      }
    return made;
  }();
  return *brush;
}

DrawingCommandType OneOf(DrawingTool tool) {
  return tool == DrawingTool::Brush ? BrushOne : tool == DrawingTool::Eraser ? EraserOne : SprayOne;
}

// A stroke's types follow one another: the whole stroke, its first part, a part in the middle, its last part.
DrawingCommandType After(DrawingCommandType one, int step) { return DrawingCommandType(int(one) + step); }

// The nearest pixel of the page. The page's size itself isn't one: in a stroke, it means that the pen is lifted.
Vector2Int Translate(Engine::Vector2 point, Vector2Int size) {
  // The limit is applied before the conversion to int, so a huge float can't overflow. With a
  // width of 100, 250.7 becomes 99 and -3 becomes 0; NaN isn't above 0 and gives 0 too.
  auto inside = [](float at, int end) { return at > 0 ? int(std::min(at, float(end - 1))) : 0; };
  return {inside(point.x, size.x), inside(point.y, size.y)};
}

}  // namespace

Drawing::Drawing(Vector2Int size, const Engine::Texture& brushShape, Vector2Int eraserSize, int randomSeed)
    : page(size), brush(page, brushShape), eraser(page, eraserSize), spray(page, randomSeed), drawersPage(size) {}

Drawing::Drawing(int randomSeed, Vector2Int size) : Drawing(size, RoundBrush(), {16, 16}, randomSeed) {}

void Drawing::SetTool(DrawingTool value) {
  if (tool == value) return;
  // The open stroke must end before the tool changes, because EndStroke asks tool which StrokeTool
  // to finish and which message type to send. Colour and size wait for the same reason: Send puts
  // the current ones into the message.
  OnPointerUp();
  tool = value;
}

// Rounds the colour as messages do, so that the drawer sees the same as everybody who watches.
void Drawing::SelectColor(const Engine::Color& value) {
  OnPointerUp();
  color = Tavi::ValueEx::ToUnsignedInt(value);
}

void Drawing::SetSize(float value) {
  if (size == value) return;
  OnPointerUp();
  size = std::clamp(value, SmallestSize, LargestSize);
}

StrokeTool* Drawing::ToolOf(DrawingTool wanted) {
  switch (wanted) {
    case DrawingTool::Brush:
      return &brush;
    case DrawingTool::Eraser:
      return &eraser;
    case DrawingTool::Spray:
      return &spray;
    default:
      return nullptr;
  }
}

// ---------- drawing ----------

void Drawing::OnPointerDown(Engine::Vector2 point) {
  // A second press during a stroke or a fill is ignored.
  if (IsPressed()) return;
  clickPosition = Translate(point, page.Size());
  isPainting = tool == DrawingTool::Painter;
  // The painter has no StrokeTool. It only notes the position here and fills when the pointer goes
  // up, wherever the pointer has moved by then.
  auto* strokeTool = ToolOf(tool);
  if (!strokeTool) return;
  // Read before the first point is sprayed, since watchers must start from the same random point
  // to get the same dots.
  randomIndexAtDragStart = spray.RandomPointIndex();
  path.emplace(strokeTool->IsJoined());
  strokeTool->Begin(color, size, page.Size());
  Follow(clickPosition);
}

Engine::Color Drawing::ColorAt(Engine::Vector2 point) const {
  return Tavi::ValueEx::FromUnsignedInt(page.GetPixel(Translate(point, page.Size())));
}

void Drawing::OnPointerMove(Engine::Vector2 point) {
  clickPosition = Translate(point, page.Size());
  if (path) Follow(clickPosition);
}

void Drawing::OnPointerOut() {
  // Adds the page's size as a point, which lifts the pen, so that a joined stroke isn't drawn
  // across the page to where the pointer comes back. Spray has no lines to break.
  if (path && ToolOf(tool)->IsJoined()) Follow(page.Size());
}

void Drawing::Follow(Vector2Int point) {
  auto& strokeTool = *ToolOf(tool);
  auto& points = path->Points();
  // A finger that rests adds nothing to a joined stroke.
  if (strokeTool.IsJoined() && points.size() >= 2 && points.back() == point) return;
  // A full path ends the stroke at once. The refused point is neither drawn nor sent, so the page
  // agrees with the message, and further moves do nothing until the next press.
  if (!path->Add(point)) return EndStroke();
  strokeTool.Follow(point);
  page.Apply();
}

void Drawing::OnPointerUp() {
  // Does nothing if nothing is pressed, so the setters, undo and reset can call it at any time.
  if (std::exchange(isPainting, false)) {
    Send(Painter, -1, DataCompressHelper::CompressFromList({{clickPosition}}));
    DoPaint(clickPosition);
  }
  if (path) EndStroke();
}

void Drawing::EndStroke() {
  // The points are sent before the path is dropped, as they live in it.
  SendStroke(tool, path->Points(), tool == DrawingTool::Spray ? randomIndexAtDragStart : -1);
  path.reset();
  PushUndo(ToolOf(tool)->End());
}

void Drawing::SendStroke(DrawingTool strokeTool, const std::vector<Vector2Int>& points, int randomIndex) {
  auto bytes = DataCompressHelper::CompressFromList(points);
  auto type = OneOf(strokeTool);
  if (bytes.size() <= DrawingMessage::MaxBytes) return Send(type, randomIndex, std::move(bytes));
  for (std::size_t from = 0; from < bytes.size(); from += DrawingMessage::MaxBytes) {
    auto end = std::min(from + DrawingMessage::MaxBytes, bytes.size());
    // Bytes that are too long for one message are at least two parts, so a start always has an
    // end. For two and a half times MaxBytes the steps are 1, 2 and 3.
    auto part = After(type, from == 0 ? 1 : end < bytes.size() ? 2 : 3);
    Send(part, randomIndex, {bytes.begin() + std::ptrdiff_t(from), bytes.begin() + std::ptrdiff_t(end)});
  }
}

void Drawing::Send(DrawingCommandType type, int randomIndex, std::vector<std::uint8_t> bytes) {
  messages.push_back({type, color, size, randomIndex, std::move(bytes)});
}

bool Drawing::TryUndoRedo(bool ifUndo) {
  // Ends an open stroke first, so that this stroke is what gets undone. Nothing is sent if there
  // was nothing to undo.
  OnPointerUp();
  if (!UndoRedo(ifUndo)) return false;
  Send(ifUndo ? Undo : Redo, 0);
  return true;
}

void Drawing::DoReset() {
  OnPointerUp();
  Reset();
  // The full name is needed because plain Reset means the method here.
  Send(DrawingCommandType::Reset, 0);
}

// ---------- changes of the page, by the drawer and by messages ----------

void Drawing::PushUndo(Change change) {
  undoStack.Push(std::move(change));
  undoStack.CutoutOld(undoStack.Count() - UndoStackMaximum);
  // Undone changes hold pixels of a page that no longer exists once something new is drawn, so
  // they can't be redone.
  redoStack.Clear();
}

void Drawing::DoPaint(Vector2Int start) {
  Change change;
  // Read before the loop paints over it. This one ink is stored for all pixels of the region, so
  // FindRegion must return only pixels that have it.
  Ink before = page.GetPixel(start);
  auto region = FindRegion(page, start);
  change.reserve(region.size());
  for (auto at : region) {
    change.push_back({at, before});
    page.SetPixel(at, color);
  }
  page.Apply();
  PushUndo(std::move(change));
}

void Drawing::Reset() {
  Change change;
  auto extent = page.Size();
  // Stores the whole page, pixel by pixel, so that a reset can be undone like a stroke.
  for (Vector2Int at; at.y < extent.y; ++at.y)
    for (at.x = 0; at.x < extent.x; ++at.x) change.push_back({at, page.GetPixel(at)});
  page.ClearTexture();
  PushUndo(std::move(change));
}

bool Drawing::UndoRedo(bool ifUndo) {
  // Moves the change between the stacks directly, as PushUndo would clear redoStack.
  auto &from = ifUndo ? undoStack : redoStack, &to = ifUndo ? redoStack : undoStack;
  if (!from.Count()) return false;
  auto change = from.Pop();
  for (auto& [at, stored] : change) {
    Ink now = page.GetPixel(at);
    // Swaps the stored ink with the page's, so the same change then works in the other direction:
    // if red was painted over white, undo puts white back and leaves red stored for redo. Each
    // pixel may stand in a change only once, or the second entry would swap with what the first
    // has just restored.
    page.SetPixel(at, std::exchange(stored, now));
  }
  page.Apply();
  to.Push(std::move(change));
  return true;
}

// ---------- repeating another player's drawing ----------

static bool IsStep(DrawingCommandType type) {
  constexpr DrawingCommandType steps[] = {BrushOne, BrushEnd, Painter, EraserOne, EraserEnd, SprayOne, SprayEnd};
  return std::ranges::count(steps, type) > 0;
}

bool Drawing::Simulate(const DrawingMessage& message) try {
  auto type = message.Type;
  bool isStroke = type >= BrushOne && type <= SprayEnd && type != Painter;
  // Written as a negated range so that NaN is refused too.
  if (isStroke && !(message.Radius >= 0 && message.Radius <= LargestSizeOfOthers))
    throw std::invalid_argument("its size can't be");
  if (isStroke || type == Painter) {
    color = message.Color;
    size = message.Radius;
  }
  if (type == Painter) return SimulateFill(message);
  if (type == Undo || type == Redo) return UndoRedo(type == Undo);
  if (type == DrawingCommandType::Reset) return Reset(), true;
  if (!isStroke) throw std::invalid_argument("Unhandled command type");
  return SimulateStroke(type <= BrushEnd    ? DrawingTool::Brush
                        : type <= EraserEnd ? DrawingTool::Eraser
                                            : DrawingTool::Spray,
                        message);
} catch (const std::exception& error) {
  received.clear();
  Engine::Log::Warning(std::string("a drawing's message is skipped: ") + error.what());
  // The drawer has a step for this message, so an empty one is pushed here. Without it, the next
  // undo would take back the step before.
  if (IsStep(message.Type)) PushUndo({});
  return false;
}

bool Drawing::SimulateFill(const DrawingMessage& message) {
  auto points = DataCompressHelper::DecompressToList(message.PosList);
  // The drawer's page may be larger than this one, so the point can lie outside.
  if (points.empty() || !page.Contains(points[0])) throw std::invalid_argument("it fills nothing");
  DoPaint(points[0]);
  return true;
}

bool Drawing::SimulateStroke(DrawingTool strokeTool, const DrawingMessage& message) {
  int part = int(message.Type) - int(OneOf(strokeTool));  // 0 is a whole stroke, 1 its start, 3 its end
  if (part < 2) received.clear();
  received.insert(received.end(), message.PosList.begin(), message.PosList.end());
  // Checked before the early return, so parts that arrive without an end can't pile up without
  // limit.
  if (received.size() > StrokePath::MaxPoints * 5) throw std::length_error("its stroke never ends");
  if (part == 1 || part == 2) return true;

  auto& with = *ToolOf(strokeTool);
  StrokePath whole(with.IsJoined());
  // A single byte stands for a stroke without points. It can still be undone, as on the drawer's phone.
  auto bytes = std::exchange(received, {});
  auto points = bytes.size() > 1 ? DataCompressHelper::DecompressToList(bytes) : std::vector<Vector2Int>();
  for (auto point : points)
    if (!whole.Add(point)) throw std::length_error("its stroke is too long");
  if (strokeTool == DrawingTool::Spray) {
    if (message.RandomIndex < 0 || message.RandomIndex >= SprayTool::RandomPointSize)
      throw std::invalid_argument("the spray begins nowhere");
    spray.SetupRandomPointIndex(message.RandomIndex);
  }
  // The size of the drawer's page lifts the pen. That page may be larger than this one, and nobody tells its size, but
  // no other point lies as far to the right and up.
  for (auto point : points) drawersPage = {std::max(drawersPage.x, point.x), std::max(drawersPage.y, point.y)};
  with.Begin(color, size, drawersPage);
  for (auto point : whole.Points()) with.Follow(point);
  PushUndo(with.End());
  return true;
}

}  // namespace Game
