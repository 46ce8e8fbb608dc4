/*
 * Checks how the manager turns the clock into a phase of the day, and how the light of a shown
 * screen covers that of the scene until the screen is hidden. The tests drive it from outside,
 * through a replaced time source, scene objects and screen events, and read the outcome from
 * GetDay and the shared render settings. Each one starts its own TestApp before it asks for the
 * manager.
 */
#include "core/lighting_manager.h"

#include <gtest/gtest.h>

#include "core/ui_events.h"
#include "engine/local_time.h"
#include "engine/scene_object.h"
#include "support/test_app.h"

using namespace Tavi;
using Engine::Color;
using Engine::RenderSettings;

TEST(LightingManager, ADayTakesAnHourAndBeginsWithIt) {
  TestApp game;
  auto& lighting = LightingManager::Instance();
  struct {
    Engine::LocalTime time;
    float phase;
  } cases[] = {
      {{.hour = 12}, 0},
      {{.hour = 12, .minute = 15}, 0.25f},
      {{.hour = 0, .minute = 30}, 0.5f},
      {{.hour = 18, .minute = 45}, 0.75f},
      {{.hour = 12, .minute = 59, .second = 59, .millisecond = 999}, 0.9999998f},
  };
  // The hour has no influence: 18:45 gives 45 / 60 = 0.75, and a millisecond before the full hour
  // the phase is still below 1.
  for (auto& each : cases) {
    Engine::LocalTime::SetSource([&] { return each.time; });
    EXPECT_NEAR(lighting.GetDay(), each.phase, 1e-6) << each.time.hour << ":" << each.time.minute;
  }
  // A fixed day wins over the clock, whose source still says 12:59 here.
  lighting.DayFixed = 0.75f;
  EXPECT_EQ(lighting.GetDay(), 0.75f);
}

TEST(LightingManager, AScreensLightReplacesThatOfTheScenes) {
  TestApp game;
  auto& settings = RenderSettings::Current();
  settings.ambientColor = Color(0.1f, 0.2f, 0.3f);
  auto& sun = Engine::SceneObject::Create("sun").Add<Engine::Light>();
  auto& lighting = LightingManager::Instance();
  game.Frame();
  EXPECT_EQ(settings.ambientColor, Color(0.1f, 0.2f, 0.3f)) << "without a configuration it stays as it is";
  EXPECT_TRUE(sun.IsEnabled());

  auto& day = Engine::SceneObject::Create("day").Add<LightingConfigTimeOfDay>();
  lighting.Navigate(&day);
  EXPECT_TRUE(settings.fog);
  auto& screen = Engine::SceneObject::Create("screen");
  screen.Add<LightingConfigSimpleUI>();
  game.Frame();
  ExecuteEventsCustom::Show(screen);
  EXPECT_FALSE(settings.fog);
  // Another frame gives the covered configuration a chance to write its fog back, which it must
  // not do.
  game.Frame();
  EXPECT_FALSE(settings.fog) << "the day waits";
  ExecuteEventsCustom::Hide(screen);
  EXPECT_TRUE(settings.fog);
  lighting.Back();
  EXPECT_EQ(lighting.Current(), &day);
}
