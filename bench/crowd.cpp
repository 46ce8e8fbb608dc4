// Measures what a full city costs a phone, and how long a player waits to get there.
#include <benchmark/benchmark.h>

#include <algorithm>

#include "bench/floor.h"
#include "bench/picture.h"
#include "engine/log.h"
#include "engine/render/frame.h"
#include "engine/scene_object.h"
#include "engine/world/scene_view.h"
#include "game/character/character_object_default.h"
#include "game/character/look/character_appearance.h"
#include "game/character/look/character_costume.h"
#include "game/character/look/character_hair_object.h"
#include "game/data/model/user_model.h"
#include "game/lobby/ui_basketball_team_lobby.h"
#include "game/world/world_manager.h"
#include "game/world/world_object.h"
#include "net/schema/character.h"
#include "server/room.h"
#include "support/game.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace {

// Runner i is user 5000 + i when it arrives and in every later move, so Arrive and Report must use
// the same sum.
constexpr int FirstIndex = 5000;
constexpr float Speed = 5;

// A person who runs in circles around the square.
struct Runner {
  // The angle grows by Speed / radius per second, so the velocity is the derivative of the
  // position and its length stays Speed. Runner 13 has a radius of 10 + 13 % 10 = 13 and needs 2 *
  // pi * 13 / 5, about 16 seconds, for a lap. Adding the number to the angle keeps runners on the
  // same circle apart.
  Runner(int number, double time) {
    double radius = 10 + number % 10, angle = time * Speed / radius + number;
    position = {float(radius * std::cos(angle)), 0, float(radius * std::sin(angle))};
    velocity = {float(-Speed * std::sin(angle)), 0, float(Speed * std::cos(angle))};
  }
  Packet::Vector3 position, velocity;
};

// People look as different as the game's clothes allow.
std::vector<int> ClothesOf(int i) {
  // Every third person gets three pieces, the others five. The remainders pick the variants:
  // person 4 gets 303025, 304018, 307016, 306001 and, being even, 308001.
  if (i % 3 == 0) return {305001 + i % 2, 307016 + i % 4, 300001 + i % 3};
  return {303025 + i % 4, 304017 + i % 3, 307016 + i % 4, 306001 + i % 2, i % 2 ? 301001 : 308001};
}
std::vector<Packet::AppearancePacketInfo> LooksOf(int i) {
  // The factors are small enough that no byte carries into or borrows from the next: 0x402010 * 3
  // is 0xC06030, and 0xF0C0A0 - 0x202020 * 3 is 0x906040.
  return {{1001 + i % 3, 0},        {2001 + i % 6, 0x402010 * (1 + i % 3)},
          {3001 + i % 3, 0x302010}, {4001 + i % 4, 0x305080},
          {5001 + i % 3, 0xC05040}, {6001 + i % 5, 0xF0C0A0 - 0x202020 * (i % 4)},
          {7001 + i % 3, 0}};
}

// A crowd that only exists in packets to the player. A real server would `Report` it ten times a second.
class Crowd {
 public:
  explicit Crowd(PlayedGame& game) : game(game) {}

  void Arrive(int count) {
    // Numbers go on from those who have already come: after 80 people, Arrive(20) adds 80 to 99.
    // The loop's bound reads `people`, so that may only rise after the loop.
    for (int i = people; i < people + count; ++i)
      ToPlayer([&](Tavi::PacketBuilder& builder) {
        Runner runner(i, 0);
        Packet::Vector4 rotation{0, 0, 0, 1};
        // FlatBuffers can't build a string or vector while a table is open, so these three must be
        // complete before the packet's builder is made.
        auto name = builder.CreateString("Runner" + std::to_string(i));
        auto clothes = builder.CreateVector(ClothesOf(i));
        auto looks = builder.CreateVectorOfStructs(LooksOf(i));
        Packet::MoveInServerNotifyBuilder packet(builder);
        packet.add_UserIndex(FirstIndex + i);
        packet.add_Name(name);
        packet.add_CostumeList(clothes);
        packet.add_AppearanceList(looks);
        packet.add_Position(&runner.position);
        packet.add_Rotation(&rotation);
        return packet.Finish();
      });
    people += count;
  }
  bool IsDressed() const {
    auto here = Runners();
    // The count must match as well, because all_of is also true for an empty list, which would end
    // the wait before anybody has come.
    return int(here.size()) == people &&
           std::ranges::all_of(here, [](auto* person) { return person->BodyRootBone()->IsActive(); });
  }
  // Hides clothes and hair, to tell what these cost.
  void Undress() const {
    // Only reaches those who are in the world at this moment, so call it once IsDressed() holds.
    for (auto* person : Runners()) {
      person->Costume()->ForEach([](auto& piece) { piece.Show(false); });
      if (auto* hair = person->Appearance()->Hair()) hair->Object().SetActive(false);
    }
  }

