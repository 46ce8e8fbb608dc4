// What five thinking bots cost: a frame of a match against the same frame with their trees at rest, which may take two
// thirds of it. With MATCHES=20 it plays so many matches first and prints their figures, for whoever tunes the tables.
#include "support/match.h"

#include <cstdlib>
#include <iostream>

#include "bench/floor.h"

namespace {

void PlayMatches(int count) {
  for (int i = 0; i < count; ++i) {
    PlayedMatch game{unsigned(i + 1)};
    game.WaitForPlay();
    auto& match = *game.Match();
    int late = 0;
    bool wasLate = false;
    while (!match.isEnd)
      game.RunAbout(1, [&] {
        bool isLate = game.Shows(Tavi::UIUserType::BasketBallEffectAttackTimeOver);
        late += isLate && !wasLate;
        wasLate = isLate;
      });
    std::cout << "match " << i + 1 << ": " << match.ScoreHome().Value() << " : " << match.ScoreAway().Value() << ", "
              << late << " attacks ran out\n";
  }
}

void ThinkingBots(benchmark::State& state) {
  if (auto* matches = std::getenv("MATCHES")) PlayMatches(std::atoi(matches));
  PlayedMatch game;
  game.WaitForPlay();
  auto frame = [&](bool isThinking) {
    game.Match()->isAiPlayerEnabled = isThinking;
    game.Frame();
  };
  AgainstFloor(
      state, [&] { frame(true); }, [&] { frame(false); });
}
BENCHMARK(ThinkingBots)->UseManualTime()->Unit(benchmark::kMicrosecond);

}  // namespace
