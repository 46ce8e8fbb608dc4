#pragma once
#include <memory>
#include <string>
#include <vector>

#include "server/accounts.h"

namespace Server {

class LocalServer;

// Thirty people whom the server plays wherever somebody is needed. Each has a name, looks and clothes of their own.
class People {
 public:
  explicit People(LocalServer& server);

  const std::vector<std::shared_ptr<Account>>& All() const { return people; }
  bool Has(int userIndex) const;
  // Those who aren't in any place at the moment, in random order.
  std::vector<std::shared_ptr<Account>> Free() const;

 private:
  LocalServer& server;
  std::vector<std::shared_ptr<Account>> people;
};

}  // namespace Server
