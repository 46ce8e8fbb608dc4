/*
 * Runs two complete games side by side and checks that both phones show the same match: same ball
 * holder, score, clocks and bot control, even with slow connections, sleeping phones or lost
 * connections. The fixture brings both players through the matchmaking buttons; the tests then
 * change the server's orders (delays, ignored messages) or let one phone miss time, and compare
 * the two copies of the match. Only one game is current at a time, and looking up a match switches
 * to its game, so code that acts on a phone's objects must make that phone current first. A
 * sleeping phone is imitated by advancing the other one alone and then giving the sleeper the same
 * time in one long frame.
 */
#include "basketball/shared_match.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <map>
#include <stdexcept>
#include <tuple>
#include <utility>

#include "core/scene_startup.h"
#include "engine/clock.h"
#include "game/basketball/ball/ball_state_machine.h"
#include "game/basketball/qa/qa_manager.h"
#include "game/character/character_movement_default.h"
#include "game/character/character_object_default.h"
#include "net/connection_manager.h"
#include "net/schema/basketball.h"
#include "net/schema/packet.h"
#include "net/tcp_client.h"
#include "server/features/basketball.h"
#include "server/features/basketball_referee.h"
#include "server/room.h"
#include "support/match_person.h"
#include "ui/ui_ids.h"

using Game::WorldObjectBasketBall;
using Ball = Game::BasketBallBallStateType;

namespace {
// Returns from the setup as soon as Bob has a match, while the introduction may still be running.
// Tests that need a phone to miss the beginning start from here.
struct SharedEntry : SharedMatch {
  SharedEntry() : SharedMatch(false) {}
};
}  // namespace

// Walks both characters to the gate, then presses the same buttons on both phones until they share
// a match.
SharedMatch::SharedMatch(bool untilPlayRuns) {
  for (auto* game : {&ann, &bob}) {
    game->app.MakeCurrent();
    auto gate = game->See("Gate_Basketball").Position();
    game->See("Player").Get<Game::CharacterObjectDefault>()->GetMovement()->MoveSimpleByPosition(gate);
  }
  // Neither player taps before both can, so the two stay in step from one button to the next and
  // their searches overlap.
  for (auto* button : {"m_buttonEnter", "buttonPlay", "buttonReady"}) {
    Until([&] { return ann.CanTap(button) && bob.CanTap(button); });
    ann.Tap(button);
    bob.Tap(button);
  }
  // The result of this wait isn't checked, so a test that depends on a running play has to assert
  // it itself.
  Until([&] { return untilPlayRuns ? IsPlaying(ann) && IsPlaying(bob) : MatchOf(bob) != nullptr; }, 60);
}

// The result is null as long as the game has no match. The switch of the current game outlasts the
// call, so after a comparison of both phones, the one asked last remains current.
WorldObjectBasketBall* SharedMatch::MatchOf(PlayedGame& game) {
  game.app.MakeCurrent();
  return WorldObjectBasketBall::Current();
}

// Reads the flag that lets bots act. A test that clears the flag to keep the bots still therefore
// also makes this return false, although the match goes on.
bool SharedMatch::IsPlaying(PlayedGame& game) {
  auto* match = MatchOf(game);
  return match && match->isAiPlayerEnabled;
}

// Works on the server, so the phones only hear of the end through its messages. A session without
// a referee is skipped, and a referee that serves two sessions gets the command twice.
void SharedMatch::EndAttack() {
  ann.server.Do([&] {
    for (auto& session : ann.server.World().Sessions())
      if (auto* referee = ann.server.Get<Server::Courts>().RefereeOf(*session))
        referee->Obey(Packet::GmCommandType::BasketballAttackTimeOver);
  });
}

TEST_F(SharedMatch, IsTheSameForBoth) {
  // A missing holder counts as 0, so two phones that both know of no holder agree.
  auto holderIn = [](PlayedGame& game) {
    auto* holder = MatchOf(game)->WorldInfo()->Ball->LastOwnedCharacter.Get();
    return holder ? holder->UserIndex() : 0;
  };
  ASSERT_TRUE(IsPlaying(ann) && IsPlaying(bob));
  int same = 0;
  // Takes 20 samples, half a second apart. The scores must agree in each sample, while the holder
  // may differ in up to four of them.
  for (int i = 0; i < 20; ++i) {
    Pass(0.5);
    same += holderIn(ann) == holderIn(bob);
    for (bool isHome : {true, false}) {
      auto scoreIn = [&](PlayedGame& game) {
        auto* match = MatchOf(game);
        return (isHome ? match->ScoreHome() : match->ScoreAway()).Value();
      };
      EXPECT_EQ(scoreIn(ann), scoreIn(bob));
    }
  }
  EXPECT_GE(same, 16) << "but for the moments in which the ball changes hands";
}

