/*
 * Builds boxes out of triangles and picks random shapes for the physics tests; one of its four
 * cases wraps such a box in a mesh shape.
 */
#include "physics_random.h"

using namespace Engine;

std::shared_ptr<TriangleMesh> BoxMesh(const Vector3& size) {
  std::vector<Vector3> corners;
  // Bits 0, 1 and 2 of the index pick the side on x, y and z: corner 5 is {.5, -.5, .5} * size.
  for (int i = 0; i < 8; ++i)
    corners.push_back(Vector3{i & 1 ? .5f : -.5f, i & 2 ? .5f : -.5f, i & 4 ? .5f : -.5f} * size);
  std::vector<int> indices;
  for (auto [a, b, c, d] : std::vector<std::array<int, 4>>{
           {0, 2, 3, 1}, {4, 5, 7, 6}, {0, 4, 6, 2}, {1, 3, 7, 5}, {0, 1, 5, 4}, {2, 6, 7, 3}})
    for (int i : {a, b, c, a, c, d}) indices.push_back(i);
  return std::make_shared<TriangleMesh>(corners, indices);
}

Shape RandomShapes::Shape() {
  switch (source() % 4) {
    case 0:
      return Engine::Shape::Sphere(Between(0.1f, 2));
    case 1:
      return Engine::Shape::Capsule(Between(0.1f, 1), Between(0.5f, 4));
    case 2:
      return Engine::Shape::Mesh(BoxMesh(Size()));
    default:
      return Engine::Shape::Box(Size());
  }
}
