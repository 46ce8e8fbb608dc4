#pragma once
#include <cstdint>
#include <vector>

#include "core/save_map.h"
#include "rules/design/item_design.h"

namespace Server {

// What a player owns: money and all that is counted, and single things, such as clothes, that each have a serial.
// Nothing is given or taken elsewhere.
class Purse : public Engine::Record {
 public:
  using MainType = Game::TypeDesign::ItemMainType;
  static constexpr int Gold = 101, Gem = 201;

  FIELDS(Engine::Record, counts, things, lastSerial)
  // No two purses give the same serial.
  static Purse OfNewcomer(int userIndex);

  struct Thing : Engine::Record {
    FIELDS(Engine::Record, id, serial)
    int id = 0;
    std::int64_t serial = 0;
  };

  // Whether it gets a serial, its row in the table of items says.
  void Give(int item, int count = 1);
  // All of it, or nothing and false.
  bool Pay(const std::vector<Game::ItemWithCountDesign>& prices);
  void Lose(std::int64_t serial);

  int Count(int item) const;
  const auto& Counts() const { return counts.Entries(); }
  std::vector<Thing> Things(MainType type) const;
  // Of the one given last; zero when there is none.
  std::int64_t SerialOf(int item) const;
  // Zero when it isn't owned.
  int ItemOf(std::int64_t serial) const;

 private:
  bool Pay(const Game::ItemWithCountDesign& price);

  Tavi::SaveMap<int, int> counts;
  std::vector<Thing> things;
  std::int64_t lastSerial = 0;
};

}  // namespace Server
