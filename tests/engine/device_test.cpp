/*
 * Changes environment variables and feeds events to SDL and to the syllable sorter, then compares
 * what the engine reports. The window tests run offscreen and read events through Take, which
 * empties the queue, so each call shows just what came since the last one.
 */
#include "engine/device.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/local_time.h"
#include "engine/render/window.h"
#include "support/test_app.h"

TEST(Device, SpeaksThePlayersLanguage) {
  // Emptied so that LANG alone decides.
  SDL_setenv("LANGUAGE", "", 1);
  for (auto [set, language] : {std::pair("ko_KR.UTF-8", "ko"), {"en_GB", "en"}, {"C.UTF-8", "en"}, {"", "en"}}) {
    SDL_setenv("LANG", set, 1);
    EXPECT_EQ(Engine::SystemLanguage(), language) << set;
  }
}

TEST(Device, ATravellersClockFollowsTheTimeZone) {
  TestApp app;
  std::string before = SDL_getenv("TZ") ? SDL_getenv("TZ") : "";
  constexpr int hour = 3'600'000, day = 24 * hour;
  auto timeIn = [](const char* zone) {
    SDL_setenv("TZ", zone, 1);
    return Engine::LocalTime::Now().MillisecondsSinceMidnight();
  };
  // POSIX zones count westwards, so KST-9 is nine hours ahead of Greenwich.
  int london = timeIn("GMT0"), seoul = timeIn("KST-9");
  // Seoul may already be in the next day: at 20:00 in London it is 5:00 there, and 5 - 20 + 24 is
  // 9. The ten seconds allow for the time between both readings.
  EXPECT_NEAR((seoul - london + day) % day, 9 * hour, 10'000);
  before.empty() ? ::unsetenv("TZ") : SDL_setenv("TZ", before.c_str(), 1);
}

static std::string Take(Engine::Window& window) {
  std::string kinds;
  for (auto& event : window.TakeEvents()) kinds += std::to_string(int(event.kind)) + " ";
  return kinds;
}

// SDL reports a click of the mouse as a touch, too.
TEST(Device, AMouseOnAPhoneClicksOnce) {
  Engine::Window window({.offscreen = true});
  // Drops whatever the creation of the window has queued.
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
  // Without a typist, the closed keyboard must not be reported as Escape.
  window.SetTypist(nullptr);
  EXPECT_EQ(Take(window), "");
}

TEST(Device, ASyllableComesBeforeTheKeyThatEndedIt) {
  using enum Engine::WindowEventKind;
  Engine::LateSyllables syllables;
  auto read = [&](const std::vector<Engine::WindowEvent>& events) {
    std::string typed;
    // Writes a key as a slash and a composition as nothing, so the string shows the order of keys
    // and text.
    for (auto& event : syllables.Sort(events))
      typed += event.kind == KeyDown ? "/" : event.kind == Text ? event.text : "";
    return typed;
  };
  Engine::WindowEvent space{.kind = KeyDown, .key = Engine::Key::Space}, nothing{.kind = Composition};
  EXPECT_EQ(read({{.kind = Composition, .text = "안"}}), "");
  EXPECT_EQ(read({space, {.kind = Text, .text = " "}}), "") << "it waits";
  // The space was held back while 안 was being composed. Its final text arrives one batch later and
  // goes first, then the key and its blank. Now 녕 is being composed.
  EXPECT_EQ(read({nothing, {.kind = Text, .text = "안"}, {.kind = Composition, .text = "녕"}}), "안/ ");
  syllables.LeaveField();
  EXPECT_EQ(read({nothing, {.kind = Text, .text = "녕"}, {.kind = Text, .text = "a"}}), "a")
      << "the rest was the other field's";
}
