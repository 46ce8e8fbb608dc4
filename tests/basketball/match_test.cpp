#include "support/match.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "core/constant.h"
#include "core/sound_manager.h"
#include "core/virtual_camera_manager.h"
#include "engine/camera.h"
#include "engine/canvas/text.h"
#include "engine/input/played_events.h"
#include "engine/rect_transform.h"
#include "engine/scene.h"
#include "engine/world/skinned_mesh.h"
#include "engine/world/sprite_renderer.h"
#include "game/basketball/ball/ball_picture.h"
#include "game/basketball/ball/ball_state_machine.h"
#include "game/basketball/bots/behaviour_tree.h"
#include "game/basketball/match/world_object_basketball.h"
#include "game/basketball/screens/effect_screens.h"
#include "game/basketball/screens/panel_basketball_navigation.h"
#include "game/basketball/screens/result_screen.h"
#include "game/character/character_controller_base.h"
#include "game/character/character_movement_default.h"
#include "game/character/character_object_default.h"
#include "game/character/look/character_appearance.h"
#include "game/chat/chatting_manager.h"
#include "game/data/model/contents_models.h"
#include "game/data/model/user_model.h"
#include "game/world/world_manager.h"
#include "net/schema/basketball.h"
#include "net/schema/character.h"
#include "net/schema/connection.h"
#include "server/room.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

using Game::WorldManager, Game::WorldObjectBasketBall;
using Packet::BasketballPose;
using Ceremony = Game::StateCeremonyInfo::Type;
using Tavi::PacketBuilder, Tavi::UIUserType;
using State = Game::BasketBallCharacterStateType;

namespace {

class Match : public testing::Test {
 protected:
  static WorldObjectBasketBall* World() { return PlayedMatch::Match(); }
  static auto& Opponent() {
    auto players = World()->GetPlayers();
    return **std::ranges::find_if(players, [](auto* each) { return !each->IsMyTeam(*World()->GetMatchPlayer()); });
  }
  static bool Hears(const std::string& sound) {
    return std::ranges::any_of(Tavi::SoundManager::Instance().Effects(false).Sources(), [&](auto& source) {
      return source && source->IsPlaying() && source->Clip()->name.find(sound) != std::string::npos;
    });
  }
  // From the server to everybody on the court.
  template <class F>
  void Tell(const F& build) {
    game.server.Do([&] {
      for (auto& session : game.server.World().Sessions()) session->Send(build);
    });
  }
  void SetReachable(bool value) {
    game.server.Do([&] { game.server.World().SetReachable(value); });
  }
  auto Reset(int home, int away, int milliseconds) {
    int owner = World()->GetMatchPlayer()->UserIndex();
    return [=](PacketBuilder& builder) {
      return Packet::CreateBasketballPlayResetServerNotify(builder, 0, owner, home, away, milliseconds);
    };
  }

  PlayedMatch game;
};

}  // namespace

TEST_F(Match, BeginsWithBothTeamsOnTheCourt) {
  ASSERT_TRUE(World());
  auto& match = *World();
  EXPECT_TRUE(game.Shows(UIUserType::BasketBallEntry));
  ASSERT_EQ(match.GetPlayers().size(), 6u);
  auto& mine = *match.GetMatchPlayer();
  int mates = 0;
  for (auto* player : match.GetPlayers()) {
    mates += player->IsMyTeam(mine);
    EXPECT_EQ(player->Parent()->Model()->ContentsStorageModel->Current().first, Packet::ContentsType::Basketball);
  }
  EXPECT_EQ(mates, 3);

  game.Pass(6);
  EXPECT_TRUE(match.TimerGame.IsPaused());
  EXPECT_TRUE(match.WorldInfo()->Ball->IsOwned(mine));
  game.Pass(3.7);
  EXPECT_TRUE(game.Shows(UIUserType::BasketBallMain));
  EXPECT_FALSE(match.TimerGame.IsPaused());
  EXPECT_NEAR(match.RemainingTimeGameForUI(), 179.5f, 1);
  for (auto* player : match.GetPlayers()) {
    EXPECT_TRUE(player->Is(State::Idle));
    auto* position = player->Object().GetInTree<Game::BasketBallUserPositionIcon>();
    EXPECT_TRUE(position && position->Object().Get<Engine::SpriteRenderer>()->GetSprite());
  }

  EXPECT_EQ(mine.Pose, BasketballPose::TripleThreat);
  auto start = mine.Position();
  game.HoldKey('w');
  game.Pass(0.5);
  game.ReleaseKey('w');
  EXPECT_LT(mine.Position().z, start.z - 0.2f) << "up on the stick is towards the basket";
  EXPECT_EQ(mine.Pose, BasketballPose::Dribble);
}

// Over a slow line, others come a moment before the server says what they play.
TEST_F(Match, APositionThatIsToldLateIsSeen) {
  constexpr int user = 7777, center = 4;
  Tell([](PacketBuilder& builder) { return Packet::CreateMoveInServerNotifyDirect(builder, user, "Theo"); });
  ASSERT_TRUE(game.WaitUntil([] { return World()->FindPlayer(user) != nullptr; }));
  game.Frames(2);
  Tell([](PacketBuilder& builder) {
    std::vector infos{Packet::CreateUserStatInitInfo(builder, user, center)};
    return Packet::CreateUserContentsInitServerNotifyDirect(builder, Packet::ContentsType::Basketball, &infos);
  });
  auto* icon = World()->FindPlayer(user)->Object().GetInTree<Game::BasketBallUserPositionIcon>();
  EXPECT_TRUE(game.WaitUntil([&] { return icon->Object().Get<Engine::SpriteRenderer>()->GetSprite() != nullptr; }, 3));
}

