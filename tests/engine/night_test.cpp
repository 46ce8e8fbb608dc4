/*
 * Renders a dark wall offscreen and reads single pixels back, to check glowing windows and lamps
 * by day and by night. The fixture builds a scene without light; a test changes the material,
 * `night` or the lamps and calls `At`, which draws anew each time.
 */
#include <gtest/gtest.h>

#include "engine/render/frame.h"
#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "engine/render/renderer.h"
#include "engine/render/texture.h"
#include "engine/render/window.h"
#include "support/test_app.h"

using namespace Engine;

namespace {

// A dark wall in front of a camera that sees 10 units in height.
struct NightTest : testing::Test {
  NightTest() {
    CameraView camera;
    camera.view = Matrix4::View({0, 0, -10}, {});
    camera.projection = Matrix4::Orthographic(5, 1, 0.1f, 100);
    frame.cameras = {camera};
    frame.ambient = frame.sun.color = Color::Black();
    frame.meshes = {{wall.get(), &material, Matrix4::At({})}};
  }
  Color At(int x, int y) {
    renderer.Draw(frame, 100, 100);
    return renderer.ReadBack()->GetPixel(x, y);
  }

  // The order matters: the renderer needs the window, and `frame` points to the wall and the
  // material.
  TestApp app;
  Window window{{.width = 100, .height = 100, .offscreen = true}};
  Renderer renderer{window};
  std::shared_ptr<const Mesh> wall = Mesh::Box({8, 8, 1});
  Material material{Color::White()};
  Frame frame;
};

}  // namespace

TEST_F(NightTest, WindowsAreLitInTheDark) {
  material.SetNightGlow({1, 0.5f, 0});
  float day = At(50, 50).r;
  frame.night = 1;
  EXPECT_GT(At(50, 50).r, day + 0.9f);
  EXPECT_LT(At(50, 50).b, 0.1f);
}

TEST_F(NightTest, LampsLightWhatIsNear) {
  // 100 pixels show 10 units, so pixel 20 is x = -3, right behind the lamp, and pixel 85 is x =
  // 3.5, 6.5 units away.
  frame.lamps = {{{-3, 0, -1.5f}, {1, 1, 1}, 4}};
  EXPECT_LT(At(20, 50).r, 0.1f) << "off by day";
  frame.night = 1;
  EXPECT_GT(At(20, 50).r, 0.4f);
  EXPECT_LT(At(85, 50).r, 0.1f);
}

TEST_F(NightTest, OnlyTheNearestOfManyLampsShine) {
  frame.night = 1;
  frame.lamps = {{{0, 0, -1.5f}, {0, 1, 0}, 4}};
  for (int i = 0; i < 100; ++i) frame.lamps.push_back({{100 + float(i), 0, 0}, {1, 0, 0}, 4});
  EXPECT_GT(At(50, 50).g, 0.4f);
  EXPECT_LT(At(50, 50).r, 0.1f);
}
