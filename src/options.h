#pragma once
#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "engine/maths.h"
#include "engine/world/screen_loop.h"

// What the desktop program was asked for.
struct Options {
  std::filesystem::path checkout = ".";
  Engine::ScreenOptions screen;
  std::string language;
  std::vector<std::string> taps;
  bool isNewcomer = false;          // on pictures, too, the player makes their character first
  std::string layout;               // a screen to look at, over whatever the taps have led to
  std::vector<std::string> scenes;  // files to look at, instead of the game
  std::optional<float> day;         // 0 is noon, 0.5 midnight
  std::optional<Engine::Pose> view;
};

// None when somebody only wanted to know what can be asked for: they have read it. Throws at what it doesn't know.
std::optional<Options> ReadOptions(int count, char** arguments);
