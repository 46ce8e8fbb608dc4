#include "server/purse.h"

#include <algorithm>

namespace Server {

Purse Purse::OfNewcomer(int userIndex) {
  constexpr int serials = 100'000;
  Purse purse;
  purse.lastSerial = std::int64_t(userIndex) * serials;
  purse.Add(Gold, 5000);
  purse.Add(Gem, 100);
  return purse;
}

int Purse::Count(int item) const {
  auto* count = counts.Find(item);
  return count ? *count : 0;
}

void Purse::Add(int item, int count) { counts.Set(item, Count(item) + count); }

bool Purse::Pay(const std::vector<Price>& prices) {
  auto before = counts;
  for (auto& [item, count] : prices) {
    if (count < 0 || Count(item) < count) {
      counts = std::move(before);
      return false;
    }
    Add(item, -count);
  }
  return true;
}

const Purse::Thing& Purse::Own(Kind kind, int design) {
  things.push_back({{}, kind, design, ++lastSerial});
  return things.back();
}

void Purse::Lose(std::int64_t serial) {
  std::erase_if(things, [=](auto& thing) { return thing.serial == serial; });
}

const Purse::Thing* Purse::Find(std::int64_t serial) const {
  auto found = std::ranges::find(things, serial, &Thing::serial);
  return found == things.end() ? nullptr : &*found;
}

const Purse::Thing* Purse::Find(Kind kind, int design) const {
  auto found = std::ranges::find_if(things, [=](auto& thing) { return thing.kind == kind && thing.design == design; });
  return found == things.end() ? nullptr : &*found;
}

std::vector<Purse::Thing> Purse::Things(Kind kind) const {
  std::vector<Thing> found;
  std::ranges::copy_if(things, std::back_inserter(found), [=](auto& thing) { return thing.kind == kind; });
  return found;
}

}  // namespace Server