// A sequence that is cut short has still switched everything on again.
TEST_F(Match, ANewPlayCutsTheOldOneShort) {
  ASSERT_TRUE(World());
  auto& match = *World();
  EXPECT_FALSE(match.GetMatchPlayer()->Object().IsActive());
  Tell(Reset(7, 5, 60'400));
  EXPECT_TRUE(game.WaitUntil([&] { return match.ScoreHome().Value() == 7; }));
  EXPECT_TRUE(match.GetMatchPlayer()->Object().IsActive());
  EXPECT_TRUE(match.TimerGame.IsPaused());
  EXPECT_FALSE(match.isAiPlayerEnabled) << "bots wait for the new play";
  EXPECT_EQ(match.IsHomeTeamAttack, match.GetMatchPlayer()->IsHomeTeam);
  game.Pass(3.6);
  EXPECT_FALSE(match.TimerGame.IsPaused());
  EXPECT_TRUE(match.isAiPlayerEnabled);
  EXPECT_NEAR(match.RemainingTimeAttackForUI(), 18, 0.3f);

  // Who stands behind the line has cleared the ball already.
  match.GetMatchPlayer()->Movement().MoveSimpleByPosition(match.WorldInfo()->RimCenterPosPlane);
  Tell(
      [](PacketBuilder& builder) { return Packet::CreateBasketballAttackTimeClearServerNotify(builder, false, true); });
  EXPECT_TRUE(game.WaitUntil([&] { return match.IsEnabledBallOutLine(); }));
  EXPECT_FALSE(match.Shoot(*match.GetMatchPlayer())) << "behind the line first";
  Tell([](PacketBuilder& builder) {
    return Packet::CreateBasketballTimeOverServerNotify(builder, Packet::BasketballTimeStopTypeEnum::TimeOver);
  });
  EXPECT_TRUE(game.WaitUntil([&] { return match.RemainingTimeGameForUI() == 0; }));
  EXPECT_FALSE(match.isAiPlayerEnabled);
  EXPECT_FALSE(match.IsHomeTeamAttack.has_value());

  // A phone that slept hears of it all at once.
  Tell(Reset(8, 5, 60'400));
  Tell([](PacketBuilder& builder) {
    return Packet::CreateBasketballTimeOverServerNotify(builder, Packet::BasketballTimeStopTypeEnum::AttackTimeOver);
  });
  EXPECT_TRUE(game.WaitUntil([&] { return match.ScoreHome().Value() == 8; }));
  game.Frames(3);
  EXPECT_TRUE(game.Shows(UIUserType::BasketBallEffectAttackTimeOver));
  EXPECT_TRUE(match.TimerGame.IsPaused());
}

TEST_F(Match, ANicePassHelpsAsLongAsTheRingSays) {
  game.WaitForPlay();
  World()->isAiPlayerEnabled = false;
  auto& mine = *World()->GetMatchPlayer();
  auto* ring = mine.Object().Find("timer ring");
  mine.Marker()->ShowIcon(Game::BasketBallMarker::IconType::NicePass);
  EXPECT_TRUE(ring->IsActive());
  game.Pass(Game::DesignManager::GetBasketBallDesign()->BuffNicePassTimeSec - 0.1);
  EXPECT_TRUE(ring->IsActive());
  game.Pass(0.2);
  EXPECT_FALSE(ring->IsActive());
}

TEST_F(Match, WhatThePlayerDoesIsCountedOnTheirScreen) {
  using enum Game::BasketBallRecordType;
  game.WaitForPlay();
  World()->isAiPlayerEnabled = false;
  for (auto [type, shown] : {std::pair(Assist, "Assists 1"), {Rebound, "Rebounds 1"}, {Assist, "Assists 2"}}) {
    World()->AddPersonalRecord(type, 1);
    game.Frames(3);
    EXPECT_EQ(game.Read("textTypeLatest") + " " + game.Read("textCountLatest"), shown);
  }
}

TEST_F(Match, ABotThatGetsTheBallBackPausesAnew) {
  game.WaitForPlay();
  World()->isAiPlayerEnabled = false;
  auto& mine = *World()->GetMatchPlayer();
  Game::BehaviourTree thoughts(R"({"is": "Repeat", "children": [{"is": "Priority", "children": [{
      "is": "IsOwnBall", "children": [{"is": "Sequencer", "children": [
          {"is": "WaitRange", "durationMin": 1, "durationMax": 1}, {"is": "Shoot"}]}]}]}]})",
                               "test", mine);
  auto think = [&](Game::BasketBallCharacterStateMachine& holder, double seconds) {
    World()->WorldInfo()->Ball->Own(holder, false);
    for (double passed = 0; passed < seconds; passed += 1.0 / 60) {
      game.Frame();
      thoughts.Update();
    }
    return mine.IsShooting(true);
  };
  EXPECT_FALSE(think(mine, 0.5));
  EXPECT_FALSE(think(Opponent(), 1));
  EXPECT_FALSE(think(mine, 0.8));
  EXPECT_TRUE(think(mine, 0.4));
}

