#pragma once
#include <functional>
#include <string>

namespace Engine {

class App;

struct ScreenOptions {
  std::string title;  // of the window
  int width = 1280, height = 720;
  // If set, a picture of the screen is saved in this file as soon as `isReady` returns true, and the app ends. Until
  // then, the clock runs in even steps.
  std::string picture;
  std::function<bool()> isReady;
  std::function<void()> beforeFrame = nullptr;  // not called when a picture is saved
};

// Shows an app on the display until it quits. Returns the process's exit code.
int RunOnScreen(App& app, const ScreenOptions& options);

}  // namespace Engine
