// A frame of scrolling must cost the same however long the list is.
#include <benchmark/benchmark.h>

#include "engine/canvas/canvas.h"
#include "engine/register.h"
#include "engine/scene_object.h"
#include "support/test_app.h"
#include "ui/list/list_builder.h"
#include "ui/list/recycled_scroll_view.h"
#include "ui/list/scroll_rect_custom.h"

using namespace Tavi;

namespace {

struct Number : RecycledScrollViewElement {
  explicit Number(int value) : value(value) {}
  ElementId GetIdentifier() const override { return std::int64_t(value); }
  int value;
};

class Numbers : public SimpleRecycledScrollViewAdapter<Number> {
 public:
  int count = 0;

 private:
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
  object.Add<Numbers>().count = count;
  auto& view = BuildList(object, Engine::ClassOf<NumberRow>(), {.rowSize = {0, 50}, .preloadingCount = count});
  game.Frame();
  view.Refresh();
  game.Frames(3);
  float at = 0;
  for (auto _ : state) {
    at = at > 3000 ? 0 : at + 7;
    view.ScrollRect()->SetContentAnchoredPosition({0, at});
    game.Frame();
  }
}

BENCHMARK(ScrollingFrame)->Arg(100)->Arg(10'000);

}  // namespace
