// What the local server answers on the way into its worlds.
#include "net/connection_fixture.h"
#include "net/packet_lists.h"
#include "net/schema/character.h"
#include "net/schema/connection.h"
#include "net/schema/housing.h"

using namespace Tavi;

namespace {

class WorldEntryTest : public ConnectionTest {
 protected:
  // Sends the packet that `build` makes and runs frames until the reply of the given type arrives.
  // The result is null if none comes in time.
  template <class Reply, class F>
  std::shared_ptr<const Reply> Ask(F build) {
    std::shared_ptr<const Reply> answer;
    auto request = PacketHandler::Send<Reply>(World, build).Subscribe([&](auto& reply) { answer = reply; });
    EXPECT_TRUE(player.WaitUntil([&] { return answer != nullptr; }));
    return answer;
  }
  auto CreateCharacter(const char* name) {
    return Ask<Packet::CharacterCreateServer>([=](PacketBuilder& builder) {
      auto looks = CreateStructList<Packet::AppearancePacketInfo>(builder, {{2002, 0xff00}, {1001, 0}});
      return Packet::CreateCharacterCreateClient(builder, looks, builder.CreateString(name));
    });
  }
};

}  // namespace

TEST_F(WorldEntryTest, ANewPlayerChoosesAFreeNameAndGoesOnToTheCity) {
  Enter();
  auto taken = CreateCharacter("Mina");
  EXPECT_EQ(taken->Result(), 2);
  EXPECT_EQ(taken->ConnectInfo(), nullptr);

  auto created = CreateCharacter("Jun");
  ASSERT_EQ(created->Result(), 1);
  // This points into `created`, which must be kept as long as it is used.
  auto* next = created->ConnectInfo();
  Connect({next->Ip()->str(), next->Port(), next->AccessToken()->str()});
  auto info = Ask<Packet::UserInfoServer>(Packet::CreateUserInfoClient);
  EXPECT_EQ(info->Name()->str(), "Jun");
  ASSERT_EQ(info->AppearanceList()->size(), 2u);
  // The colour was sent with the first item, 2002, but is expected at index 1: the server doesn't
  // keep the order in which items were sent.
  EXPECT_EQ(info->AppearanceInventoryList()->Get(1)->Color(), 0xff00);
}

TEST_F(WorldEntryTest, ABuildingsRoomCanBeReadBeforeThePlayerHasArrived) {
  Enter();
  auto move = Ask<Packet::ServerMoveServer>([](PacketBuilder& builder) {
    // The shift binds tighter than the bar, so this is 196608 + 1 = 196609, with 3 in the upper
    // half and 1 in the lower 16 bits.
    return Packet::CreateServerMoveClient(builder, Packet::ServerTypeEnum::BuildingServer, 3 << 16 | 1);
  });
  auto* next = move->ConnectInfo();
  ASSERT_TRUE(next);
  Connect({next->Ip()->str(), next->Port(), next->AccessToken()->str()});
  // Both requests directly follow the connection, with nothing sent in between to announce the
  // player.
  EXPECT_EQ(Ask<Packet::BuildingInfoServer>(Packet::CreateBuildingInfoClient)->OwnedUserIndex(), 0);
  EXPECT_EQ(Ask<Packet::HouseInfoServer>(Packet::CreateHouseInfoClient)->ExpandCellList()->size(), 0u);
}
