/*
 * Keeps two kinds of property apart: `counts` holds a number for each item, and `things` holds one
 * entry for each piece with a serial. `Give` chooses between them by the item's type. Payment only
 * touches `counts`, while `Lose` and the serial lookups only touch `things`, which stays in the
 * order of giving.
 */
#include "server/purse.h"

#include <algorithm>
#include <ranges>

namespace Server {

using Game::DesignManager::Item::GetItemDesign;

// An item without a design counts as one without a serial.
static bool HasSerial(int item) {
  auto design = GetItemDesign(item);
  if (!design) return false;
  using enum Purse::MainType;
  auto type = design->Type.MainType;
  return type == Costume || type == Vehicle || type == Furniture || type == WallAndFloor;
}

Purse Purse::OfNewcomer(int userIndex) {
  constexpr int serials = 100'000;
  Purse purse;
  // Each player has a range of 100,000 serials: player 7 starts with 700,001 and can go up to
  // 800,000 before meeting those of player 8. The cast comes first so that the product doesn't
  // overflow an int.
  purse.lastSerial = std::int64_t(userIndex) * serials;
  purse.Give(Gold, 5000);
  purse.Give(Gem, 100);
  return purse;
}

void Purse::Give(int item, int count) {
  if (!HasSerial(item)) return counts.Set(item, Count(item) + count);
  for (int i = 0; i < count; ++i) things.push_back({{}, item, ++lastSerial});
}

// The items that can pay this price, in the order in which they are used up.
static std::vector<int> PaidWith(const Game::ItemWithCountDesign& price) {
  using SubType = Game::TypeDesign::ItemSubType;
  // A price in gold or gems can be paid with every item of that main type, whatever its `ItemId`.
  // Other prices take exactly the item they name.
  if (price.ItemType != Purse::MainType::Gold && price.ItemType != Purse::MainType::Gem) return {price.ItemId};
  std::vector<int> items;
  for (int subType :
       price.ItemType == Purse::MainType::Gold ? SubType::GoldTypeConsumeOrder : SubType::GemTypeConsumeOrder)
    for (auto& design : Game::DesignManager::Item::GetItemDesigns())
      if (design->Type.MainType == price.ItemType && design->Type.SubType == subType) items.push_back(design->Id);
  return items;
}

// Takes what there is even if it isn't enough, so the caller must restore `counts` on false. For a
// price of 120 with 100 of the first item and 50 of the second, it takes 100 and 20, which leaves
// 30 of the second.
bool Purse::Pay(const Game::ItemWithCountDesign& price) {
  int rest = price.Count;
  for (int item : PaidWith(price)) {
    int part = std::min(rest, Count(item));
    if (part) counts.Set(item, Count(item) - part);
    rest -= part;
  }
  return rest == 0;
}

bool Purse::Pay(const std::vector<Game::ItemWithCountDesign>& prices) {
  auto before = counts;
  // Prices are paid one after another, so two in the same currency must be covered together. A
  // negative count is turned down because `Pay` would add to the purse instead of taking. An empty
  // list succeeds.
  if (std::ranges::all_of(prices, [this](auto& price) { return price.Count >= 0 && Pay(price); })) return true;
  counts = std::move(before);
  return false;
}

void Purse::Lose(std::int64_t serial) {
  std::erase_if(things, [=](auto& thing) { return thing.serial == serial; });
}

int Purse::Count(int item) const {
  auto* count = counts.Find(item);
  return count ? *count : 0;
}

std::vector<Purse::Thing> Purse::Things(MainType type) const {
  std::vector<Thing> found;
  for (auto& thing : things)
    if (auto design = GetItemDesign(thing.id); design && design->Type.MainType == type) found.push_back(thing);
  return found;
}

std::int64_t Purse::SerialOf(int item) const {
  // `Give` appends, so the last match is the newest.
  auto newestFirst = things | std::views::reverse;
  auto found = std::ranges::find(newestFirst, item, &Thing::id);
  return found == newestFirst.end() ? 0 : found->serial;
}

int Purse::ItemOf(std::int64_t serial) const {
  auto found = std::ranges::find(things, serial, &Thing::serial);
  return found == things.end() ? 0 : found->id;
}

}  // namespace Server
