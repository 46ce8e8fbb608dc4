#pragma once
#include <gtest/gtest.h>

#include <map>

#include "game/startup/account_manager.h"
#include "game/world/world_manager.h"
#include "server/accounts.h"
#include "server/purse.h"
#include "support/game.h"
#include "ui/ui_ids.h"

// A phone whose player has played before, and was given `things`: items, and how many of each.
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

// Places the player `away` metres in front of an object, and taps its icon.
inline void Use(PlayedGame& game, const Engine::SceneObject& thing, float away = 1.1f) {
  game.See("Player").SetPosition(thing.Position() + thing.Forward() * away);
  game.Pass(3);  // until the camera has followed
  game.Tap("icon");
  game.Pass(0.5);
}

inline void EnterTower(PlayedGame& game) {
  Game::WorldManager::Instance().ChangeWorld(Packet::ServerTypeEnum::ZundTowerServer, -1);
  ASSERT_TRUE(game.WaitUntil([&] { return game.Shows(Tavi::UIUserType::ZundTowerMain); }));
  game.Pass(1);
}
