// Two players go from the city into the tower, a match or a race. On the way, their phones sleep, their connections
// break, the network fails or the server sends them to the title. Whatever happens, both are soon in a working world
// again, by tapping only what the screen offers.
#include <random>

#include "engine/log.h"
#include "game/character/character_movement_base.h"
#include "game/character/character_object_base.h"
#include "game/world/world_manager.h"
#include "game/world/world_object.h"
#include "net/connection_manager.h"
#include "server/room.h"
#include "support/two_players.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

using Tavi::ConnectionManager;
using Tavi::ConnectionType;

namespace {

class Wanderers : public TwoPlayers, public testing::WithParamInterface<unsigned> {
 protected:
  Wanderers() { Engine::Log::SetEnabled(false); }
  ~Wanderers() override { Engine::Log::SetEnabled(true); }

  int Draw(int count) { return int(random() % unsigned(count)); }

  // Takes the next step on the way to a gate and through it.
  void GoOn(PlayedGame& game, const char* gate) {
    for (auto* button : {"buttonReady", "buttonPlay", "m_buttonEnter"})
      if (game.CanTap(button)) return game.Tap(button);
    if (game.Shows(Tavi::UIUserType::CityMain) && game.Sees("Player") && game.Sees(gate))
      game.See("Player").Get<Game::CharacterObjectBase>()->GetMovement()->MoveSimpleByPosition(
          game.See(gate).Position());
  }

  std::string Disturb(PlayedGame& game) {
    auto& world = ann.server.World();
    int seconds = 1 + Draw(Draw(2) ? 5 : 100);
    switch (Draw(5)) {
      case 0:
        game.Frame(seconds);
        return "slept " + std::to_string(seconds);
      case 1:
        ann.server.Do([&] { world.DropConnections(); });
        return "lost the line";
      case 2:
        seconds = std::min(seconds, 20);
        ann.server.Do([&] { world.SetReachable(false); });
        Pass(seconds);
        ann.server.Do([&] { world.SetReachable(true); });
        return "had no network for " + std::to_string(seconds);
      case 3:
        ann.server.Do([&] { world.orders.isSilent = true; });
        Pass(seconds = std::min(seconds, 20));
        ann.server.Do([&] { world.orders.isSilent = false; });
        return "heard nothing for " + std::to_string(seconds);
      default:
        ann.server.Do([&] { world.SendAllToTitle(); });
        return "were thrown out";
    }
  }

  // Whether the player is in a world with a working connection, and no popup, loading or waiting blocks the way.
  bool IsWell(PlayedGame& game) {
    game.app.MakeCurrent();
    auto* world = Game::WorldManager::IsInstantiated() ? Game::WorldManager::Instance().CurrentWorld() : nullptr;
    return world && world->GetPlayer() && !Game::WorldManager::Instance().IsChangingWorld() &&
           ConnectionManager::Instance().IsVerified(ConnectionType::World) && !game.Sees("UILoading") &&
           !game.Sees("UILoadingBasketBall") && Tavi::UIManager::Instance().WaitingUICount() == 0 &&
           !game.Shows(Tavi::UISystemType::PopupNotice) && Describe(game).find("Waiting") == std::string::npos;
  }
  void TapOn(PlayedGame& game) {
    for (auto* button : {"buttonOk", "buttonYes", "buttonStart", "buttonListen"})
      if (game.CanTap(button)) return game.Tap(button);
  }
  std::string Describe(PlayedGame& game) {
    game.app.MakeCurrent();
    auto top = Tavi::UIManager::IsInstantiated() ? Tavi::UIManager::Instance().TopUI().Value() : nullptr;
    return top ? top->Id.Name() : "nothing";
  }

  std::mt19937 random{GetParam()};
};

}  // namespace

TEST_P(Wanderers, SoonPlayOnAfterAnyTrouble) {
  constexpr const char* gates[] = {"Gate_ZundTower", "Gate_Basketball", "Gate_Racing"};
  std::string story;
  for (int trouble = 0; trouble < 4; ++trouble) {
    auto *annsWay = gates[Draw(3)], *bobsWay = gates[Draw(3)];
    story += std::string("to ") + annsWay + " and " + bobsWay + ", ";
    for (int steps = Draw(60); steps > 0; --steps) {
      GoOn(ann, annsWay);
      GoOn(bob, bobsWay);
      Pass(Draw(2) ? 0.05 : 0.5);
    }
    story += Disturb(Draw(2) ? ann : bob) + "; ";
    for (auto* game : {&ann, &bob}) {
      bool isWell = false;
      for (int tries = 0; tries < 400 && !isWell; ++tries) {
        TapOn(*game);
        Pass(0.5);
        isWell = IsWell(*game);
      }
      ASSERT_TRUE(isWell) << story << (game == &ann ? "Ann" : "Bob") << " stands before " << Describe(*game);
    }
  }
}
INSTANTIATE_TEST_SUITE_P(By, Wanderers, testing::Range(1u, 4u));
