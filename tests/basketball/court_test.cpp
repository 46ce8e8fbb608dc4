/*
 * Checks the rules of play on the court: what happens while the server can't be reached, how
 * players block each other, and how the ball is shot, passed, caught and carried. The tests set
 * positions and states directly and then let frames run. Where an action depends on the server, a
 * test either cuts the connection, sets the answer by hand or sends the server's message with
 * Tell, so that it decides itself what arrives and when.
 */
#include <cmath>

#include "basketball/match_fixture.h"
#include "engine/input/played_events.h"
#include "engine/rect_transform.h"
#include "game/basketball/ball/ball_picture.h"
#include "game/basketball/match/controllers.h"
#include "game/character/character_controller_base.h"
#include "game/character/character_movement_default.h"
#include "net/schema/basketball_action.h"

using Game::WorldObjectBasketBall;
using State = Game::BasketBallCharacterStateType;

// The player would wait for an answer that never comes.
TEST_F(Match, NoActionBeginsWhileTheServerIsOutOfReach) {
  game.WaitForPlay();
  SetReachable(false);
  game.Pass(0.5);
  ball.Own(mine, false);
  match.Pass(mine);
  game.Pass(1);
  // A player who is already driving past a defender doesn't bump into them, either.
  match.isAiPlayerEnabled = false;
  for (int drives = 0; drives < 6 && mine.Is(State::Idle); ++drives) {
    // The opponent stands 1 ahead of the player at the start of every drive. The answer is set
    // before the state changes, so the drive runs without the server. A player who is no longer
    // idle after a drive ends the loop early.
    mine.Movement().MoveSimpleByPosition({0, 0, 6});
    opponent.Movement().MoveSimpleByPosition({0, 0, 5});
    mine.PenetrationMoveInfo.IsSetResponse = true;
    mine.ChangeState(State::PenetrationMove);
    game.Pass(1);
  }
  SetReachable(true);
  // A player who still waits for a lost answer would never get back to idle. The message names the
  // state in which they hang.
  for (auto* player : match.GetPlayers())
    EXPECT_TRUE(game.WaitUntil([&] { return player->Is(State::Idle); }, 3)) << int(player->CurrentState()->Type());
  EXPECT_TRUE(game.WaitUntil([] { return WorldObjectBasketBall::IsHeard(); }));
}

// The run needs an answer of its own, after the wind-up or the end of a post-up.
TEST_F(CalmMatch, ADriveGoesOnWhenTheConnectionIsBack) {
  auto becomes = [&](State state, double seconds) {
    return game.WaitUntil(
        [&] {
          // The wait asks this again and again, and each time renews the order to move. So the
          // player keeps a direction to run in, also while the connection is away.
          mate.Movement().GetController<Game::CharacterControllerPlayerAIBasketball>()->MoveTo({0, 0, -1});
          return mate.Is(state);
        },
        seconds);
  };
  for (bool isPostup : {false, true}) {
    ball.Own(mate, false);
    mate.Movement().MoveSimpleByPosition({0, 0, 11});
    if (isPostup) {
      mate.PostupAttack(true);
      mate.PostupAttack(false);
      ASSERT_TRUE(becomes(State::PostupAttackEnd, 1));
    } else {
      mate.Penetration();
      // The connection is cut only after the wind-up has its answer, or once the post-up is
      // ending. That way, the answer to the run itself is the one that is missing.
      ASSERT_TRUE(game.WaitUntil([&] { return mate.PenetrationInfo.IsSetResponse; }, 0.2));
    }
    SetReachable(false);
    // The player must neither give up the drive while offline nor stay in it afterwards: first no
    // idle state for 1.5 seconds, then the run, then idle.
    EXPECT_FALSE(becomes(State::Idle, 1.5)) << isPostup;
    SetReachable(true);
    EXPECT_TRUE(becomes(State::PenetrationMove, 3)) << isPostup;
    EXPECT_TRUE(becomes(State::Idle, 1.5)) << isPostup;
  }
}

