#pragma once
#include <array>
#include <vector>

#include "engine/physics/placement.h"

namespace Engine {

// The triangles of a mesh collider, in a tree of bounding boxes. Seen from the front, their corners run clockwise.
class TriangleMesh {
 public:
  struct Triangle {
    std::array<Vector3, 3> corners;
    int number;  // its position in the index list, counted in triangles
  };

  // Takes three indices per triangle, and one texture coordinate per vertex or none at all. Throws if an index is
  // wrong.
  TriangleMesh(const std::vector<Vector3>& vertices, std::vector<int> indices,
               std::vector<Vector2> textureCoordinates = {});

  const Bounds& GetBounds() const { return nodes[0].bounds; }
  // Interpolates between the triangle's corners by the weights of the second and third one. Returns (0, 0) if the mesh
  // has no texture coordinates.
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
    int first = 0;  // a leaf's first triangle, otherwise the first of the two child nodes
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
