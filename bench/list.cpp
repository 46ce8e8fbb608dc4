// Scrolling must cost the same however long a list is, and its icons must be drawn by a few draw calls.
#include <benchmark/benchmark.h>

#include <ctime>

#include "engine/canvas/canvas.h"
#include "engine/register.h"
#include "engine/render/draw_counts.h"
#include "engine/render/frame.h"
#include "engine/render/renderer.h"
#include "engine/render/window.h"
#include "engine/scene_object.h"
#include "engine/screen.h"
#include "game/shop/tower/ui_zund_tower_kiosk.h"
#include "game/world/world_manager.h"
#include "support/game.h"
#include "ui/list/list_builder.h"
#include "ui/list/recycled_scroll_view.h"
#include "ui/list/scroll_rect_custom.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

using namespace Tavi;

namespace {

// The value doubles as the identifier, so it must be unique within a list.
struct Number : RecycledScrollViewElement {
  explicit Number(int value) : value(value) {}
  ElementId GetIdentifier() const override { return std::int64_t(value); }
  int value;
};

class Numbers : public SimpleRecycledScrollViewAdapter<Number> {
 public:
  int count = 0;

 private:
  // A refresh gets the whole list at once, and any other request gets no elements. onDone is
  // called before this returns, so no frame has to wait for data.
  void Request(bool refresh, Done onDone) override {
    std::vector<std::shared_ptr<Number>> all;
    for (int i = 0; refresh && i < count; ++i) all.push_back(std::make_shared<Number>(i));
    onDone(all, true);
  }
};

class NumberRow : public RecycledScrollViewElementUI {
 public:
  FIELDS(RecycledScrollViewElementUI)

 private:
  // Left empty so that the time is that of the list, not of filling its rows.
  void Set(const ElementPtr&) override {}
};

void ScrollingFrame(benchmark::State& state) {
  TestApp game;
  Engine::RegisterEngine();
  auto& canvas = Engine::SceneObject::Create("canvas");
  canvas.Add<Engine::Canvas>();
  auto& object = Engine::SceneObject::Create("list", &canvas);
  object.Add<Engine::RectTransform>().SetSizeDelta({400, 600});
  int count = int(state.range(0));
  // The count must be set before Refresh() below, since Request reads it to make the elements.
  object.Add<Numbers>().count = count;
  auto& view = BuildList(object, Engine::ClassOf<NumberRow>(), {.rowSize = {0, 50}, .preloadingCount = count});
  game.Frame();
  view.Refresh();
  game.Frames(3);
  float at = 0;
  for (auto _ : state) {
    // Moves by 7 a frame up to 3003, then jumps back to 0. A hundred rows of 50 are 5000 high and
    // the view is 600, so even the short list never reaches its end. A row's height is passed
    // about every seventh frame.
    at = at > 3000 ? 0 : at + 7;
    view.ScrollRect()->SetContentAnchoredPosition({0, at});
    game.Frame();
  }
}

// The list is a hundred times longer in the second run, and the two times should still be about
// the same.
BENCHMARK(ScrollingFrame)->Arg(100)->Arg(10'000);

// Draws only the screens, without the world behind them.
void DrawScreens(benchmark::State& state, PlayedGame& game) {
  game.Pass(1);
  int width = Engine::Screen::Current().Width(), height = Engine::Screen::Current().Height();
  Engine::Window window({.width = width, .height = height, .offscreen = true});
  Engine::Renderer renderer(window);
  Engine::Frame frame;
  // Fills only the canvas part of the frame. FillFrame isn't called, so the renderer gets nothing
  // of the world.
  Engine::Canvas::PaintAll(frame.canvas);
  renderer.Draw(frame, width, height);  // uploads the textures before the time is taken
  // Set PICTURE to a file name to see what was measured. It is saved before the loop, so it
  // doesn't count.
  if (auto* file = std::getenv("PICTURE")) renderer.SavePicture(file);
  double least = 1e9;  // processor time of all cores, which do the work of a missing graphics card
  for (auto _ : state) {
    auto start = std::clock();
    renderer.Draw(frame, width, height);
    renderer.ReadBack();  // waits until it is drawn
    // Clock ticks become milliseconds, and the smallest value is kept. It is reported as
    // drawing_ms, beside the benchmark's own time.
    least = std::min(least, 1e3 * double(std::clock() - start) / CLOCKS_PER_SEC);
  }
  state.counters["drawing_ms"] = least;
  // The counts are read after the loop and don't depend on the machine's speed, so they show best
  // whether icons still share draw calls.
  state.counters["calls"] = renderer.Counts().calls;
  state.counters["textures"] = renderer.Counts().textures;
}

void DrawingAKiosk(benchmark::State& state) {
  PlayedGame game;
  game.EnterCity();
  Game::WorldManager::Instance().ChangeWorld(Packet::ServerTypeEnum::ZundTowerServer, -1);
  // The tower's main screen must be there before the kiosk is pushed on top of it.
  game.WaitUntil([&] { return game.Shows(UIUserType::ZundTowerMain); });
  game.Pass(1);
  UIManager::Instance().Push(UIUserType::ZundTowerKiosk, true).Get<Game::UIZundTowerKiosk>()->Set(1);
  DrawScreens(state, game);
}
BENCHMARK(DrawingAKiosk)->Unit(benchmark::kMillisecond);

// Taps the buttons in the given order, with a pause after each so that the next screen can open.
// Each name must be a button that the taps before it have brought up.
void DrawingAfter(benchmark::State& state, std::initializer_list<const char*> taps) {
  PlayedGame game;
  game.EnterCity();
  for (auto* button : taps) {
    game.Tap(button);
    game.Pass(1);
  }
  DrawScreens(state, game);
}
// Each capture names a screen and the way to it. The wardrobe, for instance, is reached from the
// menu through buttonAppearance and then its tab for clothes.
BENCHMARK_CAPTURE(DrawingAfter, wardrobe, {"menu", "buttonAppearance", "tabClothes"})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(DrawingAfter, menu, {"menu"})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(DrawingAfter, moves, {"motions"})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(DrawingAfter, brushes, {"menu", "buttonLifeStyle", "buttonDrawing", "buttonNew"})
    ->Unit(benchmark::kMillisecond);

}  // namespace
