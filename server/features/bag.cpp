// The size of players' inventories, which they can extend.
#include <stdexcept>

#include "core/save_map.h"
#include "net/schema/connection.h"
#include "net/schema/shop.h"
#include "rules/design/craft_design.h"
#include "server/features/features.h"
#include "server/local_server.h"
#include "server/purse.h"
#include "server/room.h"

namespace Server {

using Tavi::PacketBuilder;

namespace {

struct Storages : Engine::Record {
  FIELDS(Engine::Record, levels)
  Tavi::SaveMap<int, int> levels;  // by type of item; 1 if missing

  int LevelOf(int type) const {
    auto* level = levels.Find(type);
    return level ? *level : 1;
  }
};

// The vector is built at once, because FlatBuffers can't create one while a table is under
// construction. The returned function only adds its finished offset to the user info.
LocalServer::InfoFields Tell(Account& account, PacketBuilder& builder) {
  std::vector<flatbuffers::Offset<Packet::InventorySlot>> slots;
  for (auto& [type, level] : account.Of<Storages>().levels.Entries())
    slots.push_back(Packet::CreateInventorySlot(builder, type, level));
  auto list = builder.CreateVector(slots);
  return [=](Packet::UserInfoServerBuilder& info) { info.add_InventorySlotList(list); };
}

// `row` is that of the present level in the table. It has the price of the next level.
void Expand(Account& account, int row) {
  using namespace Game::DesignManager::Inventory;
  auto present = GetSlotUpgrade(row);
  auto& storages = account.Of<Storages>();
  // The row must belong to the level the player has now. Without an entry that is level 1, so only
  // a row with `upgradeLevel` 1 fits, and level 2 must exist for the same type. A repeated request
  // with the old row therefore fails instead of paying twice.
  bool mayGrow = present && storages.LevelOf(int(present->mainType)) == present->upgradeLevel &&
                 ExistSlotUpgradeDesignByMainTypeLevel(present->mainType, present->upgradeLevel + 1);
  // `Pay` comes last, so nothing is taken when the other conditions fail, and the level rises only
  // after payment.
  if (!mayGrow || !account.Of<Purse>().Pay(std::vector{present->price}))
    throw std::runtime_error("no more room for that");
  storages.levels.Set(int(present->mainType), present->upgradeLevel + 1);
}

}  // namespace

void AddBag(LocalServer& server) {
  server.OnUserInfo(Tell);
  server.World().On<Packet::InventorySlotUpgradeClient>([](Session& session, auto& request) {
    // Throws if the upgrade is refused, so the reply below is only sent after a success.
    Expand(*session.Owner(), request.Index());
    session.Send([](PacketBuilder& builder) { return Packet::CreateInventorySlotUpgradeServer(builder); });
  });
}

}  // namespace Server
