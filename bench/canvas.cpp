// Measures a frame in which one label changes in a canvas of 1,000 rects, and how long it takes to paint them all.
#include "engine/canvas/canvas.h"

#include "bench/floor.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/rect_transform.h"
#include "engine/render/frame.h"
#include "engine/scene_object.h"
#include "engine/world/scene_view.h"
#include "support/test_app.h"

using namespace Engine;

namespace {

// Ten rects to a panel, as in the game's screens. The label is in the last panel.
struct Screen {
  explicit Screen(int rects) {
    auto& canvas = SceneObject::Create("canvas");
    canvas.Add<Canvas>();
    SceneObject* panel = nullptr;
    for (int i = 0; i < rects; ++i) {
      if (i % 10 == 0) panel = &SceneObject::Create("panel", &canvas);
      auto& object = i % 10 == 0 ? *panel : SceneObject::Create("image", panel);
      object.Add<RectTransform>();
      object.Add<Image>();
    }
    auto& object = SceneObject::Create("label", panel);
    object.Add<RectTransform>();
    label = &object.Add<Text>();
    game.Frame();
  }
  void ChangeLabel() {
    label->SetText(std::to_string(++number));
    game.Frame();
  }

  TestApp game;
  Text* label;
  int number = 1000;
};

// The floor is the same change in a canvas of ten rects: layout should only cost as much as what changes.
void OneLabelOf1000Rects(benchmark::State& state) {
  Screen small(10), large(1'000);
  AgainstFloor(
      state, [&] { large.ChangeLabel(); }, [&] { small.ChangeLabel(); });
}
BENCHMARK(OneLabelOf1000Rects)->UseManualTime()->Unit(benchmark::kMicrosecond);

void Painting1000Rects(benchmark::State& state) {
  Screen screen(1'000);
  for (auto _ : state) {
    Frame frame;
    FillFrame(frame);
    benchmark::DoNotOptimize(frame);
  }
}
BENCHMARK(Painting1000Rects)->Unit(benchmark::kMicrosecond);

}  // namespace
