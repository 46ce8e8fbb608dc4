// The city's ranking. It includes people whom the server plays: they have a score from the start, and go on playing
// matches.
#include "server/features/ranking.h"

#include <algorithm>
#include <cmath>

#include "engine/random.h"
#include "net/schema/social.h"
#include "server/features/features.h"
#include "server/features/people.h"
#include "server/local_server.h"
#include "server/room.h"

namespace Server {

using Tavi::PacketBuilder;

namespace {

struct Ranking : Engine::Record {
  struct Row : Engine::Record {
    FIELDS(Engine::Record, user, name, score)
    int user = 0;
    std::string name;
    int score = 0;
  };
  FIELDS(Engine::Record, rows, key)
  std::vector<Row> rows;  // the best first
  std::int64_t key = 0;   // changes with the rows

  void Add(const Account& account, int points) {
    auto row = std::ranges::find(rows, account.userIndex, &Row::user);
    if (row == rows.end()) row = rows.insert(row, {{}, account.userIndex, account.name, 0});
    row->score = std::max(row->score + points, 0);
    std::ranges::stable_sort(rows, std::greater(), &Row::score);
    ++key;
  }
  int ScoreOf(int user) const {
    auto row = std::ranges::find(rows, user, &Row::user);
    return row == rows.end() ? 0 : row->score;
  }
  // -1 if the user has never played.
  int PlaceOf(int user) const {
    auto row = std::ranges::find(rows, user, &Row::user);
    return row == rows.end() ? -1 : int(row - rows.begin()) + 1;
  }
  auto Best(PacketBuilder& builder, std::size_t count) const {
    std::vector<flatbuffers::Offset<Packet::RankingUserData>> best;
    for (auto& row : rows)
      if (best.size() < count)
        best.push_back(Packet::CreateRankingUserDataDirect(builder, int(best.size()) + 1, row.name.c_str(), row.score));
    return builder.CreateVector(best);
  }
};

// Sent at each entry to the city, since clients forget the player's rank when they leave the city.
void TellPlace(const Ranking& ranking, Session& session) {
  int user = session.Owner()->userIndex, place = ranking.PlaceOf(user);
  if (session.Where() != Place() || place < 0) return;
  session.Send([&](PacketBuilder& builder) {
    return Packet::CreateRankingUserServerNotify(builder, Packet::RankingContentsType::Baskeball, place,
                                                 ranking.ScoreOf(user));
  });
}

// The score that people have from the start, by their index. It takes about eight victories to get among the first
// five.
int UsualScore(std::size_t person) { return int(400 * std::pow(0.8, person)); }

// Lets a random person win or lose a match. People below their usual score mostly win, so all stay close to it.
void PlayMatch(Ranking& ranking, const std::vector<std::shared_ptr<Account>>& people) {
  constexpr int luck = 60, victory = 20, defeat = -10;
  auto& random = Engine::Random::Current();
  auto index = std::size_t(random.Range(0, int(people.size())));
  auto& person = *people[index];
  bool hasWon = ranking.ScoreOf(person.userIndex) < UsualScore(index) + random.Range(-luck, luck);
  ranking.Add(person, hasWon ? victory : defeat);
}

}  // namespace

int RankingScore(LocalServer& server, int user) { return server.Users().Of<Ranking>().ScoreOf(user); }
void AddRankingScore(LocalServer& server, const Account& account, int points) {
  server.Users().Of<Ranking>().Add(account, points);
}

void AddRanking(LocalServer& server) {
  constexpr std::size_t onBoard = 5, inList = 100;
  constexpr double secondsBetweenMatches = 90;
  auto ranking = [&server]() -> Ranking& { return server.Users().Of<Ranking>(); };
  auto& people = server.Get<People>().All();
  if (ranking().rows.empty())
    for (std::size_t i = 0; i < people.size(); ++i) ranking().Add(*people[i], UsualScore(i));
  server.World().Every(secondsBetweenMatches, [&people, ranking] { PlayMatch(ranking(), people); });
  server.World().OnEnter([ranking](Session& session) { TellPlace(ranking(), session); });

  server.World().On<Packet::RankingPreviewClient>([=](Session& session, auto&) {
    session.Send([&](PacketBuilder& builder) {
      return Packet::CreateRankingPreviewServer(builder, ranking().key, ranking().Best(builder, onBoard));
    });
  });
  server.World().On<Packet::RankingClient>([=](Session& session, auto&) {
    TellPlace(ranking(), session);
    session.Send([&](PacketBuilder& builder) {
      return Packet::CreateRankingServer(builder, ranking().key, ranking().Best(builder, inList));
    });
  });
  server.World().On<Packet::MyRankingClient>([=](Session& session, auto&) {
    int user = session.Owner()->userIndex;
    session.Send([&](PacketBuilder& builder) {
      return Packet::CreateMyRankingServer(builder, ranking().PlaceOf(user), ranking().ScoreOf(user));
    });
  });
}

}  // namespace Server
