#pragma once
#include <cstdint>
#include <vector>

#include "engine/fields.h"
#include "net/schema/types.h"
#include "server/accounts.h"

namespace Server {

// How somebody looks: hair, face and body, of which one may own many and wears some, and clothes for each role.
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

  // Each part in the colour that it has.
  std::vector<Packet::AppearancePacketInfo> Owned() const;
  std::vector<Packet::AppearancePacketInfo> Worn() const;
  bool Owns(int id) const;
  // Of an owned part.
  int ColorOf(int id) const;
  // What is owned already takes the colour.
  void Own(int id, int color);
  void SetStyle(Role role, std::vector<std::int64_t> costumes);
  // Who has chosen nothing for a role wears what they wear in the city.
  const Style* StyleFor(Role role) const;
};

// The clothes that others see, by their designs.
std::vector<int> ClothesOf(Account& account, Role role);

}  // namespace Server