TEST_F(SharedMatch, IsPlayedByTwoPersonsOverSlowConnections) {
  // The loop below lasts 60 seconds, and goes on for up to 150 if there are no points by then.
  // `longest` is how long a player may stay in one state during play before they count as stuck.
  constexpr double delay = 0.15, longest = 4, seconds = 60, mostSeconds = 150;
  ann.server.Do([&] { ann.server.World().orders.delay = delay; });
  MatchPerson persons[] = {{ann, MatchPerson::Manner::Sensible}, {bob, MatchPerson::Manner::Sensible}};
  using Machine = Game::BasketBallCharacterStateMachine;
  // The key is the object, not the user, so the two phones' copies of the same player are timed
  // separately.
  std::map<Machine*, std::pair<Machine::StateMachineState*, double>> busy;  // each player's state, and since when
  int points = 0;
  // Sometimes, nobody scores within a minute.
  for (double now = 0; now < seconds || (points == 0 && now < mostSeconds); now += MatchPerson::Moment) {
    for (auto& person : persons) person.Act();
    Pass(MatchPerson::Moment);
    for (auto* game : {&ann, &bob})
      for (auto* player : MatchOf(*game)->GetPlayers()) {
        // A player seen for the first time gets a null state, which differs from the current one,
        // so their time starts now.
        auto& [state, since] = busy[player];
        // Stores the current state and compares the previous one with it. If a state begins at 10
        // and is still the same object at 14, the check below fails, unless the player is idle or
        // play has stopped.
        if (std::exchange(state, player->CurrentState()) != player->CurrentState()) since = now;
        bool isFree = player->Is(Game::BasketBallCharacterStateType::Idle) || !IsPlaying(*game);
        EXPECT_TRUE(isFree || now - since < longest) << player->UserIndex() << " in " << int(state->Type());
      }
    points = MatchOf(ann)->ScoreHome().Value() + MatchOf(ann)->ScoreAway().Value();
  }
  EXPECT_GT(points, 0);
  // With delayed messages, one phone may learn of the last basket later, so the scores get time to
  // become equal.
  EXPECT_TRUE(Until([&] {
    return MatchOf(ann)->ScoreHome().Value() == MatchOf(bob)->ScoreHome().Value() &&
           MatchOf(ann)->ScoreAway().Value() == MatchOf(bob)->ScoreAway().Value();
  }));
}

// The thrower's phone shows a pass or shot earlier than the other one.
TEST_F(SharedMatch, TheBallArrivesForBothAtOnce) {
  // The delay is much longer than the 0.07 seconds allowed below, so a phone that merely replayed
  // the throw when it heard of it would be too late.
  ann.server.Do([&] { ann.server.World().orders.delay = 0.2; });
  for (auto* game : {&ann, &bob}) {
    auto& match = *MatchOf(*game);
    // Keeps the bots from acting on their own, so that only the test moves the ball.
    match.isAiPlayerEnabled = false;
    // Too far away to intercept it.
    for (auto* player : match.GetPlayers())
      if (player->IsControllable() && !match.WorldInfo()->Ball->IsOwnedMyTeam(*player))
        player->Movement().MoveSimpleByPosition({0, 0, 1});
  }
  // Waits for whichever phone sees the ball arrive first, then gives the other one 0.07 seconds.
  // The second check also catches a ball that has arrived and left again.
  auto expectAtOnce = [&](const char* where, auto hasArrived) {
    auto isThere = [&](PlayedGame& game) { return hasArrived(*MatchOf(game)->WorldInfo()->Ball); };
    EXPECT_TRUE(Until([&] { return isThere(ann) || isThere(bob); })) << where;
    Pass(0.07);
    EXPECT_TRUE(isThere(ann) && isThere(bob)) << where;
  };
  // This lookup also makes Ann's game current, which the pass below relies on.
  auto& match = *MatchOf(ann);
  auto& mine = *match.GetMatchPlayer();
  int user = mine.UserIndex();
  match.Pass(mine);
  // The passer still owns the ball at first, so ownership alone isn't enough: the owner must be
  // somebody else.
  expectAtOnce("with the receiver",
               [&](auto& ball) { return ball.IsOwned(true) && ball.LastOwnedCharacter->UserIndex() != user; });
  Pass(1);
  // On the phone that controls the holder, the holder shoots. On the other one, the ball is put
  // into the hands of that phone's own player, so it has to correct itself when it hears of the
  // shot.
  for (auto* game : {&ann, &bob}) {
    auto& match = *MatchOf(*game);
    auto& ball = *match.WorldInfo()->Ball;
    // The other phone has a wrong idea of who has the ball, like one that has slept.
    if (ball.LastOwnedCharacter->IsControllable())
      match.Shoot(*ball.LastOwnedCharacter);
    else
      ball.Own(*match.GetMatchPlayer(), false);
  }
  // Being unowned isn't enough, since that is also true in flight. The ball must have left its
  // shooting state as well.
  expectAtOnce("at the rim", [](auto& ball) { return !ball.IsOwned(false) && !ball.Is(Ball::Shoot); });
}

