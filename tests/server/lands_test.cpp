// What the server allows a player to do on a land depends on who owns it.
#include <gtest/gtest.h>

#include "client.h"
#include "engine/log.h"
#include "net/schema/connection.h"
#include "net/schema/housing.h"
#include "server/features/homes.h"
#include "server/purse.h"
#include "support/game.h"
#include "support/own_assets.h"

using namespace Server;
using Tavi::PacketBuilder;

namespace {

// Sends real packets to a local server and reads its answers to find out what an owner, a stranger
// and a visitor may do with a land. Most tests run inside server.Do: players come in through
// Enter, GiveLand makes one of them the owner of land 5, and the small helpers return the Result
// of one request each. Opens and Grows name no land in their packets, so there it matters on which
// floor the player stands. The test of the resident floors uses a Device instead, because it has
// to restart the server with other assets.
class Lands : public testing::Test {
 protected:
  static constexpr int land = 5;

  void SetUp() override { Engine::Log::SetEnabled(false); }
  // The switch holds for the whole process, so it must be set back here or later tests would run
  // without a log.
  void TearDown() override { Engine::Log::SetEnabled(true); }

  std::shared_ptr<Client> Enter(const std::string& name, int floor) {
    auto type = floor ? Packet::ServerTypeEnum::BuildingServer : Packet::ServerTypeEnum::WorldServer;
    // A floor's place holds the land above the lowest 16 bits and the floor within them: land 5,
    // floor 1 is 5 * 65536 + 1 = 327681. Floor 0 stands for the open world, whose place is 0.
    return Client::Enter(server, name, {{type, floor ? land << 16 | floor : 0}});
  }
  static bool Opens(Client& who) {
    return who
        .Ask<Packet::BuildingFloorSettingServer>([](PacketBuilder& builder) {
          return Packet::CreateBuildingFloorSettingClientDirect(builder, "Here", true);
        })
        ->Result();
  }
  static bool Grows(Client& who) {
    std::vector<Packet::CellInfo> cells{{0, 3}};
    return who
        .Ask<Packet::BuildingCellBuyServer>([&](PacketBuilder& builder) {
          return Packet::CreateBuildingCellBuyClient(builder, 1, Tavi::CreateStructs(builder, cells));
        })
        ->Result();
  }
  // With isBuy the building is bought; without it, the land changes to one that the player must
  // already have.
  static bool Builds(Client& who, int building, bool isBuy) {
    return who
        .Ask<Packet::LandBuildingChangeServer>([=](PacketBuilder& builder) {
          return Packet::CreateLandBuildingChangeClient(builder, land, building, isBuy);
        })
        ->Result();
  }
  // The client only asks and does not follow the answer, so repeated calls are made from the same
  // place.
  static int MayMoveTo(Client& who, int floor) {
    return who
        .Ask<Packet::ServerMoveServer>([=](PacketBuilder& builder) {
          return Packet::CreateServerMoveClient(builder, Packet::ServerTypeEnum::BuildingServer, land << 16 | floor);
        })
        ->Result();
  }

  LocalServer server{"content/remote"};
};

}  // namespace

