// A race with six cars, set against the city. The aims: at most twice the city's time for its physics, one and a half
// times for a frame and for listing what is drawn, and no more for loading its scenes. With RACES=5 it drives so many
// races with each skill first, or with one alone (PERSON=masters), and tells how they went, for whoever tunes the cars.
// FIRST=6 goes on after the fifth.
#include "support/race.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <string>
#include <utility>

#include "bench/floor.h"
#include "bench/picture.h"
#include "engine/random.h"
#include "engine/render/frame.h"
#include "engine/text_format.h"
#include "engine/world/scene_view.h"
#include "game/world/world_kinds.h"

namespace {

constexpr std::pair<const char*, RaceSkill> Drivers[] = {
    {"newcomer", {.reactionSec = 0.35f, .foresight = 0.65f, .tolerance = 5, .drifts = false}},
    {"knows the road", {.reactionSec = 0.15f, .foresight = 0.9f, .tolerance = 2, .drifts = false}},
    {"learns to drift", {.reactionSec = 0.35f, .foresight = 0.65f, .tolerance = 5}},
    {"masters it", {.reactionSec = 0.15f, .foresight = 0.9f, .tolerance = 2}},
};

// Nobody drives alike twice.
RaceSkill OnThatDay(RaceSkill skill, int race) {
  Engine::Random day;
  day.SetSeed(unsigned(race));
  for (auto* value : {&skill.reactionSec, &skill.foresight, &skill.tolerance}) *value *= day.Range(0.9f, 1.1f);
  return skill;
}

// The place and the metres before the best of the others, every few seconds and at the goal.
void DriveRace(const char* name, const RaceSkill& skill, int race) {
  constexpr double moment = 6;
  PlayedRace game;
  game.skill = OnThatDay(skill, race);
  game.EnterRace();
  std::string story;
  int last = 0, overtakings = 0;
  for (bool isOver = false; !isOver;) {
    isOver = game.Finish(moment);
    auto others = game.Others();
    int place = 1 + int(std::ranges::count_if(others, [](float ahead) { return ahead > 0; }));
    if (last) overtakings += std::abs(place - last);
    last = place;
    story += Engine::Format(" {0}:{1}", place, Engine::RoundToInt(-others.front()));
  }
  std::printf("%s: %.1f s,%s, %d overtakings\n", name, game.Car().StopWatch.DeltaTime(), story.c_str(), overtakings);
  std::fflush(stdout);
}

void DriveRaces(int count) {
  auto number = [](const char* name) { return std::getenv(name) ? std::atoi(std::getenv(name)) : 1; };
  const char* person = std::getenv("PERSON");
  for (auto& [name, skill] : Drivers)
    for (int race = number("FIRST"), end = race + count; race < end; ++race)
      if (!person || std::string(name).starts_with(person)) DriveRace(name, skill, race);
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
  CountPicture(state);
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
