#include "engine/world/screen_loop.h"

#include <algorithm>
#include <chrono>
#include <optional>
#include <thread>

#include "engine/app.h"
#include "engine/application.h"
#include "engine/audio/audio_output.h"
#include "engine/canvas/event_system.h"
#include "engine/clock.h"
#include "engine/device.h"
#include "engine/input_events.h"
#include "engine/log.h"
#include "engine/render/frame.h"
#include "engine/render/renderer.h"
#include "engine/render/window.h"
#include "engine/screen.h"
#include "engine/world/scene_view.h"

namespace Engine {

namespace {

void Draw(Renderer& renderer, Frame& frame) {
  FillFrame(frame);
  renderer.Draw(frame, Screen::Current().Width(), Screen::Current().Height());
}

int SavePicture(App& app, Renderer& renderer, const ScreenOptions& options) {
  constexpr double step = 1.0 / 30, patience = 600;  // in seconds of the game's time; long enough for a whole match
  double now = 0;
  Clock::Current().SetSource([&] { return now; });
  while (options.isReady && !options.isReady() && now < patience) {
    now += step;
    app.Frame();
    // Leaves some time to the threads that load assets, since these don't follow the game's clock.
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  if (now >= patience) Log::Error("the picture was taken before all was ready");
  Frame frame;
  Draw(renderer, frame);
  if (renderer.SavePicture(options.picture)) return now >= patience;
  Log::Error("can't write " + options.picture);
  return 1;
}

// Counts from the time at which the last frame was due, since the system always wakes a thread a little late.
void WaitForNextFrame(std::chrono::steady_clock::time_point& due) {
  int rate = Screen::Current().TargetFrameRate();
  if (rate > 0) due += std::chrono::microseconds(1'000'000 / rate);
  due = std::max(due, std::chrono::steady_clock::now());
  std::this_thread::sleep_until(due);
}

}  // namespace

int RunOnScreen(App& app, const ScreenOptions& options) {
  Window window({options.title, options.width, options.height, !options.picture.empty()});
  std::optional<Renderer> renderer(window);
  Screen::Current().SetDisplaySize(int(window.Size().x), int(window.Size().y));
  if (!options.picture.empty()) return SavePicture(app, *renderer, options);

  AudioOutput::Current().Open();
  ConnectDevice();
  if (float dpi = window.Dpi()) Screen::Current().SetDpi(dpi);
  Frame frame;
  auto due = std::chrono::steady_clock::now();
  while (!Application::Current().IsQuitting()) {
    for (auto& event : window.TakeEvents()) InputEvents::Current().Post(std::move(event));
    Screen::Current().SetOrientation(window.Orientation());
    Screen::Current().SetSafeArea(window.SafeArea());
    if (options.beforeFrame) options.beforeFrame();
    app.Frame();
    auto& events = EventSystem::Current();
    window.SetTypist(events.IsTyping() ? events.Selected() : nullptr);
    if (window.TakeContextLoss()) renderer.emplace(window);
    // Phones kill apps that draw in the background.
    if (!Application::Current().IsPaused()) {
      Draw(*renderer, frame);
      renderer->Present();
    }
    WaitForNextFrame(due);
  }
  return 0;
}

}  // namespace Engine
