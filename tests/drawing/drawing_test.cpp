/*
 * Checks that a drawing made on one device appears pixel for pixel on another that receives only
 * its messages. Pointer events go into a Drawing, TakeMessages() hands out the resulting commands,
 * and Simulate() replays them on a second Drawing made with the same number. Random scribbles test
 * this broadly, and smaller tests fix the tools' shapes, the undo history, the message format and
 * the refusal of malformed messages. A final test replays the stored pictures.
 */
#include "rules/drawing/drawing.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <set>

#include "core/data_compress_helper.h"
#include "engine/files.h"
#include "engine/random.h"
#include "engine/render/texture.h"
#include "engine/sha256.h"
#include "net/schema/drawing.h"
#include "rules/drawing/painted_picture.h"
#include "support/test_app.h"

using Engine::Color;
using Engine::Random;
using Engine::Vector2;
using Game::Drawing;
using Game::DrawingCommandType;
using Game::DrawingMessage;
using Game::DrawingTool;
using Game::Vector2Int;

namespace {

// The span points into the drawing's own texture and changes with it, so tests that need the
// earlier state copy it into a vector.
std::span<const std::uint8_t> Pixels(Drawing& drawing) { return drawing.Page().Texture()->Bytes(); }
bool LookAlike(Drawing& a, Drawing& b) { return std::ranges::equal(Pixels(a), Pixels(b)); }

// Writes and reads the message as a FlatBuffer, so a field that is lost on the way shows up as a
// different picture.
DrawingMessage ThroughTheNetwork(const DrawingMessage& message) {
  flatbuffers::FlatBufferBuilder builder;
  builder.Finish(message.Write(builder));
  return DrawingMessage::Read(*flatbuffers::GetRoot<Packet::PictureDrawingInfo>(builder.GetBufferPointer()));
}

// Draws at random, as a child with a phone does.
class Scribbler {
 public:
  Scribbler(Drawing& drawing, int seed) : drawing(drawing), random(std::uint64_t(seed)) {}

  // Undo, redo and reset take a few of the values; the others fall through to a stroke with a new
  // tool, colour and size.
  void DoSomething() {
    int choice = random.Range(0, 20);
    if (choice < 3) return void(drawing.TryUndoRedo(true));
    if (choice == 3) return void(drawing.TryUndoRedo(false));
    if (choice == 4 && random.Range(0, 10) == 0) return drawing.DoReset();
    drawing.SetTool(DrawingTool(random.Range(0, 4)));
    // Values in braces are evaluated from left to right. As arguments in parentheses their order
    // would be up to the compiler, and the same seed could give another picture, which the fixed
    // hash below would notice.
    drawing.SelectColor({random.Value(), random.Value(), random.Value()});
    drawing.SetSize(random.Range(0.1f, 1.0f));
    Stroke();
  }

 private:
  void Stroke() {
    auto [width, height] = drawing.Page().Size();
    Vector2 at{random.Range(0.f, float(width)), random.Range(0.f, float(height))};
    float pace = random.Range(0.2f, 30.f);
    drawing.OnPointerDown(at);
    for (int moves = random.Range(0, 40); moves > 0; --moves) {
      at += Vector2{random.Range(-pace, pace), random.Range(-pace, pace)};
      bool isOn = at.x >= 0 && at.y >= 0 && at.x < float(width) && at.y < float(height);
      // The hand may wander off the page and come back within one stroke, so the stroke has gaps
      // that the watcher has to reproduce.
      isOn ? drawing.OnPointerMove(at) : drawing.OnPointerOut();
      // A second finger taps another tool.
      if (random.Range(0, 200) == 0) drawing.SetTool(DrawingTool(random.Range(0, 5)));
    }
    drawing.OnPointerUp();
  }

