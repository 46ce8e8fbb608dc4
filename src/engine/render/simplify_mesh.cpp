#include "engine/render/simplify_mesh.h"

#include <algorithm>
#include <array>
#include <map>
#include <set>
#include <tuple>

#include "engine/render/mesh.h"

namespace Engine {

namespace {

using Cell = std::tuple<int, int, int, float, float, float>;  // place and colour: vertices are merged if both match

struct Corners {
  Vertex sum;
  float count = 0;

  void Add(const Vertex& vertex) {
    if (!count++) return void(sum = vertex);
    sum.position += vertex.position;
    sum.normal += vertex.normal;
  }
  // Where the normals of two sides cancel each other out, the new one points away from the mesh's middle.
  Vertex Mean(const Vector3& middle) const {
    Vertex mean = sum;
    mean.position = sum.position / count;
    mean.normal = (sum.normal.Length() > 0.3f * count ? sum.normal : mean.position - middle).Normalized();
    return mean;
  }
};

// Leaves out triangles that have shrunk to a line, and all but one of those that have become equal.
std::vector<std::uint32_t> Remaining(const std::vector<std::uint32_t>& indices,
                                     const std::vector<std::uint32_t>& placeOf) {
  std::set<std::array<std::uint32_t, 3>> triangles;
  for (std::size_t i = 0; i < indices.size(); i += 3) {
    std::array triangle{placeOf[indices[i]], placeOf[indices[i + 1]], placeOf[indices[i + 2]]};
    std::rotate(triangle.begin(), std::ranges::min_element(triangle), triangle.end());
    if (triangle[0] != triangle[1] && triangle[1] != triangle[2] && triangle[2] != triangle[0])
      triangles.insert(triangle);
  }
  std::vector<std::uint32_t> remaining;
  for (auto& triangle : triangles) remaining.insert(remaining.end(), triangle.begin(), triangle.end());
  return remaining;
}

// Stretches the vertices to the bounds of the original mesh, since merging has moved them inwards.
void Stretch(std::vector<Vertex>& vertices, const Bounds& to) {
  Bounds from{vertices[0].position, vertices[0].position};
  for (auto& vertex : vertices)
    for (int axis = 0; axis < 3; ++axis) {
      from.min[axis] = std::min(from.min[axis], vertex.position[axis]);
      from.max[axis] = std::max(from.max[axis], vertex.position[axis]);
    }
  for (auto& vertex : vertices)
    for (int axis = 0; axis < 3; ++axis) {
      float share = InverseLerp(from.min[axis], from.max[axis], vertex.position[axis]);
      vertex.position[axis] = Lerp(to.min[axis], to.max[axis], share);
    }
}

}  // namespace

std::shared_ptr<Mesh> Simplify(const Mesh& mesh, int cells) {
  if (mesh.Vertices().empty()) return std::make_shared<Mesh>();
  const Bounds& bounds = mesh.GetBounds();
  Vector3 size = bounds.Size();
  float side = std::max({size.x, size.y, size.z, 1e-6f}) / float(cells);
  std::map<Cell, std::uint32_t> places;
  std::vector<Corners> corners;
  std::vector<std::uint32_t> placeOf;
  // In meshes from damaged files, places may be infinite, or no numbers at all.
  auto index = [&](float place) { return place > 0 ? int(std::min(place, float(cells))) : 0; };
  for (auto& vertex : mesh.Vertices()) {
    Vector3 at = (vertex.position - bounds.min) / side;
    Cell cell{index(at.x), index(at.y), index(at.z), vertex.color.r, vertex.color.g, vertex.color.b};
    auto place = places.try_emplace(cell, std::uint32_t(corners.size())).first->second;
    if (place == corners.size()) corners.emplace_back();
    corners[place].Add(vertex);
    placeOf.push_back(place);
  }
  std::vector<Vertex> vertices;
  for (auto& corner : corners) vertices.push_back(corner.Mean(bounds.Center()));
  Stretch(vertices, bounds);
  return std::make_shared<Mesh>(std::move(vertices), Remaining(mesh.Indices(), placeOf));
}

}  // namespace Engine
