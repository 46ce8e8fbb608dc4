// Measures a race with six cars, compared with the city. The aims: at most twice the city's time for physics, 1.5 times
// for a frame and for listing what is drawn, and the same time for loading the scenes. To tune the cars, RACES=5 first
// drives five races with each skill, and prints how they went. PERSON=masters only takes the skill with this word in
// its name. FIRST=6 starts with the sixth race.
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

// Varies the skill a little from race to race.
RaceSkill OnThatDay(RaceSkill skill, int race) {
  Engine::Random day;
  day.SetSeed(unsigned(race));
  for (auto* value : {&skill.reactionSec, &skill.foresight, &skill.tolerance}) *value *= day.Range(0.9f, 1.1f);
  return skill;
}

// Prints the player's place, and by how many metres they lead the best opponent, every few seconds and at the goal.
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
  auto* only = std::getenv("PERSON");
  auto* first = std::getenv("FIRST");
  int begin = first ? std::atoi(first) : 1;
  for (auto& [name, skill] : Drivers)
    for (int race = begin; race < begin + count; ++race)
      if (!only || std::string(name).find(only) != std::string::npos) DriveRace(name, skill, race);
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
