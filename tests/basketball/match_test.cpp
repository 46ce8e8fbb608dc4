/*
 * Plays matches against the test's own server and checks what the phone shows and decides. Most
 * tests send packets to everybody with Tell, let game time pass, and then look at the match, its
 * players or the screen. A sent packet takes effect only in later frames, so a wait or some frames
 * come before the check. Tests on Match start during the introduction, with the clock paused and
 * the bots not yet playing. Tests on CalmMatch start when play has begun, with the bots switched
 * off, so that they don't interfere with what the test sets up.
 */
#include <atomic>
#include <map>
#include <vector>

#include "basketball/match_fixture.h"
#include "engine/canvas/text.h"
#include "engine/log.h"
#include "engine/scene.h"
#include "engine/world/sprite_renderer.h"
#include "game/basketball/screens/effect_screens.h"
#include "game/basketball/screens/result_screen.h"
#include "game/character/character_controller_base.h"
#include "game/character/character_movement_default.h"
#include "game/character/character_object_default.h"
#include "game/chat/chatting_manager.h"
#include "game/data/model/contents_models.h"
#include "game/data/model/user_model.h"
#include "game/world/world_manager.h"
#include "net/schema/basketball.h"
#include "net/schema/character.h"
#include "net/schema/connection.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

using Game::WorldManager, Game::WorldObjectBasketBall;
using Packet::BasketballPose;
using Ceremony = Game::StateCeremonyInfo::Type;
using Tavi::PacketBuilder, Tavi::UIUserType;
using State = Game::BasketBallCharacterStateType;

// Follows the start of a match step by step: the entry screen, the countdown, the running clock
// and the first steps with the ball.
TEST_F(Match, BeginsWithBothTeamsOnTheCourt) {
  EXPECT_TRUE(game.Shows(UIUserType::BasketBallEntry));
  ASSERT_EQ(match.GetPlayers().size(), 6u);
  int mates = 0;
  for (auto* player : match.GetPlayers()) {
    // The own player counts as a member of the own team too, so a full team gives 3, not 2.
    mates += player->IsMyTeam(mine);
    EXPECT_EQ(player->Parent()->Model()->ContentsStorageModel->Current().first, Packet::ContentsType::Basketball);
  }
  EXPECT_EQ(mates, 3);

  // After 6 seconds the own player holds the ball, but the clock stands until the countdown is
  // over.
  game.Pass(6);
  EXPECT_TRUE(match.TimerGame.IsPaused());
  EXPECT_TRUE(ball.IsOwned(mine));
  EXPECT_TRUE(game.WaitUntil([&] { return game.Hears("Click"); }, 1)) << "the countdown";
  game.Pass(3.2);
  EXPECT_TRUE(game.Shows(UIUserType::BasketBallMain));
  // The own team may play on either side, so the label to look at depends on it.
  EXPECT_EQ(game.Read(mine.IsHomeTeam ? "team home" : "team away"), "Us");
  EXPECT_FALSE(match.TimerGame.IsPaused());
  EXPECT_NEAR(match.RemainingTimeGameForUI(), 179.5f, 1);
  for (auto* player : match.GetPlayers()) {
    EXPECT_TRUE(player->Is(State::Idle));
    auto* position = player->Object().GetInTree<Game::BasketBallUserPositionIcon>();
    EXPECT_TRUE(position && position->Object().Get<Engine::SpriteRenderer>()->GetSprite());
  }

  // Whoever holds the ball without having moved stands ready for anything. The first steps below
  // turn this into a dribble.
  EXPECT_EQ(mine.Pose, BasketballPose::TripleThreat);
  auto start = mine.Position();
  game.HoldKey('w');
  game.Pass(0.5);
  game.ReleaseKey('w');
  EXPECT_LT(mine.Position().z, start.z - 0.2f) << "up on the stick is towards the basket";
  EXPECT_EQ(mine.Pose, BasketballPose::Dribble);
}

