// A race with six cars, set against the city. The aims: at most twice the city's time for its physics, one and a half
// times for a frame and for listing what is drawn, and no more for loading its scenes. With RACES=5 it drives so many
// races with each skill first and prints their figures, for whoever tunes the cars.
#include "support/race.h"

#include <cstdio>
#include <cstdlib>
#include <utility>

#include "bench/floor.h"
#include "bench/picture.h"
#include "engine/render/frame.h"
#include "engine/world/scene_view.h"
#include "game/world/world_kinds.h"

namespace {

void DriveRaces(int count) {
  constexpr std::pair<const char*, RaceSkill> drivers[] = {
      {"a newcomer", {.reactionSec = 0.35f, .foresight = 0.65f, .tolerance = 5, .drifts = false}},
      {"who knows the road", {.reactionSec = 0.15f, .foresight = 0.9f, .tolerance = 2, .drifts = false}},
      {"who has just learnt to drift", {.reactionSec = 0.3f, .foresight = 0.7f, .tolerance = 4}},
      {"who drifts and boosts", {.reactionSec = 0.15f, .foresight = 0.9f, .tolerance = 2}},
  };
  for (auto& [name, skill] : drivers)
    for (int i = 0; i < count; ++i) {
      PlayedRace game;
      game.skill = skill;
      game.EnterRace();
      float ahead = -game.Finish();
      std::printf("%s: %.1f s, %+.0f m before the best of the others\n", name, game.Car().StopWatch.DeltaTime(), ahead);
    }
}

struct CityAndRace {
  CityAndRace() {
    static bool hasDriven = false;
    auto* races = std::getenv("RACES");
    if (races && !std::exchange(hasDriven, true)) DriveRaces(std::atoi(races));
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

void Picture(benchmark::State& state) {
  PlayedRace race;
  race.EnterRace();
  race.Drive(5);
  CountPicture(state, race);
}
BENCHMARK(Picture)->Iterations(1)->Unit(benchmark::kMillisecond);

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
