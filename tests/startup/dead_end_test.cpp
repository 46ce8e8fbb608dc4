// At each step from the start to the city, the server stops answering or the connection breaks, and once the disk is
// full. The player must always read what has happened, and be able to go on.
#include <gtest/gtest.h>

#include "engine/log.h"
#include "game/data/model/item_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/vehicle_storage_model.h"
#include "game/drawing/drawing_sync.h"
#include "net/schema/character.h"
#include "net/schema/drawing.h"
#include "net/schema/packet.h"
#include "net/schema/social.h"
#include "server/http_server.h"
#include "server/room.h"
#include "shop/customer.h"
#include "support/full_disk.h"
#include "support/game.h"
#include "ui/ui_ids.h"

using Packet::PacketCode;

namespace {

// Silences the log in the constructor's body, which runs only after the member game is built,
// since these tests provoke failures on purpose. The destructor's body runs before game is
// destroyed, so the log is on again while the game is torn down and for the tests that follow.
class DeadEnd : public testing::Test {
 protected:
  DeadEnd() { Engine::Log::SetEnabled(false); }
  ~DeadEnd() override { Engine::Log::SetEnabled(true); }

  // Gives the game up to 90 to find out by itself that nothing answers, and then reads the text.
  // The result of the first wait is dropped: if no notice came, WaitForNotice still runs and has
  // to deal with it.
  std::string Notice() {
    game.WaitUntil([&] { return game.Shows(Tavi::UISystemType::PopupNotice); }, 90);
    return game.WaitForNotice();
  }
  // Closes the notice that the player has just read, and goes from there into the city.
  void ExpectTheWayOn(const std::string& step) {
    // The step is only the message of a failure, so callers pass the notice that they have read.
    // An ASSERT that fails here leaves this helper alone and not the test, which is why the tests
    // call it last.
    EXPECT_TRUE(game.Sees("buttonOk")) << step;
    game.Tap("buttonOk");
    game.Frames(5);
    game.ReachTitle();
    ASSERT_TRUE(game.Sees("buttonStart")) << step;
    game.Tap("buttonStart");
    // What follows the start depends on how far the player had got before the failure: the
    // agreement, the choice of a guest account, or loading at once. Each later block therefore
    // runs only if its button is there, and someone who has signed in before passes both.
    game.WaitUntil([&] { return game.Sees("buttonAgreeAll") || game.Sees("buttonGuest") || game.Sees("UILoading"); });
    if (game.Sees("buttonAgreeAll")) {
      game.Tap("buttonAgreeAll");
      game.Tap("buttonOK");
      game.WaitUntil([&] { return game.Sees("buttonGuest"); });
    }
    if (game.Sees("buttonGuest")) {
      game.Tap("buttonGuest");
      game.WaitUntil([&] { return game.Sees("buttonYes"); });
      game.Tap("buttonYes");
    }
    EXPECT_TRUE(game.WaitForCity()) << step;
  }

  PlayedGame game;
};

// The parameters say which answer fails, that of the web service (0), the list of assets (1), an asset (2) or the
// sign-in (3), and whether its connection breaks or stays open and silent.
class OnTheWeb : public DeadEnd, public testing::WithParamInterface<std::tuple<int, bool>> {};

// The parameters say which request on the way into a world stays unanswered, and whether the connection breaks as well.
class InTheWorld : public DeadEnd, public testing::WithParamInterface<std::tuple<PacketCode, bool>> {};

}  // namespace