TEST_F(SharedMatch, AMissedPassRollsToTheSamePlaceForBoth) {
  ann.server.Do([&] { ann.server.World().orders.delay = 0.15; });
  // Bob and the team mates that Ann steers are placed far apart, and Ann between them, before the
  // bots are switched off.
  MatchOf(bob)->GetMatchPlayer()->Movement().MoveSimpleByPosition({-7, 0, 1});
  auto& match = *MatchOf(ann);
  auto& mine = *match.GetMatchPlayer();
  for (auto* mate : match.GetPlayers())
    if (mate->IsMyTeam(mine) && mate->IsControllable()) mate->Movement().MoveSimpleByPosition({9, 0, 13});
  mine.Movement().MoveSimpleByPosition({3, 0, 1});
  // Set while Ann's game is current, since she is the one who throws.
  Game::QAManager::Instance().BasketBallPassOverUnstableMiss.Set(true);
  for (auto* game : {&ann, &bob}) MatchOf(*game)->isAiPlayerEnabled = false;
  bob.HoldKey('s');
  // Gives the new positions time to reach the other phone before the pass.
  Pass(0.5);
  MatchOf(ann)->Pass(mine);
  auto ballIn = [](PlayedGame& game) { return MatchOf(game)->WorldInfo()->Ball->Object().Position(); };
  float highest = 0;
  // The condition is never true, so this runs for the full four seconds and uses each check to
  // record the greatest height on either phone.
  Until(
      [&] {
        highest = std::max({highest, ballIn(ann).y, ballIn(bob).y});
        return false;
      },
      4);
  EXPECT_LT(Engine::Distance(ballIn(ann), ballIn(bob)), 1);
  EXPECT_LT(highest, 4) << "it slips away and doesn't shoot up";
}

// A receiver who runs away from a slow pass may have caught it on their own phone, but not yet on another.
TEST_F(SharedMatch, APassArrivesForAllWhenItsReceiverHasIt) {
  // The user index links the two copies of Bob: his own on his phone, and the one that Ann's phone
  // shows.
  int user = MatchOf(bob)->GetMatchPlayer()->UserIndex();
  for (auto* game : {&bob, &ann}) MatchOf(*game)->isAiPlayerEnabled = false;
  auto& match = *MatchOf(ann);
  auto &passer = *match.GetMatchPlayer(), &receiver = *match.FindPlayer(user);
  auto& ball = *match.WorldInfo()->Ball;
  // Builds the pass by hand on Ann's phone instead of calling the match's own pass, to choose its
  // values directly. The receiver's side has to be set up too, hence the passer and the state
  // below.
  ball.Own(passer, false);
  ball.Pass(passer, receiver, {}, {}, passer.PlanePosition(), 0.1f, 0);
  receiver.PassInfo.PasserCharacter = passer;
  receiver.ChangeState(Game::BasketBallCharacterStateType::PassReceive);
  // Waiting advances both games and can leave Bob's current, so Ann's is selected before her ball
  // is asked.
  auto hasIt = [&] {
    ann.app.MakeCurrent();
    return ball.IsOwned(receiver);
  };
  // The ball must still be on its way here, or the check after Bob's catch would prove nothing.
  EXPECT_FALSE(Until(hasIt, 0.3));
  // Only Bob's phone is told that he has the ball. Ann's can learn it only from there, and must
  // end its own flight early.
  MatchOf(bob)->WorldInfo()->Ball->Own(*MatchOf(bob)->GetMatchPlayer(), false);
  EXPECT_TRUE(Until(hasIt, 0.5));
}

// The shorter the way, the slower a pass.
TEST_F(SharedMatch, AShortPassReachesAReceiverWhoRunsAway) {
  for (auto* game : {&bob, &ann}) MatchOf(*game)->isAiPlayerEnabled = false;
  auto& receiver = *MatchOf(bob)->GetMatchPlayer();
  // From here, holding the key takes Bob towards smaller z.
  receiver.Movement().MoveSimpleByPosition({0, 0, 12});
  bob.HoldKey('w');
  auto& match = *MatchOf(ann);
  auto &passer = *match.GetMatchPlayer(), &seen = *match.FindPlayer(receiver.UserIndex());
  // Waits until Ann's phone shows Bob between 9 and 12, so that he is seen running before the pass
  // is thrown.
  EXPECT_TRUE(Until([&] { return seen.Position().z < 12 && seen.Position().z > 9; }, 2));
  ann.app.MakeCurrent();
  // Places the passer 0.3 behind Bob, on the side he runs away from. The pass is very short, and
  // therefore slow.
  passer.Movement().MoveSimpleByPosition(seen.Position() + Engine::Vector3{0, 0, 0.3f});
  match.WorldInfo()->Ball->Own(passer, false);
  match.Pass(passer);
  EXPECT_TRUE(Until([&] { return MatchOf(bob)->WorldInfo()->Ball->IsOwned(receiver); }, 1));
}

