#pragma once
#include <vector>

namespace Engine {

struct Frame;
struct MeshInstance;

// Fills a frame with all that is to be drawn: the cameras, the light, the loaded scenes and the canvases. Reusing the
// same frame saves allocations.
void FillFrame(Frame& frame);
// Adds all active meshes of the scenes, whether a camera sees them or not.
void AddMeshes(std::vector<MeshInstance>& meshes);

}  // namespace Engine