// Makes one answer on the way to the title or at the sign-in fail, reads the notice, and goes on
// into the city. The sign-in is ordered with 0 others at the title, because the requests of the
// start are over by then. The other cases are ordered before the first frame is waited for, and
// count from the start.
TEST_P(OnTheWeb, ThePlayerGetsOn) {
  auto [answer, breaks] = GetParam();
  // The init capture gives the lambda a plain variable of its own, as not every compiler lets a
  // lambda capture a structured binding directly.
  auto order = [&, breaks = breaks](int others) {
    breaks ? game.server.Http().BreakNextAfter(3, others) : game.server.Http().StallNextAfter(3, others);
  };
  bool isLogin = answer == 3;
  if (isLogin) {
    game.ReachTitle();
    order(0);
    game.SignIn();
  } else {
    order(answer);
    // Either the question before the download or already the notice comes first, depending on
    // which answer fails. Only the question needs a tap here, as the notice is left for Notice to
    // read.
    game.WaitUntil([&] { return game.Sees("buttonYes") || game.Sees("buttonOk"); }, 90);
    if (game.Sees("buttonYes")) game.Tap("buttonYes");
  }
  auto notice = Notice();
  // A position of 0 means that the notice begins with these words. Cases 0 and 3 must blame the
  // sign-in, 1 and 2 the download.
  EXPECT_EQ(notice.find(answer == 0 || isLogin ? "Can't sign in" : "Download stopped"), 0u) << notice;
  ExpectTheWayOn(notice);
}
// Four answers and two ways to fail make eight tests, named by their index. The last parameter
// changes fastest, so test 5 is the pair (2, true): an asset whose connection breaks.
INSTANTIATE_TEST_SUITE_P(EachStep, OnTheWeb, testing::Combine(testing::Range(0, 4), testing::Bool()),
                         [](auto& info) { return std::to_string(info.index); });

// Leaves one request on the way into the world without an answer. Without a break the game has to
// notice the silence on its own, within the time that Notice allows.
TEST_P(InTheWorld, ThePlayerGetsOn) {
  auto [code, breaks] = GetParam();
  game.ReachTitle();
  // The order must be in place before the sign-in sets off the requests, or the one that is meant
  // could be answered already.
  game.server.Do([&, code = code] { game.server.World().orders.ignoreNext = int(code); });
  game.SignIn();
  if (breaks) {
    // The connection may break only when the request has arrived and stays open. Dropped earlier,
    // it would fail at another step than the one under test.
    ASSERT_TRUE(game.WaitForIgnored());
    game.server.Do([&] { game.server.World().DropConnections(); });
  }
  auto notice = Notice();
  EXPECT_NE(notice.find("The game will restart"), notice.npos) << notice;
  ExpectTheWayOn(notice);
}
// Five requests and two ways to fail make ten tests. Test 3, for example, is UserInfoClient with a
// connection that breaks as well.
INSTANTIATE_TEST_SUITE_P(EachStep, InTheWorld,
                         testing::Combine(testing::Values(PacketCode::UserConnectVerifyClient,
                                                          PacketCode::UserInfoClient, PacketCode::LandListInfoClient,
                                                          PacketCode::BetaReferralCodeCheckClient,
                                                          PacketCode::UserConnectDoneClient),
                                          testing::Bool()),
                         [](auto& info) { return std::to_string(info.index); });

TEST_F(DeadEnd, ACityThatFallsSilentLeadsToTheTitle) {
  game.EnterCity();
  // Unlike ignoreNext, this holds until it is switched off again. That must happen before the
  // player goes on, as the next way into the city needs answers.
  game.server.Do([&] { game.server.World().orders.isSilent = true; });
  auto notice = Notice();
  EXPECT_NE(notice.find("The game will restart"), notice.npos) << notice;
  game.server.Do([&] { game.server.World().orders.isSilent = false; });
  ExpectTheWayOn(notice);
}

TEST_F(DeadEnd, AConnectionThatIsLostWhileADrawingOpensLeadsToTheTitle) {
  game.EnterCity();
  auto& world = game.server.World();
  game.server.Do([&] { world.orders.ignoreNext = int(PacketCode::PictureDrawingStartClient); });
  // Each button appears only after the one before it has been tapped, so every step waits until
  // its button can be tapped.
  for (auto* button : {"menu", "buttonLifeStyle", "buttonDrawing", "buttonNew"}) {
    ASSERT_TRUE(game.WaitUntil([&] { return game.CanTap(button); })) << button;
    game.Tap(button);
  }
  ASSERT_TRUE(game.WaitForIgnored());
  // The room stays unreachable until the notice has come, so that the game can't simply connect
  // again while the drawing waits for its answer. It is opened again before the way on, which
  // leads through the same room.
  game.server.Do([&] { world.SetReachable(false); });
  auto notice = Notice();
  game.server.Do([&] { world.SetReachable(true); });
  ExpectTheWayOn(notice);
}