TEST_F(CalmMatch, GuardingEndsForAPlayerWhoGotAwayWhileOffline) {
  ball.Own(opponent, false);
  opponent.Movement().MoveSimpleByPosition({8, 0, 10});
  mine.Movement().MoveSimpleByPosition({7, 0, 10});
  ASSERT_TRUE(game.WaitUntil([&] { return mine.MarkedCharacter == &opponent; }));
  mine.Steal();
  SetReachable(false);
  game.Pass(0.5);
  // This takes the opponent from 1 to about 7 away from the guard, while the guard's steal has no
  // answer yet.
  opponent.Movement().MoveSimpleByPosition({0, 0, 10});
  game.Pass(1);
  SetReachable(true);
  // The guard has to be idle again before the wait for the end of the guarding begins, so that the
  // steal doesn't use up its 3 seconds.
  ASSERT_TRUE(game.WaitUntil([&] { return WorldObjectBasketBall::IsHeard() && mine.Is(State::Idle); }));
  EXPECT_TRUE(game.WaitUntil([&] { return !mine.MarkedCharacter; }, 3));
}

// Another phone's report may place its player right inside this phone's player.
TEST_F(CalmMatch, NobodyIsPushedOffTheCourt) {
  for (Engine::Vector3 corner : {Engine::Vector3{9.2f, 0, 13.4f}, {-9.2f, 0, 13.4f}, {9.2f, 0, -1.6f}})
    for (float share : {0.995f, 0.98f, 0.95f, 1.f}) {
      mine.Movement().MoveSimpleByPosition(corner);
      for (int i = 0; i < 30; ++i) {
        // The share puts the opponent on the line from the player to the middle of the
        // coordinates, so the push goes outwards. In the first corner, which is about 16.3 from
        // there, 0.98 leaves a gap of about 0.33, and 1 puts both on the same spot. It is repeated
        // each frame, so the opponent follows a player who gives way.
        opponent.Movement().MoveSimpleByPosition(mine.Position() * share);
        game.Frame();
      }
      Engine::Vector3 place = mine.Position();
      EXPECT_TRUE(std::abs(place.x) < 9.7f && place.z > -2.1f && place.z < 13.9f && std::abs(place.y) < 2.5f)
          << place.x << " " << place.y << " " << place.z << " by " << share;
    }
}

// Opponents who guard this phone's player spread their arms, as long as the player has the ball.
TEST_F(CalmMatch, SpreadArmsAreInTheWay) {
  opponent.Movement().MoveSimpleByPosition(mine.Position() + Engine::Vector3(0.3f, 0, -1));
  opponent.MarkFromServer(&mine);
  bool touches = false;
  game.HoldKey('w');
  for (int i = 0; i < 60 && !touches; ++i) {
    game.Frame();
    // Contact may show as a collision or already as a knock-back, and may be short, so both are
    // checked after every frame.
    touches = mine.GetController()->GetCharacterCollisionInfo() || mine.Is(State::KnockBack);
  }
  game.ReleaseKey('w');
  EXPECT_TRUE(touches);
}

// Also if the opponent is a bot that is controlled by the same client, as most are.
TEST_F(CalmMatch, APersonsScreenHoldsOpponents) {
  constexpr int tries = 20;
  // Everybody starts out of the way, so that only the screener stands in the opponent's path.
  for (auto* other : match.GetPlayers()) other->Movement().MoveSimpleByPosition({8, 0, 10});
  ball.Own(mate, false);
  bool isHeld = false;
  for (int i = 0; i < tries && !isHeld; ++i) {
    mine.Movement().MoveSimpleByPosition({0, 0, 6});
    mine.LookAt({-1, 0, 6});
    mine.Screen(true);
    game.Pass(0.5);
    opponent.Movement().MoveSimpleByPosition({-1, 0, 6});
    for (int frame = 0; frame < 30 && !isHeld; ++frame) {
      opponent.LookAt({0, 0, 6});
      // From 1 beside the screener, a speed of 3 covers 1.5 in 30 frames at 60 a second. That is
      // enough to get past, unless the screen holds the opponent.
      opponent.Movement().MovePhysicsByVelocity({3, 0, 0}, false, 1);
      game.Frame();
      isHeld = opponent.Is(State::ScreenCollision) || opponent.Is(State::KnockBack);
    }
  }
  EXPECT_TRUE(isHeld);
}

