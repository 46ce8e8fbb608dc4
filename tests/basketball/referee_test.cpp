/*
 * Plays the referee's part of a match without phones: the tests send it the packets that clients
 * would send, let its clock run, and read the packets that it sends back. Do delivers a packet,
 * Pass moves the time, and Said takes out what was sent, so a packet that has been read doesn't
 * turn up again. Random draws come from a seeded generator, or are made to succeed where luck
 * would blur a rule. Much depends on order, since the referee judges an action by who has the ball
 * and how long it has been on its way.
 */
#include <gtest/gtest.h>

#include "rules/design/tables.h"
#include "server/features/basketball_referee.h"
#include "server/frame_listener.h"
#include "support/draws.h"
#include "support/packets.h"
#include "support/test_app.h"

using Server::BasketballReferee;
using Tavi::PacketBuilder;

namespace {

// Three against three: players 1 to 3 are the home team, 4 to 6 the away team. The client of player 1 controls all
// others, which are bots.
class Referee : public testing::Test {
 protected:
  // The tables have to be read before the referee begins, as it looks up shots and times in them.
  // The fixed seed makes the draws repeatable. After 9.6 s the first play is running and player 1
  // has the ball, and its reset packet is still waiting in said.
  Referee() {
    Game::DesignManager::ReadTables("content/remote");
    Engine::Random::Current().SetSeed(3);
    referee.Begin();
    Pass(9.6);
  }
  // The time moves in steps of 0.05 s and is rounded up to a whole step: 0.12 becomes three steps,
  // 0.15 s. Events that depend on time therefore happen in their order within a long wait.
  void Pass(double seconds) {
    constexpr double step = 0.05;
    for (; seconds > 0; seconds -= step) referee.Advance(step);
  }
  // Builds a real packet and hands its body to the referee as if it came from the sender, by
  // default player 1, whose client also speaks for the bots.
  template <class F>
  void Do(const F& build, int sender = 1) {
    Tavi::Payload payload(std::make_shared<const Server::Bytes>(Tavi::BuildPacket(build)), 0);
    referee.Hear(sender, *Tavi::Body<Tavi::BodyBuiltBy<F>>(payload));
  }
  // The packets of type T that the referee has sent since the last call.
  template <class T>
  std::vector<std::shared_ptr<const T>> Said() {
    return TakeAll<T>(said);
  }
  void Shoot(int user, bool misses = false) {
    constexpr int fromTheLine = 1, milliseconds = 1000;
    Do([=](PacketBuilder& builder) {
      Packet::Vector3 place;
      return Packet::CreateBasketballShootClientNotify(builder, user, &place, fromTheLine, milliseconds, &place, 0, 0,
                                                       0, misses, BasketballReferee::Nobody);
    });
  }
  void Fake(int user) {
    Do([=](PacketBuilder& builder) { return Packet::CreateBasketballShootFakeClientNotify(builder, user, true); });
  }
  void Block(int user) {
    Do([=](PacketBuilder& builder) {
      Packet::Vector3 place;
      return Packet::CreateBasketballBlockingClientNotify(builder, user, true, false, false, &place, &place);
    });
  }
  void Catch(int user) {
    Do([=](PacketBuilder& builder) { return Packet::CreateBasketballCatchLooseBallClientNotify(builder, user, true); });
  }

  // How many of 200 shots player 1 would score now.
  int Goals() {
    // Player 1 has to have the ball. The same 200 seeds are used at each call, so two results
    // differ only if the chance itself has changed, and equal chances give equal sums.
    int sum = 0;
    for (std::uint64_t seed = 1; seed <= 200; ++seed) {
      Engine::Random::Current().SetSeed(seed);
      Shoot(1);
      auto shot = Said<Packet::BasketballShootServerNotify>()[0];
      sum += Game::DesignManager::GetBasketBallGoalDesign(shot->GoalIndex())->Success;
      // The fake takes the shot back, so the ball is in hand again for the next seed. No time
      // passes, so the clocks and temporary advantages stay as they are.
      Fake(1);
    }
    return sum;
  }

  // The referee's callbacks use said and places, so these are declared before it: they exist when
  // it is made and outlive it.
  TestApp app;
  std::vector<Tavi::Payload> said;
  std::map<int, Engine::Vector3> places{{4, {0, 0, 5}}, {5, {0, 0, 5}}, {6, {0, 0, 5}}};
  // The third number of each player is the team: 0 is home, 1 is away.
  BasketballReferee referee{
      {{1, 0, 0, 1}, {2, 2, 0, 1}, {3, 4, 0, 1}, {4, 0, 1, 1}, {5, 2, 1, 1}, {6, 4, 1, 1}},
      {[this](auto, auto packet) { Tell(said, std::move(packet)); }, [this](int user) { return places[user]; }, [] {}}};
};

}  // namespace

