#pragma once
#include "engine/app.h"

// Gives web requests real time to be answered. Otherwise, test time would run ahead of them: they would time out within
// milliseconds, and each run would get its answers in other frames.
void WaitForDownloads();

// An engine without a game. Its clock only advances with the test's frames.
class TestApp {
 public:
  TestApp();
  virtual ~TestApp() = default;

  void Frame(double seconds = 1.0 / 60);
  void Frames(int count, double seconds = 1.0 / 60);
  // Runs frames until `seconds` of the test's time have passed.
  void Pass(double seconds);

  Engine::App app;

 protected:
  // Called before each frame, with its length in seconds, to wait for servers. They work in real time.
  virtual void WaitForOthers(double) {}

 private:
  double now = 0;
};
