#pragma once
#include <vector>

#include "engine/render/window.h"

namespace Engine {

// What the devices have reported since the last frame, on its way to canvases and controls. Tests post the same.
class InputEvents {
 public:
  static InputEvents& Current();

  void Post(WindowEvent event) { waiting.push_back(std::move(event)); }
  // The frame's stage of devices and pointers.
  void Dispatch();

 private:
  void Send(const WindowEvent& event);
  void SendKey(const WindowEvent& event);

  std::vector<WindowEvent> waiting;
};

}  // namespace Engine