TEST_F(CalmMatch, OpponentsAreSolidAgainAfterABoxOut) {
  int solid = opponent.Object().Layer();
  mine.Boxout(true);
  EXPECT_NE(opponent.Object().Layer(), solid);
  // The opponent's own box-out begins while the first is still on. Ending the first must bring
  // back the layer from before both.
  opponent.Boxout(true);
  mine.Boxout(false);
  EXPECT_EQ(opponent.Object().Layer(), solid);
}

// Between the walls, even an untrained player who stands still can shoot from any place.
TEST_F(Match, ThereIsAShotFromEveryPlace) {
  constexpr float step = 0.1f;
  // A zone suits anybody if it asks for no jump, depends on no stat and its first shot needs no
  // input. The list is checked for being empty before its front is read.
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

// A short press only fakes a shot.
TEST_F(CalmMatch, OnlyAHeldButtonShoots) {
  using enum Engine::WindowEventKind;
  mine.Movement().MoveSimpleByPosition(match.WorldInfo()->RimCenterPosPlane + Engine::Vector3{3, 0, 6.5f});
  auto hold = [&](double seconds) {
    // The button is looked up anew for each press, so the touch still lands on it if it has moved.
    // The finger lifts at the same point.
    auto button = game.See("buttonShoot").Rect()->WorldRect().Center();
    Engine::Played::Touch(TouchDown, button);
    game.Pass(seconds);
    Engine::Played::Touch(TouchUp, button);
    game.Pass(1);
  };
  // The fake has to come first: it leaves the ball with the player, who needs it for the real
  // shot.
  hold(0.1);
  EXPECT_TRUE(mine.ShootFakeInfo.IsFake);
  EXPECT_TRUE(ball.IsOwned(mine));
  hold(0.5);
  EXPECT_FALSE(mine.ShootFakeInfo.IsFake);
  EXPECT_FALSE(ball.IsOwned(mine));
}

// Otherwise, the ball would jump back across the court into the hand that reaches for it.
TEST_F(CalmMatch, ABallOutOfReachIsNeitherBlockedNorIntercepted) {
  constexpr int miss = 3;
  constexpr float window = 1, ahead = 0.22f;
  auto rim = match.WorldInfo()->RimCenterPosPlane;
  mine.IsSimulator = opponent.IsSimulator = true;
  // The same shot is blocked at two moments. After 0.3 seconds the ball is still within the
  // blocker's reach, after 0.58 it no longer is.
  for (auto [seconds, isBlockable] : {std::pair(0.3, true), {0.58, false}}) {
    mine.Movement().MoveSimpleByPosition(rim + Engine::Vector3{0, 0, 6});
    opponent.Movement().MoveSimpleByPosition(rim + Engine::Vector3{0, 0, 5});
    opponent.LookAt(mine.PlanePosition());
    ball.Own(mine, false);
    mine.Shoot();
    mine.ShootFake(false);
    // With the answer and the goal design set here, the shot goes on without waiting for the
    // server, and both rounds use the same design.
    mine.ShootInfo.IsSetResponse = true;
    mine.ShootInfo.GoalDesign = Game::DesignManager::GetBasketBallGoalDesign(miss);
    game.Pass(seconds);
    opponent.Block();
    EXPECT_EQ(opponent.BlockInfo.IsBlockable, isBlockable) << "after " << seconds;
    // Ends the block and lets the shot play out, so that the second round starts from the same
    // state.
    opponent.Idle(true, true);
    game.Pass(2);
  }

  // Before a pass moves, nobody can tell where it will be.
  ball.Own(mine, false);
  auto place = ball.Object().Position() + Engine::Vector3{0, 0, 1};
  ball.Pass(mine, opponent, {}, {}, place + Engine::Vector3{1, 0, 0}, 9, window);
  // No frame runs between the pass and this attempt, so the ball has not moved yet.
  EXPECT_FALSE(ball.TryIntercept(place, ahead));

  // A pass doesn't fly past its receiver, however long a frame takes.
  game.Frame(0.5);
  EXPECT_LT(Engine::Distance(ball.Object().Position(), opponent.Position()), 2);
}

TEST_F(CalmMatch, ALooseBallComesToRestOnTheFloor) {
  ball.Loose({0, 3, 0}, false);
  float lowest = 1, highest = 0;
  // The bounces get 7 seconds to die down. The 20 heights after that are needed because a single
  // one could catch a bouncing ball just as it touches the floor.
  game.Pass(7);
  for (int i = 0; i < 20; ++i) {
    game.Pass(0.1);
    float height = ball.Object().Position().y;
    lowest = std::min(lowest, height);
    highest = std::max(highest, height);
  }
  EXPECT_TRUE(ball.Is(Game::BasketBallBallStateType::Loose));
  // The position is the ball's centre, so a ball that lies on the floor is one radius high. If
  // both extremes are there, it neither bounces nor sinks.
  EXPECT_NEAR(lowest, ball.Radius, 0.01f);
  EXPECT_NEAR(highest, ball.Radius, 0.01f);
}

TEST_F(CalmMatch, ABouncingBallMovesToThePlayerWhoPicksItUp) {
  game.server.Do([&] { game.server.World().orders.isSilent = true; });
  for (bool isLow : {true, false}) {
    mine.Idle(true, true);
    ball.Discard();
    ball.Object().SetPosition(mine.Position() + Engine::Vector3{1.2f, 0.5f, 0});
    ball.Loose({4, 2, 0}, false);
    mine.CatchLooseBall(isLow);
    // The test gives the answer itself here, so the catch succeeds in both rounds.
    mine.CatchLooseBallInfo.IsSetResponse = mine.CatchLooseBallInfo.IsCatched = true;
    Engine::Vector3 before;
    // The comma expression stores the position and yields false, so the wait goes on. In the end,
    // it holds the last place before the ball was owned, which shows whether it had really come
    // near the hand.
    EXPECT_TRUE(game.WaitUntil([&] { return ball.IsOwned(mine) || (before = ball.Object().Position(), false); }, 1));
    EXPECT_LT(Engine::Distance(before, mine.BoneBall()->Position()), 0.4f) << isLow;
  }
}

// A phone that wakes up hears at once of all that happened meanwhile. It may still think that it controls the player.
TEST_F(CalmMatch, WhoeverHasCaughtTheBallHasItOnAPhoneThatWakesUp) {
  using namespace Packet;
  int user = mate.UserIndex(), thief = opponent.UserIndex();
  // Each entry is one way in which the server tells that the user has caught the ball. The rebound
  // takes two messages, and their order matters.
  std::function<void()> catches[] = {
      [&] {
        Tell([=](auto& builder) { return CreateBasketballCatchLooseBallServerNotify(builder, user, true, true); });
      },
      [&] {
        Tell([=](auto& builder) { return CreateBasketballCatchLooseBallDivingServerNotify(builder, user, true); });
      },
      [&] {
        Tell([=](auto& builder) { return CreateBasketballReboundServerNotify(builder, user, true); });
        Tell([=](auto& builder) { return CreateBasketballReboundResultServerNotify(builder, user, true); });
      }};
  for (bool isControlled : {true, false}) {
    // The network controller stays bound from here on, so the round with a controlled player has
    // to come first.
    if (!isControlled) Game::CharacterControllerBase::Bind<Game::CharacterControllerNetworkBasketball>(mate.Movement());
    for (auto& hear : catches)
      for (bool isStolen : {false, true}) {
        ball.Loose({}, false);
        // No frame is run between these messages, so they can arrive together. The last one ends a
        // screen of the catcher and must not cost them the ball.
        hear();
        if (isStolen)
          Tell([=](auto& builder) { return CreateBasketballStealServerNotify(builder, thief, true, true); });
        Tell([=](auto& builder) { return CreateBasketballScreenServerNotify(builder, user, false); });
        EXPECT_TRUE(game.WaitUntil([&] { return ball.IsOwned(isStolen ? opponent : mate); }, 1))
            << isControlled << isStolen << " " << &hear - catches;
      }
  }
}

TEST_F(CalmMatch, APassArrivesWhateverItsPlayersDoOnThisPhone) {
  auto pass = [&](Player& from, Player& to, bool isMiss = false) {
    ball.Own(from, false);
    // The captures replace the players with their user indexes, which is what the message needs.
    Tell([=, from = from.UserIndex(), to = to.UserIndex()](auto& builder) {
      Packet::Vector3 place;
      return Packet::CreateBasketballPassServerNotify(builder, from, to, Packet::BasketballPassType::ChestFront,
                                                      Packet::BasketballReceiveType::ChestFront, &place, 8, 1, isMiss);
    });
  };
  pass(mate, mine);
  EXPECT_TRUE(game.WaitUntil([&] { return ball.Is(Game::BasketBallBallStateType::Pass); }, 1)) << "the passer is idle";
  EXPECT_GT(ball.PassInfo.TimerInterceptable.RemainingSec(), 0.5f) << "others can intercept it";
  EXPECT_TRUE(game.WaitUntil([&] { return ball.IsOwned(mine); }, 3));

  // From here on, the mate is a player whom another phone controls.
  Game::CharacterControllerBase::Bind<Game::CharacterControllerNetworkBasketball>(mate.Movement());
  pass(mine, mate);
  // The receiver's drive is reported right behind the pass, before the ball can have arrived. The
  // pass must still reach them.
  Tell([user = mate.UserIndex()](auto& builder) {
    return Packet::CreateBasketballPenetrationServerNotify(builder, user);
  });
  EXPECT_TRUE(game.WaitUntil([&] { return ball.IsOwned(mate); }, 3)) << "the receiver has already run on";

  pass(mine, mate);
  pass(mate, mine, true);
  // Only the receiver is checked, as a missed pass need not end in their hand.
  EXPECT_TRUE(game.WaitUntil([&] { return ball.PassInfo.ReceiverCharacter == &mine; }, 1))
      << "the receiver has already passed on, to a player who will miss the ball";
}

TEST_F(CalmMatch, TheBallMovesSmoothlyIntoAHand) {
  constexpr float fastest = 0.3f;  // metres in a frame
  // The picture is an object of its own below the ball's. Its position is measured, as that is
  // what people see.
  auto& picture = ball.Object().GetInTree<Game::BasketBallBallPicture>()->Object();
  ball.Discard();
  ball.Object().SetPosition(mine.Position() + Engine::Vector3{1.8f, 1, 0});
  game.Pass(0.5);
  auto before = picture.Position();
  ball.Own(mine, false);
  // Twelve steps of less than 0.3 allow almost 3.6 in all, so the ball has time to reach the hand
  // without a jump.
  for (int frame = 0; frame < 12; ++frame) {
    game.Frame();
    EXPECT_LT(Engine::Distance(picture.Position(), before), fastest);
    before = picture.Position();
  }
  EXPECT_LT(Engine::Distance(before, mine.BoneBall()->Position()), 0.01f);
}
