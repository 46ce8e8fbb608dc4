// What the local server stores, and how its time passes.
#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "engine/files.h"
#include "engine/http.h"
#include "engine/log.h"
#include "game/data/model/item_storage_model.h"
#include "game/data/model/model_manager.h"
#include "net/schema/character.h"
#include "net/schema/connection.h"
#include "net/schema/drawing.h"
#include "net/schema/housing.h"
#include "net/schema/shop.h"
#include "server/accounts.h"
#include "server/client.h"
#include "server/clock.h"
#include "server/features/characters.h"
#include "server/looks.h"
#include "server/purse.h"
#include "support/full_disk.h"
#include "support/game.h"
#include "support/own_assets.h"
#include "support/test_folder.h"

using namespace Server;
using Game::TypeDesign;

// Changes accounts on a local server, ends or restarts it, and then looks into
// server/accounts.json or logs in again to see what is left. A server also saves when it ends, so
// a test that damages the file must first set device.server to null, or the damage would be
// overwritten. The log is off wherever an error is expected. The remaining tests need no restart:
// they check the purse, the order of timers, the login service and how a server copes with wrong
// dates and broken tables.
TEST(Lasting, ARestartOfTheServerLosesNothing) {
  auto device = std::make_shared<Device>();
  // Asks the game's own model and not the server, so the gold must have reached the player.
  auto gold = [] { return Game::ModelManager::Instance().Items().GetCount(Purse::Gold); };
  {
    // This game ends with the block, before the server restarts. The second one has to get
    // everything from the server again.
    PlayedGame game(device);
    game.EnterCity();
    game.Tap("quests");
    game.Frames(2);
    game.UseShop(TypeDesign::QuestMissionParam::BeautyShop);
    game.Frames(2);
    game.Tap("claim");
    // A newcomer has 5000 gold, so 5500 means that the reward of 500 has arrived.
    ASSERT_TRUE(game.WaitUntil([&] { return gold() == 5500; }, 5));
    // Read while the game is still running, so it cannot be the end of the game or of the server
    // that wrote the file.
    auto stored = Engine::ReadFile(device->folder / "server/accounts.json").value();
    EXPECT_NE(stored.find("5500"), stored.npos) << "the game may be killed as soon as the player has read it";
  }
  device->RestartServer();
  PlayedGame game(device);
  game.ReturnToCity();
  EXPECT_EQ(gold(), 5500);
  game.Tap("quests");
  game.Frames(2);
  // The progress of the quests has to survive as well as the gold.
  EXPECT_EQ(game.Read("panelCompleteMission count done"), "1/2");
}

TEST(Lasting, ChangesByTimersAreStored) {
  Device device;
  device.server->Do([&] {
    auto me = device.server->Users().Login("me");
    // The gift comes from a timer and not from a player's packet, so saving must not depend on a
    // packet. 5000 + 1234567 makes the 1239567 that is looked for below.
    device.server->Time().After(0.1, [me] { me->Of<Purse>().Give(Purse::Gold, 1234567); });
  });
  device.server->Pass(0.1);
  auto stored = Engine::ReadFile(device.folder / "server/accounts.json").value_or("");
  EXPECT_NE(stored.find("1239567"), stored.npos);
}

TEST(Lasting, AFullDiskOnlyDelaysSaving) {
  Device device;
  auto file = device.folder / "server/accounts.json";
  auto earn = [&](int gold) {
    // The disk is full until this function returns. The gift, the five seconds after it and the
    // check for unsaved changes all fall into that time.
    FullDisk full;
    Engine::Log::SetEnabled(false);
    device.server->Do([&] { device.server->Users().Login("me")->Of<Purse>().Give(Purse::Gold, gold); });
    device.server->Pass(5);
    Engine::Log::SetEnabled(true);
    EXPECT_TRUE(device.server->Users().IsUnsaved());
  };
  earn(1000);
  // There is room again, and one second must be enough for another attempt: 5000 + 1000 = 6000.
  device.server->Pass(1);
  EXPECT_NE(Engine::ReadFile(file).value_or("").find("6000"), std::string::npos);
  EXPECT_FALSE(device.server->Users().IsUnsaved());
  earn(1000);
  // No time passes after the second gift, so only the end of the server can write the 7000.
  device.server = nullptr;
  EXPECT_NE(Engine::ReadFile(file).value_or("").find("7000"), std::string::npos) << "there was room at the end";
}

