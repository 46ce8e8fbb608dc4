#include "server/looks.h"

#include <algorithm>

namespace Server {

void Looks::PutOn(int id, int color) {
  std::erase(worn, id);
  worn.push_back(id);
  std::erase_if(owned, [=](auto& part) { return part.id == id; });
  owned.push_back({{}, id, color});
}

std::vector<Packet::AppearancePacketInfo> Looks::Owned() const {
  std::vector<Packet::AppearancePacketInfo> parts;
  for (auto& part : owned) parts.emplace_back(part.id, part.color);
  return parts;
}

std::vector<Packet::AppearancePacketInfo> Looks::Worn() const {
  auto parts = Owned();
  std::erase_if(parts, [&](auto& part) { return std::ranges::find(worn, part.AppearanceIndex()) == worn.end(); });
  return parts;
}

}  // namespace Server
