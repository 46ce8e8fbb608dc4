#include "showcase/showcase.h"

#include <gtest/gtest.h>

#include <chrono>
#include <cstdio>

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
  for (int i = 0; i < 5; ++i) {
    auto a = std::chrono::steady_clock::now();
    Frame frame = showcase.Draw(1280, 720);
    auto b = std::chrono::steady_clock::now();
    renderer.Draw(frame, 1280, 720);
    renderer.ReadBack();
    auto c = std::chrono::steady_clock::now();
    std::printf("record %.2f ms, draw %.2f ms\n", std::chrono::duration<double, std::milli>(b - a).count(),
                std::chrono::duration<double, std::milli>(c - b).count());
  }
  ASSERT_TRUE(renderer.SavePicture("build/showcase.png"));
  Texture read(1, 1);
  ASSERT_TRUE(read.Load("build/showcase.png"));
  EXPECT_EQ(read.Size(), Vector2(1280, 720));
}
