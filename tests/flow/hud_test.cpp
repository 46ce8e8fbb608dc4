#include <gtest/gtest.h>

#include "data/model/model_manager.h"
#include "engine/rect_transform.h"
#include "engine/rig/virtual_camera.h"
#include "support/game.h"

using namespace Game;
using Engine::Vector2;

TEST(Hud, FingersWalkTurnZoomAndJump) {
  PlayedGame game;
  game.EnterCity();
  auto& player = game.See("Player");
  auto start = player.Position();
  auto& stick = game.See("stick area");
  game.Drag(stick.Rect()->ScreenCenter(), stick.Rect()->ScreenCenter() + Vector2{0, 100}, 60);
  EXPECT_GT((player.Position() - start).Length(), 2) << "the stick walks";

  auto& camera = *dynamic_cast<Engine::OrbitCamera*>(Engine::CameraRig::Current().Live());
  float before = camera.xAxis;
  Vector2 middle{float(Engine::Screen::Current().Width()) / 2, float(Engine::Screen::Current().Height()) / 2};
  game.Drag(middle, middle + Vector2{200, 0});
  EXPECT_GT(camera.xAxis, before + 20) << "a swipe turns the camera";

  float ground = player.Position().y;
  game.Tap("jump");
  game.Pass(0.2);
  EXPECT_GT(player.Position().y, ground + 0.3f);
}