TEST_F(SharedMatch, APassIsCaughtEvenIfItArrivesTogetherWithTheNextAction) {
  int user = MatchOf(bob)->GetMatchPlayer()->UserIndex();
  for (auto* game : {&bob, &ann}) MatchOf(*game)->isAiPlayerEnabled = false;
  auto& match = *MatchOf(ann);
  auto& passer = *match.GetMatchPlayer();
  // A distance of 1.5 keeps the flight well within the second that Ann's phone advances below.
  passer.Movement().MoveSimpleByPosition(match.FindPlayer(user)->Position() + Engine::Vector3{0, 0, 1.5f});
  match.Pass(passer);
  // Only Ann's phone moves on, so the pass and the knock-back that follows are both waiting when
  // Bob's gets its next frame.
  ann.Pass(1);
  passer.KnockBack({});
  ann.Pass(0.1);
  EXPECT_TRUE(Until([&] {
    auto& match = *MatchOf(bob);
    return match.WorldInfo()->Ball->IsOwned(*match.GetMatchPlayer());
  }));
}

// A sleeping phone keeps its connection, but sends nothing.
TEST_F(SharedMatch, GoesOnWhileAPhoneSleeps) {
  ASSERT_TRUE(IsPlaying(ann) && IsPlaying(bob));
  auto& mine = *MatchOf(bob)->GetMatchPlayer();
  int user = mine.UserIndex();
  auto steeredBy = [&](PlayedGame& game) {
    return std::ranges::count_if(MatchOf(game)->GetPlayers(), [](auto* player) { return player->IsControllable(); });
  };
  // Ann steers herself and two bots. The 5 below are these and Bob's two bots, since Bob himself
  // stays out of her control.
  EXPECT_EQ(steeredBy(ann), 3);
  // Bob's phone gets no frames for these five seconds, while its connection stays open.
  ann.Pass(5);
  EXPECT_EQ(steeredBy(ann), 5) << "all but Bob";
  EXPECT_FALSE(MatchOf(ann)->FindPlayer(user)->IsControllable());

  // When his phone wakes up, Bob can play at once.
  bob.app.MakeCurrent();
  // Moved before Bob's phone has had a frame since waking, so the position must be reported
  // although his bots have gone to Ann.
  mine.Movement().MoveSimpleByPosition({0, 0, 12});
  EXPECT_TRUE(Until([&] { return MatchOf(ann)->FindPlayer(user)->Position().z > 11.5f; }, 3));
  EXPECT_TRUE(Until([&] { return steeredBy(bob) == 1; }, 2)) << "as soon as he sees that somebody else steers them";
}

// While a phone is away, the server may give its bot to another one and back, and the phone doesn't notice.
TEST_F(SharedMatch, ABotThatComesBackIsControlledByOnePhoneAndPlaysOn) {
  using State = Game::BasketBallCharacterStateType;
  // Picks a bot that Ann steers. With several, the last one found is used.
  int user = 0;
  for (auto* player : MatchOf(ann)->GetPlayers())
    if (player->IsControllable() && player != MatchOf(ann)->GetMatchPlayer()) user = player->UserIndex();
  for (auto* game : {&ann, &bob}) MatchOf(*game)->isAiPlayerEnabled = false;
  // The next steal gets no answer, which leaves the bot waiting in its steal state until something
  // else frees it.
  ann.server.Do([&] {
    auto& orders = ann.server.World().orders;
    orders.asleep = 60;
    orders.ignoreNext = int(Packet::PacketCode::BasketballStealClientNotify);
  });
  Pass(1);
  // Tells just the new owner's phone that the bot is theirs. The phone that had it isn't informed,
  // so for a time both may believe they steer it.
  auto give = [&](PlayedGame& to) {
    int owner = MatchOf(to)->GetMatchPlayer()->UserIndex();
    ann.server.Do([&] {
      std::vector bots{user};
      for (auto& session : ann.server.World().Sessions())
        if (session->UserIndex() == owner)
          session->Send(
              [&](auto& builder) { return Packet::CreateContentsAISettingServerNotifyDirect(builder, &bots); });
    });
  };
  auto isBobs = [&] { return MatchOf(bob)->FindPlayer(user)->IsControllable(); };
  give(bob);
  EXPECT_TRUE(Until(isBobs, 1));
  auto& bot = *MatchOf(ann)->FindPlayer(user);
  bot.Steal();
  Pass(1);
  // One long frame instead of many short ones, as after a pause.
  ann.Frame(1);
  EXPECT_TRUE(bot.Is(State::Steal)) << "waiting for an answer";
  give(ann);
  // Getting the bot back must end the steal that is still waiting, and Bob's phone must let go
  // although this message went to Ann alone.
  EXPECT_TRUE(Until([&] { return bot.Is(State::Idle) && !isBobs(); }, 1));
  EXPECT_TRUE(bot.IsControllable());
}

