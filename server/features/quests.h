#pragma once
#include "rules/design/type_design.h"

namespace Server {

struct Account;

// Somebody has bought something in this shop.
void CountShopUse(Account& account, Game::TypeDesign::QuestMissionParam shop);

}  // namespace Server