TEST_F(Match, ABotThatChangesItsMindRunsOn) {
  game.WaitForPlay();
  World()->isAiPlayerEnabled = false;
  auto& bot = Opponent();
  auto& mine = *World()->GetMatchPlayer();
  Game::BehaviourTree thoughts(R"({"is": "Priority", "children": [
      {"is": "IsOwnBall", "children": [{"is": "MoveToGoalPost"}]}, {"is": "MoveToBall"}]})",
                               "test", bot);
  bot.Movement().MoveSimpleByPosition({0, 0, 10});
  mine.Movement().MoveSimpleByPosition({6, 0, 10});
  for (auto* holder : {&mine, &bot}) {
    World()->WorldInfo()->Ball->Own(*holder, false);
    thoughts.Update();
    EXPECT_TRUE(bot.GetController()->HasInput()) << (holder == &bot);
  }
}

// Also with one who isn't in the area that they look after first.
TEST_F(Match, BotsStayWithTheOneWhomTheyGuard) {
  constexpr double thought = 5.0 / 60;
  game.WaitForPlay();
  auto& match = *World();
  auto& mine = *match.GetMatchPlayer();
  match.isAiPlayerEnabled = false;
  game.Pass(thought);
  for (auto* player : match.GetPlayers())
    player->Movement().MoveSimpleByPosition({0, 0, player->IsMyTeam(mine) ? 1.f : 13.f});
  match.WorldInfo()->Ball->Own(mine, false);
  match.isAiPlayerEnabled = true;
  for (int i = 0; i < 6; ++i) {
    game.Pass(thought);
    for (auto* player : match.GetPlayers())
      EXPECT_TRUE(player->IsMyTeam(mine) || player->GetController()->HasInput()) << i;
  }
}

TEST_F(Match, DefendersStayWithTheBallWhenAllAreGuarded) {
  game.WaitForPlay();
  auto& match = *World();
  auto& mine = *match.GetMatchPlayer();
  match.isAiPlayerEnabled = false;
  game.Pass(2);
  float x[2] = {-0.75f, -0.75f};
  for (auto* player : match.GetPlayers()) {
    bool defends = !player->IsMyTeam(mine);
    player->Movement().MoveSimpleByPosition({std::exchange(x[defends], x[defends] + 0.75f), 0, defends ? 9.4f : 8});
    player->LookAt(match.WorldInfo()->RimCenterPosPlane);
  }
  match.WorldInfo()->Ball->Own(mine, false);
  match.isAiPlayerEnabled = true;
  game.Pass(0.1);
  for (auto* player : match.GetPlayers())
    EXPECT_FALSE(!player->IsMyTeam(mine) && player->GetController()->HasInput()) << int(player->ContentsPosition());
}

// Even if nobody is free for a pass.
TEST_F(Match, ABotWithTheBallStaysUnderTheHoop) {
  game.WaitForPlay();
  auto& match = *World();
  auto& mine = *match.GetMatchPlayer();
  auto rim = match.WorldInfo()->RimCenterPosPlane;
  for (auto* bot : match.GetPlayers()) {
    if (bot->IsMyTeam(mine)) continue;
    match.isAiPlayerEnabled = false;
    game.Pass(2);
    for (auto* other : match.GetPlayers()) other->Movement().MoveSimpleByPosition({0, 0, 13});
    bot->Movement().MoveSimpleByPosition(rim);
    mine.Movement().MoveSimpleByPosition(rim + Engine::Vector3{1, 0, 0});
    match.WorldInfo()->Ball->Own(*bot, false);
    match.isAiPlayerEnabled = true;
    for (int i = 0; i < 90 && match.WorldInfo()->Ball->IsOwned(*bot) && bot->Is(State::Idle); ++i) {
      EXPECT_FALSE(bot->GetController()->HasInput()) << i;
      game.Frame();
    }
  }
}

// No answer would come.
TEST_F(Match, NobodyBeginsWhatTheServerCantHear) {
  game.WaitForPlay();
  auto& mine = *World()->GetMatchPlayer();
  SetReachable(false);
  game.Pass(0.5);
  World()->WorldInfo()->Ball->Own(mine, false);
  World()->Pass(mine);
  game.Pass(1);
  // Nor does who is already on the way past a defender bump into them.
  World()->isAiPlayerEnabled = false;
  for (int drives = 0; drives < 6 && mine.Is(State::Idle); ++drives) {
    mine.Movement().MoveSimpleByPosition({0, 0, 6});
    Opponent().Movement().MoveSimpleByPosition({0, 0, 5});
    mine.PenetrationMoveInfo.IsSetResponse = true;
    mine.ChangeState(State::PenetrationMove);
    game.Pass(1);
  }
  SetReachable(true);
  for (auto* player : World()->GetPlayers())
    EXPECT_TRUE(game.WaitUntil([&] { return player->Is(State::Idle); }, 3)) << int(player->CurrentState()->Type());
  EXPECT_TRUE(game.WaitUntil([] { return WorldObjectBasketBall::IsHeard(); }));
}

