// What a shopping basket contains after the player has chosen several things, and what it costs.
#include <gtest/gtest.h>

#include "game/data/design/design_manager.h"
#include "game/data/model/model_manager.h"
#include "game/shop/tower/shopping_basket_beauty_shop.h"
#include "game/shop/tower/shopping_basket_costume.h"
#include "net/schema/connection.h"
#include "support/content.h"
#include "support/packets.h"

using namespace Game;
using Ids = std::vector<int>;

namespace {

// A made-up login packet gives the player known looks and clothes, and tables of cases are then
// played through the two kinds of basket. Each case starts with an empty basket, puts in its
// choices in order, and compares what is left, the price in gold and whether the basket counts as
// empty. The order of choices matters, since a later one can push out or cancel an earlier one.
constexpr int OwnCap = 300001, Black = 2827040, Brown = 7029798;

// The player has brown hair and brown eyebrows, and also owns a black haircut and a cap.
struct Baskets : testing::Test {
  Baskets() {
    // The designs have to be loaded before the player's data is set up below.
    content.Await(DesignManager::Init());
    auto packet = Received([](flatbuffers::FlatBufferBuilder& builder) {
      using namespace Packet;
      std::vector looks{AppearancePacketInfo(2001, Brown), {2002, Black}, {3001, Brown}};
      std::vector costumes{CostumeInventoryPacketInfo(OwnCap, 11)};
      Ids worn{2001, 3001};
      return CreateUserInfoServerDirect(builder, "Mina", ContentsType::Main, -1, 0, &worn, nullptr, nullptr, &costumes,
                                        &looks);
    });
    ModelManager::Instance().Init(*packet, 7);
  }
  // Takes the first price in the list; no prices at all means that nothing is to be paid.
  static int Gold(const std::vector<ItemWithCountDesign>& prices) { return prices.empty() ? 0 : prices.front().Count; }

  ContentApp content;
};

}  // namespace

TEST_F(Baskets, HoldOnePieceForEachPlaceOnTheBody) {
  constexpr int shirt = 303026, shorts = 304018, dress = 305002, boots = 307017, heels = 307019;
  struct Case {
    Ids picked, left;
    int gold;
  };
  // The shirt costs 500 and the shorts 220, together 720. A dress pushes out both, and shorts push
  // out a dress. Picking the shirt again moves it behind the shorts and doesn't charge it twice.
  // The owned cap is never to be paid for, so alone it leaves an empty basket.
  for (auto& [picked, left, gold] : {Case{{shirt, shorts}, {shirt, shorts}, 720},
                                     {{shirt, shorts, boots, dress}, {boots, dress}, 1450},
                                     {{dress, shorts}, {shorts}, 220},
                                     {{boots, heels}, {heels}, 1200},
                                     {{shirt, shorts, shirt}, {shorts, shirt}, 720},
                                     {{OwnCap, shirt}, {shirt}, 500},
                                     {{OwnCap}, {}, 0}}) {
    ShoppingBasketCostume basket;
    for (int id : picked) basket.Add(DesignManager::GetCostumeGoods(id).front());
    Ids toPay;
    for (auto& goods : basket.GetWithoutOwnedCostumes()) toPay.push_back(goods->CostumeDesign->Id);
    EXPECT_EQ(toPay, left);
    EXPECT_EQ(Gold(basket.CalcTotalPrice()), gold);
    EXPECT_EQ(basket.IsBasketEmpty(), left.empty());
  }
}

TEST_F(Baskets, ChoosingTheOldColourRemovesTheNewOne) {
  constexpr int ownHair = 2002, longHair = 2003, black = 22, brown = 23, blackBrows = 30;
  struct Case {
    int look;  // 0 is the current haircut
    Ids colors, left;
    int gold;
  };
  auto hair = TypeDesign::AppearanceType::Hair, brows = TypeDesign::AppearanceType::Eyebrow;
  // A colour costs 100 here. Black then brown on the current hair returns to the colour it has, so
  // nothing is left. The owned haircut 2002 is black, so there black is the one that cancels; -1
  // stands for a haircut without a new colour. The long hair costs 400, and with brown in place of
  // black 500, as only the last colour is charged.
  for (auto& [look, colors, left, gold] : {Case{0, {black}, {black}, 100},
                                           {0, {black, brown}, {}, 0},
                                           {0, {black, blackBrows}, {black, blackBrows}, 200},
                                           {ownHair, {}, {-1}, 0},
                                           {ownHair, {brown}, {brown}, 100},
                                           {ownHair, {brown, black}, {-1}, 0},
                                           {longHair, {}, {-1}, 400},
                                           {longHair, {black, brown}, {brown}, 500}}) {
    ShoppingBasketBeautyShop basket;
    // Without a look no haircut is added, and the colours apply to what the player wears.
    if (look) {
      auto design = DesignManager::GetCharacterAppearanceDesign(look);
      auto owned = ModelManager::Instance().Appearances().Get(look);
      // An owned haircut starts in the colour the player has it in, another one in the colour of
      // its design.
      basket.Add({hair, DesignManager::GetGoodsAppearance(design), nullptr, owned ? owned->Color : design->Color});
    }
    for (int color : colors)
      basket.ChangeColor(DesignManager::GetGoodsColor(color == blackBrows ? brows : hair, color));
    Ids found;
    for (auto& element : basket.Get()) found.push_back(element.GetColorId());
    EXPECT_EQ(found, left) << look;
    EXPECT_EQ(Gold(basket.CalcTotalPrice()), gold) << look;
    // An owned haircut in its own colour is still listed, with -1, but the basket counts as empty
    // because nothing is to be paid.
    EXPECT_EQ(basket.IsBasketEmpty(), gold == 0) << look;
  }
}
