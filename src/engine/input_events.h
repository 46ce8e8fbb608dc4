#pragma once
#include <vector>

#include "engine/render/window.h"

namespace Engine {

// Collects what the devices report, and passes it on to canvases and controls in each frame. Tests post the same
// events.
class InputEvents {
 public:
  static InputEvents& Current();

  void Post(WindowEvent event) { waiting.push_back(std::move(event)); }
  // Passes on all events that are waiting. For the frame loop.
  void Dispatch();

 private:
  void Send(const WindowEvent& event);
  void SendKey(const WindowEvent& event);

  std::vector<WindowEvent> waiting;
};

}  // namespace Engine
