/*
 * Runs two games in turn within one process, each of which has to be made current before the
 * shared Instance() calls answer for it.
 */
#include "support/two_players.h"

#include <chrono>
#include <thread>

#include "game/character/character_object_default.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/world/world_manager.h"
#include "game/world/world_object.h"

using namespace Game;

TwoPlayers::TwoPlayers() {
  for (auto [player, index] : {std::pair{&ann, &annIndex}, {&bob, &bobIndex}}) {
    // The index is read before the other player enters, while this player's game is still the
    // current one.
    player->EnterCity();
    *index = ModelManager::Instance().GetUserModel().UserIdx;
  }
}

void TwoPlayers::Frame() {
  ann.Frame();
  bob.Frame();
  std::this_thread::sleep_for(std::chrono::microseconds(200));
}

CharacterObjectDefault* TwoPlayers::See(int userIndex, PlayedGame& by) {
  by.app.MakeCurrent();
  auto* world = WorldManager::Instance().CurrentWorld();
  return world ? world->GetCharacter<CharacterObjectDefault>(userIndex) : nullptr;
}