  void Report() {
    auto time = Game::WorldManager::Instance().ServerTime.CurrentTimeMilliSec();
    for (int i = 0; i < people; ++i)
      ToPlayer([&](Tavi::PacketBuilder& builder) {
        // Milliseconds become seconds that start again at 0 every 1000 seconds: 1,234,567 gives
        // 234.567. The packet still carries the whole time.
        Runner runner(i, double(time % 1000000) / 1000);
        Packet::Vector4 rotation{0, 0, 0, 1};
        return Packet::CreateMoveServerNotify(builder, FirstIndex + i, time, &runner.position, false, &runner.velocity,
                                              &rotation, 1, Packet::MoveState::Ground);
      });
  }

 private:
  static std::vector<Game::CharacterObjectDefault*> Runners() {
    std::vector<Game::CharacterObjectDefault*> runners;
    // Finds the crowd by the prefix that Arrive gives to the names, so the two must agree. The
    // search is repeated on each call, and no pointers are kept in between.
    for (auto* character : Game::WorldManager::Instance().CurrentWorld()->GetCharacters())
      if (character->Model()->UserName.starts_with("Runner"))
        runners.push_back(dynamic_cast<Game::CharacterObjectDefault*>(character));
    return runners;
  }

  template <class F>
  void ToPlayer(const F& build) {
    game.server.Do([&] {
      for (auto& session : game.server.World().Sessions()) session->Send(build);
    });
  }

  // The game must outlive the crowd, so declare it first.
  PlayedGame& game;
  // Both the next free number and the count of runners that IsDressed() expects.
  int people = 0;
};

void FullCity(benchmark::State& state) {
  Engine::Log::SetEnabled(false);
  PlayedGame game;
  game.EnterCity();
  Crowd crowd(game);
  crowd.Arrive(int(state.range(0)));
  // A city that is still filling up would give too low a time, so the run ends with an error
  // instead of a figure.
  if (!game.WaitUntil([&] { return crowd.IsDressed(); })) return state.SkipWithError("not everybody has come");
  if (!state.range(1)) crowd.Undress();
  Engine::Frame picture;
  int frame = 0;
  for (auto _ : state) {
    // Every sixth frame is ten reports a second at 60 Hz. Building and sending the packets is the
    // server's work, so the clock stops for it.
    if (frame++ % 6 == 0) {
      state.PauseTiming();
      crowd.Report();
      state.ResumeTiming();
    }
    game.Frame();
    FillFrame(picture);
  }
  state.SetLabel(std::to_string(picture.meshes.size()) + " meshes; a quarter of a frame at 60 Hz is 4.17 ms");
}
// Makes four runs. For the same number of people, the difference between dressed 1 and 0 is what
// clothes and hair cost.
BENCHMARK(FullCity)->ArgNames({"people", "dressed"})->ArgsProduct({{100, 200}, {0, 1}})->Unit(benchmark::kMillisecond);

void Picture(benchmark::State& state) {
  Engine::Log::SetEnabled(false);
  PlayedGame game;
  game.EnterCity();
  Crowd crowd(game);
  crowd.Arrive(int(state.range(0)));
  if (!game.WaitUntil([&] { return crowd.IsDressed(); })) return state.SkipWithError("not everybody has come");
  // Ten reports, each followed by a tenth of a second, set the crowd running before the picture is
  // taken.
  for (int i = 0; i < 10; ++i) {
    crowd.Report();
    game.Pass(0.1);
  }
  CountPicture(state, game);
}
BENCHMARK(Picture)->ArgName("people")->Arg(100)->Arg(200)->Iterations(1)->Unit(benchmark::kMillisecond);

