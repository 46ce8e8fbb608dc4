#pragma once
#include <array>
#include <vector>

#include "engine/physics/placement.h"

namespace Engine {

// Triangles for collisions, sorted into a tree of bounds. They run clockwise when seen from their front.
class TriangleMesh {
 public:
  struct Triangle {
    std::array<Vector3, 3> corners;
    int number;  // its place in the index list
  };

  // Three indices a triangle; a wrong index throws. Texture coordinates: one a vertex, or none at all.
  TriangleMesh(const std::vector<Vector3>& vertices, std::vector<int> indices,
               std::vector<Vector2> textureCoordinates = {});

  const Bounds& GetBounds() const { return nodes[0].bounds; }
  // Weights of the triangle's second and third corner; (0, 0) for a mesh without texture coordinates.
  Vector2 TextureCoordinate(int triangle, float weight1, float weight2) const;

  // Calls `visit(triangle)` for the triangles of all leaves whose bounds pass `enters(bounds)`.
  template <class Enters, class Visit>
  void Walk(Enters enters, Visit visit) const {
    int waiting[64] = {0}, count = 1;
    while (count) {
      const Node& node = nodes[waiting[--count]];
      if (!enters(node.bounds)) continue;
      if (node.isLeaf) {
        for (int i = node.first; i < node.first + node.count; ++i) visit(triangles[i]);
      } else {
        waiting[count++] = node.first + 1;
        waiting[count++] = node.first;
      }
    }
  }

 private:
  struct Node {
    Bounds bounds;
    int first = 0;  // triangle of a leaf, else the first of two neighbouring nodes
    int count = 0;
    bool isLeaf = true;
  };

  void Build(int node, int from, int to);

  std::vector<Triangle> triangles;
  std::vector<Node> nodes;
  std::vector<int> indices;
  std::vector<Vector2> textureCoordinates;
};

}  // namespace Engine
