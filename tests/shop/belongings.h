#pragma once
#include <cstdint>
#include <map>
#include <set>

#include "support/game.h"

// What a player owns and wears, as the phone has it and as the server has it.
struct Belongings {
  std::map<int, int> owned;
  std::set<int> worn;                // clothes and looks
  std::set<std::int64_t> furniture;  // that stands in no room
  bool operator==(const Belongings&) const = default;
};

Belongings OnServer(PlayedGame& game);
// Of the current game.
Belongings OnPhone();
