/*
 * Replaces a mesh's shape together with its bounds and version, and attaches its coarser form.
 */
#include "engine/render/mesh.h"

#include <stdexcept>

namespace Engine {

Mesh::Mesh(std::vector<Vertex> vertices, std::vector<std::uint32_t> indices) {
  Set(std::move(vertices), std::move(indices));
}

void Mesh::Set(std::vector<Vertex> newVertices, std::vector<std::uint32_t> newIndices) {
  // Both checks come before the first change, so a call that throws leaves the mesh as it was.
  if (newIndices.size() % 3) throw std::invalid_argument("a triangle needs three corners");
  for (std::uint32_t index : newIndices)
    if (index >= newVertices.size()) throw std::invalid_argument("a triangle's corner is missing");
  vertices = std::move(newVertices);
  indices = std::move(newIndices);
  bounds = {};
  // Starting at the first vertex keeps other points from widening the bounds.
  if (!vertices.empty()) bounds = {vertices[0].position, vertices[0].position};
  for (const Vertex& vertex : vertices)
    for (int axis = 0; axis < 3; ++axis) {
      bounds.min[axis] = std::min(bounds.min[axis], vertex.position[axis]);
      bounds.max[axis] = std::max(bounds.max[axis], vertex.position[axis]);
    }
  ++version;
}

// With null, Coarse() returns this mesh itself.
void Mesh::SetCoarse(std::shared_ptr<const Mesh> value, float newDetailSize) {
  coarse = std::move(value);
  detailSize = newDetailSize;
}

}  // namespace Engine
