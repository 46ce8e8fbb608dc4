#pragma once
#include <compare>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "net/schema/types.h"

namespace Server {

// One of the many worlds: the city, a house, a floor of a building.
struct Place {
  Packet::ServerTypeEnum type = Packet::ServerTypeEnum::WorldServer;
  int index = 0;
  auto operator<=>(const Place&) const = default;
};

struct Account {
  int userIndex;
  std::string guestId, name;
  bool isGm = false;
  std::vector<Packet::AppearancePacketInfo> looks = {};
  std::set<int> tutorialsDone = {1};  // the welcome
  struct Quest {
    int count = 0;
    bool isRewarded = false;
  };
  std::map<int, Quest> quests = {{1, {}}, {2, {}}, {3, {}}};
};

// Who is who, and which token opens which place to whom. Lives as long as the server.
class Accounts {
 public:
  // An unknown guest is welcome; one without an id gets one.
  std::shared_ptr<Account> Login(const std::string& guestId);
  // False when somebody else has that name.
  bool Rename(Account& account, const std::string& name);

  struct Ticket {
    std::shared_ptr<Account> account;
    Place place;
  };
  std::string Issue(const std::shared_ptr<Account>& account, Place place);
  const Ticket* Find(const std::string& token) const;

 private:
  std::map<std::string, std::shared_ptr<Account>> byGuestId;
  std::map<std::string, Ticket> tickets;
  int lastUserIndex = 1000, lastToken = 0;
};

}  // namespace Server
