#pragma once
#include <vector>

#include "engine/fields.h"
#include "net/schema/types.h"

namespace Server {

// How somebody looks: hair, face and body, of which one may own many and wears some.
struct Looks : Engine::Record {
  FIELDS(Engine::Record, owned, worn)

  struct Part : Engine::Record {
    FIELDS(Engine::Record, id, color)
    int id = 0, color = 0;
  };
  std::vector<Part> owned;
  std::vector<int> worn;

  // Whoever doesn't own it, does so from now on.
  void PutOn(int id, int color);
  std::vector<Packet::AppearancePacketInfo> Owned() const;
  std::vector<Packet::AppearancePacketInfo> Worn() const;
};

}  // namespace Server
