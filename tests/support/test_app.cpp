#include "support/test_app.h"

#include "engine/clock.h"

TestApp::TestApp() {
  Engine::Clock::Current().SetSource([this] { return now; });
}

void TestApp::Frame(double seconds) {
  app.MakeCurrent();
  WaitForOthers(seconds);
  now += seconds;
  app.Frame();
}

void TestApp::Frames(int count, double seconds) {
  for (int i = 0; i < count; ++i) Frame(seconds);
}

void TestApp::Pass(double seconds) {
  for (double end = now + seconds; now < end;) Frame();
}
