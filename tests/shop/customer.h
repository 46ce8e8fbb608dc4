#pragma once
#include <map>

#include "game/startup/account_manager.h"
#include "server/accounts.h"
#include "server/purse.h"
#include "support/game.h"

// Whoever plays on this phone has played before, and owns these: items and how many of each.
inline std::shared_ptr<Device> DeviceOfOwner(std::map<int, int> things) {
  auto device = std::make_shared<Device>();
  PlayedGame game(device);
  game.EnterCity();
  game.server.Do([&, user = Game::AccountManager::Instance().UserIdx] {
    auto& purse = game.server.Users().Find(user)->Of<Server::Purse>();
    for (auto [item, count] : things) purse.Give(item, count);
  });
  return device;
}
