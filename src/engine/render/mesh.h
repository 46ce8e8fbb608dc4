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

// The vertices of a triangle run clockwise when seen from its front.
class Mesh {
 public:
  Mesh() = default;
  Mesh(std::vector<Vertex> vertices, std::vector<std::uint32_t> indices);
  Mesh(const Mesh&) = delete;

  const std::vector<Vertex>& Vertices() const { return vertices; }
  const std::vector<std::uint32_t>& Indices() const { return indices; }
  void Set(std::vector<Vertex> newVertices, std::vector<std::uint32_t> newIndices);
  const Bounds& GetBounds() const { return bounds; }
  // The same shape with fewer vertices, for use from afar and in shadows. If there is none, this mesh itself.
  const Mesh& Coarse() const { return coarse ? *coarse : *this; }
  // How large the details are that the coarse mesh lacks, as a share of the whole. The smaller they are, the nearer the
  // coarse mesh can be used.
  float DetailSize() const { return detailSize; }
  void SetCoarse(std::shared_ptr<const Mesh> value, float newDetailSize = 1);

  // All shapes are centred at the origin. Sizes are measured from side to side. Equal shapes share one mesh.
  static std::shared_ptr<const Mesh> Box(const Vector3& size = {1, 1, 1});
  static std::shared_ptr<const Mesh> RoundedBox(const Vector3& size, float radius);
  static std::shared_ptr<const Mesh> Sphere(float radius = 0.5f);
  // Stands upright. Its height includes the round ends.
  static std::shared_ptr<const Mesh> Capsule(float radius = 0.5f, float height = 2);
  static std::shared_ptr<const Mesh> Cylinder(float radius = 0.5f, float height = 1, float topRadius = -1);
  // Lies flat. The radius is the outer one.
  static std::shared_ptr<const Mesh> Ring(float radius = 0.5f, float thickness = 0.1f);
  // A roof whose ridge runs along z.
  static std::shared_ptr<const Mesh> Gable(const Vector3& size = {1, 1, 1});
  // Level, facing up. `bulge` is how much lower the middles of its edges are than its own middle.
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
