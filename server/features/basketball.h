#pragma once
#include <memory>
#include <vector>

#include "server/features/queue.h"

namespace Server {

class BasketballReferee;

// All basketball matches on the server.
class Courts {
 public:
  explicit Courts(LocalServer& server);
  ~Courts();

  void Open(Place place, const Lineup& lineup);
  // Null before the match begins, and outside of matches.
  BasketballReferee* RefereeOf(const Session& session) const;

 private:
  class Match;
  Match* Find(const Session& session) const;
  void Leave(const Session& session);
  void Close(Place place);
  template <class... T>
  void Listen();

  LocalServer& server;
  std::vector<std::unique_ptr<Match>> matches;
};

}  // namespace Server
