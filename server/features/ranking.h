#pragma once

namespace Server {

struct Account;
class LocalServer;

// The score in the city's ranking, or 0 for users who have never played.
int RankingScore(LocalServer& server, int user);
// The score never falls below 0.
void AddRankingScore(LocalServer& server, const Account& account, int points);

}  // namespace Server