TEST(Lasting, ADamagedFileIsReplacedByThatOfTheLastStart) {
  Device device;
  auto file = device.folder / "server/accounts.json";
  auto gold = [&](int more) {
    int count = 0;
    device.server->Do([&] {
      auto& purse = device.server->Users().Login("me")->Of<Purse>();
      purse.Give(Purse::Gold, more);
      count = purse.Count(Purse::Gold);
    });
    return count;
  };
  gold(1000);
  // This start finds 6000 gold in the file and keeps that state as the one to fall back on. The
  // 200 given afterwards are what the damage will cost.
  device.RestartServer();
  EXPECT_EQ(gold(200), 6200);
  // The second round makes sure that starting with a damaged file does not spoil the state to fall
  // back on: both times 6000 must come back.
  for (int start = 0; start < 2; ++start) {
    device.server = nullptr;
    auto text = Engine::ReadFile(file).value();
    // JSON allows no such control character, neither inside a string nor between values, so the
    // file is unreadable wherever its middle happens to be.
    text[text.size() / 2] = '\1';
    Engine::WriteFile(file, text);
    Engine::Log::SetEnabled(false);
    device.RestartServer();
    Engine::Log::SetEnabled(true);
    EXPECT_EQ(gold(0), 6000);
  }
  device.server = nullptr;
  // A missing file is not a damaged one. The older state still exists but must not be used, so the
  // player has a newcomer's 5000 again.
  std::filesystem::remove(file);
  device.RestartServer();
  EXPECT_EQ(gold(0), 5000) << "who deletes the file begins anew";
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
  // The damaged text is kept unchanged under another name, so nothing is lost for whoever wants to
  // repair it.
  EXPECT_EQ(Engine::ReadFile(file.string() + ".damaged"), "half a fi");
  EXPECT_TRUE(std::filesystem::exists(file)) << "if the game is killed now, the next start takes it for deleted";
  int number = 0;
  device.server->Do([&] { number = device.server->Users().Login("me")->userIndex; });
  // The first account of a server gets the number 1001, so logging in works as usual after the
  // damage.
  EXPECT_EQ(number, 1001);
}

TEST(Lasting, UnreadableDataIsKept) {
  Device device;
  auto file = device.folder / "server/accounts.json";
  device.server->Do([&] { device.server->Users().Login("me"); });
  device.server = nullptr;
  auto all = nlohmann::json::parse(Engine::ReadFile(file).value());
  // The file stays valid JSON and only the purse cannot be read. The damage must therefore stay
  // within this one state and not cost the whole file.
  all["accounts"][0]["states"]["Purse"]["lastSerial"] = "a lot";
  Engine::WriteFile(file, all.dump());
  Engine::Log::SetEnabled(false);
  device.RestartServer();
  // Changes the purse that took the place of the unreadable one, so that both have to be stored
  // side by side.
  device.server->Do([&] { device.server->Users().Login("me")->Of<Purse>().Give(Purse::Gold, 7); });
  Engine::Log::SetEnabled(true);
  device.server = nullptr;
  auto states = nlohmann::json::parse(Engine::ReadFile(file).value())["accounts"][0]["states"];
  EXPECT_EQ(states["Purse.damaged"], all["accounts"][0]["states"]["Purse"]);
  // The new purse counts nothing but gold.
  EXPECT_EQ(states["Purse"]["counts"].size(), 1u);
}

