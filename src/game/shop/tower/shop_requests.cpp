/*
 * Sends purchases over the world connection and updates the player's models once the answer has
 * come. The baskets are borrowed by reference, so they must live until then. Their price is worked
 * out when the request is made, because the callbacks empty them. The models change only in the
 * callbacks, so a request that gets no answer leaves the player's things as they were.
 */
#include "game/shop/tower/shop_requests.h"

#include "core/debugger.h"
#include "game/character/character_requests.h"
#include "game/data/model/item_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/data/model/vehicle_storage_model.h"
#include "game/shop/tower/shopping_basket_beauty_shop.h"
#include "game/shop/tower/shopping_basket_costume.h"
#include "net/packet_handler.h"
#include "net/packet_lists.h"
#include "net/schema/shop.h"

namespace Game {

using Engine::Observable, Engine::Unit;
using Tavi::PacketBuilder, Tavi::PacketHandler;
using Shop = TypeDesign::QuestMissionParam;

static constexpr auto World = Tavi::ConnectionType::World;

Observable<Unit> PacketHandlerWorld::CostumeShoppingBasketBuyClient(ShoppingBasketCostume& basket) {
  // Lists the pieces that the player doesn't own yet, which are the same ones that CalcTotalPrice
  // charges for.
  std::vector<int> ids;
  for (auto& goods : basket.GetWithoutOwnedCostumes()) ids.push_back(goods->CostumeDesign->Id);
  auto build = [&](PacketBuilder& builder) {
    return Packet::CreateCostumeShoppingBasketBuyClientDirect(builder, &ids);
  };
  return PacketHandler::Send<Packet::CostumeShoppingBasketBuyServer>(World, build)
      .TapError(Tavi::LogError)
      .Then([&basket, prices = basket.CalcTotalPrice()](const auto& reply) {
        auto& models = ModelManager::Instance();
        basket.Clear();
        Tavi::ForEach(reply->CostumeList(), [&](auto* bought) {
          // The reply decides which pieces the player gets, and one without a known design is
          // skipped.
          if (auto design = DesignManager::GetCostumeDesign(bought->CostumeIndex()))
            models.Costumes().Add(
                std::make_shared<CharacterCostumeModel>(CharacterCostumeModel{bought->CostumeSerialIndex(), design}));
        });
        models.Items().ConsumeCount(prices);
        auto clothes = CalcEquipList();
        models.MissionShopUse.OnNext(Shop::CostumeShop);
        return CharacterStyleChangeClient(clothes);
      });
}

Observable<Unit> PacketHandlerWorld::BeautyShopBuyClient(ShoppingBasketBeautyShop& basket) {
  auto build = [&](PacketBuilder& builder) {
    std::vector<Packet::BeautyShopBuyInfo> list;
    for (auto& element : basket.Get()) list.push_back(element.GetPacketData());
    return Packet::CreateBeautyShopBuyClient(builder, Tavi::CreateStructList(builder, list));
  };
  return PacketHandler::Send<Packet::BeautyShopBuyServer>(World, build)
      .Map([&basket, prices = basket.CalcTotalPrice()](const auto&) {
        auto& models = ModelManager::Instance();
        // Goes before both clears: it walks through the basket's elements, and GetGoodsID looks at
        // the preview if only the colour of a part changes. The price had to be fixed earlier too,
        // since parts that are owned from here on would count as free.
        basket.ApplyAppearanceAfterBuying();
        basket.Clear();
        models.Items().ConsumeCount(prices);
        models.GetUserModel().AppearanceEquipPreviewModel->Clear();
        models.MissionShopUse.OnNext(Shop::BeautyShop);
        return Unit();
      })
      .TapError(Tavi::LogError);
}

Observable<Unit> PacketHandlerWorld::VehicleShopBuyClient(const DesignPtr<VehicleShopGoodsDesign>& design) {
  auto build = [&](PacketBuilder& builder) { return Packet::CreateVehicleShopBuyClient(builder, design->Id); };
  // The callback holds its own pointer to the design, as the caller's reference may be gone when
  // the answer comes.
  return PacketHandler::Send<Packet::VehicleShopBuyServer>(World, build)
      .Map([design](const auto&) {
        ModelManager::Instance().Vehicles().Add(std::make_shared<VehicleModel>(design->Design));
        ModelManager::Instance().Items().ConsumeCount(design->Price);
        return Unit();
      })
      .TapError(Tavi::LogError);
}

}  // namespace Game
