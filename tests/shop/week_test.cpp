// A week of play, by the server's clock: what is earned each day is worth coming back for, and there is always
// something to spend it on.
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "net/schema/connection.h"
#include "net/schema/shop.h"
#include "net/schema/social.h"
#include "rules/design/craft_design.h"
#include "rules/design/shop_design.h"
#include "server/client.h"
#include "server/clock.h"
#include "server/features/festival.h"
#include "server/purse.h"

using namespace Server;
using namespace Game::DesignManager;
using Tavi::PacketBuilder;

namespace {

// Plays an hour a day: two games, the workbench beside the square, and a walk through the shops.
class Week : public testing::Test {
 protected:
  static constexpr int Bench = 1, Token = 601901;
  static constexpr int MakesWood = 7, MakesGold = 10, MakesGems = 22;

  Purse& Mine() { return ann->Owner()->Of<Purse>(); }
  int Gold() { return Mine().Count(Purse::Gold); }
  int Gems() { return Mine().Count(Purse::Gem); }

  void Make(int recipe, int count) {
    auto& design = *Craft::GetRecipeDesign(recipe);
    ASSERT_TRUE(ann->Ask<Packet::CraftStartServer>(
        [=](PacketBuilder& builder) { return Packet::CreateCraftStartClient(builder, Bench, recipe, count); }));
    server.Time().Advance(Craft::GetFinalProductionTime(design, 1, count) + 1);
    ASSERT_TRUE(ann->Ask<Packet::CraftDoneServer>(
        [](PacketBuilder& builder) { return Packet::CreateCraftDoneClient(builder, Bench); }));
  }
  // Buys the dearest piece that the player can afford. Returns its price, or 0 if there is none.
  int BuyClothes() {
    Game::DesignPtr<Game::CostumeKioskGoodsDesign> wish;
    for (int area = 1; area <= 4; ++area)
      for (auto& goods : GetCostumeKioskDesigns(Game::TypeDesign::KioskShopAreaType(area))) {
        bool isBetter = !wish || goods->Price.Count > wish->Price.Count;
        if (isBetter && goods->Price.Count <= Gold() && !Mine().SerialOf(goods->CostumeDesign->Id)) wish = goods;
      }
    if (!wish) return 0;
    std::vector ids{wish->CostumeDesign->Id};
    auto bought = ann->Ask<Packet::CostumeShoppingBasketBuyServer>(
        [&](PacketBuilder& builder) { return Packet::CreateCostumeShoppingBasketBuyClientDirect(builder, &ids); });
    return bought ? wish->Price.Count : 0;
  }

  LocalServer server{"content/remote"};
  std::shared_ptr<Client> ann;
};

}  // namespace

TEST_F(Week, EarnsSpendsAndNeverRunsDry) {
  server.Do([this] {
    constexpr int hour = 3600, day = 24 * hour;
    std::set<int> prices;
    for (int today = 1; today <= 7; ++today) {
      ann = Client::Enter(server, "ann");
      int gold = Gold(), gems = Gems();
      auto evening = server.Time().Milliseconds() + hour * 1000;
      for (bool hasWon : {true, false}) RewardMatch(server, *ann, hasWon);
      while (server.Time().Milliseconds() < evening) {
        for (int i = 0; i < 3; ++i) Make(MakesWood, 4);
        Make(MakesGold, 12);
      }
      ann->Ask<Packet::BetaEventPointGetServer>(Packet::CreateBetaEventPointGetClient);
      Make(MakesGems, Mine().Count(Token) / 50);
      EXPECT_GT(Gold(), gold + 500) << "day " << today;
      EXPECT_GE(Gems(), gems + 40) << "day " << today;
      EXPECT_GT(BuyClothes(), 0) << "day " << today;
      ann->Leave();
      server.Time().Advance(day - hour);
    }
  });
}
