/*
 * Floods the game with news from the server while it changes worlds, to check that none of it
 * meets a world that isn't ready. In each frame a chain of rounds sends three messages to every
 * session and then posts itself to the main queue, so that more of them arrive between the steps
 * of loading. The chain rests as soon as the current world has its player. The test then moves on,
 * through four changes in all: into a match and back to the city, twice.
 */
#include <gtest/gtest.h>

#include <functional>

#include "engine/main_queue.h"
#include "engine/tcp_socket.h"
#include "engine/ticks.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/world/world_manager.h"
#include "game/world/world_object.h"
#include "net/connection_manager.h"
#include "net/schema/basketball.h"
#include "net/schema/character.h"
#include "server/room.h"
#include "support/game.h"

using namespace Game;
using Packet::ContentsType;
using Packet::ServerTypeEnum;

// Until the player has appeared in the new world, a server keeps announcing somebody and starting a race and a match,
// also between the steps in which the world's files load.
TEST(EarlyPush, FindsNoHalfReadyWorld) {
  constexpr int other = 77, inOneFrame = 10;
  PlayedGame game;
  game.EnterCity();
  auto& worlds = WorldManager::Instance();
  int user = ModelManager::Instance().GetUserModel().UserIdx;
  std::vector<Packet::RacingPlayerInitInfo> grid{{user, 0}};
  std::vector<int> home{user}, away{other};
  auto isThere = [&] { return worlds.CurrentWorld() && worlds.CurrentWorld()->GetPlayer(); };
  // Counts down from 10, so a frame has at most ten rounds. It is a std::function because it has
  // to call itself from the posted task.
  std::function<void(int)> tell = [&](int times) {
    if (isThere() || times == 0) return;
    game.server.Do([&] {
      for (auto& session : game.server.World().Sessions()) {
        session->Send([](auto& builder) { return Packet::CreateMoveInServerNotifyDirect(builder, other, "Theo"); });
        session->Send([&](auto& builder) { return Packet::CreateRacingInitServerNotifyDirect(builder, &grid); });
        session->Send(
            [&](auto& builder) { return Packet::CreateBasketballInitServerNotifyDirect(builder, &home, &away); });
      }
    });
    game.server.Settle();
    Engine::TcpSocket::Settle();
    Engine::MainQueue::Current()->Post([&tell, times] { tell(times - 1); });
  };
  auto telling = Engine::EveryFrame().Subscribe([&] { tell(inOneFrame); });
  auto arrives = [&](ServerTypeEnum type) {
    // The type alone may match before the player is there, so all three conditions have to hold
    // together.
    return game.WaitUntil([&] {
      return worlds.CurrentWorldType() == type && isThere() &&
             Tavi::ConnectionManager::Instance().IsVerified(Tavi::ConnectionType::World);
    });
  };
  for (auto [contents, mode] : {std::pair{ContentsType::Racing, TypeDesign::MatchingMode::Solo_2},
                                {ContentsType::Basketball, TypeDesign::MatchingMode::Team_1on1}}) {
    worlds.ChangeWorldForMatch(contents, 0, int(mode));
    ASSERT_TRUE(arrives(ServerTypeEnum::ContentsServer));
    worlds.ChangeWorld(ServerTypeEnum::WorldServer, 0);
    ASSERT_TRUE(arrives(ServerTypeEnum::WorldServer));
  }
}
