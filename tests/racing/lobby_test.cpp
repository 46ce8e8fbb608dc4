// The lobby, in which a player chooses how many others to drive against.
#include <gtest/gtest.h>

#include "engine/rect_transform.h"
#include "game/data/model/contents_models.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/lobby/save_data_contents_position.h"
#include "game/lobby/ui_team_lobby.h"
#include "game/world/world_manager.h"
#include "net/connection_manager.h"
#include "net/schema/packet.h"
#include "server/room.h"
#include "support/race.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

using namespace Game;
using Mode = TypeDesign::MatchingMode;
using Tavi::UIUserType;

// The lobby stores its choice in the user model as a pair: the contents come first, the position
// second.
static Packet::ContentsType Contents() {
  return ModelManager::Instance().GetUserModel().ContentsStorageModel->Current().first;
}

TEST(RaceLobby, SearchesForTheChosenNumberOfDriversUntilCancelled) {
  PlayedRace game;
  game.EnterCity();
  game.GoToLobby();
  auto& mode = *game.See("panelMatchingMode").Get<PanelMatchingMode>();
  EXPECT_EQ(mode.SelectedMode, Mode::Solo_1);
  EXPECT_EQ(Contents(), Packet::ContentsType::Racing);
  game.Tap("mode button");
  game.Frames(5);
  auto rows = game.See("modes").GetAllInTree<MatchingModeElementUI>(true);
  ASSERT_EQ(rows.size(), 6u);
  // The six rows run from Solo_1 to Solo_6, so the last one selects six drivers. The tap goes to
  // its place on the screen, as a finger's would.
  game.TapAt(rows.back()->Object().Rect()->WorldRect().Center());
  EXPECT_EQ(mode.SelectedMode, Mode::Solo_6);
  EXPECT_FALSE(game.Sees("modes"));

  EXPECT_FALSE(game.Sees("panelTeamPosition")) << "everybody drives";
  game.Tap("buttonCharacterView");
  auto wardrobe = game.On("UIMatchingCharacterView");
  ASSERT_TRUE(game.WaitUntil([&] { return wardrobe.CanTap("buttonBack"); }, 2));
  EXPECT_TRUE(wardrobe.Sees("room 2") && !wardrobe.Sees("room 1")) << "still in the garage";
  wardrobe.Tap("buttonBack");
  game.Frames(5);

  auto& worlds = WorldManager::Instance();
  // The second round shows that a cancelled search leaves nothing behind that would block a new
  // one.
  for (int time = 0; time < 2; ++time) {
    game.Tap("buttonPlay");
    game.Pass(1);
    EXPECT_TRUE(game.Shows(UIUserType::MatchingWaiting));
    // The search already counts as a change of world, and cancelling has to end that state as
    // well.
    EXPECT_TRUE(worlds.IsChangingWorld());
    game.Tap("buttonCancel");
    EXPECT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::TeamLobby); }, 2));
    EXPECT_FALSE(worlds.IsChangingWorld());
  }
  game.Tap("buttonBack");
  EXPECT_EQ(Contents(), Packet::ContentsType::Main);
  auto start = game.See("Player").Position();
  game.Pass(0.5);
  game.HoldKey('s');
  game.Pass(0.5);
  // Leaving the lobby must give the controls back, so holding the key has to move the player by
  // more than 1.
  EXPECT_GT((game.See("Player").Position() - start).Length(), 1) << "and walks on";
}

TEST(RaceLobby, ANoticeStaysWhileTheWardrobeBelowItCloses) {
  constexpr int dress = 305001;
  PlayedRace game;
  game.EnterCity();
  game.GoToLobby();
  game.Tap("buttonCharacterView");
  auto wardrobe = game.On("UIMatchingCharacterView");
  ASSERT_TRUE(game.WaitUntil([&] { return wardrobe.CanTap(std::to_string(dress)); }, 2));
  wardrobe.Tap(std::to_string(dress));
  // The delay makes the server's answer to the closing wardrobe arrive only when the notice is
  // already open above it.
  game.server.Do([&] { game.server.World().orders.delay = 0.5; });
  wardrobe.Tap("buttonBack");
  auto notice = Tavi::UIManager::Instance().ShowPopupNotice("", "The race track opens soon").Subscribe([] {});
  // Longer than the delay of 0.5, so the wardrobe has had its answer by the time the notice is
  // tapped.
  game.Pass(1.5);
  game.Tap("buttonOk");
  EXPECT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::TeamLobby); }, 1));
}

TEST(RaceLobby, CannotBeCancelledOnceTheOthersAreFound) {
  PlayedRace game;
  game.EnterCity();
  game.GoToLobby();
  game.Tap("buttonPlay");
  // The world connection is no longer verified once the client is leaving for the race. The test
  // needs the short time in which this is so and the button can still be tapped.
  auto isOnTheWay = [] { return !Tavi::ConnectionManager::Instance().IsVerified(Tavi::ConnectionType::World); };
  ASSERT_TRUE(game.WaitUntil([&] { return isOnTheWay() && game.CanTap("buttonCancel"); }));
  game.Tap("buttonCancel");
  // The tap is accepted and the button goes, but the journey to the race continues.
  EXPECT_FALSE(game.Sees("buttonCancel"));
  EXPECT_TRUE(game.WaitUntil(
      [] { return WorldManager::Instance().CurrentWorldType() == Packet::ServerTypeEnum::ContentsServer; }));
}

