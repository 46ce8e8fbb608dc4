/*
 * Sorts the triangles of a mesh into a tree of boxes, once, in the constructor. `Build` reorders
 * them in place, so that each node covers an unbroken range and a leaf needs just its start and
 * count. A triangle therefore carries its number in the index list, by which `TextureCoordinate`
 * finds its vertices.
 */
#include "engine/physics/triangle_mesh.h"

#include <stdexcept>

namespace Engine {

static constexpr int TrianglesInLeaf = 4;

TriangleMesh::TriangleMesh(const std::vector<Vector3>& vertices, std::vector<int> indexList,
                           std::vector<Vector2> coordinates)
    : indices(std::move(indexList)), textureCoordinates(std::move(coordinates)) {
  if (indices.size() % 3) throw std::invalid_argument("A mesh needs three indices for each triangle");
  if (!textureCoordinates.empty() && textureCoordinates.size() != vertices.size())
    throw std::invalid_argument("A mesh needs one texture coordinate for each vertex");
  for (size_t i = 0; i < indices.size(); i += 3) {
    // `at` throws for an index past the end, and also for a negative one, which turns into a huge
    // unsigned number.
    Triangle triangle{{vertices.at(indices[i]), vertices.at(indices[i + 1]), vertices.at(indices[i + 2])}, int(i / 3)};
    auto& [a, b, c] = triangle.corners;
    // Triangles without an area are left out, since they have no normal.
    if (Cross(b - a, c - a).SquaredLength() > 0) triangles.push_back(triangle);
  }
  // An empty mesh also gets a root, a leaf without triangles, since `GetBounds` and `Walk` read it
  // unconditionally.
  nodes.resize(1);
  if (!triangles.empty()) Build(0, 0, int(triangles.size()));
}

static int LongestAxis(const Vector3& size) {
  if (size.x >= size.y && size.x >= size.z) return 0;
  return size.y >= size.z ? 1 : 2;
}

void TriangleMesh::Build(int node, int from, int to) {
  Bounds bounds{triangles[from].corners[0], triangles[from].corners[0]};
  for (int i = from; i < to; ++i)
    for (const Vector3& corner : triangles[i].corners) bounds = Around(bounds, Bounds{corner, corner});
  if (to - from <= TrianglesInLeaf) {
    nodes[node] = {bounds, from, to - from, true};
    return;
  }
  // 10 triangles become 5 and 5, then leaves of 2, 3, 2 and 3. Halving keeps the tree shallow
  // enough for the fixed array in `Walk`.
  int axis = LongestAxis(bounds.Size()), middle = (from + to) / 2;
  auto key = [axis](const Triangle& t) { return t.corners[0][axis] + t.corners[1][axis] + t.corners[2][axis]; };
  std::nth_element(
      triangles.begin() + from, triangles.begin() + middle, triangles.begin() + to,
      [&](const Triangle& a, const Triangle& b) { return key(a) != key(b) ? key(a) < key(b) : a.number < b.number; });
  int children = int(nodes.size());
  // This may move all nodes in memory, so they are passed on by index, not by reference.
  nodes.resize(nodes.size() + 2);
  nodes[node] = {bounds, children, 2, false};
  Build(children, from, middle);
  Build(children + 1, middle, to);
}

Vector2 TriangleMesh::TextureCoordinate(int triangle, float weight1, float weight2) const {
  if (textureCoordinates.empty()) return {};
  auto corner = [&](int i) { return textureCoordinates[indices[triangle * 3 + i]]; };
  return corner(0) * (1 - weight1 - weight2) + corner(1) * weight1 + corner(2) * weight2;
}

}  // namespace Engine