// The new tables lack the player's haircut and the recipe of what they are making, but have a new plot of land.
TEST(Lasting, PlayersGoOnWithOtherTables) {
  // Haircut 2999 and recipe 97 exist only in the tables of the first start, while haircut 2001 is
  // in both.
  constexpr int haircut = 2999, anotherHaircut = 2001, recipe = 97;
  OwnAssets assets;
  // The line break before the number ties the search to the start of a row. The new row goes in
  // front of the one that is found, which stays as it was.
  assets.ChangeTable("character_appearance_data", "\n1001,", "\n2999,2,0\n1001,");
  assets.ChangeTable("craft_recipe_data", "\n1,",
                     "\n97,0,1,601003,30,4,5,0,0,0,0,0,0,0,0,0,0,0,0,0,0,1,5,1,10,1,0\n1,");
  // Renames land 1 to 99. When the usual tables return, land 1 is the new plot that the stored
  // data knows nothing of.
  assets.ChangeTable("land_position_data", "\n1,", "\n99,");
  Device device(assets.folder);
  auto craft = [](Client& client, int id) {
    return client.Ask<Packet::CraftStartServer>(
        [=](auto& builder) { return Packet::CreateCraftStartClient(builder, 1, id, 1); });
  };
  device.server->Do([&] {
    auto ann = Client::Enter(*device.server, "ann");
    MakeCharacter(*ann->Owner(), {{haircut, 0}, {anotherHaircut, 0}});
    PutOn(ann->Owner()->Of<Looks>(), haircut);
    // Leaves the station busy with recipe 97 when the server ends.
    EXPECT_TRUE(craft(*ann, recipe));
  });
  device.assets = "content/remote";
  device.RestartServer();
  device.server->Do([&] {
    auto ann = Client::Enter(*device.server, "ann");
    // A craft without a recipe could never be finished, so it has to be gone.
    EXPECT_EQ(ann->Ask<Packet::UserInfoServer>(Packet::CreateUserInfoClient)->CraftList()->size(), 0u);
    PutOn(ann->Owner()->Of<Looks>(), anotherHaircut);
    // The whole list is compared, so the lost haircut must not remain beside the new one.
    EXPECT_EQ(ann->Owner()->Of<Looks>().worn, std::vector{anotherHaircut});
    EXPECT_TRUE(craft(*ann, 1)) << "the station is free";
    EXPECT_TRUE(ann->Ask<Packet::LandSpecInfoServer>(
        [](auto& builder) { return Packet::CreateLandSpecInfoClient(builder, 1); }));
  });
}

TEST(Lasting, ACraftIsFinishedAfterTheDateWasWrong) {
  LocalServer server("content/remote");
  server.Do([&] {
    auto& time = server.Time();
    // The LL makes the product 64 bits wide: a year has 31,536,000,000 milliseconds, far more than
    // a 32-bit int can hold.
    std::int64_t today = time.Milliseconds(), nextYear = today + 365LL * 86'400'000;
    time.SetDate(nextYear);
    auto ann = Client::Enter(server, "ann");
    auto start = [&] { ann->Do([](auto& builder) { return Packet::CreateCraftStartClient(builder, 1, 1, 1); }); };
    auto collect = [&] {
      return ann->Ask<Packet::CraftDoneServer>([](auto& builder) { return Packet::CreateCraftDoneClient(builder, 1); });
    };
    start();
    // The craft was begun a year ahead, so by the date alone it would now take a year and a little
    // more.
    time.SetDate(today);
    auto craft = *ann->Ask<Packet::UserInfoServer>(Packet::CreateUserInfoClient)->CraftList()->Get(0);
    // The time left is never more than the craft takes in all, so the player waits for one full
    // craft at worst.
    EXPECT_EQ(craft.RemainSec(), craft.TotalSec());
    time.Advance(craft.TotalSec());
    EXPECT_TRUE(collect());
    time.SetDate(nextYear);
    start();
    // Finished at once while the date is still wrong. No time passes before it is collected, so
    // being done must not depend on the date.
    ann->Do([](auto& builder) { return Packet::CreateCraftImmediatelyDoneClient(builder, 1, 1); });
    time.SetDate(today);
    EXPECT_TRUE(collect()) << "it was paid for";
  });
}

// The game tells players which table is broken. For that, the server has to run.
TEST(Lasting, ABrokenTableDoesNotStopTheServer) {
  Engine::Log::SetEnabled(false);
  for (auto* table : {"client_config_data", "character_appearance_data", "item_data", "land_position_data",
                      "vehicle_data", "waypoint_data", "craft_recipe_data", "cbt_event_data"}) {
    // Every table gets its own copy of the assets, so one table at a time is broken.
    OwnAssets assets;
    assets.ChangeTable(table, ",", ";");
    // Covers the start, the arrival of the server's people and a minute of running, because a
    // table may be needed long after it was loaded.
    EXPECT_NO_THROW({
      LocalServer server(assets.folder);
      server.Populate();
      server.Pass(60);
    }) << table;
  }
  Engine::Log::SetEnabled(true);
}