// Many answers can't say no, so a server may refuse by its silence.
TEST_F(DeadEnd, AServerThatIgnoresTheEndOfTheTutorialLetsNewcomersIn) {
  // An empty handler takes the request and sends nothing back, each time that it comes. ignoreNext
  // would be used up by a single request.
  game.server.Do([&] { game.server.World().On<Packet::TutorialDoneClient>([](auto&, auto&) {}); });
  game.EnterCity();
  EXPECT_TRUE(game.CanTap("menu"));
  EXPECT_FALSE(game.Sees("UIPopupYesOrNo")) << "no question about an error";
  // The second game runs on the same device, so it finds the account there and needs only
  // buttonStart. Since the end of the tutorial was never confirmed, the welcome has to show up
  // again, and must lead into the city once more.
  PlayedGame again(game.device);
  again.ReachTitle();
  again.Tap("buttonStart");
  EXPECT_TRUE(again.WaitUntil([&] { return again.CanTap("buttonListen"); })) << "the welcome comes again";
  EXPECT_TRUE(again.WaitForCity());
}

TEST_F(DeadEnd, AServerThatIgnoresNewClothesLetsPlayersOutOfTheWardrobes) {
  // The wardrobes name the control of a piece of clothing by its number, so this is a text and
  // goes into the list of buttons to tap.
  constexpr auto dress = "305001";
  game.EnterCity();
  game.server.Do([&] { game.server.World().On<Packet::CharacterStyleChangeClient>([](auto&, auto&) {}); });
  // Taps its way into a wardrobe, changes clothes and goes back. Right after the last tap the
  // wardrobe must still be there, as it waits for the answer, and within 21 the next screen must
  // come although no answer does. An ASSERT in here ends only the lambda.
  auto leave = [&](Tavi::UIUserType wardrobe, Tavi::UIUserType next, std::initializer_list<const char*> way) {
    for (auto* button : way) {
      ASSERT_TRUE(game.WaitUntil([&] { return game.CanTap(button); }, 5)) << button;
      game.Tap(button);
      game.Pass(0.5);
    }
    EXPECT_TRUE(game.Shows(wardrobe));
    EXPECT_TRUE(game.WaitUntil([&] { return game.Shows(next); }, 21));
  };
  using enum Tavi::UIUserType;
  leave(CharacterAppearance, MainMenu, {"menu", "buttonAppearance", "tabClothes", dress, "buttonBack"});
  // Closes the main menu, as the second wardrobe is reached from the gate in the city.
  game.PressBackKey();
  // The player is put at the gate instead of walking there, which brings up m_buttonEnter.
  game.See("Player").SetPosition(game.See("Gate_Racing").Position());
  leave(MatchingCharacterView, TeamLobby, {"m_buttonEnter", "buttonCharacterView", dress, "buttonBack"});
}

TEST_F(DeadEnd, AServerThatIgnoresAStrokeGetsTheNextOne) {
  game.EnterCity();
  std::vector<int> arrived;
  game.server.Do([&] {
    // Notes the index of each stroke that arrives and answers none of them.
    game.server.World().On<Packet::PictureDrawingClient>(
        [&](auto&, auto& request) { arrived.push_back(request.Drawing()->RandomIndex()); });
  });
  Game::DrawingSyncSender sender;
  // Strokes 1 and 2 go out together and 3 follows after a pause. The exact comparison at the end
  // also checks the order and that nothing is sent twice: a repeated first stroke would give 1, 1,
  // 2, 3.
  sender.Send({{.RandomIndex = 1}, {.RandomIndex = 2}});
  game.Pass(21);
  sender.Send({{.RandomIndex = 3}});
  game.Pass(21);
  EXPECT_EQ(arrived, (std::vector{1, 2, 3}));
}

