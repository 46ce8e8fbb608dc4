// Tells a client everything about its player. Each feature adds its own fields.
#include "net/schema/connection.h"
#include "server/features/features.h"
#include "server/local_server.h"
#include "server/purse.h"
#include "server/room.h"

namespace Server {

using Tavi::PacketBuilder;

// FlatBuffers can't create strings or vectors while a table is being built. Each part therefore
// runs first, writes its nested data, and returns a function that adds the finished offsets once
// the table has been opened.
static auto BuildInfo(LocalServer& server, Session& session, PacketBuilder& builder) {
  auto& account = *session.Owner();
  auto name = builder.CreateString(account.name);
  std::vector<LocalServer::InfoFields> fields;
  for (auto& part : server.InfoParts()) fields.push_back(part(account, builder));
  Packet::UserInfoServerBuilder info(builder);
  info.add_Name(name);
  info.add_ContentsType(session.As().contents);
  info.add_ContentsPosition(session.As().position);
  for (auto& add : fields) add(info);
  return info.Finish();
}

// The vector is copied into the builder at once, so the returned function only needs its offset,
// and the local list may go.
static LocalServer::InfoFields TellItems(Account& account, PacketBuilder& builder) {
  std::vector<Packet::ItemInfo> items;
  for (auto& [item, count] : account.Of<Purse>().Counts()) items.emplace_back(item, count);
  auto list = builder.CreateVectorOfStructs(items);
  return [=](Packet::UserInfoServerBuilder& info) { info.add_ItemList(list); };
}

void AddUserInfo(LocalServer& server) {
  server.World().On<Packet::UserInfoClient>([&](Session& session, auto&) {
    session.Send([&](PacketBuilder& builder) { return BuildInfo(server, session, builder); });
  });
  // Items take the same route as the fields of other features, and `BuildInfo` needs no special
  // case for them.
  server.OnUserInfo(TellItems);
}

}  // namespace Server
