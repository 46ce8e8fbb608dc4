#pragma once
#include <cstdint>
#include <vector>

#include "engine/fields.h"
#include "net/schema/types.h"
#include "server/accounts.h"

namespace Server {

// A player's appearance: parts such as hair, face and body, of which they own many and wear some, and clothes for each
// role.
struct Looks : Engine::Record {
  FIELDS(Engine::Record, owned, worn, styles)

  struct Part : Engine::Record {
    FIELDS(Engine::Record, id, color)
    int id = 0, color = 0;
  };
  struct Style : Engine::Record {
    FIELDS(Engine::Record, contents, position, costumes)
    Packet::ContentsType contents{};
    int position = -1;
    std::vector<std::int64_t> costumes;  // serials
  };
  std::vector<Part> owned;
  std::vector<int> worn;
  std::vector<Style> styles;

  std::vector<Packet::AppearancePacketInfo> Owned() const;
  std::vector<Packet::AppearancePacketInfo> Worn() const;
  bool Owns(int id) const;
  // 0 if the part isn't owned.
  int ColorOf(int id) const;
  // Adds a part, or changes the colour of one that is owned already.
  void Own(int id, int color);
  void SetStyle(Role role, std::vector<std::int64_t> costumes);
  // Without a style for this role, returns the one for the city. Null if there is none either.
  const Style* StyleFor(Role role) const;
};

// The design ids of the clothes that others see.
std::vector<int> ClothesOf(Account& account, Role role);

}  // namespace Server
