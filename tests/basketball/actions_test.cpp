/*
 * Plays basketball actions in a match between two clients and a server, and checks that both
 * clients show the same. The fixture first brings the ball and the players to known places, then
 * lets a player act on the client that controls them, and reads the outcome from both games. Some
 * tests send packets straight from the server instead, for steals, unknown players and odd shots.
 * The last test needs no match and only reads a packet with invalid numbers.
 */
#include <gtest/gtest.h>

#include <limits>

#include "basketball/shared_match.h"
#include "game/basketball/ball/ball_state_machine.h"
#include "game/basketball/match/controllers.h"
#include "game/basketball/qa/qa_manager.h"
#include "game/character/character_movement_default.h"
#include "game/character/character_object_default.h"
#include "game/data/model/contents_models.h"
#include "game/data/model/user_model.h"
#include "net/schema/basketball_action.h"
#include "rules/design/tables.h"
#include "server/room.h"
#include "support/draws.h"
#include "support/own_assets.h"

using Engine::Vector3;
using Tavi::PacketBuilder;
using Machine = Game::BasketBallCharacterStateMachine;
using State = Game::BasketBallCharacterStateType;
using Ball = Game::BasketBallBallStateType;
using Stat = Game::TypeDesign::CharacterStatDetailType;

namespace {

using Deed = std::function<void(Machine&)>;
// The player who acts: the centre, who has the ball and can do most actions, a teammate of theirs, or an opponent.
enum class Who { Centre, Mate, Guard };

// A state that the player should pass through, and for how long. With `haste`, that stat of the
// player shortens the time.
struct Step {
  State state;
  float seconds;
  Stat haste = Stat::None;
};

// One row of the table that LookTheSameOnBothPhones plays. `steps` leaves out the Idle at the end,
// which the test adds to the count itself.
struct Action {
  const char* name;
  Who who;
  Deed begin;
  std::vector<Step> steps;
  Deed end = nullptr;     // done a second later
  Deed before = nullptr;  // done first, by the centre, who then also does `end`
  // `isBallLoose` asks for the ball on the floor instead of in the centre's hands. `isPushing`
  // makes the player keep moving during the action.
  bool isBallLoose = false, isPushing = false;
  // How far the teammates stand from the centre along z. The same call of Pass gives a chest pass
  // at 3 and a pass over heads at 10.
  float wayToMate = 3;
};

// Keys for GetBasketBallShootDesign.
constexpr int FromTheLine = 1, Hasty = 2, Dunk = 6;

// Both infos are cleared, so that nothing of an earlier shot or fake is left, and filled in before
// the state changes. The design is looked up when the deed is done, not when it is made.
Deed ShootAs(int shot) {
  return [=](Machine& player) {
    player.ShootInfo.Clear();
    player.ShootFakeInfo.Clear();
    player.ShootInfo.UserIndex = player.UserIndex();
    player.ShootInfo.ShootDesign = Game::DesignManager::GetBasketBallShootDesign(shot);
    player.ChangeState(State::ShootPhase1);
  };
}

// For actions that only take a call of one function.
template <auto Act, class... A>
Deed Do(A... values) {
  // The values are copied into the deed, so it can be done later and more than once.
  return [=](Machine& player) { (player.*Act)(values...); };
}

void Fake(Machine& player) {
  ShootAs(FromTheLine)(player);
  player.ShootFake(true);
}
// Reads who passes to whom from the ball, so a pass must have been made before.
void GoForThePass(Machine& player) {
  auto& pass = player.WorldInfo->Ball->PassInfo;
  player.Intercept(pass.PasserCharacter, pass.ReceiverCharacter, pass.PasserPosition,
                   Packet::BasketballInterceptType::NearOverLeft);
}
void HoldAgainst(Machine& player) { player.PostupDefend(player.WorldInfo->Ball->LastOwnedCharacter, true); }
// The client of the player who runs into a screen reports that the screen has failed.
void FailAsScreen(Machine& player) {
  auto players = player.WorldInfo->World->GetPlayers();
  player.ScreenFail(*std::ranges::find_if(players, &Machine::IsControllable));
}
// A strong one is the fall of 2 seconds in the table, a weak one the stumble of 0.8 seconds.
Deed Stumble(bool isStrong) {
  return [=](Machine& player) {
    player.SetCheckingAnkleBreak(nullptr, true);
    player.AnkleBreak(0, isStrong, true);
  };
}

// Takes some of the times from the design tables, so these must be loaded before the call.
std::vector<Action> AllActions() {
  // How long the first phase of a normal shot lasts. The second phase takes the rest of the time
  // until landing: if that were 1.2 seconds, 0.9 would be left.
  constexpr float gather = 0.3f;
  auto design = Game::DesignManager::GetBasketBallDesign();
  auto landing = [](int shot) { return Game::DesignManager::GetBasketBallShootDesign(shot)->LandingTimeSec; };
  constexpr auto speed = Stat::BasketBall_Dribble_Penetration_Speed;
  constexpr auto bump = Packet::BasketballKnockBackType::Normal;
  constexpr auto quarter = Packet::BasketballPivotRotationType::Left90;
  using enum State;
  using enum Who;
  using M = Machine;
  // The hasty shot and the dunk list no ShootPhase1, although ShootAs enters it, so neither client
  // may be seen in it. For the post-up defence and the interception, the centre acts first through
  // `before`, and the steps are those of the guard.
  return {
      {"fake", Centre, Fake, {{ShootPhase1, 2 * gather}}},
      {"shot", Centre, ShootAs(FromTheLine), {{ShootPhase1, gather}, {ShootPhase2, landing(FromTheLine) - gather}}},
      {"hasty shot", Centre, ShootAs(Hasty), {{ShootPhase2, landing(Hasty)}}},
      {"dunk", Centre, ShootAs(Dunk), {{ShootPhase2, landing(Dunk)}}},
      {"chest pass", Centre, Do<&M::Pass>(), {{Pass, 0.7f}}},
      {.name = "pass over heads",
       .who = Centre,
       .begin = Do<&M::Pass>(),
       .steps = {{Pass, design->PassOverEndTime}},
       .wayToMate = 10},
      {.name = "drive",
       .who = Centre,
       .begin = Do<&M::Penetration>(),
       .steps = {{Penetration, design->PenetrationTimeSec}, {PenetrationMove, 0.8f, speed}},
       .isPushing = true},
      {"drive to nowhere", Centre, Do<&M::Penetration>(), {{Penetration, design->PenetrationTimeSec}}},
      {"post-up",
       Centre,
       Do<&M::PostupAttack>(true),
       {{PostupAttackBegin, 0.3f}, {PostupAttackIdle, 0.7f}, {PostupAttackEnd, 0.5f}},
       Do<&M::PostupAttack>(false)},
      {"post-up defence",
       Guard,
       HoldAgainst,
       {{PostupDefendIdle, 1}},
       Do<&M::PostupAttack>(false),
       Do<&M::PostupAttack>(true)},
      {"pivot", Centre, Do<&M::PivotRotation>(quarter), {{PivotRotation, 0.4f}}},
      {"screen", Mate, Do<&M::Screen>(true), {{Screen, 1}}, Do<&M::Screen>(false)},
      {"screen that comes too late", Mate, FailAsScreen, {{ScreenFail, 0.5f}}},
      {"way around a screen", Guard, Do<&M::ScreenCollision>(true), {{ScreenCollision, 1}}},
      {"knock-back", Guard, Do<&M::KnockBack>(bump), {{KnockBack, 0.5f}}},
      {"fall", Guard, Stumble(true), {{AnkleBreak, 2}}},
      {"stumble", Guard, Stumble(false), {{AnkleBreak, 0.8f}}},
      {"steal", Guard, Do<&M::Steal>(), {{Steal, 0.8f, Stat::BasketBall_Steal_Speed}}},
      {"block", Guard, Do<&M::Block>(), {{Block, 1}}},
      {.name = "interception",
       .who = Guard,
       .begin = GoForThePass,
       .steps = {{Intercept, 0.8f}},
       .before = Do<&M::Pass>(),
       .wayToMate = 10},
      {.name = "rebound", .who = Centre, .begin = Do<&M::Rebound>(), .steps = {{Rebound, 1.3f}}, .isBallLoose = true},
      {.name = "grab",
       .who = Centre,
       .begin = Do<&M::CatchLooseBall>(true),
       .steps = {{CatchLooseBall, 0.6f}},
       .isBallLoose = true},
      {.name = "dive",
       .who = Centre,
       .begin = Do<&M::CatchLooseBallDiving>(),
       .steps = {{CatchLooseBallDiving, design->DivingCatchMoveTimeSec + design->DivingCatchStandTimeSec}},
       .isBallLoose = true},
      {.name = "box-out",
       .who = Centre,
       .begin = Do<&M::Boxout>(true),
       .steps = {{Boxout, 1}},
       .end = Do<&M::Boxout>(false),
       .isBallLoose = true},
  };
}

}  // namespace

