/*
 * Fills a recycled list with 10,000 made-up entries, inside a scene and a list that are read from
 * JSON files, and checks that only a handful of rows exist at a time. The adapter supplies the
 * entries, and a row object shows whichever entry it is given. Both classes are registered before
 * the files are read, and the catalog gets its folders before it is initialized. At the end, the
 * same app runs on screen and saves a picture.
 */
#include <gtest/gtest.h>

#include <array>
#include <filesystem>

#include "core/config.h"
#include "engine/application.h"
#include "engine/assets/asset_catalog.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/register.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "engine/world/screen_loop.h"
#include "game/register.h"
#include "support/player.h"
#include "support/test_folder.h"
#include "ui/list/recycled_scroll_view.h"
#include "ui/register.h"

using namespace Tavi;

namespace {

struct Neighbour : RecycledScrollViewElement {
  explicit Neighbour(int number) : number(number) {}
  ElementId GetIdentifier() const override { return std::int64_t(number); }
  int number;
};

class Neighbours : public SimpleRecycledScrollViewAdapter<Neighbour> {
 public:
  FIELDS(SimpleRecycledScrollViewAdapter<Neighbour>)

 private:
  // Ignores the flag and hands over the whole list in a single call, numbered from 1, so there are
  // no further pages to ask for.
  void Request(bool, Done onDone) override {
    std::vector<std::shared_ptr<Neighbour>> all;
    for (int number = 1; number <= 10'000; ++number) all.push_back(std::make_shared<Neighbour>(number));
    onDone(all, true);
  }
};

class NeighbourRow : public RecycledScrollViewElementUI {
 public:
  FIELDS(RecycledScrollViewElementUI, imageFace, textInitial, textName, textWork, textNumber)

 private:
  // A row may have shown another entry before, so each child is set anew. The arrays have 11, 7
  // and 5 items, so a combination comes back only after 385 entries. Number 500 gives "Otis",
  // "mends bicycles" and the first colour.
  void Set(const ElementPtr& element) override {
    static constexpr std::array names{"Mina", "Jun", "Sora", "Theo", "Hana", "Otis",
                                      "Yuri", "Noa", "Bora", "Emil", "Ara"};
    static constexpr std::array works{"bakes bread", "waters the trees", "미용사",         "mends bicycles",
                                      "화가",        "sells balloons",   "plays the piano"};
    static constexpr std::array colors{0xFF7A59, 0x3FB8AF, 0xB08CF0, 0x2F6BFF, 0xE0A03C};
    int number = static_cast<Neighbour&>(*element).number;
    std::string name = names[number % names.size()];
    imageFace->SetColor(Engine::Color::FromHex(colors[number % colors.size()]));
    // Takes one byte, which is a whole letter only as long as the names begin with an ASCII
    // character.
    textInitial->SetText(name.substr(0, 1));
    textName->SetText(name);
    textWork->SetText(works[number % works.size()]);
    textNumber->SetText(std::to_string(number));
  }

  Engine::Child<Engine::Image> imageFace;
  Engine::Child<Engine::Text> textInitial, textName, textWork, textNumber;
};

std::shared_ptr<const Engine::Template> Read(const std::string& file) {
  return Engine::Template::Read("tests/showcase/" + file);
}

}  // namespace

// Files alone lay out a small square, a card and a long list.
TEST(Showcase, TenThousandNeighbours) {
  Player player;
  Engine::RegisterEngine();
  RegisterFramework();
  Game::RegisterGame();
  Engine::ComponentClasses::Register<Neighbours, NeighbourRow>();
  Engine::Application::Current().SetContentFolder("content/remote");
  Engine::AssetCatalog::Current().SetRoots(Config::Catalog::RemotePath, "");
  Engine::AssetCatalog::Current().AddFolder(Config::Catalog::LocalPath, "content/local");
  Engine::AssetCatalog::Current().Initialize();
  Engine::Scenes::Current().Load("showcase", Read("showcase.scene.json"), Engine::LoadSceneMode::Single);
  player.Frame();
  Read("neighbours.json")->Instantiate();
  player.Frames(5);
  auto& view = *player.See("list").Get<RecycledScrollView>();
  // The first entry is number 1, and 1 % 11 picks the second name.
  EXPECT_EQ(player.Read("textName"), "Jun");

  view.ScrollTo(std::int64_t(500));
  ASSERT_TRUE(player.WaitUntil([&] { return view.GetElementUIByIdentifier(std::int64_t(500)) != nullptr; }));
  // A proxy without a row object has nothing on screen, so this counts the live rows.
  int rows = 0;
  for (auto& proxy : view.Proxies()) rows += proxy->ElementUI() != nullptr;
  EXPECT_LE(rows, 8);

  TestFolder folder;
  Engine::ScreenOptions options;
  options.picture = folder / "neighbours.png";
  // The counter lives in the lambda itself: the 31st call is the first to return true.
  options.isReady = [frames = 0]() mutable { return ++frames > 30; };
  EXPECT_EQ(Engine::RunOnScreen(player.app, options), 0);
}
