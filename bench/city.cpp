// A frame of the city as it is played, with 100 figures on the move, and what it takes to list all that is drawn. The
// aim is a quarter of a 60 Hz frame: 4.2 ms.
#include <benchmark/benchmark.h>

#include "character/character_object_default.h"
#include "character/figure.h"
#include "engine/render/frame.h"
#include "engine/template.h"
#include "engine/world/scene_view.h"
#include "support/game.h"

namespace {

struct City {
  City() {
    game.EnterCity();
    auto original = Engine::Template::Read("content/remote/Player/Character.json");
    for (int i = 0; i < 100; ++i) {
      Engine::Pose pose{{float(i % 10) * 2 - 9, 0, float(i / 10) * 2 - 9},
                        Engine::Quaternion::FromEuler(0, i * 36.f, 0)};
      auto& body = original->Instantiate(nullptr, &pose);
      body.Get<Game::CharacterObjectDefault>()->SetEnabled(false);  // it would tell the figure to stand
      body.Get<Game::Figure>()->SetSpeed(float(i % 5) + 1);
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

void Frame(benchmark::State& state) {
  City city;
  for (auto _ : state) city.Walk();
}
BENCHMARK(Frame)->Unit(benchmark::kMillisecond);

void ListWhatIsDrawn(benchmark::State& state) {
  City city;
  std::size_t meshes = 0;
  for (auto _ : state) {
    Engine::Frame frame;
    Engine::FillFrame(frame);
    meshes = frame.meshes.size();
  }
  state.counters["meshes"] = double(meshes);
}
BENCHMARK(ListWhatIsDrawn)->Unit(benchmark::kMillisecond);

}  // namespace
