// Requests about a room. Those for a house and for the floor of a building are alike, but have packets of their own.
#pragma once
#include "core/debugger.h"
#include "game/data/model/item_storage_model.h"
#include "game/data/model/model_manager.h"
#include "game/housing/furniture/furniture_object_storage.h"
#include "net/packet_handler.h"
#include "net/packet_lists.h"
#include "net/schema/housing.h"
#include "rules/house/house_model.h"

namespace Game::RoomRequests {

using Furnitures = FurnitureObjectStorage::Furnitures;
using Goods = std::vector<DesignPtr<FurnitureShopDesign>>;
using Serials = flatbuffers::Offset<flatbuffers::Vector<std::int64_t>>;
using CellList = flatbuffers::Offset<flatbuffers::Vector<const Packet::CellInfo*>>;

// Both writers must run before the request's table is begun, because FlatBuffers can't write a
// vector while a table is open. The offsets they return only mean something in the same `builder`.
Serials WriteSerials(Tavi::PacketBuilder& builder, const Furnitures& furnitures);
CellList WriteCells(Tavi::PacketBuilder& builder, const HouseModel::Cells& cells);

// Sees a request through: it is sent, and its answer takes effect, even if the subscriber is gone by then.
template <class T>
Engine::Observable<T> Surely(const Engine::Observable<T>& request) {
  // The inner subscription isn't tied to the subscriber, so dropping the outer one doesn't cancel
  // the request. Each new subscriber subscribes to `request` again.
  return Engine::Observable<T>::Create([request](Engine::Observer<T> asker) {
    request.Subscribe([asker](const T& value) { asker.OnNext(value); },
                      [asker](std::exception_ptr error) { asker.OnError(error); }, [asker] { asker.OnCompleted(); });
  });
}

// Replies without a `Result` always mean yes.
template <class Reply>
bool IsAccepted(const Reply& reply) {
  // Chosen at compile time, so that reply types without this method still compile.
  if constexpr (requires { reply.Result(); }) return reply.Result();
  return true;
}

// `create` writes the request's table, either the house's or the floor's.
template <class Reply, class Create>
Engine::Observable<bool> Send(Create create, Tavi::Waiting waiting) {
  // A refusal arrives as an ordinary false. Only a failed request takes the error path, where it
  // is logged.
  return Tavi::PacketHandler::Send<Reply>(Tavi::ConnectionType::World, create, waiting)
      .Map([](const auto& reply) { return IsAccepted(*reply); })
      .TapError(Tavi::LogError);
}

// `create` receives the cells, an empty `others` list and the serials of the furniture taken back,
// in that order.
template <class Reply, class Create>
Engine::Observable<bool> SendCellBuy(Create create, int costType, const HouseModel::Cells& cells,
                                     const Furnitures& takenBack, Tavi::Waiting waiting) {
  // Refers to the arguments instead of copying them, so the packet has to be written before this
  // function returns.
  auto build = [&](Tavi::PacketBuilder& builder) {
    auto list = WriteCells(builder, cells);
    auto others = WriteSerials(builder, {}), furniture = WriteSerials(builder, takenBack);
    return create(builder, costType, list, others, furniture);
  };
  return Send<Reply>(build, waiting);
}

// Cells to show and cells to hide travel in one request, so a single answer accepts or refuses
// both.
template <class Reply, class Create>
Engine::Observable<bool> SendCellSetting(Create create, const HouseModel::Cells& on, const HouseModel::Cells& off,
                                         const Furnitures& takenBack) {
  auto build = [&](Tavi::PacketBuilder& builder) {
    auto onList = WriteCells(builder, on), offList = WriteCells(builder, off);
    auto others = WriteSerials(builder, {}), furniture = WriteSerials(builder, takenBack);
    return create(builder, onList, offList, others, furniture);
  };
  return Send<Reply>(build, Tavi::Waiting::NoBlocking);
}

// `othersRemoved` and `othersPlaced` go out empty. Only the furniture in `changes` is described.
template <class Reply, class Create>
Engine::Observable<bool> SendInteriorSetting(Create create, const FurnitureObjectStorage::Changes& changes) {
  auto build = [&](Tavi::PacketBuilder& builder) {
    std::vector<Packet::FurniturePosInfo> placed;
    for (auto& model : changes.placed) placed.push_back(model->Write());
    auto removed = WriteSerials(builder, changes.removed), othersRemoved = WriteSerials(builder, {});
    auto othersPlaced = builder.CreateVectorOfStructs(std::vector<Packet::OtherFurniturePosInfo>());
    return create(builder, removed, Tavi::CreateStructList(builder, placed), othersRemoved, othersPlaced);
  };
  // The update sits inside `Surely`, so the stored furniture follows an accepted change even when
  // nobody waits for the answer any more. `[=]` copies `changes`, which the caller may have
  // dropped by then.
  return Surely(Send<Reply>(build, Tavi::Waiting::Blocking).Tap([=](bool accepted) {
    if (!accepted) return;
    Furnitures placed;
    for (auto& model : changes.placed) placed.push_back(model->furnitureModel);
    ModelManager::Instance().Furniture().UpdateModels(placed, changes.removed);
  }));
}

// A piece wanted twice is in `goods` twice. For A, A and B, three ids are sent, and three prices
// are consumed when the reply comes.
template <class Reply, class Create>
Engine::Observable<Furnitures> SendFurnitureBuy(Create create, const Goods& goods) {
  auto build = [&](Tavi::PacketBuilder& builder) {
    std::vector<int> ids;
    for (auto& one : goods) ids.push_back(one->Id);
    return create(builder, builder.CreateVector(ids));
  };
  return Surely(Tavi::PacketHandler::Send<Reply>(Tavi::ConnectionType::World, build)
                    .Map([=](const std::shared_ptr<const Reply>& reply) {
                      auto& store = ModelManager::Instance();
                      // Has to come before the lookups below, which search the same store for the
                      // serials in the reply.
                      store.Furniture().Add(*reply);
                      ItemStorageModel::Prices prices;
                      for (auto& one : goods) prices.push_back(one->Price);
                      store.Items().ConsumeCount(prices);
                      Furnitures bought;
                      Tavi::ForEach(reply->FurnitureList(), [&](auto* info) {
                        // A serial that the store doesn't know is left out, so the result can be
                        // shorter than `goods`.
                        if (auto item = store.Furniture().Get(info->FurnitureSerialIndex())) bought.push_back(item);
                      });
                      return bought;
                    })
                    .TapError(Tavi::LogError));
}

}  // namespace Game::RoomRequests
