/*
 * Looks up and changes a player's appearance by searching its lists. `owned` holds each part with
 * its colour, while `worn` holds ids only, so worn parts take their colour from `owned`. Styles
 * hold serials, which `ClothesOf` turns into items through the `Purse` of the same account.
 */
#include "server/looks.h"

#include <algorithm>

#include "server/purse.h"

namespace Server {

std::vector<Packet::AppearancePacketInfo> Looks::Owned() const {
  std::vector<Packet::AppearancePacketInfo> parts;
  for (auto& part : owned) parts.emplace_back(part.id, part.color);
  return parts;
}

std::vector<Packet::AppearancePacketInfo> Looks::Worn() const {
  auto parts = Owned();
  // The result keeps the order of `owned`, and a worn id that isn't owned yields nothing.
  std::erase_if(parts, [&](auto& part) { return std::ranges::count(worn, part.AppearanceIndex()) == 0; });
  return parts;
}

bool Looks::Owns(int id) const { return std::ranges::count(owned, id, &Part::id) > 0; }

int Looks::ColorOf(int id) const {
  auto found = std::ranges::find(owned, id, &Part::id);
  return found == owned.end() ? 0 : found->color;
}

void Looks::Own(int id, int color) {
  auto found = std::ranges::find(owned, id, &Part::id);
  // The insertion may move the list, so `found` must be taken from its result.
  if (found == owned.end()) found = owned.insert(found, {{}, id});
  found->color = color;
}

static auto RoleOf(const Looks::Style& style) { return Role{style.contents, style.position}; }

void Looks::SetStyle(Role role, std::vector<std::int64_t> costumes) {
  // Erasing first keeps at most one style for each role.
  std::erase_if(styles, [&](auto& style) { return RoleOf(style) == role; });
  styles.push_back({{}, role.contents, role.position, std::move(costumes)});
}

// The pointer leads into `styles`, so the next `SetStyle` can invalidate it.
const Looks::Style* Looks::StyleFor(Role role) const {
  auto found = std::ranges::find(styles, role, RoleOf);
  if (found == styles.end()) found = std::ranges::find(styles, Role(), RoleOf);
  return found == styles.end() ? nullptr : &*found;
}

std::vector<int> ClothesOf(Account& account, Role role) {
  std::vector<int> clothes;
  if (auto* style = account.Of<Looks>().StyleFor(role))
    for (auto serial : style->costumes)
      if (int id = account.Of<Purse>().ItemOf(serial)) clothes.push_back(id);
  return clothes;
}

}  // namespace Server
