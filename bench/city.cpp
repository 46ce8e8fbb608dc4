// Measures a frame of the city with 200 people who walk around with their names, and how long it takes to list and to
// draw all that is visible. The aim is a quarter of a frame at 60 Hz: 4.2 ms.
#include <benchmark/benchmark.h>

#include <cstdlib>
#include <new>

#include "core/constant.h"
#include "engine/animation/animator.h"
#include "engine/render/frame.h"
#include "engine/render/renderer.h"
#include "engine/render/window.h"
#include "engine/rig/virtual_camera.h"
#include "engine/screen.h"
#include "engine/template.h"
#include "engine/world/scene_view.h"
#include "engine/world/world_text.h"
#include "game/character/character_movement_base.h"
#include "game/character/character_object_base.h"
#include "game/ranking/ranking_board.h"
#include "support/game.h"

static long allocations = 0;

[[gnu::noinline]] void* operator new(std::size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

namespace {

constexpr int People = 200;

struct City {
  City() {
    game.EnterCity();
    auto original = Engine::Template::Read("content/remote/Player/Character.json");
    for (int i = 0; i < People; ++i) {
      Engine::Pose pose{{float(i % 10) * 2 - 9, 0, float(i / 10) * 2 - 9},
                        Engine::Quaternion::FromEuler(0, i * 36.f, 0)};
      auto& body = original->Instantiate(nullptr, &pose);
      body.Get<Game::CharacterMovementBase>()->SetEnabled(false);  // it would make them stand still
      body.Get<Engine::Animator>()->SetFloat(Tavi::Constant::CharacterAnimator::AnimIDSpeed, float(i % 5) + 1);
      auto& name = Engine::SceneObject::Create("words", &body);
      name.SetLocalPosition({0, 2, 0});
      name.Add<Engine::WorldText>().text = "Runner " + std::to_string(i);
      walkers.push_back(&body);
    }
    game.Frames(10);
  }

  void Walk() {
    for (auto* walker : walkers) {
      walker->SetRotation(walker->Rotation() * Engine::Quaternion::FromEuler(0, 2, 0));
      walker->SetPosition(walker->Position() + walker->Forward() * 0.05f);
    }
    game.Frame();
  }

  PlayedGame game;
  std::vector<Engine::SceneObject*> walkers;
};

template <class F>
void Measure(benchmark::State& state, const F& step) {
  long before = allocations;
  for (auto _ : state) step();
  state.counters["allocations"] = double(allocations - before) / double(state.iterations());
}

void Frame(benchmark::State& state) {
  City city;
  Measure(state, [&] { city.Walk(); });
}
BENCHMARK(Frame)->Unit(benchmark::kMillisecond);

void ListWhatIsDrawn(benchmark::State& state) {
  City city;
  Engine::Frame frame;
  Measure(state, [&] {
    Engine::FillFrame(frame);
    state.counters["meshes"] = double(frame.meshes.size());
  });
}
BENCHMARK(ListWhatIsDrawn)->Unit(benchmark::kMillisecond);

void Draw(benchmark::State& state) {
  City city;
  auto& screen = Engine::Screen::Current();
  Engine::Window window({.width = screen.Width(), .height = screen.Height(), .offscreen = true});
  Engine::Renderer renderer(window);
  Engine::Frame frame;
  Engine::FillFrame(frame);
  renderer.Draw(frame, 64, 36);
  // Without a graphics card, the processor also draws the pixels. The frame is small, so that the cost of the draw
  // calls still shows.
  Measure(state, [&] { renderer.Draw(frame, 64, 36); });
}
BENCHMARK(Draw)->Unit(benchmark::kMillisecond);

// Measures a whole frame with both ranking boards in view. The aim is at most a twentieth more than without them, and a
// fifth more while a row turns.
enum class Boards { Absent, Still, Turning };

void Read(benchmark::State& state, Boards boards) {
  PlayedGame game;
  game.EnterCity();
  auto &near = game.See("ranking board"), &other = game.See("ranking board at the court");
  other.SetPose(near.Position() - near.Right() * 3.4f, near.Rotation());
  game.See("Player").Get<Game::CharacterObjectBase>()->GetMovement()->MoveSimpleByPosition(near.Position() +
                                                                                           near.Forward() * 3);
  dynamic_cast<Engine::OrbitCamera&>(*Engine::CameraRig::Current().Live()).xAxis = near.Rotation().Euler().y + 180;
  game.Pass(15);
  for (auto* board : {&near, &other}) board->SetActive(boards != Boards::Absent);
  auto* row = boards == Boards::Turning ? near.Find("place 1")->Get<Game::RankingObjectElementUI>() : nullptr;

  auto& screen = Engine::Screen::Current();
  Engine::Window window({.width = screen.Width(), .height = screen.Height(), .offscreen = true});
  Engine::Renderer renderer(window);
  Engine::Frame frame;
  int frames = 0;
  auto step = [&] {
    constexpr int turn = 36;
    if (row && frames++ % turn == 0) row->Set({1, "Mina", frames});
    game.Frame();
    Engine::FillFrame(frame);
    renderer.Draw(frame, 640, 360);
  };
  step();
  Measure(state, step);
}
// Measures all threads, since these do the work of a missing graphics card.
void Watched(benchmark::internal::Benchmark* read) {
  read->Iterations(72)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);
}
BENCHMARK_CAPTURE(Read, WithoutBoards, Boards::Absent)->Apply(Watched);
BENCHMARK_CAPTURE(Read, BothBoards, Boards::Still)->Apply(Watched);
BENCHMARK_CAPTURE(Read, ARowTurns, Boards::Turning)->Apply(Watched);

}  // namespace
