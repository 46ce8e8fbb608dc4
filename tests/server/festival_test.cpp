// How players earn the festival's points from day to day.
#include "server/features/festival.h"

#include <gtest/gtest.h>

#include "engine/random.h"
#include "engine/utf8.h"
#include "net/schema/social.h"
#include "server/client.h"
#include "server/clock.h"
#include "server/features/characters.h"
#include "server/purse.h"
#include "support/own_assets.h"

using namespace Server;
using Tavi::PacketBuilder;

namespace {

struct Festival : testing::Test {
  // The integer division cuts the time down to a whole number of days since 1970, which is
  // midnight in UTC. Three hours later it is 12:00 in Seoul, nine hours ahead.
  static constexpr std::int64_t Noon = 1'800'000'000'000 / 86'400'000 * 86'400'000 + 3 * 3'600'000;  // in Seoul
  static constexpr int Hour = 3600;

  // Four numbers: today's points for games, today's points for staying, the seconds until the next points, and the
  // points that can be collected.
  std::string Points(Client& client) {
    auto info = client.Ask<Packet::BetaEventPointInfoServer>(Packet::CreateBetaEventPointInfoClient);
    auto text = [](int number) { return std::to_string(number) + " "; };
    return text(info->ContentsPoint()) + text(info->PlaytimePoint()) + text(info->RemainSec()) +
           std::to_string(info->RemainReceivePoint());
  }
  // The result is 1 for an accepted code, 3 for one that can't be used and 2 once a code has been
  // entered.
  int Enter(Client& client, const std::string& code) {
    auto build = [&](PacketBuilder& builder) {
      return Packet::CreateBetaReferralCodeClientDirect(builder, code.c_str());
    };
    return client.Ask<Packet::BetaReferralCodeServer>(build)->Result();
  }

  LocalServer server{"content/remote"};
};

}  // namespace

TEST_F(Festival, StayingAndPlayingFillTheDay) {
  server.Do([&] {
    auto& time = server.Time();
    time.SetDate(Noon);
    auto ann = Client::Enter(server, "ann");
    EXPECT_EQ(Points(*ann), "0 0 180 0");
    time.Advance(200);
    // One full 180 seconds earns 10 points; the other 20 leave 160 to go.
    EXPECT_EQ(Points(*ann), "0 10 160 10");
    RewardMatch(server, *ann, true);
    auto told = ann->Hear<Packet::BetaEventPointContentsGetServerNotify>();
    ASSERT_TRUE(told);
    EXPECT_EQ(told->ReceivePoint(), 30);
    EXPECT_EQ(told->TodayPoint(), 40);

    time.Advance(10 * Hour);
    // Ten hours would bring far more, but games and staying share the limit: 300 - 30 = 270.
    EXPECT_EQ(Points(*ann).substr(0, 7), "30 270 ") << "no more than 300 a day";
    auto taken = ann->Ask<Packet::BetaEventPointGetServer>(Packet::CreateBetaEventPointGetClient);
    EXPECT_EQ(taken->ReceivePoint(), 300);
    EXPECT_EQ(taken->RemainReceivePoint(), 0);
    EXPECT_EQ(ann->Owner()->Of<Purse>().Count(601901), 300);

    // From 22:03:20 to 00:03:20. Only the first number is compared, as staying may already earn
    // points in the new day.
    time.Advance(2 * Hour);
    EXPECT_EQ(Points(*ann).substr(0, 2), "0 ") << "midnight in Seoul";
    ann->Leave();
    time.Advance(30 * Hour);
    ann = Client::Enter(server, "ann");
    EXPECT_EQ(Points(*ann).substr(0, 4), "0 0 ") << "who is away earns nothing";
  });
}

TEST(FestivalWithoutItsItem, PointsWaitForIt) {
  OwnAssets tables;
  // The line break and the comma make sure that only the row's id is replaced. It must happen
  // before the server is made from this folder.
  tables.ChangeTable("item_data", "\n601901,", "\n601999,");
  LocalServer server(tables.folder);
  server.Do([&] {
    auto ann = Client::Enter(server, "ann");
    server.Time().Advance(200);
    auto taken = ann->Ask<Packet::BetaEventPointGetServer>(Packet::CreateBetaEventPointGetClient);
    // Nothing can be handed out, and the 10 points stay open instead of being lost.
    EXPECT_EQ(taken->ReceivePoint(), 0);
    EXPECT_EQ(taken->RemainReceivePoint(), 10);
  });
}

TEST_F(Festival, GoesOnAfterTheDateWasWrong) {
  server.Do([&] {
    // LL keeps the product out of int: a year in milliseconds is about 31.5 billion.
    server.Time().SetDate(Noon + 365LL * 24 * Hour * 1000);
    // Leaves the account with a last visit in the future, which must not stop it from earning
    // today.
    Client::Enter(server, "ann")->Leave();
    server.Time().SetDate(Noon);
    auto ann = Client::Enter(server, "ann");
    server.Time().Advance(200);
    EXPECT_EQ(Points(*ann), "0 10 160 10");
  });
}

TEST_F(Festival, AFriendsCodeCanBeEnteredOnce) {
  server.Do([&] {
    auto ann = Client::Enter(server, "ann"), bob = Client::Enter(server, "bob");
    for (auto* client : {&ann, &bob}) MakeCharacter(*(*client)->Owner(), RandomLooks(Engine::Random::Current()));
    auto code = [](Client& client) {
      return client.Ask<Packet::BetaReferralCodeCheckServer>(Packet::CreateBetaReferralCodeCheckClient);
    };
    auto anns = code(*ann)->Code()->str(), bobs = code(*bob)->Code()->str();
    EXPECT_FALSE(code(*bob)->Done());
    EXPECT_EQ(Enter(*bob, "no such code"), 3);
    EXPECT_EQ(Enter(*bob, bobs), 3);
    // Case and a space at the end don't matter.
    EXPECT_EQ(Enter(*bob, Engine::ToLower(anns) + " "), 1);
    EXPECT_EQ(Enter(*bob, anns), 2);
    EXPECT_TRUE(code(*bob)->Done());
    EXPECT_EQ(Enter(*ann, ""), 1);
    EXPECT_TRUE(code(*ann)->Done());
  });
}