// Holds the helpers that set up a scene and look into both games. Players are named by their user
// index, since each client has its own object for the same player.
class Actions : public SharedMatch {
 protected:
  Actions() {
    // Without bots, players stand still and send nothing. The server must not take their phones for asleep.
    ann.server.Do([&] { ann.server.World().orders.asleep = 1e9; });
    for (auto* game : games) {
      // Must come before Instance, so that the setting reaches the manager of this client. Shots
      // miss from here on, until a test sets it otherwise.
      game->app.MakeCurrent();
      Game::QAManager::Instance().BasketBallShootNoGoal.Set(true);
    }
  }
  static Machine& In(PlayedGame& game, int user) { return *MatchOf(game)->FindPlayer(user); }
  // A player whom Ann's client doesn't control is taken to be controlled by Bob's.
  PlayedGame& ClientOf(int user) { return In(ann, user).IsControllable() ? ann : bob; }
  // Acts only on the client that controls the player. The other client has to learn of it through
  // the server.
  void Let(int user, const Deed& act) { act(In(ClientOf(user), user)); }
  static Game::BasketBallBallStateMachine& BallOf(PlayedGame& game) { return *MatchOf(game)->WorldInfo()->Ball; }
  // 0 while nobody has the ball.
  static int HolderIn(PlayedGame& game) {
    auto& ball = BallOf(game);
    return ball.Is(Ball::Owned) ? ball.LastOwnedCharacter->UserIndex() : 0;
  }

