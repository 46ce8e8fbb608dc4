/*
 * Brings the player into their own home and gives tests short ways to its furniture. GoHome has to
 * come first, because the room and its storage are reached through the current world.
 */
#include "support/home.h"

#include <algorithm>

#include "engine/world/mesh_renderer.h"
#include "game/world/world_manager.h"

using namespace Game;

void Home::GoHome(PlayedGame& game) {
  // Only the first call signs in a new guest. A later game on the same device skips the terms.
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

// Throws std::bad_cast while the current world is of another kind.
RoomWorld& Home::Room() { return dynamic_cast<RoomWorld&>(*WorldManager::Instance().CurrentWorld()); }

void Home::Stand(PlayedGame& game, const Engine::Vector3& place, float yaw) {
  game.See("Player").SetPose(place, Engine::Quaternion::FromEuler(0, yaw, 0));
  Room().ResetToDefaultCameraRotation();
  game.Pass(1);
}

bool Home::IsDrawn(const Engine::SceneObject& object) {
  return std::ranges::any_of(object.GetAllInTree<Engine::MeshRenderer>(), &Engine::MeshRenderer::IsPresent);
}

FurnitureObject* Home::Find(int design) {
  // The first match wins if the room has several pieces of one design.
  for (auto* piece : Storage().GetFurnitureObjects())
    if (piece->Design().Id == design) return piece;
  return nullptr;
}

FurnitureEditingManager::Furniture Home::Owned(int design) {
  for (auto& item : Editor().TemporaryFurnitureStorage)
    if (item->furnitureDesign->Id == design) return item;
  return nullptr;
}
