// What the local server keeps, and its time.
#include <gtest/gtest.h>

#include "engine/files.h"
#include "engine/log.h"
#include "game/data/model/item_storage_model.h"
#include "game/data/model/model_manager.h"
#include "net/schema/connection.h"
#include "net/schema/drawing.h"
#include "server/accounts.h"
#include "server/client.h"
#include "server/clock.h"
#include "server/purse.h"
#include "support/game.h"

using namespace Server;
using Game::TypeDesign;

TEST(Lasting, ARestartOfTheServerLosesNothing) {
  auto device = std::make_shared<Device>();
  auto gold = [] { return Game::ModelManager::Instance().Items().GetCount(Purse::Gold); };
  {
    PlayedGame game(device);
    game.EnterCity();
    game.Tap("quests");
    game.Frames(2);
    game.UseShop(TypeDesign::QuestMissionParam::BeautyShop);
    game.Frames(2);
    game.Tap("claim");
    ASSERT_TRUE(game.WaitUntil([&] { return gold() == 5500; }, 5));
  }
  device->RestartServer();
  PlayedGame game(device);
  game.ReturnToCity();
  EXPECT_EQ(gold(), 5500);
  game.Tap("quests");
  game.Frames(2);
  EXPECT_EQ(game.Read("panelCompleteMission count done"), "1/2");
}

TEST(Lasting, ADamagedFileIsSetAside) {
  Device device;
  auto file = device.folder / "server" / "accounts.json";
  device.server->Do([&] { device.server->Users().Login("me"); });
  device.server = nullptr;
  ASSERT_TRUE(Engine::ReadFile(file));
  Engine::WriteFile(file, "half a fi");
  Engine::Log::SetEnabled(false);
  device.RestartServer();
  Engine::Log::SetEnabled(true);
  EXPECT_EQ(Engine::ReadFile(file.string() + ".damaged"), "half a fi");
  int number = 0;
  device.server->Do([&] { number = device.server->Users().Login("me")->userIndex; });
  EXPECT_EQ(number, 1001);
}

TEST(Purse, PaysAllOrNothing) {
  LocalServer server("content/remote");
  server.Do([] {
    constexpr int wood = 601001, oldGold = 102, shirt = 303025, count = 50;
    using Prices = std::vector<Game::ItemWithCountDesign>;
    using enum Purse::MainType;
    auto purse = Purse::OfNewcomer(1001);
    purse.Give(wood, 3);
    purse.Give(oldGold, count);
    EXPECT_FALSE(purse.Pay(Prices{{Gold, 0, 1000}, {None, wood, 2}, {None, wood, 2}}));
    EXPECT_FALSE(purse.Pay(Prices{{Gold, 0, -1}}));
    EXPECT_EQ(purse.Count(wood), 3);
    EXPECT_EQ(purse.Count(Purse::Gold), 5000);
    EXPECT_TRUE(purse.Pay(Prices{{Gold, 0, 1000}, {None, wood, 3}}));
    EXPECT_EQ(purse.Count(Purse::Gold), 5000 - 1000 + count) << "what was given is used up first";
    EXPECT_EQ(purse.Count(wood), 0);

    purse.Give(shirt, 2);
    auto shirts = purse.Things(Costume);
    ASSERT_EQ(shirts.size(), 2u);
    EXPECT_NE(shirts[0].serial, shirts[1].serial);
    EXPECT_EQ(purse.SerialOf(shirt), shirts[1].serial);
    purse.Lose(shirts[1].serial);
    EXPECT_EQ(purse.ItemOf(shirts[1].serial), 0);
    EXPECT_EQ(purse.ItemOf(shirts[0].serial), shirt);
  });
}

TEST(ServerTime, RunsWhatIsDueInOrder) {
  Server::Clock clock;
  clock.SetDate(1'000'000);
  std::string order;
  auto note = [&](const char* what) {
    return [&, what] { order += what + std::to_string(clock.Milliseconds() % 100'000) + " "; };
  };
  clock.After(2, note("b"));
  clock.After(1, [&] { clock.After(0.5, note("a")); });
  auto repeated = clock.Every(1, note("e"));
  clock.After(2.5, [&] { repeated.Dispose(); });
  clock.After(3, note("never")).Dispose();
  clock.Advance(10);
  EXPECT_EQ(order, "e1000 a1500 b2000 e2000 ");
  EXPECT_EQ(clock.Milliseconds(), 1'010'000);
}

TEST(Pictures, LieBesideTheAccounts) {
  Device device;
  std::string name;
  device.server->Do([&] {
    auto ann = Client::Enter(*device.server, "ann");
    const std::vector<std::uint8_t> small{1}, large{1, 2, 3};
    name = ann->Ask<Packet::PictureSaveServer>([&](Tavi::PacketBuilder& builder) {
                return Packet::CreatePictureSaveClientDirect(builder, 4, &small, &large);
              })
               ->Name()
               ->str();
    EXPECT_NE(name, "");
    Engine::Log::SetEnabled(false);
    EXPECT_TRUE(ann->Ask<Packet::UserErrorCloseServerNotify>([&](Tavi::PacketBuilder& builder) {
      return Packet::CreatePictureSaveClientDirect(builder, -1, &small, &large);
    })) << "there is no such place";
    Engine::Log::SetEnabled(true);
  });
  device.RestartServer();
  device.server->Do([&] {
    auto ann = Client::Enter(*device.server, "ann");
    auto info = ann->Ask<Packet::UserInfoServer>(Packet::CreateUserInfoClient);
    ASSERT_EQ(info->PictureList()->size(), 1u);
    EXPECT_EQ(info->PictureList()->Get(0)->Index(), 4);
    EXPECT_EQ(info->PictureList()->Get(0)->Name()->str(), name);
    auto file = "picture_" + std::to_string(ann->UserIndex()) + "_4.png";
    EXPECT_EQ(Engine::ReadFile(device.server->Folder() / "pictures" / file), "\1\2\3");
  });
}
