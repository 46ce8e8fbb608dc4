/*
 * Keeps a fixed set of accounts for the server to play and tells which of them are free. The
 * constructor signs all of them in and equips those who have no character yet; after that the list
 * doesn't change. Free is worked out from the current sessions at each call and reserves nobody,
 * so a caller that waits before using the result has to check again.
 */
#include "server/features/people.h"

#include <algorithm>

#include "engine/random.h"
#include "server/features/characters.h"
#include "server/features/features.h"
#include "server/local_server.h"
#include "server/room.h"

namespace Server {

People::People(LocalServer& server) : server(server) {
  // The thirty names get 101 to 130 in this order, so a name inserted in the middle shifts the
  // numbers of those after it.
  constexpr int firstIndex = 101;
  int index = firstIndex;
  for (std::string name : {"Mina",  "Theo", "Bora", "Leo",  "Yuna",  "Otto", "Hana",  "Milo", "Sora",  "Ruby",
                           "Jisoo", "Finn", "Nari", "Noah", "Areum", "Ella", "Minho", "Ivy",  "Dami",  "Max",
                           "Seri",  "Kai",  "Gaon", "Lia",  "Doyun", "Zoe",  "Haru",  "Emil", "Garam", "Nora"}) {
    auto account = server.Users().Login("played-" + name, index);
    // Accounts that already have a character keep their name, looks and clothes.
    if (!HasCharacter(*account)) {
      // Seeded by the index, so the same person is made up the same way again: 101 gives the seed
      // 799819.
      Engine::Random random(std::uint64_t(index) * 7919);
      server.Users().Rename(*account, name);
      MakeCharacter(*account, RandomLooks(random));
      Dress(*account, RandomClothes(random));
    }
    people.push_back(account);
    ++index;
  }
}

bool People::Has(int userIndex) const {
  return std::ranges::any_of(people, [=](auto& account) { return account->userIndex == userIndex; });
}

std::vector<std::shared_ptr<Account>> People::Free() const {
  auto free = people;
  std::erase_if(free, [this](auto& account) {
    return std::ranges::any_of(server.World().Sessions(), [&](auto& session) { return session->Owner() == account; });
  });
  auto& random = Engine::Random::Current();
  // Shuffles from the end, swapping entry i with one from 0 to i. The signed i matters for an
  // empty list, where it starts at -1 and the loop is skipped.
  for (int i = int(free.size()) - 1; i > 0; --i)
    std::swap(free[std::size_t(i)], free[std::size_t(random.Range(0, i + 1))]);
  return free;
}

void AddPeople(LocalServer& server) { server.Get<People>(); }

}  // namespace Server
