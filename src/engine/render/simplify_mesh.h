#pragma once
#include <memory>

namespace Engine {

class Mesh;

// The same shape with far fewer triangles: corners that lie in the same cell become one. So many cells span its longest
// side.
std::shared_ptr<Mesh> Simplify(const Mesh& mesh, int cells);

}  // namespace Engine
