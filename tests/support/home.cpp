#include "support/home.h"

#include "game/world/world_manager.h"

using namespace Game;

void Home::GoHome(PlayedGame& game) {
  if (std::exchange(isKnown, true)) {
    game.ReachTitle();
    game.Tap("buttonStart");
    ASSERT_TRUE(game.WaitForCity());
  } else {
    game.EnterCity();
  }
  game.Tap("menu");
  game.Frames(5);
  game.Tap("buttonHouse");
  game.Frames(5);
  game.Tap("buttonYes");
  ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("UIHouseMain"); }));
  game.Frames(5);
}

RoomWorld& Home::Room() { return dynamic_cast<RoomWorld&>(*WorldManager::Instance().CurrentWorld()); }

FurnitureObject* Home::Find(int design) {
  for (auto* piece : Storage().GetFurnitureObjects())
    if (piece->Design().Id == design) return piece;
  return nullptr;
}

FurnitureEditingManager::Furniture Home::Owned(int design) {
  for (auto& item : Editor().TemporaryFurnitureStorage)
    if (item->furnitureDesign->Id == design) return item;
  return nullptr;
}
