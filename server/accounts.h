#pragma once
#include <compare>
#include <filesystem>
#include <map>
#include <memory>
#include <string>

#include "net/schema/types.h"
#include "server/states.h"

namespace Server {

// One of the many worlds: the city, a house, a floor of a building.
struct Place {
  Packet::ServerTypeEnum type = Packet::ServerTypeEnum::WorldServer;
  int index = 0;
  auto operator<=>(const Place&) const = default;
};

// As what somebody is there: a basketball player has a position, and clothes for it.
struct Role {
  Packet::ContentsType contents = Packet::ContentsType::Main;
  int position = -1;
  auto operator<=>(const Role&) const = default;
};

struct Way {
  Place place = {};
  Role role = {};
};

// A player. What a feature keeps of them is its own affair: `account.Of<Crafts>()`.
struct Account : States {
  Account(int userIndex, std::string guestId, std::string name)
      : userIndex(userIndex), guestId(std::move(guestId)), name(std::move(name)) {}

  int userIndex;
  std::string guestId, name;
  bool isGm = false;
  Way home = {};  // where signing in leads, such as back into a match that goes on
};

// Who is who, and which token opens which place to whom. They last in one file, as does what belongs to nobody:
// `accounts.Of<Lands>()`.
class Accounts : public States {
 public:
  // A damaged file is set aside.
  explicit Accounts(std::filesystem::path file);
  // Before anybody hears of a change. Does nothing when there is none.
  void Save();

  // An unknown guest is welcome; one without an id gets one.
  std::shared_ptr<Account> Login(const std::string& guestId);
  // Those whom the server plays have numbers below all others.
  std::shared_ptr<Account> Login(const std::string& guestId, int userIndex);
  // None when there is nobody with that number.
  std::shared_ptr<Account> Find(int userIndex) const;
  // False when somebody else has that name.
  bool Rename(Account& account, const std::string& name);

  struct Ticket {
    std::shared_ptr<Account> account;
    Way way;
  };
  std::string Issue(const std::shared_ptr<Account>& account, Way way);
  const Ticket* Find(const std::string& token) const;

 private:
  void Load(const nlohmann::json& all);

  std::filesystem::path file;
  std::string written;
  std::map<std::string, std::shared_ptr<Account>> byGuestId;
  std::map<std::string, Ticket> tickets;
  int lastUserIndex = 1000, lastToken = 0;
};

}  // namespace Server
