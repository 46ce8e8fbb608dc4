#pragma once
#include <memory>

namespace Engine {

class Mesh;

// The same shape with far fewer triangles: divides space into cells, `cells` of them along the mesh's longest side, and
// merges the vertices in each.
std::shared_ptr<Mesh> Simplify(const Mesh& mesh, int cells);

}  // namespace Engine