TEST_F(Match, WhoeverRunsAwayWhileTheLineIsDownIsNotGuardedForEver) {
  game.WaitForPlay();
  World()->isAiPlayerEnabled = false;
  auto &mine = *World()->GetMatchPlayer(), &opponent = Opponent();
  World()->WorldInfo()->Ball->Own(opponent, false);
  opponent.Movement().MoveSimpleByPosition({8, 0, 10});
  mine.Movement().MoveSimpleByPosition({7, 0, 10});
  ASSERT_TRUE(game.WaitUntil([&] { return mine.MarkedCharacter == &opponent; }));
  mine.Steal();
  SetReachable(false);
  game.Pass(0.5);
  opponent.Movement().MoveSimpleByPosition({0, 0, 10});
  game.Pass(1);
  SetReachable(true);
  ASSERT_TRUE(game.WaitUntil([&] { return WorldObjectBasketBall::IsHeard() && mine.Is(State::Idle); }));
  EXPECT_TRUE(game.WaitUntil([&] { return !mine.MarkedCharacter; }, 3));
}

// Another phone's player may be set right into one's own.
TEST_F(Match, NobodyIsPushedOffTheCourt) {
  game.WaitForPlay();
  World()->isAiPlayerEnabled = false;
  auto& mine = *World()->GetMatchPlayer();
  auto& opponent = Opponent();
  for (Engine::Vector3 corner : {Engine::Vector3{9.2f, 0, 13.4f}, {-9.2f, 0, 13.4f}, {9.2f, 0, -1.6f}})
    for (float share : {0.995f, 0.98f, 0.95f, 1.f}) {
      mine.Movement().MoveSimpleByPosition(corner);
      for (int i = 0; i < 30; ++i) {
        opponent.Movement().MoveSimpleByPosition(mine.Position() * share);
        game.Frame();
      }
      Engine::Vector3 place = mine.Position();
      EXPECT_TRUE(std::abs(place.x) < 9.7f && place.z > -2.1f && place.z < 13.9f && std::abs(place.y) < 2.5f)
          << place.x << " " << place.y << " " << place.z << " by " << share;
    }
}

// Who guards somebody stands there with arms spread.
TEST_F(Match, WhoRunsIntoSpreadArmsTouchesThem) {
  game.WaitForPlay();
  World()->isAiPlayerEnabled = false;
  auto& mine = *World()->GetMatchPlayer();
  auto& opponent = Opponent();
  opponent.Movement().MoveSimpleByPosition(mine.Position() + Engine::Vector3(0.3f, 0, -1));
  opponent.MarkFromServer(&mine);
  bool touches = false;
  game.HoldKey('w');
  for (int i = 0; i < 60 && !touches; ++i) {
    game.Frame();
    touches = mine.GetController()->GetCharacterCollisionInfo() || mine.Is(State::KnockBack);
  }
  game.ReleaseKey('w');
  EXPECT_TRUE(touches);
}

// Most opponents are bots that this very client steers.
TEST_F(Match, WhoRunsIntoAPersonsScreenIsHeld) {
  constexpr int tries = 20;
  game.WaitForPlay();
  auto& match = *World();
  match.isAiPlayerEnabled = false;
  auto& mine = *match.GetMatchPlayer();
  auto& opponent = Opponent();
  auto players = match.GetPlayers();
  auto& mate = **std::ranges::find_if(players, [&](auto* each) { return each != &mine && each->IsMyTeam(mine); });
  for (auto* other : players) other->Movement().MoveSimpleByPosition({8, 0, 10});
  match.WorldInfo()->Ball->Own(mate, false);
  bool isHeld = false;
  for (int i = 0; i < tries && !isHeld; ++i) {
    mine.Movement().MoveSimpleByPosition({0, 0, 6});
    mine.LookAt({-1, 0, 6});
    mine.Screen(true);
    game.Pass(0.5);
    opponent.Movement().MoveSimpleByPosition({-1, 0, 6});
    for (int frame = 0; frame < 30 && !isHeld; ++frame) {
      opponent.LookAt({0, 0, 6});
      opponent.Movement().MovePhysicsByVelocity({3, 0, 0}, false, 1);
      game.Frame();
      isHeld = opponent.Is(State::ScreenCollision) || opponent.Is(State::KnockBack);
    }
  }
  EXPECT_TRUE(isHeld);
}

TEST_F(Match, WhoHasBoxedOutPassesThroughNobody) {
  game.WaitForPlay();
  World()->isAiPlayerEnabled = false;
  auto& mine = *World()->GetMatchPlayer();
  auto& opponent = Opponent();
  int solid = opponent.Object().Layer();
  mine.Boxout(true);
  EXPECT_NE(opponent.Object().Layer(), solid);
  opponent.Boxout(true);
  mine.Boxout(false);
  EXPECT_EQ(opponent.Object().Layer(), solid);
}

// Whoever stands still, untrained, between the walls.
TEST_F(Match, ThereIsAShotFromEverywhere) {
  ASSERT_TRUE(World());
  constexpr float step = 0.1f;
  auto isForAnybody = [](auto& zone) {
    auto shots = Game::DesignManager::GetBasketBallShootDesignsByZoneId(zone->Id);
    return zone->JumpStatMax <= 0 && zone->TriggerProbabilityStat == Game::TypeDesign::CharacterStatDetailType::None &&
           !shots.empty() && !shots.front()->IsRequiredInput;
  };
  int gaps = 0;
  for (float x = -9.5f; x < 9.5f; x += step)
    for (float z = -2.8f; z < 13.7f; z += step)
      gaps += std::ranges::none_of(WorldObjectBasketBall::GetZoneDesignsByPosition({x, 0, z}), isForAnybody);
  EXPECT_EQ(gaps, 0);
}

