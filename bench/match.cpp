// Measures a frame of a match with five thinking bots. It may take 1.5 times as long as the same frame while they don't
// think. To tune the design tables and the bots, MATCHES=10 first plays ten matches with each kind of person, and
// prints how they end. PERSON=sensibly only takes the kind with this word in its name. FIRST=11 starts with the
// eleventh match, so that several processes can share them.
#include "support/match.h"

#include <algorithm>
#include <array>
#include <cstdio>
#include <cstdlib>
#include <string>
#include <utility>

#include "bench/floor.h"
#include "bench/picture.h"
#include "game/basketball/ball/ball_world_info.h"
#include "game/character/character_controller_base.h"
#include "server/features/basketball.h"
#include "server/features/basketball_referee.h"
#include "server/room.h"
#include "support/match_person.h"

using Server::BasketballReferee;

namespace {

constexpr std::pair<const char*, MatchPerson::Manner> Persons[] = {{"plays sensibly", MatchPerson::Manner::Sensible},
                                                                   {"throws from afar", MatchPerson::Manner::FromAfar},
                                                                   {"throws blindly", MatchPerson::Manner::Blind},
                                                                   {"does nothing", MatchPerson::Manner::Idle}};

constexpr const char* DeedNames[] = {"points", "shots", "blocks", "steals", "rebounds", "loose balls", "assists"};
using Deeds = std::array<int, std::size(DeedNames)>;

void Add(Deeds& sum, const BasketballReferee::Record& record) {
  std::size_t i = 0;
  for (int count :
       {record.score, record.shots, record.block, record.steal, record.rebound, record.looseBall, record.assist})
    sum[i++] += count;
}

void Print(const char* name, const Deeds& deeds) {
  std::printf("  %s:", name);
  for (std::size_t i = 0; i < deeds.size(); ++i) std::printf(" %d %s", deeds[i], DeedNames[i]);
  std::printf("\n");
}

// The sums of all matches that one kind of person has played.
struct Figures {
  int won = 0, mine = 0, theirs = 0;
  Deeds own{}, all{};
  int moments = 0, crowded = 0;    // the latter with at least four players under the hoop
  int attackers = 0, running = 0;  // bots whose team has the ball, at each moment
};

bool IsCrowded(const Game::WorldObjectBasketBall& match) {
  constexpr float near = 2.2f;
  return std::ranges::count_if(match.GetPlayers(), [&](auto* player) {
           return Engine::Distance(player->PlanePosition(), match.WorldInfo()->RimCenterPosPlane) < near;
         }) >= 4;
}

void CountRunners(const Game::WorldObjectBasketBall& match, Figures& sum) {
  for (auto* player : match.GetPlayers()) {
    if (player == match.GetMatchPlayer()) continue;
    if (match.GetSituation(*player) != Game::BasketBallSituationType::OwnedMyTeam) continue;
    ++sum.attackers;
    sum.running += player->GetController()->HasInput();
  }
}

void AddDeeds(PlayedMatch& game, int user, Figures& sum) {
  game.server.Do([&] {
    for (auto& session : game.server.World().Sessions()) {
      if (session->UserIndex() != user) continue;
      auto& records = game.server.Get<Server::Courts>().RefereeOf(*session)->Records();
      for (auto& [each, record] : records) Add(sum.all, record);
      Add(sum.own, records.at(user));
    }
  });
}

void PlayMatch(unsigned seed, MatchPerson::Manner manner, Figures& sum) {
  PlayedMatch game{seed};
  game.WaitForPlay();
  auto& match = *game.Match();
  auto& person = *match.GetMatchPlayer();
  MatchPerson thumbs(game, manner);
  while (!match.isEnd) {
    thumbs.Act();
    game.Pass(MatchPerson::Moment);
    if (!match.isAiPlayerEnabled) continue;
    ++sum.moments;
    sum.crowded += IsCrowded(match);
    CountRunners(match, sum);
  }
  int mine = match.ScoreHome().Value(), theirs = match.ScoreAway().Value();
  if (!person.IsHomeTeam) std::swap(mine, theirs);
  std::printf("%d : %d\n", mine, theirs);
  std::fflush(stdout);
  sum.won += mine > theirs;
  sum.mine += mine;
  sum.theirs += theirs;
  AddDeeds(game, person.UserIndex(), sum);
}

void PlayMatches(int count) {
  auto* only = std::getenv("PERSON");
  auto* first = std::getenv("FIRST");
  int seed = first ? std::atoi(first) : 1;
  for (auto& [name, manner] : Persons) {
    if (only && std::string(name).find(only) == std::string::npos) continue;
    Figures sum;
    for (int i = 0; i < count; ++i) PlayMatch(unsigned(seed + i), manner, sum);
    std::printf("Who %s wins %d of %d, %.1f : %.1f; a crowd under the hoop %d %% of the time\n", name, sum.won, count,
                double(sum.mine) / count, double(sum.theirs) / count, sum.crowded * 100 / std::max(sum.moments, 1));
    std::printf("  attackers without the ball run %d %% of the time\n", sum.running * 100 / std::max(sum.attackers, 1));
    Print("that person", sum.own);
    Print("all", sum.all);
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
  CountPicture(state, game);
}
BENCHMARK(Picture)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
