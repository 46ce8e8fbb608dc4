/*
 * Asks the world server for the preview of one ranking and hands the answer to the city's ranking
 * store. The city is looked up once before sending and again when the reply comes, so no pointer
 * to it has to outlive the wait.
 */
#include "flow/city/ranking_requests.h"

#include "core/debugger.h"
#include "flow/city/world_object_city.h"
#include "flow/world/world_manager.h"
#include "net/packet_handler.h"
#include "net/schema/social.h"

namespace Game {

static ContentsRankingUserInfoStorageModel* RankingOf(Packet::RankingContentsType type) {
  auto* city = dynamic_cast<WorldObjectCity*>(WorldManager::Instance().CurrentWorld());
  return city ? &city->RankingInfoStorage.Get(type) : nullptr;
}

Engine::Observable<Engine::Unit> PacketHandlerWorld::RankingPreviewClient(Packet::RankingContentsType type) {
  auto* ranking = RankingOf(type);
  // Outside a city there is no key to read, and the request goes out with 0.
  long long key = ranking ? ranking->GetKey(ContentsRankingType::PreviewRanking) : 0;
  auto build = [=](Tavi::PacketBuilder& builder) { return Packet::CreateRankingPreviewClient(builder, type, key); };
  return Tavi::PacketHandler::SendNoBlocking<Packet::RankingPreviewServer>(Tavi::ConnectionType::World, build)
      .Map([=](const auto& reply) {
        // When the player has left the city meanwhile, the reply is dropped here, but the caller
        // still gets its Unit.
        if (auto* held = RankingOf(type)) held->SetPreviewRanking(reply->Key(), reply->RankingList());
        return Engine::Unit();
      })
      .TapError([](std::exception_ptr error) { Tavi::Debugger::LogException(error); });
}

}  // namespace Game