// A touch is a fake, a longer one a shot.
TEST_F(Match, AHeldButtonShoots) {
  using enum Engine::WindowEventKind;
  ASSERT_TRUE(World());
  game.WaitForPlay();
  World()->isAiPlayerEnabled = false;  // nobody is in the way
  auto& mine = *World()->GetMatchPlayer();
  auto& ball = *World()->WorldInfo()->Ball;
  mine.Movement().MoveSimpleByPosition(World()->WorldInfo()->RimCenterPosPlane + Engine::Vector3{3, 0, 6.5f});
  auto hold = [&](double seconds) {
    auto button = game.See("buttonShoot").Rect()->WorldRect().Center();
    Engine::Played::Touch(TouchDown, button);
    game.Pass(seconds);
    Engine::Played::Touch(TouchUp, button);
    game.Pass(1);
  };
  hold(0.1);
  EXPECT_TRUE(mine.ShootFakeInfo.IsFake);
  EXPECT_TRUE(ball.IsOwned(mine));
  hold(0.5);
  EXPECT_FALSE(mine.ShootFakeInfo.IsFake);
  EXPECT_FALSE(ball.IsOwned(mine));
}

TEST_F(Match, AnAttackCountsItsLastSeconds) {
  ASSERT_TRUE(World());
  game.WaitForPlay();
  auto& match = *World();
  match.isAiPlayerEnabled = false;
  std::string side = *match.IsHomeTeamAttack ? "home" : "away";
  // Clocks are set at any moment, and times are rounded.
  for (int i = 0; i < 20; ++i) {
    match.TimerAttack.SetRemainingTimeSec(18).Pause();
    game.Frame();
    EXPECT_EQ(game.Read("attack time " + side), "18");
  }
  match.TimerAttack.Resume();
  match.TimerAttack.SetRemainingTimeSec(5.4f);
  game.Pass(0.3);
  EXPECT_EQ(game.Read("attack time " + side), "6");
  EXPECT_FALSE(game.Sees("attack time effect " + side));
  game.Pass(1.6);
  EXPECT_FALSE(game.Sees("attack time " + side));
  EXPECT_GT(game.See("last 4").LocalScale().x, 0.9f);
  EXPECT_EQ(game.See("last 5").LocalScale().x, 0);
  match.AttackTimeStop();
  EXPECT_FALSE(game.Sees("attack time effect " + side));
}

// Over a slow line, others have caught it before it is seen to miss.
TEST_F(Match, AMissStopsOnlyTheAttackItBelongsTo) {
  constexpr int fromTheLine = 1, miss = 3;
  constexpr float flight = 1;
  game.WaitForPlay();
  auto& match = *World();
  match.isAiPlayerEnabled = false;
  auto& ball = *match.WorldInfo()->Ball;
  for (bool isCaught : {false, true}) {
    match.TimerAttack.Resume();
    ball.Shoot(match.GetMatchPlayer()->Position(), Game::DesignManager::GetBasketBallShootDesign(fromTheLine),
               Game::DesignManager::GetBasketBallGoalDesign(miss), flight, {});
    if (isCaught)
      Tell([](PacketBuilder& builder) {
        return Packet::CreateBasketballAttackTimeClearServerNotify(builder, false, true);
      });
    game.Pass(flight + 0.1);
    EXPECT_EQ(match.IsPausedTimerAttack(), !isCaught);
    EXPECT_EQ(match.IsHomeTeamAttack.has_value(), isCaught);
  }
}

// Over a slow line, it has met the rim here before the block is seen.
TEST_F(Match, ABlockedShotLeavesTheAttackItsClock) {
  constexpr int fromTheLine = 1, miss = 3;
  game.WaitForPlay();
  auto& match = *World();
  match.isAiPlayerEnabled = false;
  auto& mine = *match.GetMatchPlayer();
  match.WorldInfo()->Ball->Shoot(mine.Position(), Game::DesignManager::GetBasketBallShootDesign(fromTheLine),
                                 Game::DesignManager::GetBasketBallGoalDesign(miss), 0, {});
  game.Frames(2);
  EXPECT_FALSE(match.IsHomeTeamAttack.has_value());
  match.isAiPlayerEnabled = true;
  Opponent().IsSimulator = true;
  Opponent().Block();
  Opponent().BlockInfo.IsSetResponse = Opponent().BlockInfo.Success = true;
  game.Pass(0.4);
  EXPECT_EQ(match.IsHomeTeamAttack, mine.IsHomeTeam);
  EXPECT_FALSE(match.IsPausedTimerAttack());
}