TEST_F(Referee, GivesTheBallToTheOthersAfterAGoal) {
  auto before = Said<Packet::BasketballPlayResetServerNotify>();
  ASSERT_EQ(before.size(), 1u);
  EXPECT_EQ(before[0]->BallOwner(), 1);
  // Everybody but player 1 is a bot.
  EXPECT_EQ(before[0]->BotList()->Get(0)->TargetList()->size(), 5u);
  std::shared_ptr<const Packet::BasketballShootServerNotify> shot;
  // A shot may miss. Then player 1 picks the ball up and tries again, up to 20 times, until the
  // drawn goal design is a success.
  for (int i = 0; i < 20; ++i) {
    Shoot(1);
    auto shots = Said<Packet::BasketballShootServerNotify>();
    ASSERT_EQ(shots.size(), 1u);
    shot = shots[0];
    if (Game::DesignManager::GetBasketBallGoalDesign(shot->GoalIndex())->Success) break;
    Pass(2.5);
    Catch(1);
  }
  Pass(2.2);
  auto goals = Said<Packet::BasketballGoalServerNotify>();
  ASSERT_EQ(goals.size(), 1u);
  EXPECT_EQ(goals[0]->GoalPoint(), referee.ScoreOf(0));
  EXPECT_TRUE(goals[0]->HomeGoal());
  Pass(5.1);
  auto next = Said<Packet::BasketballPlayResetServerNotify>();
  ASSERT_EQ(next.size(), 1u);
  // Player 4 is on the team that has conceded the goal.
  EXPECT_EQ(next[0]->BallOwner(), 4);
  EXPECT_EQ(next[0]->HomeScore(), referee.ScoreOf(0));
}

TEST_F(Referee, GivesALooseBallToOneOnly) {
  Shoot(1, true);
  Pass(2.5);
  // All three reach for the ball before the time moves on, so the referee has to choose among
  // them.
  for (int user : {2, 5, 6})
    Do([=](PacketBuilder& builder) { return Packet::CreateBasketballReboundClientNotify(builder, user, true, 0, 0); });
  Pass(0.3);
  int winners = 0;
  for (auto& result : Said<Packet::BasketballReboundResultServerNotify>()) winners += result->Success();
  EXPECT_EQ(winners, 1);
  int holder = referee.Holder();
  EXPECT_NE(holder, BasketballReferee::Nobody);
  auto clocks = Said<Packet::BasketballAttackTimeClearServerNotify>();
  ASSERT_EQ(clocks.size(), 1u) << "the attack clock stood since the ball touched the rim";
  // The shot came from the home team. If 5 or 6 gets the rebound, the ball has to be cleared
  // first; if 2 gets it, the same team simply attacks again.
  EXPECT_EQ(clocks[0]->BallClear(), holder != 2);
  Catch(3);
  EXPECT_FALSE(Said<Packet::BasketballCatchLooseBallServerNotify>()[0]->Catched());
  EXPECT_EQ(referee.Holder(), holder);
}

TEST_F(Referee, AnOpponentIsMarkedByOnePlayerOnly) {
  auto marks = [&](int user, int target) {
    Do([=](PacketBuilder& builder) { return Packet::CreateBasketballMarkClient(builder, user, target); });
    // The answer names the target that was granted, or nobody if another player already marks
    // them.
    return Said<Packet::BasketballMarkServerNotify>()[0]->TargetUserIndex();
  };
  constexpr int nobody = BasketballReferee::Nobody;
  EXPECT_EQ(marks(4, 1), 1);
  EXPECT_EQ(marks(5, 1), nobody);
  EXPECT_EQ(marks(5, 2), 2);
  // Asking for nobody gives up the mark, so player 6 can take over opponent 1 in the next line.
  EXPECT_EQ(marks(4, nobody), nobody);
  EXPECT_EQ(marks(6, 1), 1);
}

