#pragma once

namespace Server {

struct Account;

// Whether the player has this item, or is making it.
bool HasOrMakes(Account& account, int item);

}  // namespace Server
