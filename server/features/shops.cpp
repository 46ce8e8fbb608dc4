// The shops of the tower: clothes, looks and vehicles.
#include <algorithm>
#include <stdexcept>

#include "core/value_ex.h"
#include "net/packet_lists.h"
#include "net/schema/shop.h"
#include "rules/design/shop_design.h"
#include "server/features/characters.h"
#include "server/features/crafts.h"
#include "server/features/features.h"
#include "server/features/presence.h"
#include "server/features/quests.h"
#include "server/local_server.h"
#include "server/looks.h"
#include "server/purse.h"
#include "server/room.h"

namespace Server {

using namespace Game::DesignManager;
using Tavi::PacketBuilder;
using Prices = std::vector<Game::ItemWithCountDesign>;
using Shop = Game::TypeDesign::QuestMissionParam;

namespace {

void Require(bool isAllowed) {
  if (!isAllowed) throw std::runtime_error("that can't be bought");
}

// Throws if a piece of clothing is owned already, or wanted twice. Since the request doesn't name the kiosk, each
// piece costs the first of its prices that the player can pay.
std::vector<Packet::CostumeInventoryPacketInfo> BuyClothes(Account& account, const flatbuffers::Vector<int>* wishes) {
  auto purse = account.Of<Purse>();  // a copy, which only counts if everything can be paid
  std::vector<Packet::CostumeInventoryPacketInfo> bought;
  Tavi::ForEach(wishes, [&](int id) {
    auto pay = [&](auto& goods) { return purse.Pay(Prices{goods->Price}); };
    Require(!purse.SerialOf(id) && std::ranges::any_of(GetCostumeGoods(id), pay));
    purse.Give(id);
    bought.emplace_back(id, purse.SerialOf(id));
  });
  Require(!bought.empty());
  account.Of<Purse>() = std::move(purse);
  return bought;
}

struct NewLook {
  int id, color;
};

// An owned part costs nothing, but a new colour always does. Without a new colour, an owned part keeps its own.
NewLook Choose(const Looks& looks, const Packet::BeautyShopBuyInfo& wish, Prices& prices) {
  auto goods = GetGoodsAppearance(wish.AppearanceIndex());
  auto& design = *goods->AppearanceDesign;
  if (!looks.Owns(design.Id)) prices.push_back(goods->Price);
  if (wish.ColorIndex() < 0) return {design.Id, looks.Owns(design.Id) ? looks.ColorOf(design.Id) : design.Value};
  auto color = GetGoodsColor(design.Type, wish.ColorIndex());
  Require(color != nullptr);
  prices.push_back(color->Price);
  return {design.Id, Tavi::ValueEx::ColorToDecimal(color->Color)};
}

void BuyLooks(Account& account, const Packet::BeautyShopBuyClient& request) {
  auto& looks = account.Of<Looks>();
  Prices prices;
  std::vector<NewLook> chosen;
  Tavi::ForEach(request.BuyList(), [&](auto* wish) { chosen.push_back(Choose(looks, *wish, prices)); });
  Require(!chosen.empty() && account.Of<Purse>().Pay(prices));
  for (auto& look : chosen) {
    looks.Own(look.id, look.color);
    PutOn(looks, look.id);
  }
}

void BuyVehicle(Account& account, int goodsId) {
  auto goods = GetVehicleShopGoods(goodsId);
  auto& purse = account.Of<Purse>();
  Require(goods && !HasOrMakes(account, goods->Design->Id) && purse.Pay(Prices{goods->Price}));
  purse.Give(goods->Design->Id);
}

}  // namespace

void AddShops(LocalServer& server) {
  auto& world = server.World();
  auto& presence = server.Get<Presence>();
  world.On<Packet::CostumeShoppingBasketBuyClient>([](Session& session, auto& request) {
    auto bought = BuyClothes(*session.Owner(), request.CostumeList());
    CountShopUse(*session.Owner(), Shop::CostumeShop);
    session.Send([&](PacketBuilder& builder) {
      return Packet::CreateCostumeShoppingBasketBuyServer(builder, builder.CreateVectorOfStructs(bought));
    });
  });
  world.On<Packet::BeautyShopBuyClient>([&](Session& session, auto& request) {
    BuyLooks(*session.Owner(), request);
    CountShopUse(*session.Owner(), Shop::BeautyShop);
    session.Send([](PacketBuilder& builder) { return Packet::CreateBeautyShopBuyServer(builder); });
    presence.TellLooks(session);
  });
  world.On<Packet::VehicleShopBuyClient>([](Session& session, auto& request) {
    BuyVehicle(*session.Owner(), request.ShopIndex());
    session.Send([](PacketBuilder& builder) { return Packet::CreateVehicleShopBuyServer(builder); });
  });
}

}  // namespace Server
