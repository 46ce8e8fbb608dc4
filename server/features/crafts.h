#pragma once

namespace Server {

struct Account;

// Whether the player has such a thing, or is making it.
bool HasOrMakes(Account& account, int item);

}  // namespace Server