TEST(WebService, RefusesInvalidRequests) {
  TestApp app;
  LocalServer server("content/remote");
  // A token may be missing, as the last case shows, but it may not be null. A type that is a text
  // and a body that is no JSON are refused as well.
  const std::pair<const char*, int> cases[] = {{R"({"social_type": 1, "access_token": null})", 400},
                                               {R"({"social_type": "guest"})", 400},
                                               {"half a req", 400},
                                               {R"({"social_type": 1})", 200}};
  for (auto& [body, status] : cases) {
    auto login = Engine::Http::Send({.method = "POST", .url = server.Url() + "/service/login", .body = body});
    // Sending only begins the request. The status can be read once it is done.
    WaitForDownloads();
    EXPECT_TRUE(login->IsDone());
    EXPECT_EQ(login->Status(), status) << body;
  }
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
    // Each price could be paid alone, but the wood is asked for twice: 2 + 2 is more than the 3
    // there are. The prices must be added up before anything is taken, or the gold would be gone
    // already.
    EXPECT_FALSE(purse.Pay(Prices{{Gold, 0, 1000}, {None, wood, 2}, {None, wood, 2}}));
    // A negative price would add gold if it were simply subtracted.
    EXPECT_FALSE(purse.Pay(Prices{{Gold, 0, -1}}));
    EXPECT_EQ(purse.Count(wood), 3);
    EXPECT_EQ(purse.Count(Purse::Gold), 5000);
    EXPECT_TRUE(purse.Pay(Prices{{Gold, 0, 1000}, {None, wood, 3}}));
    // The 50 of item 102 are spent before the gold itself, so only 950 of the 1000 come from it:
    // 5000 - 950 = 4050.
    EXPECT_EQ(purse.Count(Purse::Gold), 5000 - 1000 + count) << "what was given is used up first";
    EXPECT_EQ(purse.Count(wood), 0);

    purse.Give(shirt, 2);
    // Clothes are single things with a serial each and not just a number of pieces.
    auto shirts = purse.Things(Costume);
    ASSERT_EQ(shirts.size(), 2u);
    EXPECT_NE(shirts[0].serial, shirts[1].serial);
    EXPECT_EQ(purse.SerialOf(shirt), shirts[1].serial);
    // Only the shirt with this serial goes. Its serial then leads to item 0, and the other shirt
    // is still there.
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
    // The text is copied because the parameter is gone when the timer runs. The remainder leaves
    // out the start: 1'001'000 is noted as 1000.
    return [&, what] { order += what + std::to_string(clock.Milliseconds() % 100'000) + " "; };
  };
  clock.After(2, note("b"));
  // The inner timer is set while the clock stands at 1 second, so it is due at 1.5 and must run in
  // the same Advance, ahead of what is due at 2.
  clock.After(1, [&] { clock.After(0.5, note("a")); });
  auto repeated = clock.Every(1, note("e"));
  // The repeated timer runs at 1 and 2 seconds and is stopped before 3. At 2 seconds it comes
  // after "b", which was set first.
  clock.After(2.5, [&] { repeated.Dispose(); });
  clock.After(3, note("never")).Dispose();
  clock.Advance(10);
  EXPECT_EQ(order, "e1000 a1500 b2000 e2000 ");
  // The clock goes on to the full ten seconds although its last timer ran at 2.5.
  EXPECT_EQ(clock.Milliseconds(), 1'010'000);
}

TEST(Pictures, AreStoredBesideTheAccounts) {
  Device device;
  std::string name;
  device.server->Do([&] {
    auto ann = Client::Enter(*device.server, "ann");
    // The two differ in length, so the three bytes in the file at the end show that the large
    // picture was stored.
    const std::vector<std::uint8_t> small{1}, large{1, 2, 3};
    name = ann->Ask<Packet::PictureSaveServer>([&](Tavi::PacketBuilder& builder) {
                return Packet::CreatePictureSaveClientDirect(builder, 4, &small, &large);
              })
               ->Name()
               ->str();
    EXPECT_NE(name, "");
    Engine::Log::SetEnabled(false);
    // A wrong place ends in an error notice. It must not leave a picture either: the list has one
    // entry after the restart.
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
    // The file is named after the player and the place, so for user 1001 it is picture_1001_4.png.
    auto file = "picture_" + std::to_string(ann->UserIndex()) + "_4.png";
    EXPECT_EQ(Engine::ReadFile(device.server->Folder() / "pictures" / file), "\1\2\3");
  });
}
