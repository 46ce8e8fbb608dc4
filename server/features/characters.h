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

// Whether the account has somebody to play with yet.
bool HasCharacter(Account& account);
// Owned parts only, each in the place of the one of its type.
void PutOn(Looks& looks, int id);
// Dressed for a start, with some more in the wardrobe.
void MakeCharacter(Account& account, const std::vector<Packet::AppearancePacketInfo>& looks);
// Somebody who looks like nobody else, mostly.
std::vector<Packet::AppearancePacketInfo> RandomLooks(Engine::Random& random);
std::vector<int> RandomClothes(Engine::Random& random);
// What isn't owned yet, is from now on.
void Dress(Account& account, const std::vector<int>& costumes, Role role = {});

}  // namespace Server
