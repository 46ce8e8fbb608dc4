#pragma once
#include <functional>
#include <string>

namespace Engine {

class App;

struct ScreenOptions {
  std::string title;  // of a window
  int width = 1280, height = 720;
  // Saves what is shown and ends, once `isReady` says so; the clock then runs by even steps.
  std::string picture;
  std::function<bool()> isReady;
  std::function<void()> beforeFrame = nullptr;  // in a window
};

// Shows an app on the display until it quits. Returns the process's exit code.
int RunOnScreen(App& app, const ScreenOptions& options);

}  // namespace Engine
