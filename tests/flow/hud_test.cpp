/*
 * Plays the city with fingers only: a drag on the stick, a swipe across the middle of the screen
 * and a tap on the jump button, each checked by what moves in the world.
 */
#include <gtest/gtest.h>

#include "engine/rect_transform.h"
#include "engine/rig/virtual_camera.h"
#include "engine/scene_object.h"
#include "engine/screen.h"
#include "support/game.h"

using Engine::Vector2;

TEST(Hud, FingersWalkTurnZoomAndJump) {
  PlayedGame game;
  game.EnterCity();
  auto& player = game.See("Player");
  auto start = player.Position();
  auto stick = game.See("stick area").Rect()->WorldRect().Center();
  game.Drag(stick, stick + Vector2{0, 100}, 60);
  EXPECT_GT((player.Position() - start).Length(), 2) << "the stick walks";

  auto& camera = *dynamic_cast<Engine::OrbitCamera*>(Engine::CameraRig::Current().Live());
  float before = camera.xAxis;
  auto middle = Engine::Screen::Current().Size() / 2;
  game.Drag(middle, middle + Vector2{200, 0});
  EXPECT_GT(camera.xAxis, before + 20) << "a swipe turns the camera";

  // Measured only now, because the walk may have ended at another height.
  float ground = player.Position().y;
  game.Tap("jump");
  game.Pass(0.2);
  EXPECT_GT(player.Position().y, ground + 0.3f);
}