TEST_F(Referee, ABallInTheAirCannotBeStolen) {
  auto steal = [&](int thief, int victim) {
    Do([=](PacketBuilder& builder) {
      Packet::Vector3 place;
      return Packet::CreateBasketballStealClientNotify(builder, thief, victim, true, 0, false, 0, &place, &place);
    });
    return Said<Packet::BasketballStealServerNotify>()[0]->Success();
  };
  // 16 m at a speed of 16 keep the ball in the air for 1 s. During that time neither the passer
  // nor the receiver can lose it.
  places[2] = {16, 0, 0};
  Do([](PacketBuilder& builder) {
    Packet::Vector3 place;
    return Packet::CreateBasketballPassClientNotify(builder, 1, 2, Packet::BasketballPassType::ChestFront,
                                                    Packet::BasketballReceiveType::ChestFront, &place, 16);
  });
  // Twenty attempts, as a single one could also fail by bad luck.
  for (int i = 0; i < 20; ++i) EXPECT_FALSE(steal(4, 1) || steal(4, 2));
  Pass(1.3);
  EXPECT_EQ(referee.Holder(), 2);

  // The ball is stolen back and forth until it is knocked away, which doesn't count as a steal.
  int taken = 0, counted = 0, errors = 0;
  for (int i = 0; i < 200 && referee.Holder() != BasketballReferee::Nobody; ++i) {
    // Players 2 and 4 are opponents and take turns as thief and victim.
    int victim = referee.Holder(), thief = victim == 2 ? 4 : 2;
    // A success counts as the victim's error even when the ball is knocked away, whereas taken
    // counts the steals after which the thief has the ball.
    errors += steal(thief, victim) && victim == 2;
    taken += referee.Holder() == thief;
  }
  for (auto& [user, record] : referee.Records()) counted += record.steal;
  EXPECT_GT(taken, 0);
  EXPECT_EQ(counted, taken);
  EXPECT_GT(errors, 0);
  // Welcome sends a player the state of the match, and with it their record so far.
  referee.Welcome(2);
  EXPECT_EQ(Said<Packet::BasketballInitServerNotify>().back()->Record()->Error(), errors) << "as before they left";
}

TEST_F(Referee, EndsAttacksAndTheMatch) {
  // The attack clock runs out within this time, because nobody shoots.
  Pass(18);
  auto stops = Said<Packet::BasketballTimeOverServerNotify>();
  ASSERT_EQ(stops.size(), 1u);
  EXPECT_EQ(stops[0]->StopType(), Packet::BasketballTimeStopTypeEnum::AttackTimeOver);
  Pass(2.1);
  EXPECT_EQ(Said<Packet::BasketballPlayResetServerNotify>().back()->BallOwner(), 4);
  // Without a goal, overtime follows overtime.
  Pass(300);
  // The normal time has long passed, but at 0:0 there is no winner yet.
  EXPECT_FALSE(referee.IsOver());
  for (int i = 0; i < 200 && !referee.IsOver(); ++i) {
    Shoot(referee.Holder());
    Pass(2.5);
    // Players 1 to 6 take turns at picking up the ball, so both teams get shots.
    Catch(i % 6 + 1);
    Pass(2);
  }
  EXPECT_TRUE(referee.IsOver());
  auto end = Said<Packet::BasketballEndServerNotify>();
  ASSERT_EQ(end.size(), 6u) << "each reads their own rank";
  EXPECT_NE(end[0]->HomeScore(), end[0]->AwayScore());
  EXPECT_EQ(end[0]->StatList()->size(), 6u) << "also those who have done nothing";
}

TEST_F(Referee, AShotInTheAirOutlivesTheClock) {
  int left = 180'000;
  // Steps on until a play begins with at most 18 s left, so that the end of the match comes before
  // the end of an attack.
  while (left > 18'000) {
    Pass(0.05);
    for (auto& next : Said<Packet::BasketballPlayResetServerNotify>()) left = next->RemainMsec();
  }
  // The play starts 3.5 s after its reset, and the wait stops one second before the end: with 12 s
  // left it is 3.5 + 12 - 1 = 14.5 s.
  Pass(3.5 + left / 1000.0 - 1);
  // Takes out the whistles of earlier attacks, or the check below would find them.
  Said<Packet::BasketballTimeOverServerNotify>();
  LetTheDrawSucceed();
  int shooter = referee.Holder();
  Shoot(shooter);
  Pass(3);
  auto goals = Said<Packet::BasketballGoalServerNotify>();
  ASSERT_EQ(goals.size(), 1u);
  EXPECT_TRUE(goals[0]->End());
  EXPECT_TRUE(Said<Packet::BasketballTimeOverServerNotify>().empty()) << "the goal says it";
  Pass(4.2);
  auto end = Said<Packet::BasketballEndServerNotify>();
  ASSERT_FALSE(end.empty());
  EXPECT_EQ(end[0]->BuzzerBeaterUserIndex(), shooter);
}

