// Measures drawing with a finger at 60 frames per second, and repeating the strokes for those who watch.
#include "rules/drawing/drawing.h"

#include "bench/floor.h"
#include "engine/random.h"
#include "engine/render/frame.h"
#include "engine/world/scene_view.h"
#include "support/game.h"

using Engine::Vector2;
using Game::Drawing;

namespace {

// Draws long strokes all over the page.
struct Finger {
  Vector2 Next() { return {random.Range(0.f, 128.f), random.Range(0.f, 128.f)}; }
  void Scribble(Drawing& drawing, int moves) {
    drawing.SelectColor({random.Value(), random.Value(), random.Value()});
    drawing.OnPointerDown(Next());
    for (int i = 0; i < moves; ++i) drawing.OnPointerMove(Next());
    drawing.OnPointerUp();
  }
  Engine::Random random{1};
};

// The floor is the same frame without a stroke.
void AFrameOfTheCityWithAStroke(benchmark::State& state) {
  PlayedGame game;
  game.EnterCity();
  game.Frames(30);
  Engine::Frame list;
  auto frame = [&] {
    game.Frame();
    Engine::FillFrame(list);
  };
  Drawing drawing(1);
  Finger finger;
  drawing.OnPointerDown(finger.Next());
  AgainstFloor(
      state,
      [&] {
        if (!drawing.IsPressed()) drawing.OnPointerDown(finger.Next());
        drawing.OnPointerMove(finger.Next());
        frame();
      },
      frame);
}
BENCHMARK(AFrameOfTheCityWithAStroke)->UseManualTime()->Unit(benchmark::kMicrosecond);

// The floor is a frame of the city.
void FillingAWholePage(benchmark::State& state) {
  PlayedGame game;
  game.EnterCity();
  game.Frames(30);
  Engine::Frame list;
  Drawing drawing(1);
  drawing.SetTool(Game::DrawingTool::Painter);
  Finger finger;
  AgainstFloor(
      state, [&] { finger.Scribble(drawing, 0); },
      [&] {
        game.Frame();
        Engine::FillFrame(list);
      });
}
BENCHMARK(FillingAWholePage)->UseManualTime()->Unit(benchmark::kMicrosecond);

// The floor is the time that it took to draw the stroke.
void RepeatingAStroke(benchmark::State& state) {
  TestApp app;
  Drawing drawer(1), watcher(1);
  Finger finger;
  AgainstFloor(
      state,
      [&] {
        for (auto& message : drawer.TakeMessages()) watcher.Simulate(message);
      },
      [&] { finger.Scribble(drawer, 60); });
}
BENCHMARK(RepeatingAStroke)->UseManualTime()->Unit(benchmark::kMicrosecond);

}  // namespace
