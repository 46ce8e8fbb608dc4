// Whatever a client requests, a house stays connected, and only contains furniture that its owner has.
#include <gtest/gtest.h>

#include "client.h"
#include "engine/log.h"
#include "net/packet_lists.h"
#include "net/schema/connection.h"
#include "net/schema/housing.h"
#include "server/purse.h"

using namespace Server;
using Tavi::PacketBuilder;

namespace {

class Homes : public testing::Test {
 protected:
  void SetUp() override {
    // A switch for the whole process, so TearDown has to turn it on again for later tests.
    Engine::Log::SetEnabled(false);
    server.Do([this] {
      ann = Client::Enter(server, "ann");
      // More than the purchases here cost, so that a refusal doesn't come from a lack of money.
      ann->Owner()->Of<Purse>().Give(Purse::Gold, 100'000);
      ann->Ask<Packet::UserInfoServer>(Packet::CreateUserInfoClient);
    });
  }
  void TearDown() override {
    // A Client may only be used on the server's thread, so the reference held here is dropped
    // there.
    server.Do([this] { ann = nullptr; });
    Engine::Log::SetEnabled(true);
  }

  std::shared_ptr<const Packet::HouseInfoServer> House() {
    return ann->Ask<Packet::HouseInfoServer>(Packet::CreateHouseInfoClient);
  }
  // A refused request gets no answer at all, so null becomes false; Set and Place work the same
  // way.
  bool Buy(std::vector<Packet::CellInfo> cells) {
    return bool(ann->Ask<Packet::HouseCellBuyServer>([&](PacketBuilder& builder) {
      return Packet::CreateHouseCellBuyClient(builder, 1, Tavi::CreateStructs(builder, cells));
    }));
  }
  // The first list is shown again and the second hidden; hidden cells stay owned.
  bool Set(std::vector<Packet::CellInfo> on, std::vector<Packet::CellInfo> off) {
    return bool(ann->Ask<Packet::HouseCellSettingServer>([&](PacketBuilder& builder) {
      return Packet::CreateHouseCellSettingClient(builder, Tavi::CreateStructs(builder, on),
                                                  Tavi::CreateStructs(builder, off));
    }));
  }
  bool Place(std::vector<std::int64_t> removed, std::vector<Packet::FurniturePosInfo> placed) {
    return bool(ann->Ask<Packet::HouseInteriorSettingServer>([&](PacketBuilder& builder) {
      return Packet::CreateHouseInteriorSettingClientDirect(builder, &removed, &placed);
    }));
  }
  int Gold() { return ann->Owner()->Of<Purse>().Count(Purse::Gold); }

  LocalServer server{"content/remote"};
  std::shared_ptr<Client> ann;
};

}  // namespace

TEST_F(Homes, OnlyGrowBesideTheirCellsAndForMoney) {
  server.Do([this] {
    int gold = Gold();
    EXPECT_FALSE(Buy({{0, 5}})) << "it doesn't touch the house";
    EXPECT_FALSE(Buy({{0, 0}})) << "it is there already";
    EXPECT_FALSE(Buy({{0, 3}, {0, 3}})) << "twice the same";
    EXPECT_EQ(Gold(), gold);
    // (0, 4) touches the house only through (0, 3), which comes after it in the list, so the
    // request is judged as a whole. The two cost 600 together.
    EXPECT_TRUE(Buy({{0, 4}, {0, 3}}));
    EXPECT_EQ(Gold(), gold - 600);
    EXPECT_EQ(House()->ExpandCellList()->size(), 2u);
    // (0, 4) would hang free. Hiding from the outside in works, and showing it again empties the
    // hidden list.
    EXPECT_FALSE(Set({}, {{0, 3}})) << "that would cut off the last one";
    EXPECT_TRUE(Set({}, {{0, 4}}));
    EXPECT_TRUE(Set({{0, 4}}, {}));
    EXPECT_EQ(House()->HideCellList()->size(), 0u);
  });
}

TEST_F(Homes, OnlyContainFurnitureOfTheirOwners) {
  server.Do([this] {
    constexpr int bed = 711001, chair = 712001;
    // serial is the chair in ann's purse, stands a piece already in the house.
    auto serial = ann->Owner()->Of<Purse>().SerialOf(chair);
    auto stands = House()->FurnitureList()->Get(0)->FurnitureSerialIndex();
    EXPECT_FALSE(Place({}, {{chair, 999, 0, 0, 0, 0}})) << "nobody's";
    EXPECT_FALSE(Place({}, {{bed, serial, 0, 0, 0, 0}})) << "a chair isn't a bed";
    EXPECT_FALSE(Place({}, {{chair, serial, 0, 0, 0, 0}, {chair, serial, 4, 0, 0, 0}})) << "twice the same";
    EXPECT_FALSE(Place({}, {{bed, stands, 0, 0, 0, 0}})) << "it stands there already";
    auto count = House()->FurnitureList()->size();
    // Taking one piece away and placing another is a single request, so the count stays, and the
    // two pieces change places between house and bag.
    EXPECT_TRUE(Place({stands}, {{chair, serial, 0, 0, 0, 0}}));
    EXPECT_EQ(House()->FurnitureList()->size(), count);

    auto info = ann->Ask<Packet::UserInfoServer>(Packet::CreateUserInfoClient);
    std::set<std::int64_t> inTheBag;
    for (auto* piece : *info->FurnitureInventoryList()) inTheBag.insert(piece->FurnitureSerialIndex());
    EXPECT_TRUE(inTheBag.contains(stands));
    EXPECT_FALSE(inTheBag.contains(serial));
  });
}
