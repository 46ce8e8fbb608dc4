/*
 * Sends the land and building requests on the world connection. Land and building information goes
 * from the reply into the game's own state, while the ownership check only tells its caller that a
 * reply came. Failures are logged on the way.
 */
#include "housing/land_requests.h"

#include "core/debugger.h"
#include "data/model/land_storage_model.h"
#include "data/model/model_manager.h"
#include "flow/world/world_manager.h"
#include "net/packet_handler.h"
#include "net/schema/housing.h"

namespace Game::PacketHandlerWorld {

using Engine::Observable;
using Engine::Unit;
using Tavi::PacketHandler;

static constexpr auto World = Tavi::ConnectionType::World;
static void LogError(std::exception_ptr error) { Tavi::Debugger::LogException(error); }

Observable<Unit> Land::LandListInfoClient() {
  return PacketHandler::Send<Packet::LandListInfoServer>(World, Packet::CreateLandListInfoClient)
      .Map([](const auto& reply) {
        // The model is updated before the stream emits, so subscribers find the new list.
        ModelManager::Instance().Lands.Set(*reply);
        return Unit();
      })
      .TapError(LogError);
}

Observable<Unit> Land::LandOwnedCheckClient() {
  return PacketHandler::Send<Packet::LandOwnedCheckServer>(World, Packet::CreateLandOwnedCheckClient)
      .AsUnit()
      .TapError(LogError);
}

Observable<Unit> Building::BuildingInfoClient() {
  return PacketHandler::Send<Packet::BuildingInfoServer>(World, Packet::CreateBuildingInfoClient)
      .Map([](const auto& reply) {
        // Hands over the reply itself, since it is kept until the world asks.
        WorldManager::Instance().SetBuildingInfo(reply);
        return Unit();
      })
      .TapError(LogError);
}

}  // namespace Game::PacketHandlerWorld