// From a hand that stretches towards the ball it must not jump back.
TEST_F(Match, WhatIsOutOfReachIsNeitherBlockedNorIntercepted) {
  constexpr int miss = 3;
  constexpr float window = 1, ahead = 0.22f;
  game.WaitForPlay();
  auto& match = *World();
  match.isAiPlayerEnabled = false;
  auto &mine = *match.GetMatchPlayer(), &guard = Opponent();
  auto& ball = *match.WorldInfo()->Ball;
  auto rim = match.WorldInfo()->RimCenterPosPlane;
  mine.IsSimulator = guard.IsSimulator = true;
  for (auto [seconds, isBlockable] : {std::pair(0.3, true), {0.58, false}}) {
    mine.Movement().MoveSimpleByPosition(rim + Engine::Vector3{0, 0, 6});
    guard.Movement().MoveSimpleByPosition(rim + Engine::Vector3{0, 0, 5});
    guard.LookAt(mine.PlanePosition());
    ball.Own(mine, false);
    mine.Shoot();
    mine.ShootFake(false);
    mine.ShootInfo.IsSetResponse = true;
    mine.ShootInfo.GoalDesign = Game::DesignManager::GetBasketBallGoalDesign(miss);
    game.Pass(seconds);
    guard.Block();
    EXPECT_EQ(guard.BlockInfo.IsBlockable, isBlockable) << "after " << seconds;
    guard.Idle(true, true);
    game.Pass(2);
  }

  // Before it moves, nobody knows where it will be.
  ball.Own(mine, false);
  auto place = ball.Object().Position() + Engine::Vector3{0, 0, 1};
  ball.Pass(mine, guard, {}, {}, place + Engine::Vector3{1, 0, 0}, 9, window);
  EXPECT_FALSE(ball.TryIntercept(place, ahead));

  // Nor does it fly past its receiver, however long a frame takes.
  game.Frame(0.5);
  EXPECT_LT(Engine::Distance(ball.Object().Position(), guard.Position()), 2);
}

// Nobody comes for it.
TEST_F(Match, ALooseBallComesToRestOnTheFloor) {
  ASSERT_TRUE(World());
  game.WaitForPlay();
  World()->isAiPlayerEnabled = false;
  auto& ball = *World()->WorldInfo()->Ball;
  ball.Loose({0, 3, 0}, false);
  float lowest = 1, highest = 0;
  game.Pass(7);
  for (int i = 0; i < 20; ++i) {
    game.Pass(0.1);
    float height = ball.Object().Position().y;
    lowest = std::min(lowest, height);
    highest = std::max(highest, height);
  }
  EXPECT_TRUE(ball.Is(Game::BasketBallBallStateType::Loose));
  EXPECT_NEAR(lowest, ball.Radius, 0.01f);
  EXPECT_NEAR(highest, ball.Radius, 0.01f);
}

TEST_F(Match, EndsWithACeremonyAndLeadsBackToTheCity) {
  ASSERT_TRUE(World());
  auto& match = *World();
  game.Pass(10);
  constexpr int nobody = -1;
  // Told in any order, and somebody who has left.
  std::vector<Packet::BasketballResultStatPacketInfo> results{{-7, 1, 1, 1, 1, 1, 1, 0, 0, false}};
  for (auto* player : match.GetPlayers())
    results.insert(results.begin(), {player->UserIndex(), 1, 2, 3, 4, 5, 6, 0, 0, player == match.GetMatchPlayer()});
  bool isHome = match.GetMatchPlayer()->IsHomeTeam;
  Tell([&](PacketBuilder& builder) {
    return Packet::CreateBasketballEndServerNotifyDirect(builder, nobody, 9, 9, &results, 100, -3);
  });
  ASSERT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::BasketBallEffectGameOver); }));
  EXPECT_FALSE(match.CanMoveNotify());
  auto& ball = *match.WorldInfo()->Ball;
  ball.TimerLongHold.SetRemainingTimeSec(0);
  EXPECT_TRUE(game.WaitUntil([&] { return Hears(isHome ? "Defeat" : "Victory"); }, 1));
  EXPECT_FALSE(ball.IsCheckedLongHoldPenalty) << "nobody holds it too long any more";
  game.Pass(4.1);
  std::map<std::pair<Ceremony, int>, int> poses;
  for (auto* player : match.GetPlayers())
    if (player->Is(State::Ceremony)) ++poses[{player->CeremonyInfo.CeremonyType, player->CeremonyInfo.Value}];
  EXPECT_EQ(poses.size(), 6u) << "winners and losers, each in a pose of their own";
  game.Pass(5);
  EXPECT_EQ(game.Read("textScoreHome") + ":" + game.Read("textScoreAway"), "9:9");
  EXPECT_EQ(game.Sees("m_imageVictory"), !isHome) << "nobody wins a draw but those who came";
  EXPECT_TRUE(game.Sees("panelAwayVictory") && game.Sees("panelHomeLose") && !game.Sees("panelHomeVictory"));
  EXPECT_EQ(game.Read("textRankingScore"), "100");
  int rows = 0, mine = 0;
  for (auto* row : Engine::Scenes::Current().FindAll<Game::BasketBallResultElementUI>()) {
    if (!row->Object().IsActive()) continue;
    ++rows;
    mine += row->Object().Find("mine")->IsActive();
  }
  EXPECT_EQ(rows, 6);
  EXPECT_EQ(mine, 1);
  game.Pass(2);
  EXPECT_EQ(game.Read("textRankingScore"), "97");
  EXPECT_EQ(game.Read("textRewardScore"), "3");
  EXPECT_FALSE(game.Sees("ImageScoreUp"));
  game.Tap("buttonExit");
  EXPECT_TRUE(game.WaitUntil([&] {
    return WorldManager::Instance().CurrentWorldType() == Packet::ServerTypeEnum::WorldServer &&
           game.Sees("stick area");
  }));
}