  // Stops the bots, and returns whether all players are idle while the clocks run.
  bool IsCalm() {
    // As long as the test below waits for an action to end, so that the attack clock doesn't run
    // out in the middle of one.
    constexpr float enough = 6;
    bool isCalm = HolderIn(ann) == HolderIn(bob);
    for (auto* game : games) {
      auto& match = *MatchOf(*game);
      bool isLoose = match.WorldInfo()->Ball->Is(Ball::Loose);
      match.isAiPlayerEnabled = false;
      // The attack clock only matters while somebody has the ball.
      isCalm &=
          !match.TimerGame.IsPaused() && (isLoose || (HolderIn(*game) && match.RemainingTimeAttackForUI() > enough));
      for (auto* player : match.GetPlayers()) isCalm &= player->Is(State::Idle);
    }
    return isCalm;
  }
  // Gets the ball to the centre, or onto the floor.
  bool Bring(bool isLoose) {
    // Each round makes one move towards the goal. If a guard has the ball and the centre should
    // get it, the guard shoots and misses, the centre grabs the loose ball, and the third round
    // finds all as wanted.
    for (int tries = 0; tries < 6 && Until([&] { return IsCalm(); }, 60); ++tries) {
      int holder = HolderIn(ann);
      if (holder == (isLoose ? 0 : Centre())) return true;
      Let(holder ? holder : Centre(), holder ? ShootAs(FromTheLine) : Do<&Machine::CatchLooseBall>(true));
      // Gives the move time to begin. Otherwise the next IsCalm could still see everybody idle,
      // and the same move would be made again.
      Pass(0.5);
    }
    return false;
  }
  // Found by the position in the player's model. The 0 for none is also what HolderIn returns for
  // a free ball.
  int Centre() {
    for (auto* each : MatchOf(ann)->GetPlayers())
      if (each->Parent()->Model()->ContentsStorageModel->Current().second ==
          Game::TypeDesign::ContentsPosition::BasketBall_Center)
        return each->UserIndex();
    return 0;
  }
  void Place(int user, Vector3 place) {
    Let(user, [=](Machine& player) { player.Movement().MoveSimpleByPosition(place); });
  }
  // Teammates of the centre for true, opponents for false. The centre is in neither list.
  std::vector<int> Others(bool areMates) {
    auto& centre = In(ann, Centre());
    std::vector<int> users;
    for (auto* each : MatchOf(ann)->GetPlayers())
      if (each != &centre && each->IsMyTeam(centre) == areMates) users.push_back(each->UserIndex());
    return users;
  }
  // Sends a packet from the server to both clients, without asking the referee.
  template <class F>
  void Tell(const F& build) {
    ann.server.Do([&] {
      for (auto& session : ann.server.World().Sessions()) session->Send(build);
    });
  }
  // Places all players so that none is in another's way.
  void SpreadOut(float wayToMate) {
    // With a way of 3, the centre stands at (-5, 11), the teammates at (-5, 8), (-7, 8) and so on,
    // and the guards at (7, 2), (7, 5) and so on. The exchange returns the old value and moves on
    // to the next place.
    float x = -5, z = 2;
    Place(Centre(), {x, 0, 11});
    for (int mate : Others(true)) Place(mate, {std::exchange(x, x - 2), 0, 11 - wayToMate});
    for (int guard : Others(false)) Place(guard, {7, 0, std::exchange(z, z + 3)});
    // Lets the new places reach the other client.
    Pass(0.5);
  }

