#pragma once
#include "rules/design/type_design.h"

namespace Server {

struct Account;

// Counts a purchase in a shop for the quests that ask for it.
void CountShopUse(Account& account, Game::TypeDesign::QuestMissionParam shop);

}  // namespace Server
