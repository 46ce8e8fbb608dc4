// Measures how long a player waits for the title, from the start of the process and at 60 frames per second. The first
// start includes the download, to which the player agrees at once.
#include <benchmark/benchmark.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstring>
#include <thread>

#include "engine/canvas/button.h"
#include "engine/clock.h"
#include "engine/log.h"
#include "support/game.h"

namespace {

constexpr const char* PlayerOrder = "--play";

// Runs the game until the title appears, in a process of its own and on the machine's clock.
int ReachTitle(const std::string& serverUrl, const std::filesystem::path& folder) {
  Engine::Log::SetEnabled(false);
  Player player;
  Engine::Clock::Current().SetSource(
      [] { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); });
  PlayedGame::Start(serverUrl, folder);
  auto frame = std::chrono::steady_clock::now();
  bool hasAgreed = false;
  while (!player.Sees("buttonStart")) {
    player.app.Frame();
    if (!hasAgreed && player.Sees("buttonYes")) {
      hasAgreed = true;
      player.See("buttonYes").Get<Engine::Button>()->Click();
    }
    std::this_thread::sleep_until(frame += std::chrono::microseconds(16'667));
  }
  ::_exit(0);
}

void StartPlayer(Device& device) {
  auto url = device.server->Url();
  std::string program = std::filesystem::read_symlink("/proc/self/exe"), folder = device.folder;
  char* arguments[] = {program.data(), const_cast<char*>(PlayerOrder), url.data(), folder.data(), nullptr};
  pid_t process = 0;
  int result = 0;
  ::posix_spawn(&process, program.c_str(), nullptr, nullptr, arguments, environ);
  ::waitpid(process, &result, 0);
}

void FirstStart(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    Device device;
    state.ResumeTiming();
    StartPlayer(device);
  }
}
BENCHMARK(FirstStart)->Unit(benchmark::kMillisecond)->UseRealTime();

void LaterStart(benchmark::State& state) {
  Device device;
  StartPlayer(device);
  for (auto _ : state) StartPlayer(device);
}
BENCHMARK(LaterStart)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace

int main(int count, char** arguments) {
  if (count == 4 && !std::strcmp(arguments[1], PlayerOrder)) return ReachTitle(arguments[2], arguments[3]);
  benchmark::Initialize(&count, arguments);
  benchmark::RunSpecifiedBenchmarks();
}
