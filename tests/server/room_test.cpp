// How the server treats unknown requests, closed doors and chat messages.
#include <gtest/gtest.h>

#include "engine/log.h"
#include "net/schema/connection.h"
#include "net/schema/shop.h"
#include "net/schema/social.h"
#include "server/client.h"
#include "server/door.h"

using namespace Server;

// Clients talk to a LocalServer, and each test compares one visible outcome: a line in the log,
// the result code of an answer, or the names of those who heard a message. Where a rule is tested,
// the same request is repeated with one thing changed, so that a difference can come from that
// alone.
TEST(Room, LogsARequestWithoutAnAnswerOnce) {
  LocalServer server("content/remote");
  std::string log;
  auto before = Engine::Log::SetHandler([&](Engine::LogType, const std::string& line) { log += line + "\n"; });
  server.Do([&] {
    auto ann = Client::Enter(server, "ann");
    // Two equal requests, but a single line is expected below: the repeat must stay silent.
    for (int i = 0; i < 2; ++i) ann->Do(Packet::CreateBeautyShopBuyServer);  // no client sends this
  });
  // The handler writes to the local `log` by reference, so the former one has to be back before
  // `log` goes away.
  Engine::Log::SetHandler(before);
  EXPECT_EQ(log, "The local server has no answer to BeautyShopBuyServer\n");
}

TEST(Room, ADoorCanBeClosedToSomePlayers) {
  LocalServer server("content/remote");
  server.Do([&] {
    using enum Packet::ServerTypeEnum;
    auto ann = Client::Enter(server, "ann");
    // This condition opens a house to the player whose user index is its number. Ann's own house
    // therefore answers 1, and the next one 3.
    server.Get<Doors>().SetCondition(HouseServer, [&](Account& who, int house) { return house == who.userIndex; });
    for (auto [house, result] : {std::pair{ann->UserIndex(), 1}, {ann->UserIndex() + 1, 3}})
      EXPECT_EQ(ann->Ask<Packet::ServerMoveServer>([&, house = house](auto& builder) {
                     return Packet::CreateServerMoveClient(builder, HouseServer, house);
                   })
                    ->Result(),
                result);
  });
}

TEST(Chat, StaysInItsPlaceUnlessAGameMasterSpeaks) {
  LocalServer server("content/remote");
  server.Do([&] {
    // The client is made for the chat directly and has to join before it is set inside. An empty
    // way leaves ann and bob together, while cat's leads to house 7.
    auto enter = [&](const char* name, Way way) {
      auto client = std::make_shared<Client>(server.Chat(), Accounts::Ticket{server.Users().Login(name), way});
      server.Chat().Join(client);
      server.Chat().SetInside(*client);
      return client;
    };
    auto ann = enter("ann", {}), bob = enter("bob", {}), cat = enter("cat", {{Packet::ServerTypeEnum::HouseServer, 7}});
    auto whoHears = [&] {
      ann->Do([](auto& builder) { return Packet::CreateUserChatClientDirect(builder, "hello"); });
      std::string names;
      // The speaker is asked too, and the fixed order makes the names comparable as one string.
      for (auto& [name, client] : {std::pair{"ann ", ann}, {"bob ", bob}, {"cat ", cat}})
        if (client->Hear<Packet::UserChatNotifyServer>()) names += name;
      return names;
    };
    EXPECT_EQ(whoHears(), "ann bob ");
    ann->Owner()->isGm = true;
    EXPECT_EQ(whoHears(), "ann bob cat ");
  });
}