  PlayedGame* games[2] = {&ann, &bob};
};

// Both the client that controls the player and the other one show the same states for the same time.
TEST_F(Actions, LookTheSameOnBothPhones) {
  // Time is counted in polls of Until, each taken as one frame of a sixtieth of a second.
  constexpr double frame = 1.0 / 60, second = 1, tolerance = 0.15;
  for (auto& action : AllActions()) {
    SCOPED_TRACE(action.name);
    ASSERT_TRUE(Bring(action.isBallLoose));
    SpreadOut(action.wayToMate);
    int centre = Centre(), user = action.who == Who::Centre ? centre : Others(action.who == Who::Mate).front();
    if (action.before) {
      Let(centre, action.before);
      // By now a post-up has left its opening state of 0.3 seconds, and a pass is on its way.
      Pass(0.45);
      ann.server.Do(LetTheDrawSucceed);
    }
    if (action.isPushing)
      Let(user, [](Machine& player) {
        // Without a direction to move in, the drive would end after its first state, as the row
        // "drive to nowhere" expects.
        player.Movement().GetController<Game::CharacterControllerPlayerAIBasketball>()->MoveTo({0, 0, -1});
      });
    Let(user, action.begin);
    // For each client, the states in order, each with the time when it was first seen.
    std::vector<std::pair<State, double>> seen[2];
    double now = 0;
    EXPECT_TRUE(Until(
        [&] {
          // True in just one poll, the one in which `now` reaches a second, so `end` is done once.
          if (action.end && now < second && now + frame >= second) Let(action.before ? centre : user, action.end);
          now += frame;
          bool isOver = true;
          for (int i : {0, 1}) {
            auto state = In(*games[i], user).CurrentState()->Type();
            // The Idle before the action is left out, since it lasts longer on the client that
            // hears of the action later. After that, each change adds one entry, however many
            // frames a state lasts.
            bool isNew = seen[i].empty() ? state != State::Idle : state != seen[i].back().first;
            if (isNew) seen[i].emplace_back(state, now);
            isOver &= !seen[i].empty() && state == State::Idle;
          }
          return isOver;
        },
        6));
    for (auto& steps : seen) {
      // The extra entry is the final Idle, whose time marks the end of the last step. The loop
      // reads one entry ahead and relies on this count.
      ASSERT_EQ(steps.size(), action.steps.size() + 1);
      for (std::size_t i = 0; i < action.steps.size(); ++i) {
        auto& [state, seconds, haste] = action.steps[i];
        EXPECT_EQ(steps[i].first, state);
        // A stat of 25 gives a rate of 1.25, so a step of 0.8 seconds should take 0.64.
        float rate = haste == Stat::None ? 1 : 1 + In(ann, user).GetStatDetail(haste) / 100;
        // Compares how long a state lasted, not when it began, so the delay between the two
        // clients doesn't count.
        EXPECT_NEAR(steps[i + 1].second - steps[i].second, seconds / rate, tolerance) << "step " << i;
      }
    }
    // The states may be over before the news about the ball arrives, so the clients get two more
    // seconds to agree.
    EXPECT_TRUE(Until([&] { return HolderIn(ann) == HolderIn(bob); }, 2)) << "who has the ball?";
    auto placeIn = [&](PlayedGame& game) { return In(game, user).Position(); };
    EXPECT_TRUE(Until([&] { return Engine::Distance(placeIn(ann), placeIn(bob)) < 0.2f; }, 2)) << "where are they?";
  }
}