namespace {

// The player with the ball shoots. `near` is the phone that controls them, `far` the other one.
struct SharedShot : SharedMatch {
  using State = Game::BasketBallCharacterStateType;

  // Waits for a calm moment that both phones agree on, then starts a shot on the phone that steers
  // the holder. It sets `user`, `near` and `far` anew, as the holder may be on the other phone
  // each time.
  void Shoot() {
    constexpr int fromTheLine = 1;
    // The ball must be held by an idle player with nobody stealing, or the shot could be
    // interrupted or the ball change hands at once.
    auto isReady = [](PlayedGame& game) {
      if (!IsPlaying(game) || !Game::WorldObjectBasketBall::IsHeard()) return false;
      auto& ball = *MatchOf(game)->WorldInfo()->Ball;
      auto steals = [](auto* player) { return player->Is(State::Steal); };
      return ball.IsOwned(true) && ball.LastOwnedCharacter->Is(State::Idle) &&
             std::ranges::none_of(MatchOf(game)->GetPlayers(), steals);
    };
    if (!Until([&] { return isReady(ann) && isReady(bob) && Situation(ann) == Situation(bob); }, 60))
      throw std::runtime_error("nobody has the ball");
    auto& holder = *MatchOf(ann)->WorldInfo()->Ball->LastOwnedCharacter;
    user = holder.UserIndex();
    std::tie(near, far) = holder.IsControllable() ? std::pair(&ann, &bob) : std::pair(&bob, &ann);
    // Also makes the near phone current, as the state change below needs.
    auto& player = Shooter(*near);
    // Shots are repeated within a match, so what is left of an earlier shot or fake is removed
    // first.
    player.ShootInfo.Clear();
    player.ShootFakeInfo.Clear();
    player.ShootInfo.UserIndex = user;
    player.ShootInfo.ShootDesign = Game::DesignManager::GetBasketBallShootDesign(fromTheLine);
    player.ChangeState(State::ShootPhase1);
    // Advances just the far phone, so the shooter's phone is still at the start of the shot when
    // this returns.
    EXPECT_TRUE(far->WaitUntil([&] { return Shooter(*far).Is(State::ShootPhase1); }, 1));
  }
  // Only the shooter's phone knows that this shot is a fake, until the server's `AnswerIgnored`. Nobody else plays on.
  void FakeUnheard() {
    // The shot waits for running play, and an earlier call has switched the flag off, so it is set
    // again first.
    for (auto* game : {&ann, &bob}) MatchOf(*game)->isAiPlayerEnabled = true;
    Shoot();
    for (auto* game : {&ann, &bob}) MatchOf(*game)->isAiPlayerEnabled = false;
    // Must come before the fake, since it affects the next such message that reaches the server.
    ann.server.Do(
        [&] { ann.server.World().orders.ignoreNext = int(Packet::PacketCode::BasketballShootFakeClientNotify); });
    Shooter(*near).ShootFake(true);
  }
  // Valid only after a shot has set `user`. It leaves the given game current.
  Game::BasketBallCharacterStateMachine& Shooter(PlayedGame& in) { return *MatchOf(in)->FindPlayer(user); }
  // Sums up a phone's view as text that can be compared and printed, such as "4:2, 17" when user
  // 17 has the ball, or "4:2, nobody".
  static std::string Situation(PlayedGame& in) {
    auto& match = *MatchOf(in);
    auto& ball = *match.WorldInfo()->Ball;
    return std::to_string(match.ScoreHome().Value()) + ":" + std::to_string(match.ScoreAway().Value()) + ", " +
           (ball.IsOwned(true) ? std::to_string(ball.LastOwnedCharacter->UserIndex()) : "nobody");
  }

  int user = 0;
  PlayedGame *near = nullptr, *far = nullptr;
};

}  // namespace

