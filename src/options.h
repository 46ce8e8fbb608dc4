#pragma once
#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "engine/maths.h"
#include "engine/world/screen_loop.h"

// The command line options of the desktop program.
struct Options {
  std::filesystem::path checkout = ".";
  Engine::ScreenOptions screen;
  std::string language;
  std::vector<std::string> taps;
  bool isNewcomer = false;          // for pictures: the player creates a character, instead of being given one
  std::string layout;               // a screen to show on top, after the taps
  std::vector<std::string> scenes;  // scene files to show instead of the game
  std::optional<float> day;         // 0 is noon, 0.5 midnight
  std::optional<Engine::Pose> view;
};

// Returns nothing if the arguments ask for help, which is then printed. Throws if an option is unknown or has a wrong
// value.
std::optional<Options> ReadOptions(int count, char** arguments);