// Many players press a button at the buzzer, and some packets arrive late.
TEST_F(Referee, NobodyScoresAfterTheWhistle) {
  Pass(18.1);
  ASSERT_EQ(Said<Packet::BasketballTimeOverServerNotify>().size(), 1u);
  // The draw would succeed, so whatever is refused below is refused because of the whistle and not
  // by chance.
  LetTheDrawSucceed();
  Shoot(1);
  Catch(2);
  Shoot(2);
  // Both shots are refused with an error, while the catch is answered with a failure.
  EXPECT_EQ(Said<Packet::BasketballErrorServerNotify>().size(), 2u);
  EXPECT_FALSE(Said<Packet::BasketballCatchLooseBallServerNotify>()[0]->Catched());
  Pass(2);
  EXPECT_EQ(referee.Holder(), 4) << "the others' turn";
  EXPECT_EQ(referee.ScoreOf(0), 0);
}

// The blocker's hand is up 0.35 s after the button is pressed.
TEST_F(Referee, ABallThroughTheRingIsNotBlocked) {
  auto blockAfter = [&](double seconds) {
    Shoot(1, true);
    Pass(seconds);
    // The draw is set after the shot and the wait, right before the block that it is meant for.
    LetTheDrawSucceed();
    Block(4);
    return Said<Packet::BasketballBlockingServerNotify>()[0]->Success();
  };
  auto release = Game::DesignManager::GetBasketBallShootDesign(1)->ReleaseTimeSec;
  // With the 0.35 s that the hand needs, the block comes 1.15 s after the release, when the ball's
  // second in the air is over.
  EXPECT_FALSE(blockAfter(release + 0.8)) << "a second on its way";
  Pass(1);
  Catch(1);
  // The hand is up at 0.75 s, early enough for a block.
  EXPECT_TRUE(blockAfter(0.4));

  // Drops the clock packets sent so far, so that the check below concerns this rebound alone.
  Said<Packet::BasketballAttackTimeClearServerNotify>();
  Do([](PacketBuilder& builder) { return Packet::CreateBasketballReboundClientNotify(builder, 2, true, 0, 0); });
  Pass(0.3);
  EXPECT_EQ(referee.Holder(), 2);
  EXPECT_TRUE(Said<Packet::BasketballAttackTimeClearServerNotify>().empty()) << "it never touched the rim";
}

// On a bad connection, the others may already have seen a shot.
TEST_F(Referee, AFakeThatIsHeardLateOnlyReturnsABallThatNobodyHasTouched) {
  constexpr int nobody = BasketballReferee::Nobody;
  // Nobody touches the missed shot, so the late fake gives the ball back and the shot vanishes
  // from the record.
  Shoot(1, true);
  Pass(3);
  EXPECT_EQ(referee.Holder(), nobody);
  Fake(1);
  EXPECT_EQ(referee.Holder(), 1);
  EXPECT_EQ(referee.Records().at(1).shots, 0);

  Shoot(1, true);
  Pass(3);
  // Player 2 has caught the ball, and a late fake must not take it out of their hands.
  Catch(2);
  Fake(1);
  EXPECT_EQ(referee.Holder(), 2);

  Shoot(2, true);
  Pass(0.4);
  LetTheDrawSucceed();
  // Nobody holds the ball after a block either, so an empty holder alone is not enough for the
  // fake to count.
  Block(4);
  Pass(3);
  Fake(2);
  EXPECT_EQ(referee.Holder(), nobody) << "it was blocked";

  Catch(1);
  LetTheDrawSucceed();
  Shoot(1);
  Pass(3);
  Fake(1);
  EXPECT_EQ(referee.Holder(), nobody);
  // A goal that has been given stays, and the fake doesn't bring the ball back.
  EXPECT_GT(referee.ScoreOf(0), 0);
}

TEST_F(Referee, TheLeadingTeamScoresLessOften) {
  int usual = Goals();
  LetTheDrawSucceed();
  Shoot(1);
  Pass(7.5);
  ASSERT_GT(referee.ScoreOf(0), 0);
  // The goal gave the ball to player 4. They miss on purpose, so that player 1 can pick it up and
  // Goals can count again with the home team in the lead.
  Shoot(4, true);
  Pass(2.5);
  Catch(1);
  EXPECT_LT(Goals(), usual);
}

