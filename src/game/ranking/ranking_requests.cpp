/*
 * Exchanges rankings with the server and keeps the answers in the city's RankingInfoStorage. The
 * three requests go through Ask, which sends without blocking, stores the reply and logs errors.
 * The boards and lists read the storage, so they learn of an answer through it and not through the
 * reply itself. Outside the city nothing is stored.
 */
#include "game/ranking/ranking_requests.h"

#include "core/debugger.h"
#include "game/city/world_object_city.h"
#include "game/world/world_manager.h"
#include "net/packet_handler.h"
#include "net/push_handlers.h"
#include "net/schema/social.h"

namespace Game {

using Engine::Observable, Engine::Unit;
using Tavi::PacketBuilder, Tavi::PacketHandler;

static WorldObjectCity* City() { return WorldObjectCity::Current(); }

// The pointer leads into the city's own storage, so it must not be kept beyond the life of that
// city.
ContentsRankingUserInfoStorageModel* RankingOf(Packet::RankingContentsType type) {
  auto* city = City();
  return city ? &city->RankingInfoStorage.Get(type) : nullptr;
}

// The key of the list that this phone has already, so that the server needn't send it again.
static long long KeyOf(Packet::RankingContentsType type, ContentsRankingType kind) {
  auto* ranking = RankingOf(type);
  // Key 0 is sent when there is no city to look in.
  return ranking ? ranking->GetKey(kind) : 0;
}

// Stores the answer in the city that asked, unless the player has left it.
template <class T, class Build, class Store>
static Observable<Unit> Ask(Packet::RankingContentsType type, Build build, Store store) {
  // The city is captured now, when the request is made, and not when the reply comes. If the
  // player has meanwhile gone to another city world, the answer doesn't end up there.
  return PacketHandler::SendNoBlocking<T>(Tavi::ConnectionType::World, build)
      .Map([=, city = Engine::Ref(City())](const auto& reply) {
        if (city) store(city->RankingInfoStorage.Get(type), *reply);
        // Subscribers get only the signal that the reply was handled, and it comes after the
        // store, so they can read the new data at once.
        return Unit();
      })
      .TapError(Tavi::LogError);
}

Observable<Unit> PacketHandlerWorld::RankingPreviewClient(Packet::RankingContentsType type) {
  // The key is read as the request is created. The preview and the whole ranking have separate
  // keys, so each request must use its own kind.
  auto build = [=, key = KeyOf(type, ContentsRankingType::PreviewRanking)](PacketBuilder& builder) {
    return Packet::CreateRankingPreviewClient(builder, type, key);
  };
  return Ask<Packet::RankingPreviewServer>(
      type, build, [](auto& ranking, auto& reply) { ranking.SetPreviewRanking(reply.Key(), reply.RankingList()); });
}

Observable<Unit> PacketHandlerWorld::RankingClient(Packet::RankingContentsType type) {
  auto build = [=, key = KeyOf(type, ContentsRankingType::Ranking)](PacketBuilder& builder) {
    return Packet::CreateRankingClient(builder, type, key);
  };
  return Ask<Packet::RankingServer>(
      type, build, [](auto& ranking, auto& reply) { ranking.SetRanking(reply.Key(), reply.RankingList()); });
}

Observable<Unit> PacketHandlerWorld::MyRankingClient(Packet::RankingContentsType type) {
  // A player's own place has no key, so rank and score are asked for afresh each time.
  auto build = [=](PacketBuilder& builder) { return Packet::CreateMyRankingClient(builder, type); };
  return Ask<Packet::MyRankingServer>(
      type, build, [](auto& ranking, auto& reply) { ranking.SetMyRanking(reply.Ranking(), reply.Score()); });
}

void HandleRanking() {
  Tavi::OnPush<Packet::RankingUserServerNotify>([](auto& packet) {
    // A push for a player outside the city is dropped.
    if (auto* ranking = RankingOf(packet->ContentsType())) ranking->SetMyRanking(packet->Ranking(), packet->Score());
  });
}

}  // namespace Game