// Only a server that has found the others refuses to cancel. But this one has lost the request.
TEST(RaceLobby, OpensAgainIfNoRaceFollowsARefusalToCancel) {
  PlayedRace game;
  game.EnterCity();
  game.GoToLobby();
  // Set before the tap, so that it is the search itself that gets lost.
  game.server.Do([&] { game.server.World().orders.ignoreNext = int(Packet::PacketCode::MatchingRequestClient); });
  game.Tap("buttonPlay");
  game.Pass(1);
  game.Tap("buttonCancel");
  EXPECT_TRUE(game.WaitUntil([&] { return !game.Sees("buttonCancel"); }, 2));
  game.Pass(20);
  EXPECT_TRUE(game.Shows(UIUserType::MatchingWaiting)) << "a race may still follow";
  // The lobby must still be closed after 20 seconds and open within 15 more, so the client gives
  // up by itself at some point between the two.
  EXPECT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::TeamLobby); }, 15));
  game.Tap("buttonPlay");
  EXPECT_TRUE(game.WaitUntil([&] { return game.Race(); }, 60));
}

TEST(RaceLobby, OpensAgainIfTheAnswerToCancelComesTooLate) {
  using enum Packet::PacketCode;
  PlayedRace game;
  game.EnterCity();
  game.GoToLobby();
  // Makes the server ignore the request that the tap causes. The order has to be given first, or
  // the request could be answered before it.
  auto tapIgnored = [&](const char* button, Packet::PacketCode request) {
    game.server.Do([&] { game.server.World().orders.ignoreNext = int(request); });
    game.Tap(button);
    game.Pass(1);
  };
  tapIgnored("buttonPlay", MatchingRequestClient);
  tapIgnored("buttonCancel", MatchingWaitingCancelClient);
  game.Pass(20);
  // Both requests were ignored, and the answer comes only now, when the player has been waiting
  // for more than 20 seconds.
  game.server.Do([&] { game.server.World().AnswerIgnored(); });
  EXPECT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::TeamLobby); }, 31)) << "without a restart";
}

TEST(RaceLobby, QuickTapsCancelOnlyOnce) {
  PlayedRace game;
  game.EnterCity();
  game.GoToLobby();
  game.See("panelMatchingMode").Get<PanelMatchingMode>()->SelectMode(Mode::Solo_6);
  // With this delay, all three taps are made before the server has answered the first one.
  game.server.Do([&] { game.server.World().orders.delay = 0.2; });
  // The place is taken before tapping, because the button may be gone after the first tap. The
  // later taps then hit whatever is there.
  auto play = game.See("buttonPlay").Rect()->WorldRect().Center();
  for (int time = 0; time < 3; ++time) game.TapAt(play);
  game.Pass(1);
  auto cancel = game.See("buttonCancel").Rect()->WorldRect().Center();
  for (int time = 0; time < 3; ++time) game.TapAt(cancel);
  EXPECT_TRUE(game.WaitUntil([&] { return game.Shows(UIUserType::TeamLobby); }, 2));
  // Gives a leftover search or a second cancellation the time to show itself by leaving the lobby.
  game.Pass(10);
  EXPECT_TRUE(game.Shows(UIUserType::TeamLobby));
}

TEST(RaceLobby, OffersPositionsForBasketball) {
  PlayedGame game;
  game.EnterCity();
  // Opens the lobby directly through the UI manager, without a way there through the city.
  auto open = [&] {
    auto& lobby = Tavi::UIManager::Instance().Push(UIUserType::TeamLobby, true);
    lobby.Get<UITeamLobby>()->Set(Packet::ContentsType::Basketball);
    game.Frames(5);
  };
  auto position = [] { return int(ModelManager::Instance().GetUserModel().ContentsStorageModel->Current().second); };
  open();
  auto rows = game.See("panelTeamPosition").GetAllInTree<TeamPositionElementUI>(true);
  ASSERT_EQ(rows.size(), 5u);
  EXPECT_EQ(position(), 0);
  game.TapAt(rows[3]->Object().Rect()->WorldRect().Center());
  game.Frames(2);
  // Row 3 stands for position 3, so the rows are in the order of the position's values.
  EXPECT_EQ(position(), 3);
  EXPECT_TRUE(rows[3]->Object().Find("panelSelected")->IsActive());
  EXPECT_FALSE(rows[0]->Object().Find("panelSelected")->IsActive());

  game.On("UITeamLobby").Tap("buttonBack");
  // Leaving the lobby resets the position to -1, so the value checked after opening it again can't
  // be a remainder of this visit.
  EXPECT_EQ(position(), -1);
  // Replaces the 3 chosen above with the shooting guard, whose value is 1, so the check below can
  // tell a remembered position from the first row's 0.
  SaveDataContentsPosition::Remember(Packet::ContentsType::Basketball,
                                     TypeDesign::ContentsPosition::BasketBall_ShootingGuard);
  open();
  EXPECT_EQ(position(), 1) << "as last time";
}