// Over a slow connection, other players appear a moment before the server tells their positions.
TEST_F(Match, APositionThatArrivesLateIsShownAndPlayed) {
  // An index that none of the six players has.
  constexpr int user = 7777, center = 4;
  // Tells the phone to control this player as a bot. It is sent once before the position is known,
  // which must do no harm, and once after it.
  auto steer = [&] {
    std::vector bots{user};
    Tell([&](PacketBuilder& builder) { return Packet::CreateContentsAISettingServerNotifyDirect(builder, &bots); });
  };
  // The player appears with a name but without a position. That follows in a packet of its own.
  Tell([](PacketBuilder& builder) { return Packet::CreateMoveInServerNotifyDirect(builder, user, "Theo"); });
  ASSERT_TRUE(game.WaitUntil([&] { return match.FindPlayer(user) != nullptr; }));
  steer();
  game.Frames(2);
  Tell([](PacketBuilder& builder) {
    std::vector infos{Packet::CreateUserStatInitInfo(builder, user, center)};
    return Packet::CreateUserContentsInitServerNotifyDirect(builder, Packet::ContentsType::Basketball, &infos);
  });
  auto& player = *match.FindPlayer(user);
  auto* icon = player.Object().GetInTree<Game::BasketBallUserPositionIcon>();
  EXPECT_TRUE(game.WaitUntil([&] { return icon->Object().Get<Engine::SpriteRenderer>()->GetSprite() != nullptr; }, 3));
  steer();
  // The introduction is still running and keeps the bots off, so they are switched on by hand.
  match.isAiPlayerEnabled = true;
  // Input at the controller shows that the bot is really being played, and not merely listed.
  EXPECT_TRUE(game.WaitUntil([&] { return player.GetController() && player.GetController()->HasInput(); }, 2));
}

// Gives a player a position for which there is no picture. The game has to go on and name the
// missing sprite in the log.
TEST_F(CalmMatch, AMissingPositionIconIsLogged) {
  constexpr int user = 7777, unknown = 77;
  // Atomic, because a line may be logged by another thread than the one that waits here.
  std::atomic<bool> isLogged = false;
  // The handler refers to a local variable, so the former handler has to be put back before the
  // test ends.
  auto before = Engine::Log::SetHandler([&](Engine::LogType, const std::string& line) {
    if (line.find("sprite_contents_position") != std::string::npos) isLogged = true;
  });
  Tell([](PacketBuilder& builder) { return Packet::CreateMoveInServerNotifyDirect(builder, user, "Theo"); });
  Tell([](PacketBuilder& builder) {
    std::vector infos{Packet::CreateUserStatInitInfo(builder, user, unknown)};
    return Packet::CreateUserContentsInitServerNotifyDirect(builder, Packet::ContentsType::Basketball, &infos);
  });
  EXPECT_TRUE(game.WaitUntil([&] { return isLogged.load(); }, 3));
  Engine::Log::SetHandler(before);
}

// Some servers also send a phone its own position reports. Only another phone's reports mean that it controls the bot.
TEST_F(Match, ABotPlaysOnUntilAnotherPhoneReportsIt) {
  int user = mate.UserIndex();
  // Shared between the test and the handler on the server. As long as it is 0, reports come back
  // exactly as they were sent.
  auto away = std::make_shared<float>(0.f);
  game.server.Do([&] {
    // Sends each position report back to the phone it came from, with the same time and movement.
    // Only the place of the mate is shifted, and only once the test asks for it.
    game.server.World().OnAnswered<Packet::MoveClientNotify>([=](Server::Session& session, auto& move) {
      auto& at = *move.Position();
      Packet::Vector3 place(at.X() + (move.UserIndex() == user ? *away : 0), at.Y(), at.Z());
      session.Send([&](PacketBuilder& builder) {
        return Packet::CreateMoveServerNotify(builder, move.UserIndex(), move.TimeMsec(), &place, move.IsStop(),
                                              move.Velocity(), move.Rotation(), move.AnimSpeedRate(), move.State());
      });
    });
  });
  game.WaitForPlay();
  constexpr double asleep = 2;
  // After a long frame the phone's own reports come back later than usual. They must not be taken
  // for those of another phone, neither after a short hitch nor after a sleep.
  for (double longFrame : {0.1, asleep}) {
    game.Frame(longFrame);
    game.Pass(1);
    for (auto* player : match.GetPlayers()) EXPECT_TRUE(player->IsControllable()) << longFrame;
  }
  // Changed through the server, so that the handler can't read the value at the same moment. From
  // now on the mate's reports have a known time but a place where this phone never put him.
  game.server.Do([&] { *away = 0.1f; });
  EXPECT_TRUE(game.WaitUntil([&] { return !mate.IsControllable(); }, 2)) << "at the same time, but elsewhere";
  // The opponent's reports still match, so he stays with this phone. The decision is made for each
  // bot on its own.
  EXPECT_TRUE(opponent.IsControllable());
}

