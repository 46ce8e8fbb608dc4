#pragma once

namespace Engine {

struct Frame;

// What the present cameras see of the loaded scenes, and the canvases in front. A frame that is filled again and again
// needs no new memory.
void FillFrame(Frame& frame);

}  // namespace Engine
