#pragma once
#include <compare>
#include <filesystem>
#include <map>
#include <memory>
#include <string>

#include "net/schema/types.h"
#include "server/states.h"

namespace Server {

// One of the server's worlds, such as the city, a house or a floor of a building.
struct Place {
  Packet::ServerTypeEnum type = Packet::ServerTypeEnum::WorldServer;
  int index = 0;
  auto operator<=>(const Place&) const = default;
};

// What a player is in a place. A basketball player, for example, has a position, and clothes for it.
struct Role {
  Packet::ContentsType contents = Packet::ContentsType::Main;
  int position = -1;
  auto operator<=>(const Role&) const = default;
};

struct Way {
  Place place = {};
  Role role = {};
};

// A player. Features store their own data in it: `account.Of<Crafts>()`.
struct Account : States {
  Account(int userIndex, std::string guestId, std::string name)
      : userIndex(userIndex), guestId(std::move(guestId)), name(std::move(name)) {}

  int userIndex;
  std::string guestId, name;
  bool isGm = false;
  Way home = {};  // where the player arrives after signing in, such as in a match that is still running
};

// All players, and the tokens that let them into places. The players are stored in a file, together with data that
// belongs to no single player: `accounts.Of<AllLands>()`.
class Accounts : public States {
 public:
  // Each start keeps a copy of the file. If the file is damaged, it is set aside, and the copy from the last start is
  // used.
  explicit Accounts(std::filesystem::path file);
  // Call this before clients learn of a change, so that it can't get lost. Does nothing if nothing has changed.
  void Save();
  // Whether the last `Save` has failed, such as on a full disk.
  bool IsUnsaved() const { return isUnsaved; }
  // Tries again if the last `Save` has failed.
  void RetrySave();

  // Creates an account for a guest who is unknown. A guest without an id gets one.
  std::shared_ptr<Account> Login(const std::string& guestId);
  // For people whom the server plays. Their numbers are below all others.
  std::shared_ptr<Account> Login(const std::string& guestId, int userIndex);
  // Null if nobody has that number.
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
  // False if the file is missing or damaged.
  bool ReadFrom(const std::filesystem::path& path);
  void Load(const nlohmann::json& all);

  std::filesystem::path file;
  std::string written;
  bool isUnsaved = false;
  std::map<std::string, std::shared_ptr<Account>> byGuestId;
  std::map<std::string, Ticket> tickets;
  int lastUserIndex = 1000, lastToken = 0;
};

}  // namespace Server
