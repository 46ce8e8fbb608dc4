/*
 * Runs the asset catalog against a real HTTP server inside the test, which serves a temporary
 * store folder. The fixture lays out store and app folders and points the manager at the server; a
 * test then calls Init, CheckUpdatedAsset to learn what the store has, and Download or a load.
 * These return streams that progress while Get runs frames, and Get leaves the text of a failure
 * in `error`. Tests disturb the server by breaking, replacing or rewriting its answers, and then
 * look at the loaded text, the error and the server's counters.
 */
#include "core/asset_catalog_manager.h"

#include <gtest/gtest.h>

#include <random>
#include <thread>

#include "engine/application.h"
#include "engine/assets/asset_fetcher.h"
#include "engine/canvas/image.h"
#include "engine/canvas/sprite_atlas.h"
#include "engine/files.h"
#include "engine/render/texture.h"
#include "net/url_text.h"
#include "server/asset_store.h"
#include "server/http_server.h"
#include "server/io_thread.h"
#include "support/compress.h"
#include "support/test_app.h"
#include "support/test_folder.h"

using namespace Tavi;
namespace fs = std::filesystem;

namespace {

struct AssetTest : testing::Test {
  AssetTest() {
    fs::create_directories(root / "store" / "Text");
    fs::create_directories(root / "app");
    // The three bytes in front are a UTF-8 byte order mark; a load has to drop it, as the text is
    // later compared with a plain "hello".
    Engine::WriteFile(root / "app" / "hello.txt", "\xEF\xBB\xBFhello");
    // The sizes matter: 200,000 bytes here and 5 in short.txt make the 200,005 that the catalog
    // reports as missing. Tests that remove short.txt count on long.txt alone.
    Engine::WriteFile(root / "store" / "Text" / "long.txt", std::string(200'000, 'x'));
    Engine::WriteFile(root / "store" / "short.txt", "short");
    Engine::Application::Current().SetFolders(root / "data", root / "cache");
    Engine::Application::Current().SetContentFolder(root / "app");
    Server::AddAssetStore(http, root / "store");
    Manager().SetRuntimeVariable(http.Url() + "/assets", 3);
  }

  AssetCatalogManager& Manager() { return AssetCatalogManager::Instance(); }

  // Runs frames until the stream has ended, and returns its last value. If it fails, `error` is the text of its error.
  template <class T>
  std::optional<T> Get(const Engine::Observable<T>& stream) {
    std::optional<T> result;
    bool ended = false;
    // Cleared at each call, so `error` belongs to the latest Get alone. Text goes through Get too,
    // so check `error` before loading the next text.
    error.clear();
    auto subscription = stream.Subscribe([&](const T& value) { result = value; },
                                         [&](std::exception_ptr thrown) {
                                           ended = true;
                                           try {
                                             std::rethrow_exception(thrown);
                                           } catch (const std::exception& caught) {
                                             error = caught.what();
                                           }
                                         },
                                         [&] { ended = true; });
    // The limit turns a stream that never ends into a failed expectation instead of a hanging
    // test. The sleep gives the server's thread time to answer between frames.
    for (int i = 0; i < 5000 && !ended; ++i) {
      game.Frame();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_TRUE(ended);
    return result;
  }
  void StorePicture(const std::string& name, int width, int height) {
    auto png = Engine::Texture(width, height).EncodePng();
    Engine::WriteFile(root / "store" / name, {reinterpret_cast<const char*>(png.data()), png.size()});
  }
  // A failed load and an empty file both give "", so only `error` tells them apart.
  std::string Text(const std::string& key) {
    auto text = Get(Engine::Assets::Load<std::string>(key));
    return text ? **text : "";
  }
  // Returns the stream without running it; pass it to Get. `rates` then holds the progress
  // reported by this download alone.
  auto Download() {
    rates.clear();
    return Manager().Download([this](float rate) { rates.push_back(rate); }, [] {});
  }

  // Members are destroyed in reverse order: the server goes before the thread it was given, and
  // the folder goes last, when nothing here uses its files any more.
  TestFolder root;
  TestApp game;
  Server::IoThread io;
  Server::HttpServer http{io};
  std::string error;
  std::vector<float> rates;
};

}  // namespace

TEST_F(AssetTest, EqualFilesCanBeDownloadedAtTheSameTime) {
  for (int i = 0; i < 5; ++i) Engine::WriteFile(root / "store" / ("same" + std::to_string(i) + ".txt"), "the same");
  Get(Manager().Init());
  Get(Manager().CheckUpdatedAsset());
  std::vector<Engine::Observable<std::shared_ptr<const std::string>>> loads;
  for (int i = 0; i < 5; ++i)
    loads.push_back(Engine::Assets::Load<std::string>("Assets/Remote/same" + std::to_string(i) + ".txt"));
  // WhenAll keeps the five loads under way together. Waiting for them one by one would not let
  // downloads of equal content overlap.
  auto texts = Get(Engine::WhenAll(loads));
  ASSERT_TRUE(texts) << error;
  for (auto& text : *texts) EXPECT_EQ(*text, "the same");
}

TEST_F(AssetTest, UpdatesDownloadsAndLoads) {
  Get(Manager().Init());
  EXPECT_TRUE(Manager().IsExistsAddress("Assets/Local/hello.txt"));
  EXPECT_EQ(Text("Assets/Local/hello.txt"), "hello");
  // The file lies in the store from the start, but its address exists only after
  // CheckUpdatedAsset.
  EXPECT_FALSE(Manager().IsExistsAddress("Assets/Remote/short.txt"));
  EXPECT_EQ(Get(Manager().CheckUpdatedAsset()), 200'005);
  EXPECT_TRUE(Manager().IsExistsAddress("Assets/Remote/short.txt"));
  Get(Download());
  EXPECT_EQ(rates.front(), 0);
  EXPECT_EQ(rates.back(), 1);
  EXPECT_EQ(Get(Manager().CheckUpdatedAsset()), 0);
  EXPECT_EQ(Text("Assets/Remote/Text/long.txt").size(), 200'000u);
  EXPECT_EQ(Text("Assets/Remote/none.txt"), "");
  EXPECT_NE(error.find("none.txt"), std::string::npos);
}

TEST_F(AssetTest, ABrokenDownloadGoesOnWhereItStopped) {
  fs::remove(root / "store" / "short.txt");
  Get(Manager().Init());
  Get(Manager().CheckUpdatedAsset());
  // The first 150,000 of the 200,000 bytes arrive. The part is kept, yet the next check still
  // reports the whole 200,000, because it counts files that aren't complete at their full size.
  http.BreakNextAfter(150'000);
  Get(Download());
  EXPECT_NE(error.find("long.txt"), std::string::npos);
  EXPECT_EQ(Get(Manager().CheckUpdatedAsset()), 200'000);
  // An error answer in between must not cost the part that is already here.
  http.AnswerNextWith(503);
  Get(Download());
  EXPECT_NE(error.find("503"), std::string::npos) << error;
  auto sent = http.BytesSent();
  Get(Download());
  EXPECT_EQ(error, "");
  // 200,000 - 150,000: only the missing rest is sent.
  EXPECT_EQ(http.BytesSent() - sent, 50'000);
  EXPECT_EQ(Text("Assets/Remote/Text/long.txt"), std::string(200'000, 'x'));
}

TEST_F(AssetTest, ABrokenDownloadGoesOnAtEveryStore) {
  fs::remove(root / "store" / "short.txt");
  std::string whole;
  // Varied letters reveal a rest that was joined at the wrong place, which a file of nothing but x
  // would hide. The generator has its default seed, so the text is the same in every run.
  for (std::minstd_rand random; whole.size() < 200'000;) whole += "0123456789abcdef"[random() / 256 % 16];
  Engine::WriteFile(root / "store" / "Text" / "long.txt", whole);
  Get(Manager().Init());
  Get(Manager().CheckUpdatedAsset());

  // `from` is where the client wants to go on.
  using Store = std::function<void(std::size_t from, Server::HttpAnswer&)>;
  auto refusing = [](int status) -> Store {
    return [=](auto from, auto& answer) {
      if (from > 0) answer = {status, "Only whole files!"};
    };
  };
  std::map<std::string, Store> stores{
      {"refuses with 400", refusing(400)},
      {"refuses with 403", refusing(403)},
      {"refuses with 416", refusing(416)},
      {"refuses with 501", refusing(501)},
      {"sends the whole file",
       [&](auto, auto& answer) {
         answer = {200, whole};
       }},
      {"begins too early", [&](auto from, auto& answer) { answer.body = whole.substr(from / 2); }},
      {"compresses the rest", [&](auto, auto& answer) { Compress(answer); }},
      {"sends the rest of the compressed file",
       [&](auto from, auto& answer) {
         // Here the offset counts compressed bytes although the client's part may be plain text,
         // so the rest fits only a client that kept the compressed form.
         answer.body = whole;
         Compress(answer);
         answer.body.erase(0, from);
       }},
      // The middle of compressed data can look like a short text that has ended, with something behind it.
      {"sends the rest of a file that it keeps as brotli",
       [](auto from, auto& answer) {
         constexpr char emptyText = 6;
         // The first request is answered plainly, so that there is a part to go on from.
         if (from == 0) return;
         answer.body[0] = emptyText;
         answer.headers.push_back("Content-Encoding: br");
       }},
      {"names an encoding that is none",
       [&](auto, auto& answer) { answer.headers.push_back("Content-Encoding: aws-chunked"); }},
  };
  for (auto& [name, store] : stores) {
    http.ChangeAnswers([&](auto& message, auto& answer) {
      auto range = message.headers.find("range");
      // The header reads like "bytes=50000-": substr(6) skips "bytes=" and stoul stops at the
      // dash. A request without it wants the file from its beginning.
      store(range == message.headers.end() ? 0 : std::stoul(range->second.substr(6)), answer);
    });
    // The first download breaks and leaves a part; the second has to finish in one call, whatever
    // this store makes of the request for the rest.
    http.BreakNextAfter(50'000);
    Get(Download());
    Get(Download());
    EXPECT_EQ(error, "") << name;
    // Compared inside EXPECT_TRUE, so that a failure doesn't print 200,000 letters twice.
    EXPECT_TRUE(Text("Assets/Remote/Text/long.txt") == whole) << name;
    // The next store needs an empty folder; with the finished file still there, nothing would be
    // requested from it.
    fs::remove_all(Engine::AssetFetcher::Folder());
  }
}

TEST_F(AssetTest, AStoreThatRefusesAFileForGoodIsAskedOnceMore) {
  fs::remove(root / "store" / "short.txt");
  Get(Manager().Init());
  Get(Manager().CheckUpdatedAsset());
  http.BreakNextAfter(150'000);
  Get(Download());
  int before = http.RequestCount();
  http.ChangeAnswers([](auto&, auto& answer) { answer = {403, ""}; });
  Get(Download());
  EXPECT_NE(error.find("403"), error.npos) << error;
  // One request for the rest and, since a store may refuse only parts, one for the whole file. A
  // second refusal ends the download instead of starting a loop.
  EXPECT_EQ(http.RequestCount() - before, 2);
}

TEST_F(AssetTest, FilesMayBeEmptyAndHaveAnyName) {
  std::string names[] = {"a b.txt",     "\u00fc.txt", "\uac00.txt", "a#b.txt",         "100%.txt",  "a%20b.txt",
                         "a?b=c&d.txt", "a+b.txt",    "a\\b.txt",   "two words/x.txt", "\"'<>:.txt"};
  fs::create_directories(root / "store" / "two words");
  for (auto& name : names) Engine::WriteFile(root / "store" / name, "in " + name);
  Engine::WriteFile(root / "store" / "empty.txt", "");
  // It is never loaded below; it only must not spoil the list or the download of the others.
  Engine::WriteFile(root / "store" / "caf\xe9.txt", "coffee");  // not UTF-8, as from an old archive
  Get(Manager().Init());
  Get(Manager().CheckUpdatedAsset());
  Get(Download());
  EXPECT_EQ(error, "");
  http.AnswerNextWith(500);  // everything is here already
  for (auto& name : names) EXPECT_EQ(Text("Assets/Remote/" + name), "in " + name);
  // "" would also be the result of a failure, so the empty `error` below is what proves that the
  // file was found.
  EXPECT_EQ(Text("Assets/Remote/empty.txt"), "");
  EXPECT_EQ(error, "");
}

// Such a list contains "a b.txt" instead of "a%20b.txt".
TEST_F(AssetTest, AListMayContainPlainNames) {
  std::string name = "a b # \u00fc.txt";
  Engine::WriteFile(root / "store" / name, "found");
  // Only the list is rewritten. The client still has to escape the name when it requests the file,
  // as a bare # would end the path of a URL.
  http.ChangeAnswers([](auto& message, auto& answer) {
    if (message.path.ends_with("catalog.json")) answer.body = UnescapeUrl(answer.body);
  });
  Get(Manager().Init());
  Get(Manager().CheckUpdatedAsset());
  EXPECT_EQ(Text("Assets/Remote/" + name), "found") << error;
}

TEST_F(AssetTest, DamagedFilesAreFetchedAgainAndFalseOnesRefused) {
  Get(Manager().Init());
  Get(Manager().CheckUpdatedAsset());
  Get(Download());
  // "wrong" is as long as "short", so the size can't give the damage away and the content has to
  // be checked.
  for (auto& file : fs::directory_iterator(Engine::AssetFetcher::Folder()))
    if (file.file_size() == 5) Engine::WriteFile(file.path(), "wrong");
  EXPECT_EQ(Text("Assets/Remote/short.txt"), "short");

  // With the local copies gone the load must ask the store, whose file no longer matches the
  // catalog fetched earlier. "false" has five letters too, so again only the content differs.
  for (auto& file : fs::directory_iterator(Engine::AssetFetcher::Folder())) fs::remove(file);
  Engine::WriteFile(root / "store" / "short.txt", "false");
  EXPECT_EQ(Text("Assets/Remote/short.txt"), "");
  EXPECT_NE(error.find("not what the catalog says"), std::string::npos);
}

TEST_F(AssetTest, WithoutAFolderForThemFilesAreRefused) {
  Get(Manager().Init());
  Get(Manager().CheckUpdatedAsset());
  // A file with the folder's name keeps the folder from being created. Both ways to fetch, the
  // download and the single load, have to report that instead of succeeding.
  Engine::WriteFile(Engine::AssetFetcher::Folder(), "a file in its place");
  Get(Download());
  EXPECT_NE(error, "");
  EXPECT_EQ(Text("Assets/Remote/short.txt"), "");
  EXPECT_NE(error, "");
}

TEST_F(AssetTest, SpritesOfAFolderMoveIntoTheirAtlas) {
  fs::create_directories(root / "store" / "Icon");
  fs::create_directories(root / "store" / "SpriteAtlas");
  for (auto* name : {"early", "late", "left_out"}) StorePicture("Icon/" + std::string(name) + ".png", 4, 2);
  StorePicture("SpriteAtlas/Icon_remote.png", 16, 8);
  Engine::WriteFile(root / "store/SpriteAtlas/Icon_remote.spriteatlasv2", R"({
    "texture": "Assets/Remote/SpriteAtlas/Icon_remote.png", "sprites": [
      {"sprite": "Assets/Remote/Icon/early.png", "min": [4, 2], "size": [4, 2]},
      {"sprite": "Assets/Remote/Icon/late.png", "min": [8, 4], "size": [4, 2]}]})");
  // An atlas that can't be parsed must disturb neither the download nor the other atlas.
  Engine::WriteFile(root / "store/SpriteAtlas/Damaged_remote.spriteatlasv2", "{");
  Get(Manager().Init());
  Get(Manager().CheckUpdatedAsset());
  Get(Download());

  auto load = [&](const std::string& name) {
    return *Get(Engine::Assets::Load<Engine::Sprite>("Assets/Remote/Icon/" + name + ".png"));
  };
  auto early = load("early");
  ASSERT_TRUE(early->texture) << "it doesn't wait for the atlas";
  // `early` was loaded with a texture at once; within these frames the same object is switched
  // over to the atlas, so holders of a sprite must expect its texture and uv to change.
  game.Frames(3);
  auto late = load("late"), leftOut = load("left_out");
  EXPECT_EQ(early->texture->Size(), Engine::Vector2(16, 8));
  // The place in pixels divided by the atlas size: 4/16 and 2/8 for both corner and size. For
  // `late` the corner is 8/16 and 4/8.
  EXPECT_EQ(early->uv, (Engine::Rect{{0.25f, 0.25f}, {0.25f, 0.25f}}));
  EXPECT_EQ(late->texture, early->texture);
  EXPECT_EQ(late->uv, (Engine::Rect{{0.5f, 0.5f}, {0.25f, 0.25f}}));
  EXPECT_EQ(late->size, Engine::Vector2(4, 2));
  // No atlas lists this picture, so it keeps a texture of its own.
  EXPECT_EQ(leftOut->texture->Size(), Engine::Vector2(4, 2));

  auto answerFor = [&](const std::string& tag) {
    // Stays "none" if the callback isn't called within three frames, which differs from a call
    // with null.
    std::string answer = "none";
    Manager().LoadSpriteAtlas(tag, [&](auto& atlas) { answer = atlas ? "atlas" : "null"; });
    game.Frames(3);
    return answer;
  };
  EXPECT_EQ(answerFor("Icon_remote"), "atlas");
  EXPECT_EQ(answerFor("Icon_local"), "null");
  EXPECT_EQ(answerFor("Damaged_remote"), "null");
  // A tag that ends in neither _remote nor _local gets no call, while a missing or damaged atlas
  // is answered with null.
  EXPECT_EQ(answerFor("Icon"), "none");
}
