#pragma once
#include <vector>

namespace Engine {

struct Frame;
struct MeshInstance;

// What the present cameras see of the loaded scenes, and the canvases in front. A frame that is filled again and again
// needs no new memory.
void FillFrame(Frame& frame);
// All that is present, seen or not.
void AddMeshes(std::vector<MeshInstance>& meshes);

}  // namespace Engine
