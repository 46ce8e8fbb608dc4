/*
 * Checks how settings reach the engine's screen, render settings and scenes. The rendering size
 * follows from the display and a reference resolution, and is taken up again after the game was in
 * the background. Options are remembered by GameSetting and passed on unless suspended.
 * SceneStartup is built from a small scene template and narrows the main camera's viewport on
 * screens that are too tall or too wide. GameSetting is a single instance, so each test sets the
 * values it depends on.
 */
#include "core/game_setting.h"

#include <gtest/gtest.h>

#include "core/scene_startup.h"
#include "engine/application.h"
#include "engine/canvas/event_system.h"
#include "engine/render_settings.h"
#include "engine/template.h"
#include "support/test_app.h"

using namespace Tavi;
using Engine::RenderSettings;
using Engine::Screen;

TEST(GameSetting, RenderingKeepsTheDisplaysAspectRatio) {
  TestApp game;
  auto& setting = GameSetting::Instance();
  struct {
    Resolution display;
    std::optional<Resolution> reference;
    Resolution rendering;
  } cases[] = {
      {{2400, 1080}, Resolution{1280, 720}, {1600, 720}},   {{1920, 1440}, Resolution{1280, 720}, {1280, 960}},
      {{2048, 1536}, Resolution{1920, 1080}, {1920, 1440}}, {{1280, 720}, Resolution{1920, 1080}, {1280, 720}},
      {{2400, 1080}, std::nullopt, {2400, 1080}},           {{0, 0}, std::nullopt, {1600, 900}},
  };
  for (auto& each : cases) {
    Screen::Current().SetDisplaySize(each.display.x, each.display.y);
    setting.SetReferenceResolution(each.reference);
    EXPECT_EQ(setting.RenderingResolution(), each.rendering) << each.display.x << " x " << each.display.y;
    EXPECT_EQ(Screen::Current().Width(), each.rendering.x);
  }
}

TEST(GameSetting, ItFollowsTheDisplayAndReturnsFromTheBackground) {
  TestApp game;
  auto& setting = GameSetting::Instance();
  setting.SetReferenceResolution(Resolution{1280, 720});
  // Lets the effects of the new reference pass, so that only the turn of the screen is counted.
  game.Frame();
  int changes = 0;
  setting.ChangedResolution().Subscribe([&] { ++changes; });
  Screen::Current().SetOrientation(Engine::ScreenOrientation::LandscapeRight);
  game.Frames(3);
  EXPECT_EQ(changes, 1);
  // After a return the rendering is tiny until frames have run. The second pause falls into that
  // moment, and the tiny size must not be taken for the one to restore.
  for (int i = 0; i < 2; ++i) {
    Engine::Application::Current().SetPaused(true);
    Engine::Application::Current().SetPaused(false);
    EXPECT_LT(Screen::Current().Width(), 3);
  }
  game.Frames(2);
  EXPECT_EQ(setting.RenderingResolution(), Resolution(1280, 720));
}

TEST(GameSetting, OptionsTakeEffectUnlessSuspended) {
  TestApp game;
  auto& setting = GameSetting::Instance();
  auto& render = RenderSettings::Current();
  setting.SetFrameRate(FrameRateType::Unlimited);
  EXPECT_EQ(Screen::Current().TargetFrameRate(), 200);
  EXPECT_FALSE(render.verticalSync);
  // The second argument suspends the option: the wish is remembered, but samples stays at 1 until
  // the call without it.
  setting.SetAntiAliasing(true, true);
  EXPECT_TRUE(setting.AntiAliasing());
  EXPECT_EQ(render.samples, 1);
  setting.SetAntiAliasing(true);
  EXPECT_EQ(render.samples, 2);
  setting.SetBloom(false);
  EXPECT_TRUE(render.postProcessing);

  // Set before the scene exists; the light's template says nothing about shadows, so Soft can only
  // come from the setting.
  setting.SetSoftShadow(true);
  Engine::ComponentClasses::Register<Engine::Light>();
  Engine::Scenes::Current().Load(
      "next", Engine::Template::Parse(R"([ { "name": "sun", "components": [ { "is": "Light" } ] } ])"),
      Engine::LoadSceneMode::Single);
  game.Frame();
  EXPECT_EQ(Engine::Light::Main()->shadows, Engine::ShadowKind::Soft) << "new scenes follow";
}

TEST(SceneStartup, BarsAndDragThresholdFollowTheScreen) {
  TestApp game;
  // The template names these classes, so they are registered before it is parsed.
  Engine::ComponentClasses::Register<Engine::Camera, SceneStartupEditorOnly>();
  Screen::Current().SetDpi(0);
  Engine::Template::Parse(R"([ { "name": "view", "components": [ { "is": "Camera" } ] },
    { "name": "bars", "components": [ { "is": "Camera" } ] },
    { "name": "startup", "components": [ { "is": "SceneStartupEditorOnly", "letterBoxMainCamera": "view",
      "letterBoxBGCamera": "bars" } ] } ])")
      ->InstantiateInto(Engine::Scenes::Current().Active());
  game.Frame();
  // The threshold for a screen that reports no dpi.
  EXPECT_EQ(Engine::EventSystem::Current().DragThreshold(), 47);

  struct {
    Engine::Vector2 screen, size;
    LetterBoxBars bars;
  } cases[] = {
      {{1024, 768}, {1, 0.75f}, {0, 1}},
      {{2400, 1080}, {1, 1}, {0, 0}},
      {{2520, 1080}, {20.f / 21, 1}, {1, 0}},
  };
  for (auto& each : cases) {
    SceneStartup::Instance().ShowLetterBox(each.screen);
    auto& viewport = Engine::Scenes::Current().FindByName("view")->Get<Engine::Camera>()->viewport;
    EXPECT_NEAR(viewport.size.x, each.size.x, 1e-5) << each.screen.x;
    EXPECT_NEAR(viewport.size.y, each.size.y, 1e-5) << each.screen.x;
    EXPECT_EQ(SceneStartup::Instance().LetterBox().Value(), each.bars) << each.screen.x;
  }
}