// In the first moments of a shot, the others wait to hear whether it is a fake.
TEST_F(SharedShot, GoesOnForAllIfItsPhoneIsAway) {
  // Once the phone is back, the others may wait this long at most before the shot goes on.
  constexpr double soon = 0.2;
  auto sleep = [&](double seconds) {
    far->Pass(seconds);
    near->Frame(seconds);
  };
  // The connection is closed before the fake, so the fake can't be sent. The phone keeps running
  // offline, unlike one that sleeps.
  auto loseLine = [&](double seconds) {
    constexpr auto world = Tavi::ConnectionType::World;
    near->app.MakeCurrent();
    Tavi::ConnectionManager::Instance().Get(world)->Close(true, false);
    Shooter(*near).ShootFake(true);
    EXPECT_FALSE(Shooter(*near).ShootFakeInfo.IsSetResponse) << "the others would never hear of the fake";
    Pass(seconds);
    // Time has passed for both games, so the near one has to be current again before its
    // connection is restored.
    near->app.MakeCurrent();
    Tavi::ConnectionManager::Instance().Reconnect(world);
  };
  struct {
    const char* name;
    std::function<void(double)> beAway;
    double seconds;
  } cases[] = {{"asleep", sleep, 1},     {"asleep", sleep, 4},     {"asleep", sleep, 30},
               {"offline", loseLine, 1}, {"offline", loseLine, 4}, {"offline", loseLine, 10}};
  // The cases share one match, so each starts from whatever the one before left, once both phones
  // agree again.
  for (auto& [name, beAway, seconds] : cases) {
    Shoot();
    beAway(seconds);
    // After a while, the other phone controls the shooter, who may already be shooting again.
    auto goesOn = [&] { return !Shooter(*far).Is(State::ShootPhase1) || Shooter(*far).IsControllable(); };
    EXPECT_TRUE(Until(goesOn, soon)) << name << " " << seconds;
    EXPECT_TRUE(Until([&] { return Situation(ann) == Situation(bob); }))
        << name << " " << seconds << ": " << Situation(ann) << " and " << Situation(bob);
  }
}

TEST_F(SharedShot, AFakeThatIsHeardLateLeavesTheBallWithThePlayer) {
  auto hasBall = [&](PlayedGame& game) { return MatchOf(game)->WorldInfo()->Ball->IsOwned(Shooter(game)); };
  for (bool isKnockedAway : {false, true}) {
    FakeUnheard();
    // The far phone hasn't heard of the fake and lets the ball leave the shooter's hands.
    EXPECT_TRUE(Until([&] { return !hasBall(*far); }, 2)) << "it looks like a shot";
    if (isKnockedAway)
      for (auto* game : {&ann, &bob}) MatchOf(*game)->WorldInfo()->Ball->Loose({}, false);
    ann.server.Do([&] { ann.server.World().AnswerIgnored(); });
    // After a knock, the wait must run out: the late answer may not bring the ball back. Without
    // one, the ball has to return within half a second.
    EXPECT_EQ(Until([&] { return hasBall(*far); }, 0.5), !isKnockedAway);
    EXPECT_EQ(hasBall(*near), !isKnockedAway);
  }
}

// The others have seen the shooter land, and in the second case also the ball miss.
TEST_F(SharedShot, AFakeThatIsHeardAfterTheShotReturnsTheBall) {
  constexpr Engine::Vector3 farAway{0, 0, 13};
  auto ballIn = [](PlayedGame & game) -> auto& { return *MatchOf(game)->WorldInfo()->Ball; };
  // Looking up the ball makes its game current, so the setting that prevents goals is made on each
  // phone in turn.
  for (auto* game : {&ann, &bob}) {
    ballIn(*game).LastOwnedCharacter->Movement().MoveSimpleByPosition(farAway);
    Game::QAManager::Instance().BasketBallShootNoGoal.Set(true);
  }
  // In the first round, the fake becomes known while the ball is still flying, in the second when
  // it has already missed.
  for (auto seen : {Ball::Shoot, Ball::Loose}) {
    FakeUnheard();
    EXPECT_TRUE(Until([&] { return Shooter(*far).Is(State::Idle) && ballIn(*far).Is(seen); }, 5));
    ann.server.Do([&] { ann.server.World().AnswerIgnored(); });
    EXPECT_TRUE(Until([&] { return ballIn(*far).IsOwned(Shooter(*far)); }, 0.6));
    EXPECT_TRUE(ballIn(*near).IsOwned(Shooter(*near)));
    // Returning the ball must also restore the attack clock, which the apparent shot may have
    // changed on the far phone.
    EXPECT_NEAR(MatchOf(*far)->RemainingTimeAttackForUI(), MatchOf(*near)->RemainingTimeAttackForUI(), 0.3);
    EXPECT_TRUE(Until([&] { return Shooter(*far).Is(State::Idle) && Shooter(*near).Is(State::Idle); }, 1));
  }
  // Shows that the returned ball is really usable: a pass thrown with it is seen on the far phone
  // too.
  MatchOf(*near)->Pass(Shooter(*near));
  EXPECT_TRUE(Until([&] { return !ballIn(*far).IsOwned(Shooter(*far)); }, 1));
}