// The camera looks towards the basket, down on the player.
TEST_F(Match, TheEdgeShowsWhereTheOthersAre) {
  ASSERT_TRUE(World());
  game.WaitForPlay();
  auto& match = *World();
  match.isAiPlayerEnabled = false;
  auto& mine = *match.GetMatchPlayer();
  auto players = match.GetPlayers();
  auto mate = std::ranges::find_if(players, [&](auto* player) { return player != &mine && player->IsMyTeam(mine); });
  auto& eye = Engine::Camera::Main()->Object();
  auto placeOf = [&](Engine::Vector3 by) -> std::optional<Engine::Vector3> {
    (*mate)->Movement().MoveSimpleByPosition(eye.Position() + eye.Rotation() * by);
    game.Frames(2);
    for (auto* each : Engine::Scenes::Current().FindAll<Game::PanelBasketBallNavigationElement>())
      if (each->Object().IsActive() && each->Object().Name() == "mate") return each->Object().LocalPosition();
    return {};
  };
  for (auto* player : players)
    if (player != &mine && player != *mate) player->Object().SetActive(false);
  EXPECT_FALSE(placeOf({0, 0, 8})) << "in sight";
  for (float side : {-1.f, 1.f})
    for (float ahead : {6.f, -6.f}) {
      auto place = placeOf({side * 14, 0, ahead});
      ASSERT_TRUE(place.has_value()) << side << " " << ahead;
      EXPECT_GT(place->x * side, 0) << "also behind the camera";
    }
}

TEST_F(Match, IsSeenWholeFromTheHoopAndCelebratesWhoScored) {
  game.WaitForPlay();
  auto& match = *World();
  match.isAiPlayerEnabled = false;
  auto& mine = *match.GetMatchPlayer();
  auto isSeen = [](const Engine::Vector3& point) {
    auto in = Engine::Camera::Main()->WorldToViewport(point);
    return in.z > 0 && in.x > 0 && in.x < 1 && in.y > 0 && in.y < 1;
  };
  mine.Movement().MoveSimpleByPosition({0, 0, 0.8f});
  game.Frames(5);
  EXPECT_TRUE(isSeen(mine.Position()));
  EXPECT_TRUE(isSeen({0, 0, 6.5f}));
  EXPECT_TRUE(game.Sees("stick"));

  auto players = match.GetPlayers();
  auto& scorer = **std::ranges::find_if(players, [&](auto* player) { return !player->IsMyTeam(mine); });
  scorer.Movement().MoveSimpleByPosition({0, 0, 6});
  mine.Movement().MoveSimpleByPosition({-1.5f, 0, 4.7f});  // where one would watch from
  match.WorldInfo()->Ball->LastOwnedCharacter = scorer;
  match.PlayGoalEffect(Game::BasketBallGoalEffect::ThreePoint, scorer.IsHomeTeam);
  game.Pass(1.5);
  auto xOf = [](auto& player) { return Engine::Camera::Main()->WorldToViewport(player.Position()).x; };
  EXPECT_NEAR(xOf(scorer), 0.5, 0.05);
  EXPECT_GT(std::abs(xOf(mine) - 0.5f), 0.2f) << "nobody stands in front of them";
  EXPECT_FALSE(game.Sees("stick"));
}

// Everybody else's by a shake, one's own from near the rim.
TEST_F(Match, ADunkIsSeenAndFelt) {
  game.WaitForPlay();
  auto& match = *World();
  match.isAiPlayerEnabled = false;
  auto& cameras = Tavi::VirtualCameraManager::Instance();
  auto isWatchedBy = [&](Tavi::VirtualCameraType type) { return cameras.Current()->Type == type; };
  auto dunk = [&](Game::BasketBallCharacterStateMachine& player) {
    constexpr int shot = 6;
    player.Movement().MoveSimpleByPosition({0, 0, 2});
    game.Frames(2);
    player.ShootInfo.Clear();
    player.ShootFakeInfo.Clear();
    player.ShootInfo.UserIndex = player.UserIndex();
    player.ShootInfo.ShootDesign = Game::DesignManager::GetBasketBallShootDesign(shot);
    player.ChangeState(State::ShootPhase1);
  };
  auto& eye = Engine::Camera::Main()->Object();
  auto steady = eye.Rotation();
  Opponent().IsSimulator = true;  // without a ball, the referee would refuse
  dunk(Opponent());
  Opponent().ShootInfo.IsSetResponse = true;
  EXPECT_TRUE(game.WaitUntil([&] { return eye.Rotation() != steady; }, 2));
  EXPECT_TRUE(isWatchedBy(Tavi::VirtualCameraType::Default));
  EXPECT_TRUE(game.WaitUntil([&] { return eye.Rotation() == steady; }, 1));
  auto& mine = *match.GetMatchPlayer();
  dunk(mine);
  EXPECT_TRUE(isWatchedBy(Tavi::VirtualCameraType::BasketBallDunk));
  EXPECT_TRUE(game.WaitUntil([&] { return isWatchedBy(Tavi::VirtualCameraType::Default); }, 2));

  mine.IsSimulator = true;
  dunk(mine);
  mine.ShootInfo.IsSetResponse = true;
  mine.ShootInfo.SetShootBlocked();
  EXPECT_TRUE(game.WaitUntil([&] { return isWatchedBy(Tavi::VirtualCameraType::BasketBallDunkBlocked); }, 1));
  mine.ChangeState(State::PassReceive);
  EXPECT_TRUE(isWatchedBy(Tavi::VirtualCameraType::Default)) << "who gets the ball plays on";
}

TEST_F(Match, WhatBeginsRightAfterAnotherActionHasItsMotion) {
  game.WaitForPlay();
  auto& mine = *World()->GetMatchPlayer();
  mine.Idle(true, true);
  mine.CatchLooseBall(false);
  game.Frame();
  EXPECT_EQ(mine.Object().GetInTree<Engine::Animator>()->CurrentState(), "CatchHigh");
}