  Drawing& drawing;
  Random random;
};

// The picture measures 100 by 60 rather than 128 by 128, so FillData() has to fit it to the page,
// and both sides must do it alike.
std::vector<std::uint8_t> OldPicture() {
  Engine::Texture picture(100, 60, Engine::PixelFormat::RGB);
  for (int x = 0; x < 100; ++x)
    for (int y = 0; y < 60; ++y) picture.SetPixel(x, y, {float(x) / 100, float(y) / 60, 0.5f});
  return picture.EncodePng();
}

struct DrawingTest : testing::Test {
  void Draw(std::initializer_list<Vector2> points) {
    drawing.OnPointerDown(*points.begin());
    for (auto point : std::span(points).subspan(1)) drawing.OnPointerMove(point);
    drawing.OnPointerUp();
  }
  int CountOf(Game::Ink color) {
    int count = 0;
    // Walks over the page row by row: the remainder gives the column and the quotient the row, so
    // i = 130 is column 2 of row 1.
    for (int i = 0; i < 128 * 128; ++i) count += drawing.Page().GetPixel({i % 128, i / 128}) == color;
    return count;
  }

  TestApp app;
  Drawing drawing{7};
  // Red is in the highest byte and the opacity in the lowest, so this is opaque black.
  static constexpr Game::Ink Black = 0x000000FF;
};

}  // namespace

TEST_F(DrawingTest, WatchersSeeTheSamePictureToThePixel) {
  auto old = OldPicture();
  int strokes = 0;
  for (int session = 0; session < 60; ++session) {
    Drawing drawer(session), watcher(session);
    // Both pages need the same starting picture, because it isn't part of the messages.
    for (auto* each : {&drawer, &watcher})
      if (session % 3 == 0) each->Page().FillData(old);
    Scribbler scribbler(drawer, session);
    for (int i = 0; i < 100; ++i) {
      scribbler.DoSomething();
      for (auto& message : drawer.TakeMessages()) {
        ASSERT_TRUE(watcher.Simulate(ThroughTheNetwork(message)));
        ++strokes;
      }
      // Compared after each step rather than at the end, so a failure names the step where the
      // pictures part.
      ASSERT_TRUE(LookAlike(drawer, watcher)) << "session " << session << ", step " << i;
    }
    // Replaying must not queue messages of its own, or two devices would send each other the same
    // strokes again and again.
    EXPECT_TRUE(watcher.TakeMessages().empty());
  }
  // Makes sure that the loops really sent something: without messages the comparisons could pass
  // on blank pages.
  EXPECT_GT(strokes, 5000);
}

// Somebody else's build of the game has a larger page, and wider brushes.
TEST_F(DrawingTest, WatchersSeeTheirPartOfALargerPage) {
  int strokes = 0;
  for (int session = 0; session < 40; ++session) {
    // The hand only supplies messages. They are altered below, so its own page is not compared;
    // the large drawer and the small watcher get the same altered ones.
    Drawing hand(session, {200, 260}), drawer(session, {200, 260}), watcher(session);
    Scribbler scribbler(hand, session);
    for (int i = 0; i < 100; ++i) {
      scribbler.DoSomething();
      for (auto& message : hand.TakeMessages()) {
        // A filling can reach the smaller page by a way that lies beside it.
        if (message.Type == DrawingCommandType::Painter) continue;
        // Doubles the radius beyond what the scribbler chooses, and makes it 0 in every tenth
        // step, to reach both ends of the brush sizes.
        message.Radius = i % 10 ? message.Radius * 2 : 0;
        // Both must also agree on refusing a message, otherwise their undo histories would drift
        // apart.
        ASSERT_EQ(drawer.Simulate(message), watcher.Simulate(message));
        ++strokes;
      }
      for (Vector2Int at; at.y < 128; ++at.y)
        for (at.x = 0; at.x < 128; ++at.x)
          ASSERT_EQ(watcher.Page().GetPixel(at), drawer.Page().GetPixel(at))
              << "session " << session << ", step " << i << ", at " << at.x << ", " << at.y;
    }
  }
  EXPECT_GT(strokes, 2500);
}