// When a phone wakes up or reconnects, it learns at once about everything that has happened meanwhile.
TEST_F(SharedMatch, APhoneThatComesBackCatchesUpWithTheOthers) {
  auto sleep = [&](double seconds) {
    ann.Pass(seconds);
    bob.Frame(seconds);
  };
  // The given time passes twice, with an attack ended in between. With 7.5 seconds, Bob is offline
  // for 15.
  auto loseLine = [&](double seconds) {
    constexpr auto world = Tavi::ConnectionType::World;
    bob.app.MakeCurrent();
    Tavi::ConnectionManager::Instance().Get(world)->Close(true, false);
    Pass(seconds);
    EndAttack();
    Pass(seconds);
    bob.app.MakeCurrent();
    Tavi::ConnectionManager::Instance().Reconnect(world);
  };
  auto clockOf = [](PlayedGame& game) { return MatchOf(game)->RemainingTimeGameForUI(); };
  // Keeps the server from giving up on Bob during his longest absence.
  ann.server.Do([&] { ann.server.World().orders.patience = 60; });
  constexpr double untilPlayRuns = 7.5;  // by then, the next play has begun, but nobody can have scored yet
  // Bob misses two plays, one play, or only the start of a play that has already been announced.
  std::pair<double, std::function<void(double)>> cases[] = {{0, loseLine}, {0, sleep}, {3, sleep}};
  for (auto& [before, beAway] : cases) {
    EndAttack();
    Pass(before);
    // The absence fills what is left until play runs: 7.5 seconds from the start, or 4.5 if Bob
    // has been there for the first 3.
    beAway(untilPlayRuns - before);
    // The play may have ended again, and between two plays, the clocks needn't agree.
    Until([&] { return IsPlaying(ann); });
    // The clocks are compared only while both are playing.
    auto agree = [&] { return IsPlaying(ann) && IsPlaying(bob) && std::abs(clockOf(ann) - clockOf(bob)) < 0.5f; };
    EXPECT_TRUE(Until(agree, 1)) << clockOf(ann) << " and " << clockOf(bob);
  }
}

// The next play would set the clocks right, too, but until then a player would read nonsense.
TEST_F(SharedMatch, APhoneThatSleptShowsTheClocksOfTheOthers) {
  // Runs `play` with Bob's phone standing still. How long that takes can vary, so it is measured
  // on Ann's clock and given to Bob in a single frame.
  auto sleepWhile = [&](auto play) {
    auto now = [&] {
      ann.app.MakeCurrent();
      return Engine::Clock::Current().RealTime();
    };
    double since = now();
    ann.Pass(0.3);
    play();
    ann.Pass(1.5);
    bob.Frame(now() - since);
  };
  sleepWhile([&] {
    ann.server.Do([&] {
      for (auto& session : ann.server.World().Sessions())
        session->Send([](auto& builder) { return Packet::CreateBasketballAttackTimeClearServerNotify(builder, true); });
    });
  });
  EXPECT_NEAR(MatchOf(ann)->RemainingTimeAttackForUI(), MatchOf(bob)->RemainingTimeAttackForUI(), 0.6);
  // This time the play ends while Bob sleeps. His phone must then show stopped clocks instead of
  // counting on.
  sleepWhile([&] {
    EndAttack();
    ann.WaitUntil([&] { return !IsPlaying(ann); });
  });
  EXPECT_FALSE(IsPlaying(bob));
  EXPECT_TRUE(MatchOf(bob)->IsPausedTimerAttack());
  EXPECT_NEAR(MatchOf(ann)->RemainingTimeGameForUI(), MatchOf(bob)->RemainingTimeGameForUI(), 0.6);
}

TEST_F(SharedMatch, APhoneThatWakesUpBeforeAPlayBeginsItWithTheOthers) {
  // Bob wakes two seconds after the reset, but before the next play begins.
  constexpr double untilReset = 2, asleep = untilReset + 2;
  EndAttack();
  ann.Pass(asleep);
  bob.Frame(asleep);
  Pass(0.1);
  // From now on, news takes five seconds, so Bob's phone has to start the play from what it
  // learned in the 0.1 seconds since it woke.
  ann.server.Do([&] { ann.server.World().orders.delay = 5; });
  EXPECT_TRUE(Until([&] { return IsPlaying(ann); }));
  EXPECT_TRUE(Until([&] { return IsPlaying(bob); }, 0.3)) << "though nobody else has moved yet";
}

// While the players are introduced, no phone reports positions. So these can't tell how late the phone that slept is.
TEST_F(SharedEntry, APhoneThatSleepsMeanwhileCatchesUpWithTheOthers) {
  constexpr double asleep = 11;
  // Bob must have reached the introduction before he falls asleep, as its timing is what his phone
  // has to make up for.
  Until([&] { return bob.Shows(Tavi::UIUserType::BasketBallEntry); });
  ann.Pass(asleep);
  bob.Frame(asleep);
  Pass(0.1);
  EXPECT_TRUE(IsPlaying(ann) && IsPlaying(bob));
  EXPECT_NEAR(MatchOf(ann)->TimerGame.RemainingSec(), MatchOf(bob)->TimerGame.RemainingSec(), 0.5);
}

