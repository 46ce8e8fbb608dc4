/*
 * Turns the command line into an Options object by way of a table, in which each option has its
 * name, help texts and a function that stores its value. ReadOptions looks up each name and calls
 * that function with the argument after it. The functions signal a bad value by throwing, and
 * ReadOptions turns this into a message with the table's example.
 */
#include "options.h"

#include <algorithm>
#include <cstdio>
#include <stdexcept>

namespace {

// Empty parts are dropped: "A,,B" gives A and B, and an empty text gives nothing. The last part
// ends at the end of the text, which moves `start` past it and stops the loop.
std::vector<std::string> Split(const std::string& text) {
  std::vector<std::string> parts;
  for (std::size_t start = 0, end; start <= text.size(); start = end + 1) {
    end = std::min(text.find(',', start), text.size());
    if (end > start) parts.push_back(text.substr(start, end - start));
  }
  return parts;
}

// The message is empty because ReadOptions replaces it with its own.
void Expect(bool isRight) {
  if (!isRight) throw std::invalid_argument("");
}

void ReadSize(Options& options, const std::string& text) {
  auto& screen = options.screen;
  Expect(std::sscanf(text.c_str(), "%dx%d", &screen.width, &screen.height) == 2);
  Expect(screen.width > 0 && screen.height > 0);
}

void ReadView(Options& options, const std::string& text) {
  Engine::Vector3 position, euler;
  int found = std::sscanf(text.c_str(), "%f,%f,%f,%f,%f", &position.x, &position.y, &position.z, &euler.x, &euler.y);
  // The position is required, while pitch and yaw may be left out.
  Expect(found >= 3);
  options.view = {position, Engine::Quaternion::FromEuler(euler)};
}

struct Option {
  const char *name, *example, *help;
  void (*take)(Options&, const std::string& value);
};

// Giving an option again replaces its earlier value, except for --scene, which adds to a list.
constexpr Option known[] = {
    {"--language", "ko", "en or ko; otherwise as the system has it",
     [](auto& options, auto& value) { options.language = value; }},
    {"--size", "1280x720", "of the window or picture", ReadSize},
    {"--picture", "FILE.png", "saves a picture instead of opening a window",
     [](auto& options, auto& value) { options.screen.picture = value; }},
    {"--tap", "NAME,NAME", "what is tapped first (src/demonstration.h)",
     [](auto& options, auto& value) { options.taps = Split(value); }},
    {"--newcomer", "yes", "for a picture: the player makes a character first",
     [](auto& options, auto& value) { options.isNewcomer = value == "yes"; }},
    {"--screen", "CLASS", "lays a screen over the game", [](auto& options, auto& value) { options.layout = value; }},
    {"--scene", "FILE", "shows a scene file instead of the game; may be given more than once",
     [](auto& options, auto& value) { options.scenes.push_back(value); }},
    {"--day", "0.5", "for a scene file: 0 is noon, 0.5 midnight",
     [](auto& options, auto& value) { options.day = std::stof(value); }},
    {"--view", "x,y,z,pitch,yaw", "for a scene file: where the camera is", ReadView},
    {"--checkout", "FOLDER", "where the game's files are",
     [](auto& options, auto& value) { options.checkout = value; }},
};

void ShowHelp() {
  std::puts("Plays the game, with a city of its own on this machine. A second window joins the first.\n");
  for (auto& option : known) std::printf("  %-10s %-16s %s\n", option.name, option.example, option.help);
}

}  // namespace

std::optional<Options> ReadOptions(int count, char** arguments) {
  Options options;
  // Arguments come in pairs of name and value, hence the step of two. Help is the exception, and
  // is checked before a value is demanded.
  for (int i = 1; i < count; i += 2) {
    std::string name = arguments[i];
    if (name == "--help" || name == "-h") return ShowHelp(), std::nullopt;
    auto option = std::ranges::find(known, name, &Option::name);
    if (option == std::end(known)) throw std::invalid_argument("There is no option " + name + "; --help lists them.");
    auto wanted = name + " is followed by something like " + option->example;
    if (i + 1 == count) throw std::invalid_argument(wanted);
    try {
      option->take(options, arguments[i + 1]);
    } catch (const std::logic_error&) {
      throw std::invalid_argument(wanted);
    }
  }
  return options;
}