// The hash holds for this seed, this drawing number and the scribbler's exact order of random
// draws. A change to any of them, or to a tool's shape, gives another value.
TEST_F(DrawingTest, EveryProcessorDrawsTheSame) {
  Scribbler scribbler(drawing, 42);
  for (int i = 0; i < 300; ++i) scribbler.DoSomething();
  auto pixels = Pixels(drawing);
  EXPECT_EQ(Engine::Sha256({reinterpret_cast<const char*>(pixels.data()), pixels.size()}),
            "1699f6848ecbccf107d21be39bf8a8c775f3edb84353bc4c749bc1f36f8388dc");
}

TEST_F(DrawingTest, ToolsLeaveTheirShapes) {
  Draw({{64, 64}});
  EXPECT_EQ(CountOf(Black), 208) << "a round of sixteen pixels";
  drawing.DoReset();
  Draw({{20, 64}, {100, 64}});
  EXPECT_EQ(drawing.Page().GetPixel({60, 64}), Black) << "joined";
  drawing.DoReset();
  drawing.OnPointerDown({20, 64});
  // Leaving the page breaks the line: the stroke leaves two separate dots of 208 pixels, and the
  // middle stays clear.
  drawing.OnPointerOut();
  drawing.OnPointerMove({100, 64});
  drawing.OnPointerUp();
  EXPECT_EQ(drawing.Page().GetPixel({60, 64}), Game::DrawingPage::ClearColor) << "it was off the page";
  EXPECT_EQ(CountOf(Black), 2 * 208);
  drawing.SetTool(DrawingTool::Eraser);
  Draw({{100, 64}});
  EXPECT_EQ(CountOf(Black), 208);
  drawing.DoReset();
  drawing.SetTool(DrawingTool::Spray);
  Draw({{64, 64}});
  // One touch of the spray scatters 60 points. Some may fall on the same pixel, so 60 is the upper
  // limit and not the exact count.
  EXPECT_GT(CountOf(Black), 30);
  EXPECT_LE(CountOf(Black), 60);
  drawing.DoReset();
  drawing.SetTool(DrawingTool::Painter);
  // On a blank page nothing stops the filling, so it reaches all 16384 pixels.
  Draw({{3, 3}});
  EXPECT_EQ(CountOf(Black), 128 * 128);
}

TEST_F(DrawingTest, TenChangesCanBeUndone) {
  // The dots are 10 pixels apart and about 16 wide, so they overlap. Eleven strokes are one more
  // than the history holds: ten can be taken back, and the first stays with its 208 pixels.
  for (int i = 0; i < 11; ++i) Draw({{10.f * float(i) + 9, 64}});
  for (int i = 0; i < 10; ++i) EXPECT_TRUE(drawing.TryUndoRedo(true));
  EXPECT_FALSE(drawing.TryUndoRedo(true));
  EXPECT_EQ(CountOf(Black), 208);
  EXPECT_TRUE(drawing.TryUndoRedo(false));
  EXPECT_GT(CountOf(Black), 208);
  // A new stroke after an undo discards what could have been redone.
  Draw({{64, 20}});
  EXPECT_FALSE(drawing.HasRedo());
  drawing.DoReset();
  EXPECT_EQ(CountOf(Black), 0);
  // A reset is a step like any other, so undoing it brings the strokes back.
  drawing.TryUndoRedo(true);
  EXPECT_GT(CountOf(Black), 208);
}