// The server may repeat who controls a bot. Setting the bot up anew would end its screen, so the
// state has to survive the second packet.
TEST_F(CalmMatch, ABotGoesOnWithItsActionIfTheServerNamesItsPhoneAgain) {
  mate.Screen(true);
  game.Pass(0.5);
  std::vector bots{mate.UserIndex()};
  Tell([&](PacketBuilder& builder) { return Packet::CreateContentsAISettingServerNotifyDirect(builder, &bots); });
  game.Pass(0.5);
  EXPECT_TRUE(mate.Is(State::Screen));
}

// The notice lies on top when the entry screen goes away by itself. The entry must not take the
// notice along, and after a tap on OK the main screen has to be on top.
TEST_F(Match, ANoticeOverTheEntryStaysUntilItIsRead) {
  constexpr double entry = 4;
  Tavi::UIManager::Instance().ShowPopupNotice("", "Read me").Subscribe();
  game.Pass(entry + 0.5);
  ASSERT_TRUE(game.CanTap("buttonOk"));
  game.Tap("buttonOk");
  game.Frames(2);
  EXPECT_TRUE(Tavi::UIManager::Instance().TopUI().Value()->Id == UIUserType::BasketBallMain);
}

// A sequence that is cut short still switches everything on again.
TEST_F(Match, ANewPlayCutsTheOldOneShort) {
  // During the introduction the player's character is hidden. The reset arrives in the middle of
  // it and has to bring the character back.
  EXPECT_FALSE(mine.Object().IsActive());
  // Prepares a packet for a new play with the given scores and remaining time, in which the own
  // player has the ball. The returned function holds copies of the values, so it doesn't depend on
  // the arguments of this call.
  auto reset = [&](int home, int away, int milliseconds) {
    return [=, owner = mine.UserIndex()](PacketBuilder& builder) {
      return Packet::CreateBasketballPlayResetServerNotify(builder, 0, owner, home, away, milliseconds);
    };
  };
  Tell(reset(7, 5, 60'400));
  // The score is the first sign that the packet has arrived. What follows is checked while the
  // sequence of the new play is still running.
  EXPECT_TRUE(game.WaitUntil([&] { return match.ScoreHome().Value() == 7; }));
  EXPECT_TRUE(mine.Object().IsActive());
  EXPECT_TRUE(match.TimerGame.IsPaused());
  EXPECT_FALSE(match.isAiPlayerEnabled) << "bots wait for the new play";
  EXPECT_EQ(match.IsHomeTeamAttack, mine.IsHomeTeam);
  // Long enough for that sequence to end. Then the clock and the bots run again, and the attack
  // begins with its full 18 seconds.
  game.Pass(3.6);
  EXPECT_FALSE(match.TimerGame.IsPaused());
  EXPECT_TRUE(match.isAiPlayerEnabled);
  EXPECT_NEAR(match.RemainingTimeAttackForUI(), 18, 0.3f);

  // Behind the line, the player would have cleared the ball already.
  mine.Movement().MoveSimpleByPosition(match.WorldInfo()->RimCenterPosPlane);
  Tell(
      [](PacketBuilder& builder) { return Packet::CreateBasketballAttackTimeClearServerNotify(builder, false, true); });
  // The new attack demands that the ball is taken behind the line first. Until then a shot is
  // refused, although the player stands right below the rim.
  EXPECT_TRUE(game.WaitUntil([&] { return match.IsEnabledBallOutLine(); }));
  EXPECT_FALSE(match.Shoot(mine)) << "behind the line first";
  Tell([](PacketBuilder& builder) {
    return Packet::CreateBasketballTimeOverServerNotify(builder, Packet::BasketballTimeStopTypeEnum::TimeOver);
  });
  // The end of the time also takes the attack away from both teams, so IsHomeTeamAttack is empty
  // and not just false.
  EXPECT_TRUE(game.WaitUntil([&] { return match.RemainingTimeGameForUI() == 0; }));
  EXPECT_FALSE(match.isAiPlayerEnabled);
  EXPECT_FALSE(match.IsHomeTeamAttack.has_value());

  // A phone that slept receives both packets at once.
  Tell(reset(8, 5, 60'400));
  Tell([](PacketBuilder& builder) {
    return Packet::CreateBasketballTimeOverServerNotify(builder, Packet::BasketballTimeStopTypeEnum::AttackTimeOver);
  });
  // The new score shows that the first packet was handled. The second one must still win: its
  // effect is shown, and the clock isn't started by the play that was cut short.
  EXPECT_TRUE(game.WaitUntil([&] { return match.ScoreHome().Value() == 8; }));
  game.Frames(3);
  EXPECT_TRUE(game.Shows(UIUserType::BasketBallEffectAttackTimeOver));
  EXPECT_TRUE(match.TimerGame.IsPaused());
}

// Checks the ring just before and just after the end of the bonus. The time comes from the design
// data, so the test stays right when that is changed.
TEST_F(CalmMatch, TheRingIsShownAsLongAsANicePassHelps) {
  auto* ring = mine.Object().Find("timer ring");
  mine.Marker()->ShowIcon(Game::BasketBallMarker::IconType::NicePass);
  EXPECT_TRUE(ring->IsActive());
  game.Pass(Game::DesignManager::GetBasketBallDesign()->BuffNicePassTimeSec - 0.1);
  EXPECT_TRUE(ring->IsActive());
  // 0.1 seconds were left, so this goes 0.1 seconds past the end.
  game.Pass(0.2);
  EXPECT_FALSE(ring->IsActive());
}

// The screen shows the latest kind of action with its own total. The second assist gives 2,
// although a rebound came in between.
TEST_F(CalmMatch, ThePlayersActionsAreCountedOnTheScreen) {
  using enum Game::BasketBallRecordType;
  for (auto [type, shown] : {std::pair(Assist, "Assists 1"), {Rebound, "Rebounds 1"}, {Assist, "Assists 2"}}) {
    match.AddPersonalRecord(type, 1);
    game.Frames(3);
    EXPECT_EQ(game.Read("textTypeLatest") + " " + game.Read("textCountLatest"), shown);
  }
}

TEST_F(CalmMatch, TheLastSecondsOfAnAttackAreCountedDown) {
  // Play has begun, so one of the teams is attacking and there is a value to read.
  std::string side = *match.IsHomeTeamAttack ? "home" : "away";
  // The shown time is rounded, but must never begin with another number, whenever the clock is set.
  for (int i = 0; i < 20; ++i) {
    // The time is rounded up, so a clock that is only slightly above 18 would show 19.
    match.TimerAttack.SetRemainingTimeSec(18).Pause();
    game.Frame();
    EXPECT_EQ(game.Read("attack time " + side), "18");
  }
  match.TimerAttack.Resume();
  // After 0.3 seconds 5.1 are left, which is shown as 6 in the normal text. After another 1.6
  // seconds 3.5 are left: now the large "last 4" is shown, and "last 5" has shrunk away.
  match.TimerAttack.SetRemainingTimeSec(5.4f);
  game.Pass(0.3);
  EXPECT_EQ(game.Read("attack time " + side), "6");
  EXPECT_FALSE(game.Sees("attack time effect " + side));
  game.Pass(1.6);
  EXPECT_FALSE(game.Sees("attack time " + side));
  EXPECT_GT(game.See("last 4").LocalScale().x, 0.9f);
  EXPECT_EQ(game.See("last 5").LocalScale().x, 0);
  // Stopping the clock also has to remove the large number, which would otherwise stay on the
  // screen.
  match.AttackTimeStop();
  EXPECT_FALSE(game.Sees("attack time effect " + side));
}

// Over a slow connection, another player may have caught the ball before this phone shows that it misses.
TEST_F(CalmMatch, AMissStopsOnlyTheAttackItBelongsTo) {
  constexpr int fromTheLine = 1, miss = 3;
  constexpr float flight = 1;
  // First nobody catches the ball, so the miss stops the clock and ends the attack. Then the
  // server starts a new attack while the ball is in the air, and the same miss must leave that one
  // alone.
  for (bool isCaught : {false, true}) {
    // The first round ends with a paused clock, so the second one has to start it again.
    match.TimerAttack.Resume();
    ball.Shoot(mine.Position(), Game::DesignManager::GetBasketBallShootDesign(fromTheLine),
               Game::DesignManager::GetBasketBallGoalDesign(miss), flight, {});
    if (isCaught)
      Tell([](PacketBuilder& builder) {
        return Packet::CreateBasketballAttackTimeClearServerNotify(builder, false, true);
      });
    // The miss takes effect when the flight is over, and 0.1 seconds later it has to be visible.
    game.Pass(flight + 0.1);
    EXPECT_EQ(match.IsPausedTimerAttack(), !isCaught);
    EXPECT_EQ(match.IsHomeTeamAttack.has_value(), isCaught);
  }
}

// Over a slow connection, this phone may show that the ball hits the rim before it learns about the block.
TEST_F(CalmMatch, ABlockedShotLeavesTheAttackItsClock) {
  constexpr int fromTheLine = 1, miss = 3;
  // With a flight time of 0 the ball misses at once, before anybody can block it.
  ball.Shoot(mine.Position(), Game::DesignManager::GetBasketBallShootDesign(fromTheLine),
             Game::DesignManager::GetBasketBallGoalDesign(miss), 0, {});
  game.Frames(2);
  // The miss has ended the attack already. The block has to undo this.
  EXPECT_FALSE(match.IsHomeTeamAttack.has_value());
  match.isAiPlayerEnabled = true;
  opponent.IsSimulator = true;
  opponent.Block();
  // Stands in for the server's answer that the block was successful.
  opponent.BlockInfo.IsSetResponse = opponent.BlockInfo.Success = true;
  game.Pass(0.4);
  // The attack belongs to the shooter's team again, and its clock runs.
  EXPECT_EQ(match.IsHomeTeamAttack, mine.IsHomeTeam);
  EXPECT_FALSE(match.IsPausedTimerAttack());
}

// A phone that slept learns about the basket, but has never shown the shot.
TEST_F(CalmMatch, ABasketEndsTheAttackWithoutAShot) {
  // Without an attack at the start, the check at the end would prove nothing.
  ASSERT_TRUE(match.IsHomeTeamAttack.has_value());
  // The packet names a shot that this phone has never seen, so there is no flight to wait for.
  // Score and attack have to change all the same.
  constexpr int unknownShot = 99, points = 2;
  Tell([&](PacketBuilder& builder) {
    return Packet::CreateBasketballGoalServerNotify(builder, mine.UserIndex(), unknownShot, points);
  });
  EXPECT_TRUE(game.WaitUntil([&] { return match.ScoreAway().Value() == points; }));
  EXPECT_FALSE(match.IsHomeTeamAttack.has_value());
}

// Goes through the end of a match in order: the final effect, the ceremony, the result screen and
// the way back to the city.
TEST_F(Match, EndsWithACeremonyAndLeadsBackToTheCity) {
  // Skips the introduction and the countdown.
  game.Pass(10);
  constexpr int nobody = -1;
  // The results come in any order, and contain a player who has left.
  std::vector<Packet::BasketballResultStatPacketInfo> results{{-7, 1, 1, 1, 1, 1, 1, 0, 0, false}};
  // Adding each player at the front reverses their order and leaves the unknown user -7 at the
  // end. That makes seven results for six players.
  for (auto* player : match.GetPlayers())
    results.insert(results.begin(), {player->UserIndex(), 1, 2, 3, 4, 5, 6, 0, 0, player == &mine});
  bool isHome = mine.IsHomeTeam;
  Tell([&](PacketBuilder& builder) {
    return Packet::CreateBasketballEndServerNotifyDirect(builder, nobody, 9, 9, &results, 100, -3);
  });
  ASSERT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::BasketBallEffectGameOver); }));
  // From here on the phone doesn't report the player's movement any more.
  EXPECT_FALSE(match.CanMoveNotify());
  // Lets the time for holding the ball run out. During play this would be checked for a penalty.
  ball.TimerLongHold.SetRemainingTimeSec(0);
  // A draw goes to the guests, so the home team hears the defeat.
  EXPECT_TRUE(game.WaitUntil([&] { return game.Hears(isHome ? "Defeat" : "Victory"); }, 1));
  EXPECT_FALSE(ball.IsCheckedLongHoldPenalty) << "nobody holds it too long any more";
  game.Pass(4.1);
  // Counts the players by kind of ceremony and pose. Six different keys for six players mean that
  // no two share a pose, whereas a shared one would make the map smaller.
  std::map<std::pair<Ceremony, int>, int> poses;
  for (auto* player : match.GetPlayers())
    if (player->Is(State::Ceremony)) ++poses[{player->CeremonyInfo.CeremonyType, player->CeremonyInfo.Value}];
  EXPECT_EQ(poses.size(), 6u) << "winners and losers, each in a pose of their own";
  game.Pass(5);
  EXPECT_EQ(game.Read("textScoreHome") + ":" + game.Read("textScoreAway"), "9:9");
  EXPECT_EQ(game.Sees("m_imageVictory"), !isHome) << "nobody wins a draw but those who came";
  // These panels show how each team did, not the own result, so they are the same whichever side
  // the player is on.
  EXPECT_TRUE(game.Sees("panelAwayVictory") && game.Sees("panelHomeLose") && !game.Sees("panelHomeVictory"));
  EXPECT_EQ(game.Read("textRankingScore"), "100");
  int rows = 0, own = 0;
  for (auto* row : Engine::Scenes::Current().FindAll<Game::BasketBallResultElementUI>()) {
    // Rows that aren't needed are inactive and don't count. Seven results give six rows, so the
    // player who has left isn't listed.
    if (!row->Object().IsActive()) continue;
    ++rows;
    own += row->Object().Find("mine")->IsActive();
  }
  EXPECT_EQ(rows, 6);
  EXPECT_EQ(own, 1);
  // The score counts from 100 to 97 meanwhile. The change of -3 is shown as a plain 3, and the
  // arrow for a gain stays hidden.
  game.Pass(2);
  EXPECT_EQ(game.Read("textRankingScore"), "97");
  EXPECT_EQ(game.Read("textRewardScore"), "3");
  EXPECT_FALSE(game.Sees("ImageScoreUp"));
  // Waits for something that must not happen, so a successful run takes the full 2 seconds.
  EXPECT_FALSE(game.WaitUntil([&] { return game.Hears("Cheer") || game.Hears("Sigh"); }, 2)) << "behind the result";
  game.Tap("buttonExit");
  // The world type alone could change before the city can be played. The stick shows that the
  // player is able to walk again.
  EXPECT_TRUE(game.WaitUntil([&] {
    return WorldManager::Instance().CurrentWorldType() == Packet::ServerTypeEnum::WorldServer &&
           game.Sees("stick area");
  }));
}

