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

// SDL reports a click of the mouse as a touch, too.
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

TEST(Device, AClosedKeyboardStaysClosed) {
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

// Input methods report a syllable late, even after the key that ended it.
TEST(Device, ASyllableComesBeforeTheKeyThatEndedIt) {
  Engine::Window window({.offscreen = true});
  auto push = [](SDL_EventType type, const char* text = "") {
    SDL_Event event{};
    event.type = type;
    if (type == SDL_KEYDOWN)
      event.key.keysym.sym = SDLK_SPACE;
    else
      SDL_strlcpy(type == SDL_TEXTEDITING ? event.edit.text : event.text.text, text, sizeof event.text.text);
    SDL_PushEvent(&event);
  };
  auto read = [&] {
    std::string typed;
    for (auto& event : window.TakeEvents())
      if (event.kind == Engine::WindowEventKind::Text) typed += event.text;
    return typed;
  };
  int name = 0, chat = 0;
  window.SetTypist(&name);
  push(SDL_TEXTEDITING, "안");
  EXPECT_EQ(read(), "");
  push(SDL_KEYDOWN);
  push(SDL_TEXTINPUT, " ");
  EXPECT_EQ(read(), "") << "it waits";
  push(SDL_TEXTEDITING);
  push(SDL_TEXTINPUT, "안");
  push(SDL_TEXTEDITING, "녕");
  EXPECT_EQ(read(), "안 ");
  window.SetTypist(&chat);
  push(SDL_TEXTEDITING);
  push(SDL_TEXTINPUT, "녕");
  push(SDL_TEXTINPUT, "a");
  EXPECT_EQ(read(), "a") << "the rest was the name's";
  window.SetTypist(nullptr);
}
