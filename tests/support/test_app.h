#pragma once
#include "engine/app.h"

// Limits of seconds would pass in milliseconds, and answers come at another moment in each run.
void WaitForDownloads();

// An engine without a game, on a clock that moves only by frames of the test.
class TestApp {
 public:
  TestApp();
  virtual ~TestApp() = default;

  void Frame(double seconds = 1.0 / 60);
  void Frames(int count, double seconds = 1.0 / 60);
  // As many frames as it takes.
  void Pass(double seconds);

  Engine::App app;

 protected:
  // Before a frame of so many seconds: the network's other end lives in real time.
  virtual void WaitForOthers(double) {}

 private:
  double now = 0;
};
