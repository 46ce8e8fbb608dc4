#pragma once
#include <cstdint>
#include <map>
#include <set>

#include "support/game.h"

// What a player owns and wears, as either the phone or the server knows it.
struct Belongings {
  std::map<int, int> owned;
  std::set<int> worn;                // clothes and looks
  std::set<std::int64_t> furniture;  // serial numbers of pieces that stand in no room
  bool operator==(const Belongings&) const = default;
};

Belongings OnServer(PlayedGame& game);
// As the current game's models know them.
Belongings OnPhone();
