// At each step from the start to the city, the server stops answering or the connection breaks, and once the disk is
// full. The player must always read what has happened, and be able to go on.
#include <gtest/gtest.h>

#include "engine/log.h"
#include "net/schema/packet.h"
#include "server/http_server.h"
#include "server/room.h"
#include "support/full_disk.h"
#include "support/game.h"
#include "ui/ui_ids.h"

using Packet::PacketCode;

namespace {

class DeadEnd : public testing::Test {
 protected:
  DeadEnd() { Engine::Log::SetEnabled(false); }
  ~DeadEnd() override { Engine::Log::SetEnabled(true); }

  std::string Notice() {
    game.WaitUntil([&] { return game.Shows(Tavi::UISystemType::PopupNotice); }, 90);
    return game.WaitForNotice();
  }
  // Closes the notice that the player has just read, and goes from there into the city.
  void ExpectTheWayOn(const std::string& step) {
    EXPECT_TRUE(game.Sees("buttonOk")) << step;
    game.Tap("buttonOk");
    game.Frames(5);
    game.ReachTitle();
    ASSERT_TRUE(game.Sees("buttonStart")) << step;
    game.Tap("buttonStart");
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

TEST_P(OnTheWeb, ThePlayerGetsOn) {
  auto [answer, breaks] = GetParam();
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
    game.WaitUntil([&] { return game.Sees("buttonYes") || game.Sees("buttonOk"); }, 90);
    if (game.Sees("buttonYes")) game.Tap("buttonYes");
  }
  auto notice = Notice();
  EXPECT_EQ(notice.find(answer == 0 || isLogin ? "Can't sign in" : "Download stopped"), 0u) << notice;
  ExpectTheWayOn(notice);
}
INSTANTIATE_TEST_SUITE_P(EachStep, OnTheWeb, testing::Combine(testing::Range(0, 4), testing::Bool()),
                         [](auto& info) { return std::to_string(info.index); });

TEST_P(InTheWorld, ThePlayerGetsOn) {
  auto [code, breaks] = GetParam();
  game.ReachTitle();
  game.server.Do([&, code = code] { game.server.World().orders.ignoreNext = int(code); });
  game.SignIn();
  if (breaks) {
    ASSERT_TRUE(game.WaitUntil([&] {
      bool asked = false;
      game.server.Do([&] { asked = !game.server.World().orders.ignoreNext; });
      return asked;
    }));
    game.server.Do([&] { game.server.World().DropConnections(); });
  }
  auto notice = Notice();
  EXPECT_NE(notice.find("The game will restart"), notice.npos) << notice;
  ExpectTheWayOn(notice);
}
INSTANTIATE_TEST_SUITE_P(EachStep, InTheWorld,
                         testing::Combine(testing::Values(PacketCode::UserConnectVerifyClient,
                                                          PacketCode::UserInfoClient, PacketCode::LandListInfoClient,
                                                          PacketCode::BetaReferralCodeCheckClient,
                                                          PacketCode::UserConnectDoneClient),
                                          testing::Bool()),
                         [](auto& info) { return std::to_string(info.index); });

TEST_F(DeadEnd, ACityThatFallsSilentLeadsToTheTitle) {
  game.EnterCity();
  game.server.Do([&] { game.server.World().orders.isSilent = true; });
  auto notice = Notice();
  EXPECT_NE(notice.find("The game will restart"), notice.npos) << notice;
  game.server.Do([&] { game.server.World().orders.isSilent = false; });
  ExpectTheWayOn(notice);
}

TEST_F(DeadEnd, AFullDiskStopsOnlyTheDownload) {
  {
    FullDisk full;
    ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("buttonYes"); }));
    game.Tap("buttonYes");
    EXPECT_TRUE(Notice().ends_with("This device is full. Please make some room first."));
  }
  game.Tap("buttonOk");
  game.Frames(5);
  game.ReachTitle();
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
  for (int i = 0; i < 2; ++i) game.Tap("toggleBloom");
  game.Frames(5);
  EXPECT_TRUE(game.Shows(Tavi::UIUserType::Option)) << "no error, and no question about one";
}
