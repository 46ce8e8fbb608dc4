#pragma once

namespace Server {

struct Account;
class LocalServer;

// Of the city's best players. Who has never played has 0.
int RankingScore(LocalServer& server, int user);
// It never falls below 0.
void AddRankingScore(LocalServer& server, const Account& account, int points);

}  // namespace Server