TEST_F(Lands, CanOnlyBeChangedByTheirOwners) {
  server.Do([this] {
    auto ann = Enter("ann", 1), bob = Enter("bob", 1);
    GiveLand(server, land, *ann->Owner());
    // Both are equally rich, so Bob cannot be refused for want of gold.
    ann->Owner()->Of<Purse>().Give(Purse::Gold, 10'000);
    bob->Owner()->Of<Purse>().Give(Purse::Gold, 10'000);
    EXPECT_FALSE(Opens(*bob));
    EXPECT_FALSE(Grows(*bob));
    EXPECT_FALSE(Builds(*bob, 1, true));
    EXPECT_TRUE(Opens(*ann));
    EXPECT_TRUE(Grows(*ann));
    // Counted after the land has grown, so that the difference at the end covers the buildings
    // alone. The refused requests must cost nothing: 1500 is the sum for buying building 1 and
    // going back to building 6.
    int gold = ann->Owner()->Of<Purse>().Count(Purse::Gold);
    EXPECT_FALSE(Builds(*ann, 1, false)) << "not hers yet";
    EXPECT_FALSE(Builds(*ann, 2, true)) << "too large for the land";
    EXPECT_TRUE(Builds(*ann, 1, true));
    EXPECT_FALSE(Builds(*ann, 1, true)) << "twice";
    EXPECT_TRUE(Builds(*ann, 6, false)) << "the first one is still hers";
    EXPECT_EQ(ann->Owner()->Of<Purse>().Count(Purse::Gold), gold - 1500);
  });
}

TEST(ResidentFloors, AreFurnishedOnceTheirFileIsRepaired) {
  OwnAssets assets;
  // Puts a text where a number belongs. The server must start all the same, with the floor left
  // empty.
  assets.Change("Scene/City/ResidentFloors.json", "[714003, -5", "[\"chair\", -5");
  Engine::Log::SetEnabled(false);
  Device device(assets.folder);
  Engine::Log::SetEnabled(true);
  auto furniture = [&] {
    std::size_t count = 0;
    device.server->Do([&] {
      auto ann = Client::Enter(*device.server, "ann", {{Packet::ServerTypeEnum::BuildingServer, 2 << 16 | 1}});
      count = ann->Ask<Packet::BuildingInfoServer>(Packet::CreateBuildingInfoClient)->FurnitureList()->size();
      ann->Leave();
    });
    return count;
  };
  EXPECT_EQ(furniture(), 0u);
  device.assets = "content/remote";
  // The device keeps its folder, so the second start finds what the first one stored. The floor
  // must be furnished nevertheless.
  device.RestartServer();
  EXPECT_GT(furniture(), 10u);
}

// These players have already received the list of lands, and would miss the change.
TEST_F(Lands, ChangesAreToldToPlayersOnTheirWayIn) {
  server.Do([this] {
    // Joined by hand instead of through Enter, which leaves Bob between his login and his arrival.
    auto bob = std::make_shared<Client>(server.World(), Accounts::Ticket{server.Users().Login("bob"), {}});
    server.World().Join(bob);
    GiveLand(server, land, *Enter("ann", 0)->Owner());
    EXPECT_TRUE(bob->Hear<Packet::LandUpdateListServerNotify>());
  });
}

TEST_F(Lands, AreLimitedToTwoForEachPlayer) {
  server.Do([this] {
    auto ann = Enter("ann", 0);
    std::vector<int> own;
    for (int i = 0; i < 3; ++i) {
      // Drops the notices that came before, so that an update heard below belongs to this request.
      ann->HearAll<Packet::LandUpdateListServerNotify>();
      EXPECT_TRUE(ann->Ask<Packet::LandOwnedCheckServer>(Packet::CreateLandOwnedCheckClient));
      // The third request is answered too, but brings no update. It adds nothing to the list,
      // which ends with two lands.
      if (auto update = ann->Hear<Packet::LandUpdateListServerNotify>())
        own.push_back(update->UpdateLandList()->Get(0)->LandIndex());
    }
    EXPECT_EQ(own, (std::vector{1, 7})) << "the nearest first";
  });
}

TEST_F(Lands, CanBeVisitedWhereTheyAreOpen) {
  static constexpr int go = 1, denied = 3;
  server.Do([this] {
    auto ann = Enter("ann", 1), bob = Enter("bob", 0);
    EXPECT_EQ(MayMoveTo(*bob, 1), go) << "whoever wants it may look at it";
    EXPECT_EQ(MayMoveTo(*bob, 2), denied);
    GiveLand(server, land, *ann->Owner());
    // The same floor was open to Bob while nobody owned the land. From now on it takes the owner's
    // word.
    EXPECT_EQ(MayMoveTo(*bob, 1), denied);
    EXPECT_TRUE(Opens(*ann));
    EXPECT_EQ(MayMoveTo(*bob, 1), go);
    // Ann has opened the floor she stands on, which is floor 1. Floor 2 stays closed to Bob but
    // not to her.
    EXPECT_EQ(MayMoveTo(*bob, 2), denied);
    EXPECT_EQ(MayMoveTo(*ann, 2), go);
    EXPECT_EQ(MayMoveTo(*ann, 9), denied) << "there is no such floor";
  });
}

TEST_F(Lands, LoseTheFormerOwnersFurniture) {
  server.Do([this] {
    auto ann = Enter("ann", 1), bob = Enter("bob", 1);
    GiveLand(server, land, *ann->Owner());
    auto& purse = ann->Owner()->Of<Purse>();
    // A piece of furniture is placed by its item and its serial, so Ann must have it before the
    // packet can be filled in.
    purse.Give(712001);
    std::vector<Packet::FurniturePosInfo> chair{{712001, purse.SerialOf(712001), 0, 0, 4, 0}};
    // Forgets what Bob was told when the land went to Ann, so that the next notice is the one
    // about the chair.
    bob->HearAll<Packet::BuildingChangeWarpRequestServerNotify>();
    ann->Do([&](PacketBuilder& builder) {
      return Packet::CreateBuildingInteriorSettingClientDirect(builder, nullptr, &chair);
    });
    ASSERT_EQ(bob->Hear<Packet::BuildingChangeWarpRequestServerNotify>()->FurnitureList()->size(), 1u);
    // Eve stays in the open world. Bob still stands on the floor and must be told that it is empty
    // now.
    GiveLand(server, land, *Enter("eve", 0)->Owner());
    EXPECT_EQ(bob->Hear<Packet::BuildingChangeWarpRequestServerNotify>()->FurnitureList()->size(), 0u);
  });
}
