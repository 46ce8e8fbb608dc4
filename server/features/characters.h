#pragma once
#include <memory>
#include <vector>

#include "net/schema/types.h"
#include "server/accounts.h"

namespace Engine {
class Random;
}

namespace Server {

struct Looks;

// Whether the player has a character yet.
bool HasCharacter(Account& account);
// Wears a part instead of the one of the same type. Does nothing if the part isn't owned.
void PutOn(Looks& looks, int id);
// Creates the player's character, with clothes to wear and some more in the wardrobe.
void MakeCharacter(Account& account, const std::vector<Packet::AppearancePacketInfo>& looks);
std::vector<Packet::AppearancePacketInfo> RandomLooks(Engine::Random& random);
std::vector<int> RandomClothes(Engine::Random& random);
// Puts on these clothes for a role. The player gets those that they don't own yet.
void Dress(Account& account, const std::vector<int>& costumes, Role role = {});

}  // namespace Server
