#pragma once
#include <cstdint>
#include <vector>

#include "core/save_map.h"

namespace Server {

struct Price {
  int item = 0, count = 0;
};

// What a player owns: money and all that is counted, and single things that each have a serial. Nothing is given or
// taken elsewhere.
class Purse : public Engine::Record {
 public:
  static constexpr int Gold = 101, Gem = 201;

  FIELDS(Engine::Record, counts, things, lastSerial)
  Purse() = default;
  // No two purses give the same serial.
  static Purse OfNewcomer(int userIndex);

  int Count(int item) const;
  void Add(int item, int count);
  // All of it, or nothing and false.
  bool Pay(const std::vector<Price>& prices);

  enum class Kind { Costume, Furniture, Vehicle };
  struct Thing : Engine::Record {
    FIELDS(Engine::Record, kind, design, serial)
    Kind kind{};
    int design = 0;
    std::int64_t serial = 0;
  };
  // Gives one more of it.
  const Thing& Own(Kind kind, int design);
  void Lose(std::int64_t serial);
  // None when it isn't owned.
  const Thing* Find(std::int64_t serial) const;
  const Thing* Find(Kind kind, int design) const;
  std::vector<Thing> Things(Kind kind) const;

  const auto& Counts() const { return counts.Entries(); }

 private:
  Tavi::SaveMap<int, int> counts;
  std::vector<Thing> things;
  std::int64_t lastSerial = 0;
};

}  // namespace Server