TEST_F(Match, WhoCelebratesClapsAndSmiles) {
  game.WaitForPlay();
  auto& mine = *World()->GetMatchPlayer();
  auto mouth = [&] {
    auto& body = *mine.Object().Find("body")->Get<Engine::SkinnedMesh>();
    return body.GetMaterial(Game::PlayerFace).GetTexture(Tavi::Constant::Shader::Property::CharacterMouthTexture);
  };
  auto own = mouth();
  mine.Ceremony(Ceremony::Goal, 1);
  EXPECT_TRUE(game.WaitUntil([&] { return Hears("Clap") && mouth() != own; }, 1));
  mine.Idle(true, true);
  EXPECT_TRUE(game.WaitUntil([&] { return mouth() == own; }, 1));
}

TEST_F(Match, VictoriesAndDefeatsAreHeard) {
  game.WaitForPlay();
  auto& mine = *World()->GetMatchPlayer();
  for (auto [ceremony, sound] : {std::pair(Ceremony::Victory, "Cheer"), std::pair(Ceremony::Lose, "Sigh")}) {
    mine.Ceremony(ceremony, 1);
    EXPECT_TRUE(game.WaitUntil([&] { return Hears(sound); }, 1.5f)) << sound;
  }
}

TEST_F(Match, ABallThatHopsAwayComesToWhoPicksItUp) {
  game.WaitForPlay();
  World()->isAiPlayerEnabled = false;
  auto& mine = *World()->GetMatchPlayer();
  auto& ball = *World()->WorldInfo()->Ball;
  game.server.Do([&] { game.server.World().orders.isSilent = true; });
  for (bool isLow : {true, false}) {
    mine.Idle(true, true);
    ball.Discard();
    ball.Object().SetPosition(mine.Position() + Engine::Vector3{1.2f, 0.5f, 0});
    ball.Loose({4, 2, 0}, false);
    mine.CatchLooseBall(isLow);
    mine.CatchLooseBallInfo.IsSetResponse = mine.CatchLooseBallInfo.IsCatched = true;
    Engine::Vector3 before;
    EXPECT_TRUE(game.WaitUntil([&] { return ball.IsOwned(mine) || (before = ball.Object().Position(), false); }, 1));
    EXPECT_LT(Engine::Distance(before, mine.BoneBall()->Position()), 0.4f) << isLow;
  }
}

TEST_F(Match, NobodySeesTheBallJumpIntoAHand) {
  constexpr float fastest = 0.3f;  // metres in a frame
  game.WaitForPlay();
  World()->isAiPlayerEnabled = false;
  auto& mine = *World()->GetMatchPlayer();
  auto& ball = *World()->WorldInfo()->Ball;
  auto& picture = ball.Object().GetInTree<Game::BasketBallBallPicture>()->Object();
  ball.Discard();
  ball.Object().SetPosition(mine.Position() + Engine::Vector3{1.8f, 1, 0});
  game.Pass(0.5);
  auto before = picture.Position();
  ball.Own(mine, false);
  for (int frame = 0; frame < 12; ++frame) {
    game.Frame();
    EXPECT_LT(Engine::Distance(picture.Position(), before), fastest);
    before = picture.Position();
  }
  EXPECT_LT(Engine::Distance(before, mine.BoneBall()->Position()), 0.01f);
}

TEST_F(Match, AGameMasterIsHeard) {
  game.WaitForPlay();
  Game::ChattingManager::Instance().AddMessage(Game::ChattingMessageType::GM, "", "A short break at noon");
  game.Frame();
  EXPECT_EQ(game.On("UIChattingGMNotice").Read("textMessage"), "A short break at noon");
}

TEST_F(Match, NamesOfOthersAreNoMarkup) {
  auto& notice = Tavi::UIManager::Instance().Push(UIUserType::BasketBallEffectGameOverBuzzerBeater);
  notice.Get<Game::UIBasketBallEffectGameOverBuzzerBeater>()->Set(true, "<size=99>Theo");
  EXPECT_EQ(game.Read("textName"), "<>size=99>Theo");
}

TEST(MatchRules, SomeGoalsAreWorthASecondLook) {
  using enum Game::BasketBallGoalEffect;
  struct Case {
    int points;
    bool isEnd;
    WorldObjectBasketBall::Score before, after;
    Game::BasketBallGoalEffect effect;
  } cases[] = {{2, false, {0, 0}, {2, 0}, Lead},
               {3, false, {2, 0}, {2, 3}, TurnAround},
               {3, false, {2, 2}, {5, 2}, ThreePoint},
               {2, false, {4, 2}, {6, 2}, None},
               {3, true, {2, 4}, {5, 4}, GameOver}};
  TestApp app;
  for (auto& [points, isEnd, before, after, effect] : cases) {
    flatbuffers::FlatBufferBuilder builder;
    builder.Finish(Packet::CreateBasketballGoalServerNotify(builder, 1, 99, points, isEnd));
    auto* packet = flatbuffers::GetRoot<Packet::BasketballGoalServerNotify>(builder.GetBufferPointer());
    EXPECT_EQ(WorldObjectBasketBall::ChooseGoalEffect(*packet, before, after), effect) << after.home << after.away;
  }
}
