#include "showcase/showcase.h"

#include <gtest/gtest.h>

#include "engine/render/renderer.h"
#include "engine/render/texture.h"
#include "engine/render/window.h"
#include "support/test_app.h"

using namespace Engine;

TEST(Showcase, IsSavedAsSeen) {
  TestApp app;
  Window window({.width = 1280, .height = 720, .offscreen = true});
  Renderer renderer(window);
  Showcase showcase;
  renderer.Draw(showcase.Draw(1280, 720), 1280, 720);
  ASSERT_TRUE(renderer.SavePicture("build/showcase.png"));
  Texture read(1, 1);
  ASSERT_TRUE(read.Load("build/showcase.png"));
  EXPECT_EQ(read.Size(), Vector2(1280, 720));
}