// The player can buy again. In the end, phone and server agree on what the player owns.
TEST(Purchase, WithoutAnAnswerCanBeMadeAgain) {
  using namespace Game;
  constexpr int gold = Server::Purse::Gold, skateboard = 1, longboard = 2;
  Engine::Log::SetEnabled(false);
  // Each round starts with a new game and another mix: a second purchase, a late answer to the
  // first, or both at once.
  for (auto [buysAgain, comesLate] : {std::pair{true, false}, {false, true}, {true, true}}) {
    PlayedGame game(DeviceOfOwner({{gold, 5000}}));
    game.ReturnToCity();
    EnterTower(game);
    auto& world = game.server.World();
    // The shop and the question above it both have a buttonBuy, so each tap names the screen that
    // it means.
    auto buy = [&](int vehicle) {
      game.On("UIZundTowerVehicleShop").Tap(std::to_string(vehicle));
      game.Pass(0.1);
      game.On("UIZundTowerVehicleShop").Tap("buttonBuy");
      game.Pass(0.5);
      game.On("UIBuyConfirm").Tap("buttonBuy");
    };
    Use(game, game.See("vehicle shop"), 1.6f);
    game.server.Do([&] { world.orders.ignoreNext = int(PacketCode::VehicleShopBuyClient); });
    buy(skateboard);
    // The button is still locked at 19 and free again by 21, so the game stops waiting for the
    // answer somewhere between the two.
    game.Pass(19);
    EXPECT_FALSE(game.CanTap("buttonBuy"));
    game.Pass(2);
    EXPECT_TRUE(game.Shows(Tavi::UIUserType::BuyConfirm)) << "no error, and no question about one";
    EXPECT_TRUE(game.CanTap("buttonBuy"));
    game.PressBackKey();
    game.Pass(0.5);
    if (buysAgain) {
      // The answer to the second purchase takes 0.5, and only 0.3 pass before the late answer to
      // the first is sent. It so arrives while the game waits for the other one.
      game.server.Do([&] { world.orders.delay = 0.5; });
      buy(longboard);
      game.Pass(0.3);
    }
    game.server.Do([&] {
      world.orders.delay = 0;
      if (comesLate) world.AnswerIgnored();
    });
    // An answer that comes after the game has given up leads to a restart, and the city is then
    // entered with what the server knows. Without one the player just stays in the shop.
    if (comesLate) {
      EXPECT_NE(game.WaitForNotice().find("The game will restart"), std::string::npos);
      game.Tap("buttonOk");
      game.Frames(5);
      game.ReturnToCity();
    } else {
      game.Pass(1);
      EXPECT_TRUE(game.Shows(Tavi::UIUserType::ZundTowerMain));
    }
    auto& now = ModelManager::Instance();
    // The ignored purchase counts only once the server answers it after all. In the round (true,
    // false) the player thus owns the longboard alone, in (true, true) both.
    EXPECT_EQ(now.Vehicles().Contains(skateboard), comesLate);
    EXPECT_EQ(now.Vehicles().Contains(longboard), buysAgain);
    // Gold is compared between phone and server rather than with a fixed price, so the test holds
    // whatever the vehicles cost.
    game.server.Do([&, user = AccountManager::Instance().UserIdx] {
      EXPECT_EQ(now.Items().GetCount(TypeDesign::ItemMainType::Gold),
                game.server.Users().Find(user)->Of<Server::Purse>().Count(gold));
    });
  }
  Engine::Log::SetEnabled(true);
}

TEST_F(DeadEnd, AFullDiskStopsOnlyTheDownload) {
  {
    // The disk is full as long as this object lives. The end of the block makes room, so that the
    // download can be completed on the way to the title.
    FullDisk full;
    ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("buttonYes"); }));
    game.Tap("buttonYes");
    EXPECT_TRUE(Notice().ends_with("This device is full. Please make some room first."));
  }
  game.Tap("buttonOk");
  game.Frames(5);
  game.ReachTitle();
  // From here on the game has all its files, and only what it wants to save itself finds no room.
  FullDisk full;
  game.SignIn();
  ASSERT_TRUE(game.WaitForCity()) << "nobody needs a save file to play";
  game.Tap("menu");
  game.WaitUntil([&] { return game.Sees("buttonOption"); });
  game.Tap("buttonOption");
  game.WaitUntil([&] { return game.Shows(Tavi::UIUserType::Option); });
  game.Frames(2);
  game.Tap("tabGraphic");
  game.Frames(2);
  // Two taps change the option and change it back, so the game has to cope with a full disk twice
  // in a row.
  for (int i = 0; i < 2; ++i) game.Tap("toggleBloom");
  game.Frames(5);
  EXPECT_TRUE(game.Shows(Tavi::UIUserType::Option)) << "no error, and no question about one";
}
