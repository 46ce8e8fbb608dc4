/*
 * Moves objects frame by frame and measures the vertices and points that trails and world texts
 * produce.
 */
#include "engine/world/effects.h"

#include <gtest/gtest.h>

#include "engine/camera.h"
#include "engine/render/canvas_painter.h"
#include "engine/render/mesh.h"
#include "engine/scene_object.h"
#include "engine/world/world_text.h"
#include "support/test_app.h"

using namespace Engine;

TEST(Effects, ATrailGrowsFadesAndClears) {
  TestApp app;
  auto& ball = SceneObject::Create("ball");
  auto& trail = ball.Add<Trail>();
  for (int i = 0; i < 120; ++i) {
    ball.SetPosition({float(i), 0, 0});
    app.Frame();
  }
  // Thirty steps of a sixtieth of a second lie between 31 points.
  EXPECT_NEAR(trail.PointCount(), 31, 1) << "half a second of frames";
  trail.Clear();
  // Otherwise the next frame would add a point again.
  trail.emitting = false;
  app.Frame();
  EXPECT_EQ(trail.PointCount(), 0);
}

TEST(Effects, ATrailHasAGapWhereNothingWasEmitted) {
  TestApp app;
  auto& wheel = SceneObject::Create("wheel");
  auto& trail = wheel.Add<Trail>();
  for (int i = 0; i < 12; ++i) {
    trail.emitting = i < 4 || i > 7;
    wheel.SetPosition({float(i), 0, 0});
    app.Frame();
  }
  auto& mesh = *trail.Ribbon();
  auto& corners = mesh.Vertices();
  // Frames 0 to 3 and 8 to 11 give two runs of four points, so three pieces each. A piece has two
  // triangles for each side, which makes 12 indices.
  ASSERT_EQ(mesh.Indices().size(), 2u * 3 * 12) << "three pieces on either side, seen from both";
  for (std::size_t i = 0; i < mesh.Indices().size(); i += 3) {
    auto x = [&](std::size_t corner) { return corners[mesh.Indices()[i + corner]].position.x; };
    // Neighbouring points are one unit apart. A triangle across the gap would reach from 3 to 8.
    EXPECT_LE(std::abs(x(0) - x(2)), 1.01f);
  }
}

TEST(Effects, NamesGiveWayToNearerOnes) {
  TestApp app;
  auto& eye = SceneObject::Create("eye");
  eye.SetTag("MainCamera");
  eye.Add<Camera>();
  auto add = [](float away) -> WorldText& {
    auto& words = SceneObject::Create("name").Add<WorldText>();
    words.Object().SetPosition({0, 0, away});
    words.givesWay = true;
    return words;
  };
  add(5).text = "Theo";
  auto& behind = add(7);
  behind.text = "Mina";
  auto seen = [&] {
    CanvasPainter painter;
    // Gives the names time to fade in or out. The painter is cleared each time, so the count is
    // that of the last frame.
    for (int frame = 0; frame < 30; ++frame) {
      app.Frame();
      painter.Clear();
      WorldText::PaintAll(painter);
    }
    constexpr int opaque = 255, alphaBits = 24;
    return std::ranges::count(painter.Vertices(), opaque, [](auto& each) { return int(each.color >> alphaBits); });
  };
  auto one = seen();
  behind.Object().SetPosition({2, 0, 7});
  // Moved sideways, the farther name no longer lies behind the nearer one. Both names have four
  // letters and so give equally many vertices.
  EXPECT_EQ(seen(), 2 * one);
}