// A ring above the player shows how long this lasts.
TEST_F(Referee, APlayerWhoHasTrippedTheirGuardScoresMoreOften) {
  int usual = Goals();
  // Player 4 is the guard who tripped, and player 1 gains from it.
  Do([](PacketBuilder& builder) { return Packet::CreateBasketballAnkleBreakClientNotify(builder, 4, 1); });
  EXPECT_GT(Goals(), usual);
  Pass(Game::DesignManager::GetBasketBallDesign()->BuffAnkleBreakTimeSec + 0.1);
  // The equal sum shows that the advantage is gone completely, as both counts use the same seeds.
  EXPECT_EQ(Goals(), usual);
}

TEST_F(Referee, APlayerWhoReturnsAndLeavesAgainBecomesABot) {
  referee.Welcome(4);
  referee.HandOver(4, 1, true);
  // The attack runs out after about 18 s and the next reset follows some 2 s later. It has to list
  // player 4 among the five bots again.
  Pass(20.2);
  auto next = Said<Packet::BasketballPlayResetServerNotify>().back();
  EXPECT_EQ(next->BotList()->Get(0)->TargetList()->size(), 5u);
}

// The hand reaches the ball 0.2 s after the interception begins.
TEST_F(Referee, APassThatHasGoneByIsNotIntercepted) {
  auto interceptAfter = [&](int passer, int receiver, double seconds) {
    // The pass covers 8 m at a speed of 10, so it takes 0.8 s.
    places[passer] = {}, places[receiver] = {8, 0, 0};
    Do([=](PacketBuilder& builder) {
      constexpr float speed = 10;
      Packet::Vector3 place;
      return Packet::CreateBasketballPassClientNotify(builder, passer, receiver, {}, {}, &place, speed);
    });
    Pass(seconds);
    LetTheDrawSucceed();
    Do([=](PacketBuilder& builder) {
      Packet::Vector3 passed, hand(2, 1, 0);
      return Packet::CreateBasketballInterceptClient(builder, 4, passer, receiver, &passed, {}, &hand, &passed);
    });
    return Said<Packet::BasketballInterceptServer>()[0]->Result();
  };
  // 0.6 s and the hand's 0.2 s make 0.8 s, by which time the ball has arrived. In the second case
  // it is 0.5 s, and the ball has covered 5 of the 8 m.
  EXPECT_FALSE(interceptAfter(1, 2, 0.6));
  // The first pass arrives, so player 2 has the ball and can pass it back.
  Pass(1);
  EXPECT_TRUE(interceptAfter(2, 1, 0.3));
}

TEST_F(Referee, ImpossibleActionsAreRefused) {
  Shoot(2);
  EXPECT_EQ(Said<Packet::BasketballErrorServerNotify>()[0]->UserIndex(), 2) << "1 has the ball";
  Do([](PacketBuilder& builder) { return Packet::CreateBasketballInterceptClient(builder, 4, 1, 2); });
  EXPECT_FALSE(Said<Packet::BasketballInterceptServer>()[0]->Result()) << "there is no pass";
  auto clears = [&](int user) {
    Do([=](PacketBuilder& builder) { return Packet::CreateBasketballBallClearClientNotify(builder, user); });
    return !Said<Packet::BasketballBallClearServerNotify>().empty();
  };
  EXPECT_FALSE(clears(4)) << "the others have taken it on the way";
  // After the miss nobody has the ball, so a clear by player 1 that is heard late is still
  // accepted.
  Shoot(1, true);
  Pass(2.5);
  EXPECT_TRUE(clears(1)) << "before it was lost, and nobody else has it";
}

TEST_F(Referee, ABallThatNobodyPicksUpBelongsToThePlayerWhoSeemsToHoldIt) {
  Shoot(1, true);
  Pass(3);
  // Empties the list, as the answer to the first shot would otherwise hide that the second gets
  // none.
  Said<Packet::BasketballShootServerNotify>();
  Shoot(1);
  EXPECT_TRUE(Said<Packet::BasketballShootServerNotify>().empty()) << "it has only just bounced off the rim";
  // After 3 more seconds with nobody touching the ball, the referee believes the client of player
  // 1 and accepts the shot.
  Pass(3);
  Shoot(1);
  EXPECT_EQ(Said<Packet::BasketballShootServerNotify>().size(), 1u);
}
