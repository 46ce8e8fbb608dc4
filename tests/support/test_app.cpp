/*
 * Drives an engine by a clock that stands still between frames: Frame moves `now` on before the
 * engine runs, so the frame already sees its new time.
 */
#include "support/test_app.h"

#include <chrono>
#include <thread>

#include "engine/clock.h"
#include "engine/http.h"

void WaitForDownloads() {
  constexpr int patience = 1000;
  // 1000 sleeps of 100 microseconds give up after about a tenth of a second.
  for (int i = 0; i < patience && Engine::Http::IsBusy(); ++i)
    std::this_thread::sleep_for(std::chrono::microseconds(100));
}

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
