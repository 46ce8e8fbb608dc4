#pragma once

namespace Engine {

struct Frame;

// What the present cameras see of the loaded scenes, and the canvases in front.
void FillFrame(Frame& frame);

}  // namespace Engine