TEST_F(CalmMatch, AGameMastersMessageIsShown) {
  Game::ChattingManager::Instance().AddMessage(Game::ChattingMessageType::GM, "", "A short break at noon");
  game.Frame();
  EXPECT_EQ(game.On("UIChattingGMNotice").Read("textMessage"), "A short break at noon");
}

// A name could contain tags that the text display would obey.
TEST_F(Match, MarkupInNamesIsShownAsText) {
  auto& notice = Tavi::UIManager::Instance().Push(UIUserType::BasketBallEffectGameOverBuzzerBeater);
  notice.Get<Game::UIBasketBallEffectGameOverBuzzerBeater>()->Set(true, "<size=99>Theo");
  // An empty tag "<>" takes the place of the "<", so the rest of the name no longer forms a tag
  // and is shown as it is.
  EXPECT_EQ(game.Read("textName"), "<>size=99>Theo");
}

// The cases also fix which effect wins when several fit. From 2:0 to 2:3 is a three-pointer, but
// counts as a turnaround. From 2:2 to 5:2 takes the lead, but counts as a three-pointer. From 2:4
// to 5:4 would be a turnaround, but the end of the game comes first. From 4:2 to 6:2 nothing
// special happens.
TEST(MatchRules, SomeGoalsHaveAnEffect) {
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
    // The packet read below points into this builder's buffer, so the builder has to live until
    // the check is done.
    flatbuffers::FlatBufferBuilder builder;
    builder.Finish(Packet::CreateBasketballGoalServerNotify(builder, 1, 99, points, isEnd));
    auto* packet = flatbuffers::GetRoot<Packet::BasketballGoalServerNotify>(builder.GetBufferPointer());
    // The function is static and gets both scores, so no match has to be played. On failure the
    // new score is printed to tell the cases apart.
    EXPECT_EQ(WorldObjectBasketBall::ChooseGoalEffect(*packet, before, after), effect) << after.home << after.away;
  }
}