TEST_F(DrawingTest, MessagesContainTheStroke) {
  drawing.SelectColor({1, 0.5f, 0});
  drawing.SetSize(0.5f);
  drawing.OnPointerDown({3.9f, 5});
  drawing.OnPointerMove({120, 5});
  // Only the first of the three goes into the message; repeated ones add nothing.
  for (int i = 0; i < 3; ++i) drawing.OnPointerOut();
  drawing.OnPointerUp();
  drawing.TryUndoRedo(true);
  auto messages = drawing.TakeMessages();
  ASSERT_EQ(messages.size(), 2u);
  EXPECT_EQ(messages[0].Type, DrawingCommandType::BrushOne);
  // Half of 255 is 127.5, which is cut to 127, or 7F; rounding up would give 80.
  EXPECT_EQ(messages[0].Color, 0xFF7F00FFu);
  EXPECT_EQ(messages[0].Radius, 0.5f);
  EXPECT_EQ(messages[0].RandomIndex, -1);
  // Each coordinate takes two bytes, the higher first, and fractions are cut off, so 3.9 becomes
  // 3. The pair 128, 128 lies just off the page and marks where the pointer left it.
  EXPECT_EQ(Tavi::DataCompressHelper::Decompress(messages[0].PosList),
            (std::vector<std::uint8_t>{0, 3, 0, 5, 0, 120, 0, 5, 0, 128, 0, 128}));
  EXPECT_EQ(messages[1].Type, DrawingCommandType::Undo);
  EXPECT_EQ(messages[1].PosList, std::vector<std::uint8_t>{0});
}

