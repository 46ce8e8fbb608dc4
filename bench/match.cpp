// What five thinking bots cost: a frame of a match against the same frame with their trees at rest, which may take two
// thirds of it. With MATCHES=20 it plays so many matches first and prints their figures, for whoever tunes the tables.
#include "support/match.h"

#include <cstdio>
#include <cstdlib>
#include <utility>

#include "bench/floor.h"
#include "bench/picture.h"
#include "server/features/basketball.h"
#include "server/features/basketball_referee.h"
#include "server/room.h"

using Server::BasketballReferee;

namespace {

BasketballReferee::Record SumUp(PlayedMatch& game) {
  BasketballReferee::Record sum;
  game.server.Do([&] {
    for (auto& session : game.server.World().Sessions()) {
      auto* referee = game.server.Get<Server::Courts>().RefereeOf(*session);
      if (!referee) continue;
      sum = {};
      for (auto& [user, record] : referee->Records()) {
        sum.shots += record.shots;
        sum.block += record.block;
        sum.rebound += record.rebound;
        sum.steal += record.steal;
      }
    }
  });
  return sum;
}

// The player runs about and passes on what comes.
void PlayMatches(int count) {
  for (int i = 0; i < count; ++i) {
    PlayedMatch game{unsigned(i + 1)};
    game.WaitForPlay();
    auto& match = *game.Match();
    int goals = 0, late = 0, points = 0;
    bool wasLate = false;
    while (!match.isEnd)
      game.RunAbout(1, [&] {
        match.Pass(*match.GetMatchPlayer());
        bool isLate = game.Shows(Tavi::UIUserType::BasketBallEffectAttackTimeOver);
        late += isLate && !wasLate;
        wasLate = isLate;
        int sum = match.ScoreHome().Value() + match.ScoreAway().Value();
        goals += sum > points;
        points = sum;
      });
    auto sum = SumUp(game);
    std::printf("match %d: %d : %d, %d of %d shots, %d blocks, %d rebounds, %d steals, %d attacks ran out\n", i + 1,
                match.ScoreHome().Value(), match.ScoreAway().Value(), goals, sum.shots, sum.block, sum.rebound,
                sum.steal, late);
  }
}

void ThinkingBots(benchmark::State& state) {
  static bool hasPlayed = false;
  auto* matches = std::getenv("MATCHES");
  if (matches && !std::exchange(hasPlayed, true)) PlayMatches(std::atoi(matches));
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

void Picture(benchmark::State& state) {
  PlayedMatch game;
  game.WaitForPlay();
  CountPicture(state);
}
BENCHMARK(Picture)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
