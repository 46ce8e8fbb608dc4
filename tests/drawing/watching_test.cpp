// Somebody draws in the city, somebody else looks over their shoulder.
#include <gtest/gtest.h>

#include <algorithm>
#include <thread>

#include "character/character_object_default.h"
#include "drawing/drawing_canvas.h"
#include "engine/rect_transform.h"
#include "engine/render/texture.h"
#include "engine/scene.h"
#include "support/game.h"
#include "ui/hud/panel_interaction_icon.h"
#include "ui/ui_manager.h"

using Engine::Vector2;
using Game::DrawingCanvas3D;
using Tavi::UIUserType;

namespace {

const Vector2 Middle{640, 360};

class Drawer : public PlayedGame {
 public:
  using PlayedGame::PlayedGame;

  void TakeBoard() {
    for (auto button : {"menu", "buttonLifeStyle", "buttonDrawing", "buttonNew"}) {
      ASSERT_TRUE(WaitUntil([&] { return Sees(button); })) << button;
      Pass(0.2);
      Tap(button);
    }
    ASSERT_TRUE(WaitUntil([] { return Shows(UIUserType::Drawing); }));
    Pass(0.2);
  }
  bool MayWalk() {
    auto start = See("Player").Position();
    HoldKey('w');
    Pass(0.5);
    ReleaseKey('w');
    return (See("Player").Position() - start).Length() > 1;
  }
  std::vector<std::uint8_t> Page() {
    app.MakeCurrent();
    for (auto* canvas : Engine::Scenes::Current().FindAll<DrawingCanvas3D>())
      if (auto* picture = canvas->Picture()) {
        auto bytes = picture->Page().Texture()->Bytes();
        return {bytes.begin(), bytes.end()};
      }
    return {};
  }
};

struct Watching : testing::Test {
  Watching() { ann.EnterCity(); }

  void Join() {
    bob.EnterCity();
    ASSERT_TRUE(Until([&] { return Ann() != nullptr; }));
  }
  // As Bob sees her.
  Game::CharacterObjectDefault* Ann() {
    bob.app.MakeCurrent();
    for (auto* canvas : Engine::Scenes::Current().FindAll<DrawingCanvas3D>())
      return canvas->Object().GetInParents<Game::CharacterObjectDefault>();
    return nullptr;
  }
  void WalkUp() {
    auto place = Ann()->Object().Position();
    bob.See("Player").SetPosition(place + Engine::Vector3(0, 0, -1.2f));
    ASSERT_TRUE(Until([&] { return Icon(); }));
    Until([] { return false; }, 0.5);  // the camera has caught up
    bob.TapAt(Icon()->WorldRect().Center());
    ASSERT_TRUE(Until([&] {
      bob.app.MakeCurrent();
      return PlayedGame::Shows(UIUserType::Drawing);
    }));
  }
  // Over the board.
  Engine::RectTransform* Icon() {
    bob.app.MakeCurrent();
    for (auto* icon : Engine::Scenes::Current().FindAll<Game::PanelInteractionIconElement>())
      if (icon->IsPresent()) return icon->Object().Rect();
    return nullptr;
  }
  template <class F>
  bool Until(F condition, double seconds = 15) {
    for (double passed = 0; passed < seconds; passed += 1.0 / 60) {
      ann.Frame();
      bob.Frame();
      if (condition()) return true;
      std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    return false;
  }
  bool SeeTheSame() {
    return Until([&] { return ann.Page() == bob.Page(); });
  }

  Drawer ann;
  Drawer bob{std::make_shared<Device>(ann.device->server)};
};

}  // namespace

TEST_F(Watching, ThePictureGrowsStrokeByStroke) {
  ann.TakeBoard();
  auto empty = ann.Page();
  ann.Drag(Middle, Middle + Vector2(100, 60));
  ann.Tap("SprayToggle");
  ann.Tap("color 5");
  ann.Drag(Middle + Vector2(-150, 0), Middle + Vector2(-50, 90), 20);
  EXPECT_NE(ann.Page(), empty);
  Join();
  WalkUp();
  EXPECT_TRUE(SeeTheSame()) << "joined in the middle";

  // Off the page, over the tools, and on; then another tool.
  auto before = ann.Page();
  ann.app.MakeCurrent();
  ann.Drag(Middle, {1200, 300}, 12);
  ann.Tap("PainterToggle");
  ann.Tap("color 9");
  ann.TapAt(Middle + Vector2(-200, -200));
  ann.Tap("UnDoButton");
  ann.Tap("EraserToggle");
  ann.Drag(Middle + Vector2(-200, 100), Middle + Vector2(200, 100));
  EXPECT_NE(ann.Page(), before);
  EXPECT_TRUE(SeeTheSame());

  ann.app.MakeCurrent();
  ann.Tap("m_exitButton");
  ann.Tap("buttonNo");
  EXPECT_TRUE(Until([&] {
    bob.app.MakeCurrent();
    return PlayedGame::Shows(UIUserType::CityMain);
  })) << "nothing to be seen any more";
  EXPECT_TRUE(bob.MayWalk());
  ann.app.MakeCurrent();
  EXPECT_TRUE(ann.MayWalk());
}

TEST(DrawingScreen, SavesAndGoesOn) {
  auto device = std::make_shared<Device>();
  std::vector<std::uint8_t> drawn;
  {
    Drawer game(device);
    game.EnterCity();
    game.TakeBoard();
    game.Drag(Middle, Middle + Vector2(100, 60));
    drawn = game.Page();
    game.Tap("m_saveButton");
    game.Tap("slot 3");
    ASSERT_TRUE(game.WaitUntil([&] { return !game.Sees("save panel"); }));
    game.Pass(0.5);
    game.Tap("m_exitButton");
    EXPECT_TRUE(game.WaitUntil([] { return PlayedGame::Shows(UIUserType::CityMain); })) << "saved: no question";
  }
  device->RestartServer();
  Drawer game(device);
  game.ReachTitle();
  game.Tap("buttonStart");
  game.WaitForCity();
  for (auto button : {"menu", "buttonLifeStyle", "buttonDrawing", "buttonOpen", "slot 2", "slot 3"}) {
    game.Pass(0.5);
    game.Tap(button);
  }
  ASSERT_TRUE(game.WaitUntil([] { return PlayedGame::Shows(UIUserType::Drawing); }));
  EXPECT_EQ(game.Page(), drawn);
}