TEST_F(Actions, ABlockStopsADunk) {
  ASSERT_TRUE(Bring(false));
  SpreadOut(3);
  int centre = Centre(), guard = Others(false).back();
  Vector3 rim = MatchOf(ann)->WorldInfo()->RimCenterPosPlane;
  // The guard stands on the line between the dunker and the rim, 1.2 away from the dunker.
  Place(centre, rim + Vector3{0, 0, 3});
  Place(guard, rim + Vector3{0, 0, 1.8f});
  Pass(0.5);
  Let(centre, ShootAs(Dunk));
  // The dunk must be under way before the guard jumps, as there would be nothing to block yet.
  Pass(0.3);
  ann.server.Do(LetTheDrawSucceed);
  Let(guard, Do<&Machine::Block>());
  EXPECT_TRUE(
      Until([&] { return In(ann, centre).Is(State::ShootBlocked) && In(bob, centre).Is(State::ShootBlocked); }, 2));
  for (auto* game : games) {
    EXPECT_TRUE(MatchOf(*game)->WorldInfo()->Ball->Is(Ball::Loose));
    // The state machine alone doesn't show that the right animation plays, so this looks at the
    // animator too.
    EXPECT_EQ(In(*game, centre).Object().GetInTree<Engine::Animator>()->CurrentState(), "DunkBlocked");
  }
}

// The thief, who plays on another phone, either knocks the ball away or catches it.
TEST_F(Actions, LosingTheBallToAnotherPhonesPlayerCountsAsAnError) {
  ASSERT_TRUE(Until([&] { return IsCalm(); }, 60));
  // The victim is Bob's own player and the thief is Ann's, so the steal reaches Bob's client as
  // the deed of another phone.
  int thief = MatchOf(ann)->GetMatchPlayer()->UserIndex(), victim = MatchOf(bob)->GetMatchPlayer()->UserIndex();
  auto errors = [&] {
    int sum = 0;
    for (auto& [type, count] : MatchOf(bob)->GetPersonalRecord())
      if (type == Game::BasketBallRecordType::Error) sum += count;
    return sum;
  };
  int before = errors();
  for (bool isCaught : {false, true}) {
    // The steal of the first round takes the ball away, so each round gives it back to the victim
    // on both clients.
    for (auto* game : games) MatchOf(*game)->WorldInfo()->Ball->Own(In(*game, victim), false);
    Tell([&](PacketBuilder& builder) {
      Packet::Vector3 hand(0, 1, 5);
      return Packet::CreateBasketballStealServerNotify(builder, thief, true, isCaught, false, 0, &hand, &hand);
    });
    EXPECT_TRUE(Until([&] { return errors() == before + 1; }, 2)) << isCaught;
    // The second steal has to add one error of its own to those counted so far.
    before = errors();
    EXPECT_TRUE(Until([&] { return In(bob, thief).Is(State::Idle); }, 2));
  }
}

// Passes to or from a player who has left leave the ball where it is.
TEST_F(Actions, UnknownPlayersAreIgnored) {
  using enum Packet::BasketballPassType;
  // Must differ from the index of each player in the match.
  constexpr int nobody = -7;
  ASSERT_TRUE(Until([&] { return IsCalm(); }, 60));
  int user = MatchOf(ann)->GetMatchPlayer()->UserIndex();
  for (auto* game : games) MatchOf(*game)->WorldInfo()->Ball->Own(In(*game, user), false);
  // Looks at Bob's client, where the player is one of the others and is moved by what the server
  // sends.
  auto becomes = [&](State state) { return Until([&] { return In(bob, user).Is(state); }, 2); };
  auto isAsBefore = [&] {
    // Waits first. The player is idle before the packet arrives too, so a check made at once would
    // prove nothing.
    Pass(0.5);
    return becomes(State::Idle) && In(ann, user).Is(State::Idle) && HolderIn(ann) == user && HolderIn(bob) == user;
  };
  auto pass = [&](int from, int to) {
    Tell([=](PacketBuilder& builder) {
      return Packet::CreateBasketballPassServerNotify(builder, from, to, ChestFront);
    });
  };
  pass(user, nobody);
  EXPECT_TRUE(isAsBefore());
  // With an unknown passer, the receiver still goes through the motion of catching, but the owner
  // of the ball stays the same.
  pass(nobody, user);
  EXPECT_TRUE(becomes(State::PassReceive));
  EXPECT_TRUE(isAsBefore());
  Tell([=](PacketBuilder& builder) {
    return Packet::CreateBasketballInterceptServerNotify(builder, user, true, nobody, nobody);
  });
  EXPECT_TRUE(becomes(State::Intercept));
  // Outlasts the interception, which takes 0.8 seconds in the table of actions.
  Pass(1);
  EXPECT_TRUE(isAsBefore());
}

