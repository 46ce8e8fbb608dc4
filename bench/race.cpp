// A race with six cars, set against the city. The aims: at most twice the city's time for its physics, one and a half
// times for a frame and for listing what is drawn, and no more for loading its scenes.
#include "support/race.h"

#include "bench/floor.h"
#include "engine/render/frame.h"
#include "engine/world/scene_view.h"
#include "game/world/world_kinds.h"

namespace {

struct CityAndRace {
  CityAndRace() {
    city.EnterCity();
    race.EnterRace();
    race.Drive(5);
  }
  template <class F>
  void Compare(benchmark::State& state, F work) {
    AgainstFloor(
        state, [&] { work(race); }, [&] { work(city); });
  }

  PlayedGame city;
  PlayedRace race;
};

void Frame(benchmark::State& state) {
  CityAndRace().Compare(state, [](PlayedGame& game) { game.Frame(); });
}
BENCHMARK(Frame)->UseManualTime()->Unit(benchmark::kMicrosecond);

void FrameWithTwentyPhysicsSteps(benchmark::State& state) {
  CityAndRace().Compare(state, [](PlayedGame& game) { game.Frame(0.4); });
}
BENCHMARK(FrameWithTwentyPhysicsSteps)->UseManualTime()->Unit(benchmark::kMicrosecond)->Iterations(60);

void ListWhatIsDrawn(benchmark::State& state) {
  Engine::Frame frame;
  CityAndRace().Compare(state, [&](PlayedGame& game) {
    game.app.MakeCurrent();
    Engine::FillFrame(frame);
  });
  state.counters["meshes"] = double(frame.meshes.size());
}
BENCHMARK(ListWhatIsDrawn)->UseManualTime()->Unit(benchmark::kMicrosecond);

void Load(PlayedGame& game, Packet::ServerTypeEnum type, Game::WorldKinds::MatchingType contents) {
  game.app.MakeCurrent();
  bool isLoaded = false;
  auto loading =
      Game::WorldKinds::LoadScenes(Game::WorldKinds::Get(type, contents), 0).Subscribe([&] { isLoaded = true; });
  while (!isLoaded) game.Frame();
}

void LoadScenes(benchmark::State& state) {
  using enum Packet::ServerTypeEnum;
  CityAndRace games;
  AgainstFloor(
      state, [&] { Load(games.race, ContentsServer, Packet::MatchingContentsType::Racing); },
      [&] { Load(games.city, WorldServer, {}); });
}
BENCHMARK(LoadScenes)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(5);

}  // namespace
