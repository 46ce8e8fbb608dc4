#include <gtest/gtest.h>

#include "basketball/basketball_character_state_machine.h"
#include "basketball/match/controllers.h"
#include "character/character_movement_default.h"
#include "engine/clock.h"
#include "net/schema/basketball_action.h"
#include "server/room.h"
#include "support/match.h"

using namespace Packet;
using Machine = Game::BasketBallCharacterStateMachine;
using State = Game::BasketBallCharacterStateType;
using Tavi::PacketBuilder;

namespace {

struct Action {
  State state;
  float seconds;
  std::function<void(Machine&)> begin;                             // where their client decides
  std::function<void(Server::Session&, int user)> tell = nullptr;  // everywhere else
};

template <class F>
auto Tell(const F& build) {
  return [=](Server::Session& session, int user) {
    session.Send([=](PacketBuilder& builder) { return build(builder, user); });
  };
}

std::vector<Action> Actions(const Machine& player) {
  static const Packet::Vector3 zero;
  auto design = Game::DesignManager::GetBasketBallDesign();
  auto hastened = [&](Game::TypeDesign::CharacterStatDetailType stat) {
    return 0.8f / (1 + player.GetStatDetail(stat) / 100);
  };
  using Stat = Game::TypeDesign::CharacterStatDetailType;
  return {
      {State::AnkleBreak, 2, [](Machine& each) { each.AnkleBreak(0, true, false); }, Tell([](auto& builder, int user) {
         return CreateBasketballAnkleBreakServerNotify(builder, user, -1, 0, true);
       })},
      {State::AnkleBreak, 0.8f, [](Machine& each) { each.AnkleBreak(0, false, true); },
       Tell([](auto& builder, int user) {
         return CreateBasketballAnkleBreakServerNotify(builder, user, -1, 0, false, true);
       })},
      {State::KnockBack, 0.5f, [](Machine& each) { each.KnockBack(BasketballKnockBackType::Normal); },
       Tell([](auto& builder, int user) { return CreateBasketballKnockBackServerNotify(builder, user); })},
      {State::ScreenFail, 0.5f, [](Machine& each) { each.ScreenFail(nullptr); },
       Tell([](auto& builder, int user) { return CreateBasketballScreenFailServerNotify(builder, -1, user); })},
      {State::ScreenCollision, 1, [](Machine& each) { each.ScreenCollision(true); },
       Tell([](auto& builder, int user) { return CreateBasketballScreenCollisionServerNotify(builder, user, true); })},
      {State::PivotRotation, 0.4f, [](Machine& each) { each.PivotRotation(BasketballPivotRotationType::Left90); },
       Tell([](auto& builder, int user) { return CreateBasketballPivotRotationServerNotify(builder, user); })},
      {State::CatchLooseBall, 0.6f, [](Machine& each) { each.CatchLooseBall(true); },
       Tell([](auto& builder, int user) { return CreateBasketballCatchLooseBallServerNotify(builder, user); })},
      {State::CatchLooseBallDiving, design->DivingCatchMoveTimeSec + design->DivingCatchStandTimeSec,
       [](Machine& each) { each.CatchLooseBallDiving(); },
       Tell([](auto& builder, int user) { return CreateBasketballCatchLooseBallDivingServerNotify(builder, user); })},
      {State::Steal, hastened(Stat::BasketBall_Steal_Speed), [](Machine& each) { each.Steal(); },
       Tell([](auto& builder, int user) {
         return CreateBasketballStealServerNotify(builder, user, false, false, false, 0, &zero, &zero);
       })},
      {State::Block, 1, [](Machine& each) { each.Block(); }, Tell([](auto& builder, int user) {
         return CreateBasketballBlockingServerNotify(builder, user, false, false, false, &zero, &zero);
       })},
      {State::Rebound, 1.3f, nullptr,
       Tell([](auto& builder, int user) { return CreateBasketballReboundServerNotify(builder, user, false, 0, 0); })},
      {State::PenetrationMove, hastened(Stat::BasketBall_Dribble_Penetration_Speed), nullptr,
       Tell([](auto& builder, int user) { return CreateBasketballPenetrationMoveServerNotify(builder, user); })},
  };
}

}  // namespace

// Whoever steers the player: the client that decides, and those that only follow.
class ActionsOf : public testing::TestWithParam<bool> {};
TEST_P(ActionsOf, LastEquallyLongEverywhere) {
  bool isRemote = GetParam();
  PlayedMatch game;
  ASSERT_TRUE(game.Match());
  game.WaitForPlay();
  auto& match = *game.Match();
  match.isAiPlayerEnabled = false;  // nobody is in the way
  auto& player = *match.GetPlayers().back();
  ASSERT_NE(&player, match.GetMatchPlayer());
  if (isRemote) Game::CharacterControllerBase::Bind<Game::CharacterControllerNetworkBasketball>(player.Movement());
  int user = player.UserIndex();
  for (auto& action : Actions(player)) {
    if (!isRemote && !action.begin) continue;
    SCOPED_TRACE(int(action.state));
    if (isRemote)
      game.server.Do([&] {
        for (auto& session : game.server.World().Sessions()) action.tell(*session, user);
      });
    else
      action.begin(player);
    ASSERT_TRUE(game.WaitUntil([&] { return player.Is(action.state); }));
    double start = Engine::Clock::Current().Time();
    ASSERT_TRUE(game.WaitUntil([&] { return !player.Is(action.state); }));
    EXPECT_NEAR(Engine::Clock::Current().Time() - start, action.seconds, 0.1);
    EXPECT_TRUE(player.Is(State::Idle));
  }
}
INSTANTIATE_TEST_SUITE_P(Steered, ActionsOf, testing::Bool());
