#pragma once
#include <cstdint>
#include <vector>

#include "core/save_map.h"
#include "rules/design/item_design.h"

namespace Server {

// What a player owns: items that are only counted, such as money, and things with a serial number each, such as
// clothes. All giving and taking happens here.
class Purse : public Engine::Record {
 public:
  using MainType = Game::TypeDesign::ItemMainType;
  static constexpr int Gold = 101, Gem = 201;

  FIELDS(Engine::Record, counts, things, lastSerial)
  // `userIndex` makes the serials unique among all players.
  static Purse OfNewcomer(int userIndex);

  struct Thing : Engine::Record {
    FIELDS(Engine::Record, id, serial)
    int id = 0;
    std::int64_t serial = 0;
  };

  // Whether the item gets a serial depends on its type.
  void Give(int item, int count = 1);
  // Takes the whole price. If the player can't pay it, takes nothing and returns false.
  bool Pay(const std::vector<Game::ItemWithCountDesign>& prices);
  void Lose(std::int64_t serial);

  int Count(int item) const;
  const auto& Counts() const { return counts.Entries(); }
  std::vector<Thing> Things(MainType type) const;
  // The serial of the newest such item, or 0 if there is none.
  std::int64_t SerialOf(int item) const;
  // 0 if no owned item has this serial.
  int ItemOf(std::int64_t serial) const;

 private:
  bool Pay(const Game::ItemWithCountDesign& price);

  Tavi::SaveMap<int, int> counts;
  std::vector<Thing> things;
  std::int64_t lastSerial = 0;
};

}  // namespace Server
