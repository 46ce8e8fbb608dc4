/*
 * Sends the craft requests to the world server and, once a reply arrives, repeats their effect on
 * the local models: costs are consumed, crafts are added, completed or removed, and products go
 * into the storage for their type. The requests share `Send`, which surrounds them with log
 * messages. The models aren't touched before the reply, so a request that the server never answers
 * leaves them as they were.
 */
#include "game/shop/craft/craft_requests.h"

#include "core/debugger.h"
#include "engine/text_format.h"
#include "game/data/model/citizen_model.h"
#include "game/data/model/costume_models.h"
#include "game/data/model/crafting_storage_model.h"
#include "game/data/model/furniture_storage_model.h"
#include "game/data/model/item_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/vehicle_storage_model.h"
#include "game/housing/land_requests.h"
#include "net/packet_handler.h"
#include "net/packet_lists.h"
#include "net/schema/shop.h"
#include "rules/design/appearance_design.h"

namespace Game::PacketHandlerWorld::Craft {

using Engine::Format;
using Engine::Observable;
using Engine::Unit;
using MainType = TypeDesign::ItemMainType;

static void Log(const std::string& message) { Tavi::Debugger::Log(Tavi::LogCategory::Default, message); }

// `build` writes the packet and `apply` updates the models. The taps run in order, so a subscriber
// is told only after `apply` has finished. The lambdas capture by value, because they can run
// after the caller has returned.
template <class Reply, class Build, class Apply>
static Observable<Unit> Send(const std::string& action, const std::string& details, Build build, Apply apply) {
  auto buildLogged = [=](Tavi::PacketBuilder& builder) {
    Log(action + " : " + details);
    return build(builder);
  };
  return Tavi::PacketHandler::Send<Reply>(Tavi::ConnectionType::World, buildLogged)
      .Tap(apply)
      .Tap([=](auto&) { Log(action + " OK"); })
      .AsUnit()
      .TapError(Tavi::LogError);
}

Observable<Unit> Start(int stationId, int recipeId, int count) {
  return Send<Packet::CraftStartServer>(
      "Excute Producing", Format("stationId = {0}, recipeId = {1}, count = {2}", stationId, recipeId, count),
      [=](auto& builder) { return Packet::CreateCraftStartClient(builder, stationId, recipeId, count); },
      [=](auto&) {
        using namespace DesignManager::Craft;
        auto& models = ModelManager::Instance();
        auto station = GetStationDesign(stationId);
        // The reply isn't read, so the cost is worked out here, with the same `GetTotalPrice` that
        // the screen uses to decide whether the player can pay.
        models.Items().ConsumeCount(GetTotalPrice(*GetRecipeDesign(recipeId), station.get(), count));
        models.Crafts().Add(stationId, recipeId, models.Citizen().level(), count);
      });
}

Observable<Unit> ImmediatelyDone(int stationId, int price) {
  return Send<Packet::CraftImmediatelyDoneServer>(
      "immediatelyComplete", Format("stationId = {0}, price = {1}", stationId, price),
      [=](auto& builder) { return Packet::CreateCraftImmediatelyDoneClient(builder, stationId, price); },
      [=](auto&) {
        auto& models = ModelManager::Instance();
        auto craft = models.Crafts().Get(stationId);
        // The craft may have gone while the request was under way, and then there is nothing left
        // to pay for.
        if (!craft) return;
        // Charges the price that was sent and doesn't work it out again, since the remaining time
        // has gone down meanwhile.
        models.Items().ConsumeCount(ItemWithCountDesign{craft->design()->shortenPriceMainType, 0, price});
        models.Crafts().CompleteNow(stationId);
      });
}

// The craft is only taken off the list. Nothing that was paid for it is credited here.
Observable<Unit> Cancel(int stationId) {
  return Send<Packet::CraftCancelServer>(
      "cancel", Format("stationId = {0}", stationId),
      [=](auto& builder) { return Packet::CreateCraftCancelClient(builder, stationId); },
      [=](auto&) { ModelManager::Instance().Crafts().Remove(stationId); });
}

// Costumes, furniture and vehicles have storages of their own.
static void Receive(const Design::Craft::RecipeDesign& recipe, int count, const Packet::CraftDoneServer& reply) {
  auto& models = ModelManager::Instance();
  int id = recipe.productItemId;
  auto type = recipe.productDesign()->Type.MainType;
  auto* serials = reply.SerialList();
  if (type == MainType::Costume) {
    Tavi::ForEach(serials, [&](std::int64_t serial) {
      models.Costumes().Add(
          std::make_shared<CharacterCostumeModel>(CharacterCostumeModel{serial, DesignManager::GetCostumeDesign(id)}));
    });
  } else if (type == MainType::Furniture || type == MainType::WallAndFloor) {
    // Not every server sends serial numbers here, and a piece can't be placed without one.
    if (!serials || !serials->size()) return Land::FetchFurniture();
    // Adds one piece for each serial number, so the list decides how many there are, not `count`.
    Tavi::ForEach(serials, [&](std::int64_t serial) {
      models.Furniture().Add(std::make_shared<FurnitureModel>(DesignManager::GetFurnitureDesign(id), serial, 1));
    });
  } else if (type == MainType::Vehicle) {
    models.Vehicles().Add(std::make_shared<VehicleModel>(DesignManager::GetVehicleDesign(id)));
  } else {
    // `count` is the number of productions, each of which yields `productCount`: 3 productions of
    // 5 add 15.
    models.Items().IncreaseCount(id, recipe.productCount * count);
  }
}

Observable<Unit> Done(int stationId) {
  return Send<Packet::CraftDoneServer>(
      "receive", Format("stationId = {0}", stationId),
      [=](auto& builder) { return Packet::CreateCraftDoneClient(builder, stationId); },
      [=](auto& reply) {
        auto& models = ModelManager::Instance();
        auto craft = models.Crafts().Get(stationId);
        if (!craft) return;
        Receive(*craft->design(), craft->count, *reply);
        models.Citizen().AddExp(craft->count * craft->design()->rewardExp);
        // Comes last, because the products and the experience are worked out from the craft.
        models.Crafts().Remove(stationId);
      });
}

}  // namespace Game::PacketHandlerWorld::Craft