// The lobby hides the city, so a frame with it may take no longer than one without it.
void Lobby(benchmark::State& state) {
  Engine::Log::SetEnabled(false);
  PlayedGame game;
  game.EnterCity();
  Crowd crowd(game);
  crowd.Arrive(100);
  if (!game.WaitUntil([&] { return crowd.IsDressed(); })) return state.SkipWithError("not everybody has come");
  // Only the run with open = 1 pushes the lobby. All else is the same in both runs, so their times
  // can be compared directly.
  if (state.range(0))
    Tavi::UIManager::Instance()
        .Push(Tavi::UIUserType::BasketBallTeamLobby, true)
        .Get<Game::UIBasketBallTeamLobby>()
        ->Set();
  game.Pass(1);
  Engine::Frame picture;
  for (auto _ : state) {
    game.Frame();
    FillFrame(picture);
  }
  state.SetLabel(std::to_string(picture.meshes.size()) + " meshes");
}
BENCHMARK(Lobby)->ArgName("open")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

double FrameOf(PlayedGame& game, Engine::Frame& picture) {
  auto frame = [&] {
    game.Frame();
    FillFrame(picture);
  };
  // Processor time of this thread leaves out waiting and the work of other threads. The factor
  // turns seconds into milliseconds.
  return 1e3 * Seconds(frame, CLOCK_THREAD_CPUTIME_ID);
}

// Measures the longest frame while the last twenty people come to a full city at once, and a usual one there.
void Arrival(benchmark::State& state) {
  Engine::Log::SetEnabled(false);
  Engine::Frame picture;
  std::vector<double> usual;
  for (auto _ : state) {
    PlayedGame game;
    game.EnterCity();
    Crowd crowd(game);
    // Leaves room for the twenty who come later: for 100 people, 80 are there first, and the usual
    // frames are measured with these.
    crowd.Arrive(int(state.range(0)) - 20);
    game.WaitUntil([&] { return crowd.IsDressed(); });
    game.Pass(1);
    for (int frame = 0; frame < 60; ++frame) usual.push_back(FrameOf(game, picture));
    crowd.Arrive(20);
    double longest = 0;
    // Runs at least 20 frames, then goes on until the newcomers are dressed. IsDressed() is called
    // outside FrameOf, so its search doesn't count.
    for (int frame = 0; frame < 20 || !crowd.IsDressed(); ++frame) longest = std::max(longest, FrameOf(game, picture));
    state.SetIterationTime(longest / 1e3);
  }
  // Only the median is needed, so a full sort isn't. Of 60 values it takes the one at index 30,
  // the upper of the two in the middle.
  std::ranges::nth_element(usual, usual.begin() + std::ptrdiff_t(usual.size() / 2));
  state.counters["usual_ms"] = usual[usual.size() / 2];
}
// Each repetition is one arrival in a new game, since a crowd can only arrive once. Only the
// aggregates of the ten are reported.
BENCHMARK(Arrival)
    ->ArgName("people")
    ->Arg(100)
    ->Arg(200)
    ->UseManualTime()
    ->Iterations(1)
    ->Repetitions(10)
    ->ReportAggregatesOnly()
    ->Unit(benchmark::kMillisecond);

void TitleToCity(benchmark::State& state) {
  Engine::Log::SetEnabled(false);
  auto device = std::make_shared<Device>();
  // This temporary game ends with the statement. The measured games then start on a device that
  // has already been to the city once.
  PlayedGame(device).EnterCity();
  for (auto _ : state) {
    state.PauseTiming();
    auto game = std::make_unique<PlayedGame>(device);
    game->ReachTitle();
    state.ResumeTiming();
    game->Tap("buttonStart");
    game->WaitForCity();
    state.PauseTiming();
    // Destroys the game while the clock stands still. Left to the end of the loop's body, that
    // would count as part of the next start.
    game.reset();
    state.ResumeTiming();
  }
}
BENCHMARK(TitleToCity)->Unit(benchmark::kMillisecond);

}  // namespace
