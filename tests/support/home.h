#pragma once
#include <gtest/gtest.h>

#include "game/housing/furniture/furniture_drag_object.h"
#include "game/housing/furniture/furniture_editing_manager.h"
#include "game/housing/furniture/furniture_object.h"
#include "game/housing/rooms/room_world.h"
#include "support/game.h"

// Tests in a player's own home. A game that is started again on `device` has the same player.
struct Home : testing::Test {
  enum Furniture { Bed = 711001, Chair = 712001, Sofa = 712003, Table = 713001, Picture = 731001, Vase = 733002 };

  void GoHome(PlayedGame& game);

  static Game::RoomWorld& Room();
  // Places the player, with the camera behind them.
  static void Stand(PlayedGame& game, const Engine::Vector3& place, float yaw);
  // Whether any mesh of the object is drawn.
  static bool IsDrawn(const Engine::SceneObject& object);
  static Game::FurnitureObjectStorage& Storage() { return Room().furnitureObjectStorage; }
  static Game::FurnitureEditingManager& Editor() { return Game::FurnitureEditingManager::Instance(); }
  // Null if the room contains no such piece.
  static Game::FurnitureObject* Find(int design);
  // A piece from the inventory. Null if there is none.
  static Game::FurnitureEditingManager::Furniture Owned(int design);
  static void MoveTo(Game::TilePosition position) {
    Editor().DragObject().SetLocation(position, Engine::Vector3::Up());
  }

  std::shared_ptr<Device> device = std::make_shared<Device>();
  bool isKnown = false;
};