// The server got new tables while these people played. Their phones know none of its outcomes.
TEST_F(Actions, ShotsWithNewOutcomesAreSeen) {
  OwnAssets assets;
  // One outcome that scores, 101, and one that misses, 102, so that each round of the loop has one
  // to draw.
  assets.Write("DesignData/basketball_goal_data.csv",
               "goal_id,success,start_position,bound_time,bound_animation,zone_id\n"
               "101,1,0,0,0,1\n102,0,5,0.3,2,1\n");
  // Runs on the server, so that the clients keep the tables they had.
  ann.server.Do([&] { Game::DesignManager::ReadTables(assets.folder); });
  for (bool scores : {false, true}) {
    ASSERT_TRUE(Bring(false));
    for (auto* game : games) {
      game->app.MakeCurrent();
      Game::QAManager::Instance().BasketBallShootNoGoal.Set(!scores);
    }
    ann.server.Do(LetTheDrawSucceed);
    Let(Centre(), ShootAs(FromTheLine));
    // Waits for the flight first and for the loose ball after it, in this order, on both clients.
    for (auto state : {Ball::Shoot, Ball::Loose})
      EXPECT_TRUE(
          Until([&] { return std::ranges::all_of(games, [=](auto* game) { return BallOf(*game).Is(state); }); }, 3));
    for (auto* game : games) EXPECT_EQ(BallOf(*game).LooseInfo.IsGoalIn, scores);
  }
}

// One shot is too new for the phone's tables. The other one is a dunk whose ball has no speed.
TEST_F(Actions, UnusualShotsOfOtherPhonesAreSeen) {
  // The flight time is in milliseconds. The lowest int stands in for the time of a ball that has
  // no speed.
  constexpr int unknown = 4711, flight = 800, endless = std::numeric_limits<int>::min();
  ASSERT_TRUE(Until([&] { return IsCalm(); }, 60));
  int user = MatchOf(ann)->GetMatchPlayer()->UserIndex();
  for (auto [shot, milliseconds] : {std::pair(unknown, flight), {Dunk, endless}}) {
    // Only Bob's client is checked, so only there does the shooter need the ball.
    BallOf(bob).Own(In(bob, user), false);
    Tell([=](PacketBuilder& builder) {
      Packet::Vector3 place(0, 0, 6);
      return Packet::CreateBasketballShootServerNotify(builder, user, &place, shot, milliseconds);
    });
    // Even with such a time, the flight has to end and the ball has to come loose.
    EXPECT_TRUE(Until([&] { return BallOf(bob).Is(Ball::Loose); }, 3)) << shot;
    EXPECT_TRUE(Until([&] { return In(bob, user).Is(State::Idle); }, 2)) << shot;
  }
}

TEST(PlayerRecords, IgnoreInvalidNumbers) {
  TestApp app;
  constexpr float nan = std::numeric_limits<float>::quiet_NaN(), endless = std::numeric_limits<float>::infinity();
  // A single bad coordinate is enough: the whole position should then be zero.
  Packet::Vector3 nowhere(0, nan, 0);
  flatbuffers::FlatBufferBuilder builder;
  builder.Finish(Packet::CreateBasketballPassServerNotify(builder, 1, 2, Packet::BasketballPassType::OverFront,
                                                          Packet::BasketballReceiveType::OverFront, &nowhere, endless,
                                                          nan));
  Game::StatePassInfo pass;
  pass.SetResponse(*flatbuffers::GetRoot<Packet::BasketballPassServerNotify>(builder.GetBufferPointer()), nullptr,
                   nullptr);
  EXPECT_EQ(pass.PasserPosition, Vector3());
  // NaN and infinity would spread through all sums made with them, so they should be read as 0.
  EXPECT_EQ(pass.PassSpeedPlane, 0);
  EXPECT_EQ(pass.TimerInterceptable.RemainingSec(), 0);
}
