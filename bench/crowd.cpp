// What a phone has to do for the city when it is full, and how long a player waits to get there.
#include <benchmark/benchmark.h>

#include "engine/log.h"
#include "flow/world/world_manager.h"
#include "flow/world/world_object.h"
#include "net/schema/character.h"
#include "server/room.h"
#include "support/game.h"

namespace {

constexpr int People = 100, FirstIndex = 5000;
constexpr float Speed = 5;

// They run in circles about the square.
struct Runner {
  Runner(int number, double time) {
    double radius = 10 + number % 10, angle = time * Speed / radius + number;
    position = {float(radius * std::cos(angle)), 0, float(radius * std::sin(angle))};
    velocity = {float(-Speed * std::sin(angle)), 0, float(Speed * std::cos(angle))};
  }
  Packet::Vector3 position, velocity;
};

// Like a server that reports each of them ten times a second.
class Crowd {
 public:
  explicit Crowd(PlayedGame& game) : game(game) {
    for (int i = 0; i < People; ++i)
      ToPlayer([&](Tavi::PacketBuilder& builder) {
        Runner runner(i, 0);
        Packet::Vector4 rotation{0, 0, 0, 1};
        auto name = builder.CreateString("Runner" + std::to_string(i));
        Packet::MoveInServerNotifyBuilder packet(builder);
        packet.add_UserIndex(FirstIndex + i);
        packet.add_Name(name);
        packet.add_Position(&runner.position);
        packet.add_Rotation(&rotation);
        return packet.Finish();
      });
  }

  void Report() {
    auto time = Game::WorldManager::Instance().ServerTime.CurrentTimeMilliSec();
    for (int i = 0; i < People; ++i)
      ToPlayer([&](Tavi::PacketBuilder& builder) {
        Runner runner(i, double(time % 1000000) / 1000);
        Packet::Vector4 rotation{0, 0, 0, 1};
        return Packet::CreateMoveServerNotify(builder, FirstIndex + i, time, &runner.position, false, &runner.velocity,
                                              &rotation, 1, Packet::MoveState::Ground);
      });
  }

 private:
  template <class F>
  void ToPlayer(const F& build) {
    game.server.Do([&] {
      for (auto& session : game.server.World().Sessions()) session->Send(build);
    });
  }

  PlayedGame& game;
};

void FullCity(benchmark::State& state) {
  Engine::Log::SetEnabled(false);
  PlayedGame game;
  game.EnterCity();
  Crowd crowd(game);
  auto seen = [] { return Game::WorldManager::Instance().CurrentWorld()->GetCharacters().size(); };
  if (!game.WaitUntil([&] { return seen() == People; })) return state.SkipWithError("not everybody has come");
  int frame = 0;
  for (auto _ : state) {
    if (frame++ % 6 == 0) {
      state.PauseTiming();
      crowd.Report();
      state.ResumeTiming();
    }
    game.Frame();
  }
  state.SetLabel("a quarter of a frame at 60 Hz is 4.17 ms");
}
BENCHMARK(FullCity)->Unit(benchmark::kMillisecond);

void TitleToCity(benchmark::State& state) {
  Engine::Log::SetEnabled(false);
  auto device = std::make_shared<Device>();
  PlayedGame(device).EnterCity();
  for (auto _ : state) {
    state.PauseTiming();
    auto game = std::make_unique<PlayedGame>(device);
    game->ReachTitle();
    state.ResumeTiming();
    game->Tap("buttonStart");
    game->WaitForCity();
    state.PauseTiming();
    game.reset();
    state.ResumeTiming();
  }
}
BENCHMARK(TitleToCity)->Unit(benchmark::kMillisecond);

}  // namespace
