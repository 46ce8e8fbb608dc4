#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/maths.h"

namespace Engine {

struct GpuMesh;

struct Vertex {
  Vector3 position, normal;
  Vector2 uv;
  Color color = Color::White();
};

// Triangles run clockwise when seen from their front.
class Mesh {
 public:
  Mesh() = default;
  Mesh(std::vector<Vertex> vertices, std::vector<std::uint32_t> indices);
  Mesh(const Mesh&) = delete;

  const std::vector<Vertex>& Vertices() const { return vertices; }
  const std::vector<std::uint32_t>& Indices() const { return indices; }
  void Set(std::vector<Vertex> newVertices, std::vector<std::uint32_t> newIndices);
  const Bounds& GetBounds() const { return bounds; }
  // The same shape with fewer corners, good enough from afar and for shadows; itself when there is none.
  const Mesh& Coarse() const { return coarse ? *coarse : *this; }
  // The size of what only the fine shape shows, as a share of the whole: the smaller, the nearer may the coarse one be.
  float DetailSize() const { return detailSize; }
  void SetCoarse(std::shared_ptr<const Mesh> value, float newDetailSize = 1);

  // All are centred at the origin; sizes are whole sizes. Those that are asked for again are shared.
  static std::shared_ptr<const Mesh> Box(const Vector3& size = {1, 1, 1});
  static std::shared_ptr<const Mesh> RoundedBox(const Vector3& size, float radius);
  static std::shared_ptr<const Mesh> Sphere(float radius = 0.5f);
  // Upright; its height includes the round ends.
  static std::shared_ptr<const Mesh> Capsule(float radius = 0.5f, float height = 2);
  static std::shared_ptr<const Mesh> Cylinder(float radius = 0.5f, float height = 1, float topRadius = -1);
  // Lies flat; the radius is the outer one.
  static std::shared_ptr<const Mesh> Ring(float radius = 0.5f, float thickness = 0.1f);
  // A roof: its ridge runs along z.
  static std::shared_ptr<const Mesh> Gable(const Vector3& size = {1, 1, 1});
  // Level, facing up. With a bulge, the middles of its edges hang so much lower than its own middle.
  static std::shared_ptr<const Mesh> Plane(Vector2 size = {1, 1}, float bulge = 0);

 private:
  friend class GpuStore;

  std::vector<Vertex> vertices;
  std::vector<std::uint32_t> indices;
  Bounds bounds;
  std::shared_ptr<const Mesh> coarse;
  float detailSize = 1;
  unsigned version = 1;
  mutable std::shared_ptr<GpuMesh> gpu;
};

}  // namespace Engine
