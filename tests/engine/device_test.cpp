#include "engine/device.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/render/window.h"

TEST(Device, SpeaksThePlayersLanguage) {
  ::unsetenv("LANGUAGE");
  for (auto [set, language] : {std::pair("ko_KR.UTF-8", "ko"), {"en_GB", "en"}, {"C.UTF-8", "en"}, {"", "en"}}) {
    ::setenv("LANG", set, 1);
    EXPECT_EQ(Engine::SystemLanguage(), language) << set;
  }
}

static std::string Take(Engine::Window& window) {
  std::string kinds;
  for (auto& event : window.TakeEvents()) kinds += std::to_string(int(event.kind)) + " ";
  return kinds;
}

// SDL sends it as a touch, too.
TEST(Device, AMouseOnAPhoneClicksOnce) {
  Engine::Window window({.offscreen = true});
  Take(window);
  for (SDL_TouchID device : {SDL_TouchID(SDL_MOUSE_TOUCHID), SDL_TouchID(1)}) {
    SDL_Event touch{};
    touch.type = SDL_FINGERDOWN;
    touch.tfinger.touchId = device;
    SDL_PushEvent(&touch);
  }
  EXPECT_EQ(Take(window), std::to_string(int(Engine::WindowEventKind::TouchDown)) + " ") << "the finger alone";
}

TEST(Device, AKeyboardThatIsPutAwayStaysAway) {
  Engine::Window window({.offscreen = true});
  window.SetTypist(&window);
  EXPECT_EQ(Take(window), "");
  SDL_StopTextInput();  // as the system does for its back key
  auto events = window.TakeEvents();
  ASSERT_EQ(events.size(), 1u);
  EXPECT_EQ(events[0].key, Engine::Key::Escape) << "which leaves the field";
  window.SetTypist(nullptr);
  EXPECT_EQ(Take(window), "");
}