TEST_F(DrawingTest, LongStrokesAreSentInParts) {
  drawing.SetTool(DrawingTool::Spray);
  Draw({{64, 64}});  // so that the next stroke doesn't begin with the first random point
  drawing.TakeMessages();
  Random random(1);
  drawing.OnPointerDown({64, 64});
  for (int i = 0; i < 30'000; ++i) drawing.OnPointerMove({random.Range(0.f, 128.f), random.Range(0.f, 128.f)});
  drawing.OnPointerUp();
  auto messages = drawing.TakeMessages();
  ASSERT_GE(messages.size(), 3u);
  EXPECT_EQ(messages.front().Type, DrawingCommandType::SprayStart);
  EXPECT_EQ(messages.back().Type, DrawingCommandType::SprayEnd);
  // The first dab used 60 random points, so this stroke starts at 60. Each part carries the index
  // of the stroke's start, not of its own.
  for (auto& message : messages) EXPECT_EQ(message.RandomIndex, 60);
  for (auto& message : std::span(messages).subspan(1, messages.size() - 2)) {
    EXPECT_EQ(message.Type, DrawingCommandType::SprayContinue);
    EXPECT_EQ(message.PosList.size(), DrawingMessage::MaxBytes);
  }
  Drawing watcher(7);
  for (auto& message : messages) EXPECT_TRUE(watcher.Simulate(message));
  // The watcher never received the first dab, so one undo clears its page while the drawing needs
  // two. This also shows that a stroke sent in several parts is undone as one.
  watcher.TryUndoRedo(true);
  drawing.TryUndoRedo(true);
  drawing.TryUndoRedo(true);
  EXPECT_TRUE(LookAlike(drawing, watcher));
}

TEST_F(DrawingTest, AStrokeEndsBeforeItIsTooLongToWatch) {
  drawing.OnPointerDown({0, 0});
  for (int i = 0; i < 20'000; ++i) drawing.OnPointerMove({i % 2 ? 0.f : 127.f, 64});
  // The pointer was never lifted: the drawing ended the stroke by itself. The same zigzag as a
  // single message is refused in the next test, so the sender has to stop before that limit.
  EXPECT_FALSE(drawing.IsPressed());
  Drawing watcher(7);
  for (auto& message : drawing.TakeMessages()) EXPECT_TRUE(watcher.Simulate(message));
  EXPECT_TRUE(LookAlike(drawing, watcher));
}

TEST_F(DrawingTest, ImpossibleMessagesAreSkipped) {
  Draw({{64, 64}});
  std::vector before(Pixels(drawing).begin(), Pixels(drawing).end());
  auto pack = [](std::vector<Vector2Int> points) { return Tavi::DataCompressHelper::CompressFromList(points); };
  using enum DrawingCommandType;
  // Not-a-number fails every ordered comparison, so a check that only looks for a radius that is
  // too large would let it through.
  const float nan = std::nanf("");
  std::vector<Vector2Int> endless;
  for (int i = 0; i < 20'000; ++i) endless.push_back({i % 2 * 127, 64});
  for (auto& message : std::vector<DrawingMessage>{
           {BrushOne, 0, nan, -1, pack({{5, 5}})},
           {BrushOne, 0, 1e9f, -1, pack({{5, 5}})},
           {BrushOne, 0, 1, -1, pack(endless)},
           {SprayOne, 0, 1, 1024, pack({{5, 5}})},
           {SprayOne, 0, 1, -1, pack({{5, 5}})},
           {SprayOne, 0, 1, 0, pack(std::vector<Vector2Int>(100'001, {5, 5}))},
           {Painter, 0, 1, -1, pack({})},
           {Painter, 0, 1, -1, pack({{128, 128}})},
           {BrushEnd, 0, 1, -1, {1, 2, 3}},
           {None, 0, 1, -1, {0}},
           {DrawingCommandType(17), 0, 1, -1, {0}},
           {DrawingCommandType(-3), 0, 1, -1, {0}},
       }) {
    EXPECT_FALSE(drawing.Simulate(message)) << int(message.Type);
    bool isStep = message.Type > None && message.Type < Undo;
    // A refused stroke still makes an undo step. Its sender has one too and may undo it, and
    // without the step here that undo would take away the stroke before it. Unknown commands make
    // none.
    EXPECT_TRUE(!isStep || drawing.Simulate({.Type = Undo})) << int(message.Type);
    EXPECT_TRUE(std::ranges::equal(Pixels(drawing), before)) << int(message.Type);
  }
}

TEST_F(DrawingTest, AStrokeWithoutPointsCanBeUndoneToo) {
  Draw({{64, 64}});
  // The message has no points and draws nothing, but it is accepted and counts as a step, so the
  // undo after it leaves the first dot alone.
  EXPECT_TRUE(drawing.Simulate({.Type = DrawingCommandType::BrushOne}));
  EXPECT_TRUE(drawing.Simulate({.Type = DrawingCommandType::Undo}));
  EXPECT_EQ(CountOf(Black), 208) << "the one before stays";
}

TEST_F(DrawingTest, ThePaintersPicturesUseAllTools) {
  int count = 0;
  // The path is relative, so the test has to run from the folder that contains content.
  for (auto& file : std::filesystem::directory_iterator("content/remote/LifeStyle/Drawing/Pictures")) {
    auto picture = Game::PaintedPicture::Parse(Engine::ReadFile(file).value());
    std::set<DrawingTool> tools;
    std::set<Game::Ink> colors;
    Drawing painted(1);
    for (auto& stroke : picture.strokes) {
      auto before = std::vector(Pixels(painted).begin(), Pixels(painted).end());
      stroke.Draw(painted);
      EXPECT_FALSE(std::ranges::equal(Pixels(painted), before)) << file << " has a stroke that leaves no trace";
      // An undo among the strokes uses no tool, so it doesn't count towards the four.
      if (!stroke.undo) tools.insert(stroke.tool);
    }
    for (int i = 0; i < 128 * 128; ++i) colors.insert(painted.Page().GetPixel({i % 128, i / 128}));
    EXPECT_EQ(tools.size(), 4u) << file;
    EXPECT_GE(colors.size(), 8u) << file;
    EXPECT_TRUE(std::ranges::any_of(picture.strokes, &Game::PaintedPicture::Stroke::undo)) << file;
    ++count;
  }
  // Catches a folder that is empty or lacks a picture, where the loop alone would pass. Adding a
  // picture means raising this number.
  EXPECT_EQ(count, 3);
}