TEST_F(SharedEntry, APhoneThatSleepsWhileTheOthersLoadBeginsWithThem) {
  constexpr double awake = 1, asleep = 2;
  // Both phones get three seconds in total: Ann's in small steps, Bob's with the last two in one
  // frame.
  bob.Pass(awake);
  ann.Pass(awake + asleep);
  bob.Frame(asleep);
  EXPECT_TRUE(ann.Shows(Tavi::UIUserType::BasketBallEntry));
  EXPECT_TRUE(Until([&] { return IsPlaying(ann); }));
  EXPECT_TRUE(Until([&] { return IsPlaying(bob); }, 0.5));
  EXPECT_NEAR(MatchOf(ann)->TimerGame.RemainingSec(), MatchOf(bob)->TimerGame.RemainingSec(), 0.5);
}

TEST_F(SharedMatch, AHiddenPlayerReportsNoPosition) {
  // The position may not arrive before 3.5 seconds have passed, and has to by 4.5.
  constexpr double entry = 4;
  constexpr Engine::Vector3 place{0, 0, 12};
  auto& match = *MatchOf(ann);
  match.PlayResetEffectTest(true);
  match.GetMatchPlayer()->Movement().MoveSimpleByPosition(place);
  auto isThere = [&] { return Engine::Distance(Ann()->Object().Position(), place) < 1; };
  EXPECT_FALSE(Until(isThere, entry - 0.5));
  EXPECT_TRUE(Until(isThere, 1));
}

TEST_F(SharedMatch, NoPlayBeginsEarlyWhenTheConnectionGetsSlow) {
  constexpr double untilNextPlay = 5.5, delay = 2.3;
  EndAttack();
  EXPECT_TRUE(Until([&] { return !IsPlaying(ann); }, 1));
  // The connection gets slow only after the play has ended, so the delay falls into the pause
  // before the next one.
  ann.server.Do([&] { ann.server.World().orders.delay = delay; });
  EXPECT_FALSE(Until([&] { return IsPlaying(ann); }, untilNextPlay - 0.3));
  // Play has to start by about 6.2 seconds. A delay simply added to the pause would make it 7.8.
  EXPECT_TRUE(Until([&] { return IsPlaying(ann); }, 1));
}

TEST_F(SharedMatch, GoesOnWithoutAPlayerUntilTheyReturn) {
  ASSERT_TRUE(IsPlaying(ann) && IsPlaying(bob));
  auto& mine = *MatchOf(bob)->GetMatchPlayer();
  int user = mine.UserIndex();
  auto isPlayedByAnn = [&] { return MatchOf(ann)->FindPlayer(user)->IsControllable(); };
  EXPECT_FALSE(isPlayedByAnn());
  // Asks Ann's phone, so it becomes true only when Bob's action has arrived there.
  auto stands = [&] { return MatchOf(ann)->FindPlayer(user)->Is(Game::BasketBallCharacterStateType::Screen); };
  bob.app.MakeCurrent();
  mine.Screen(true);
  EXPECT_TRUE(Until(stands, 1));
  // Without patience, the server hands Bob's character over once his connection is gone.
  bob.server.Do([&] { bob.server.World().orders.patience = {}; });
  bob.app.MakeCurrent();
  Tavi::ConnectionManager::Instance().CloseAll();
  EXPECT_TRUE(Until(isPlayedByAnn));
  EXPECT_TRUE(Until([&] { return !stands(); }, 1)) << "nobody holds that button any more";

  bob.app.MakeCurrent();
  // The restart replaces Bob's match, so the code below uses his user index and no longer the old
  // reference.
  Tavi::SceneStartup::RestartGame();
  bob.ReachTitle();
  bob.Tap("buttonStart");
  EXPECT_TRUE(Until([&] { return bob.Shows(Tavi::UIUserType::MatchingWaitingReenter); }, 60));
  // The builder owns the bytes that the message is read from, so it has to outlive the call that
  // handles the goal.
  flatbuffers::FlatBufferBuilder builder;
  builder.Finish(Packet::CreateBasketballGoalServerNotify(builder, user, 99, 2));
  MatchOf(bob)->GoalFromServer(*flatbuffers::GetRoot<Packet::BasketballGoalServerNotify>(builder.GetBufferPointer()));
  EXPECT_TRUE(bob.Shows(Tavi::UIUserType::MatchingWaitingReenter)) << "it isn't the first basket";
  EndAttack();  // while the ball changes sides, a play can go on for minutes
  EXPECT_TRUE(Until([&] { return IsPlaying(bob) && !isPlayedByAnn(); }, 60));
}
