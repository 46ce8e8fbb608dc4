/*
 * Makes the meshes of basic shapes. Each public function either forwards to RoundedBox or settles
 * its sizes, packs them into a key and hands Find a function that builds the mesh. The building
 * goes through Builder, which collects vertices and turns each triangle to match its normals, so
 * the makers need not care about the order of corners. Several shapes also get a mesh with fewer
 * steps as their coarse form.
 */
#include <tuple>

#include "engine/class_wide.h"
#include "engine/render/mesh.h"
#include "engine/shared_while_used.h"

namespace Engine {

namespace {

// Part of the key because sizes alone are ambiguous: a box and a gable of size 1, 1, 1 both give
// the numbers 1, 1, 1, 0.
enum class Shape { Box, Rounded, Cylinder, Ring, Gable, Plane };
using Key = std::tuple<Shape, float, float, float, float>;

class Builder {
 public:
  std::uint32_t Add(const Vector3& position, const Vector3& normal, Vector2 uv) {
    vertices.push_back({position, normal, uv});
    return std::uint32_t(vertices.size() - 1);
  }

  // Orders the vertices so that the front is where the normals point.
  void Triangle(std::uint32_t a, std::uint32_t b, std::uint32_t c) {
    Vector3 front = Cross(At(b) - At(a), At(c) - At(a));
    // Leaves out triangles without area. The makers rely on this where vertices coincide, as at
    // the poles of a sphere or the tip of a cone.
    if (front.SquaredLength() < 1e-16f) return;
    if (Dot(front, vertices[a].normal + vertices[b].normal + vertices[c].normal) < 0) std::swap(b, c);
    indices.insert(indices.end(), {a, b, c});
  }

  // The corners must follow each other around the edge, since the quad is split between a and c.
  void Quad(std::uint32_t a, std::uint32_t b, std::uint32_t c, std::uint32_t d) {
    Triangle(a, b, c);
    Triangle(a, c, d);
  }

  // `right` and `up` are half of the face's edges, as seen from its front.
  void Face(const Vector3& center, const Vector3& right, const Vector3& up) {
    // With `up` as y and `right` as -x, this gives +z. Each face has vertices of its own, which
    // keeps the edges between faces sharp.
    Vector3 normal = Cross(up, right).Normalized();
    std::uint32_t a = Add(center - right - up, normal, {0, 0}), b = Add(center - right + up, normal, {0, 1}),
                  c = Add(center + right + up, normal, {1, 1}), d = Add(center + right - up, normal, {1, 0});
    Quad(a, b, c, d);
  }

  // Moves the vertices and indices out, so a builder makes one mesh.
  std::shared_ptr<Mesh> Finish() { return std::make_shared<Mesh>(std::move(vertices), std::move(indices)); }

  // The reference holds only until the next Add, which may move the vertices.
  const Vector3& At(std::uint32_t i) const { return vertices[i].position; }

 private:
  std::vector<Vertex> vertices;
  std::vector<std::uint32_t> indices;
};

// `make` must depend on nothing but the key, since equal keys share one mesh.
template <class Make>
std::shared_ptr<const Mesh> Find(const Key& key, Make make) {
  return ClassWide<SharedWhileUsed<Key, Mesh>>().FindOrMake(key, make);
}

// A box with round edges: the eighths of a sphere, moved apart to the corners of a box whose half size is `core`.
// `steps` is how many faces make up a quarter turn.
std::shared_ptr<Mesh> MakeRounded(const Vector3& core, float radius, int steps) {
  Builder builder;
  float height = 2 * (core.y + radius);
  // Adds one level ring, starting at the back (-z) and passing +x, the front and -x. Each quarter
  // turns around its own corner of the core, and the step between two quarters spans a flat side.
  // The fifth quarter adds just one vertex, which closes the ring.
  auto ring = [&](float latitude, float side) {
    float flat = std::cos(latitude), up = std::sin(latitude);
    for (int quarter = 0; quarter <= 4; ++quarter) {
      Vector3 corner{quarter % 4 < 2 ? core.x : -core.x, side * core.y,
                     quarter % 4 == 1 || quarter % 4 == 2 ? core.z : -core.z};
      for (int step = 0; step <= (quarter < 4 ? steps : 0); ++step) {
        float turn = Pi - (float(quarter) + float(step) / float(steps)) * Pi / 2;
        Vector3 normal{flat * std::sin(turn), up, flat * std::cos(turn)};
        Vector3 at = corner + normal * radius;
        // The middle of the texture is in the middle of the front.
        float u = 0.5f - std::atan2(at.x, at.z) / (2 * Pi);
        // Near the back, u jumps between 0 and 1. These two lines let it run on past the ends
        // instead, or the last face would squeeze the whole texture in backwards.
        if (quarter >= 3 && u < 0.4f) u += 1;
        if (quarter == 0 && u > 0.6f) u -= 1;
        builder.Add(at, normal, {u, 0.5f + at.y / height});
      }
    }
  };
  // The widest ring is made twice, at the bottom and at the top of the core, and the faces between
  // the two are the upright sides.
  for (int i = 0; i <= steps; ++i) ring((float(i) / float(steps) - 1) * Pi / 2, -1);
  for (int i = 0; i <= steps; ++i) ring(float(i) / float(steps) * Pi / 2, 1);
  // With 2 steps, a corner has 3 vertices, a ring 4 * 3 + 1 = 13, and there are 6 rings.
  const std::uint32_t corner = std::uint32_t(steps) + 1, row = 4 * corner + 1, rows = 2 * corner;
  for (std::uint32_t i = 0; i + 1 < rows; ++i)
    for (std::uint32_t j = 0; j + 1 < row; ++j)
      builder.Quad(i * row + j, i * row + j + 1, (i + 1) * row + j + 1, (i + 1) * row + j);
  const std::uint32_t top = (rows - 1) * row;
  // In the first and last rings, each quarter shrinks to a single point, so one vertex per quarter
  // is enough to close the flat bottom and top.
  builder.Quad(0, corner, 2 * corner, 3 * corner);
  builder.Quad(top, top + corner, top + 2 * corner, top + 3 * corner);
  return builder.Finish();
}

std::shared_ptr<const Mesh> MakeBox(const Vector3& half) {
  Builder builder;
  Vector3 x{half.x, 0, 0}, y{0, half.y, 0}, z{0, 0, half.z};
  builder.Face(z, -x, y);
  builder.Face(-z, x, y);
  builder.Face(x, z, y);
  builder.Face(-x, -z, y);
  builder.Face(y, x, z);
  builder.Face(-y, x, -z);
  return builder.Finish();
}

std::shared_ptr<Mesh> MakeCylinder(float radius, float height, float topRadius, int steps) {
  Builder builder;
  float half = height / 2;
  std::uint32_t low = builder.Add({0, -half, 0}, {0, -1, 0}, {0.5f, 0.5f});
  std::uint32_t high = builder.Add({0, half, 0}, {0, 1, 0}, {0.5f, 0.5f});
  for (int i = 0; i <= steps; ++i) {
    float share = float(i) / float(steps), turn = Pi - share * 2 * Pi;
    Vector3 out{std::sin(turn), 0, std::cos(turn)};
    // Perpendicular to the sloping side. With a radius of 1, a top radius of 0 and a height of 1,
    // it points outwards and up at 45 degrees.
    Vector3 normal = (out * height + Vector3::Up() * (radius - topRadius)).Normalized();
    Vector2 uv{0.5f - out.x / 2, 0.5f + out.z / 2};
    Vector3 bottom = out * radius - Vector3::Up() * half, top = out * topRadius + Vector3::Up() * half;
    // Each step adds four vertices: the side's bottom and top, then the rims of the lower and
    // upper caps. The same ones of the step before are therefore 4 lower.
    std::uint32_t first = builder.Add(bottom, normal, {share, 0});
    builder.Add(top, normal, {share, 1});
    builder.Add(bottom, {0, -1, 0}, uv);
    builder.Add(top, {0, 1, 0}, uv);
    if (i == 0) continue;
    builder.Quad(first - 4, first - 3, first + 1, first);
    builder.Triangle(low, first - 2, first + 2);
    builder.Triangle(high, first - 1, first + 3);
  }
  return builder.Finish();
}

// `radius` is measured to the middle of the tube.
std::shared_ptr<Mesh> MakeRing(float radius, float tube, int steps, int tubeSteps) {
  Builder builder;
  const std::uint32_t row = std::uint32_t(tubeSteps) + 1;
  for (int i = 0; i <= steps; ++i) {
    float share = float(i) / float(steps), turn = share * 2 * Pi;
    Vector3 out{std::sin(turn), 0, std::cos(turn)};
    for (int j = 0; j <= tubeSteps; ++j) {
      float around = float(j) / float(tubeSteps), angle = around * 2 * Pi;
      Vector3 normal = out * std::cos(angle) + Vector3::Up() * std::sin(angle);
      std::uint32_t corner = builder.Add(out * radius + normal * tube, normal, {share, around});
      // `corner - row` is the same place on the previous cross-section, and `corner - 1` the
      // previous place on this one.
      if (i > 0 && j > 0) builder.Quad(corner - row - 1, corner - row, corner, corner - 1);
    }
  }
  return builder.Finish();
}

}  // namespace

std::shared_ptr<const Mesh> Mesh::Box(const Vector3& size) {
  return Find({Shape::Box, size.x, size.y, size.z, 0}, [&] { return MakeBox(size * 0.5f); });
}

std::shared_ptr<const Mesh> Mesh::RoundedBox(const Vector3& size, float radius) {
  // Keeps the core from getting a negative size. Done before the key is made, so that all radii
  // above the limit share one mesh.
  radius = std::min({radius, size.x / 2, size.y / 2, size.z / 2});
  return Find({Shape::Rounded, size.x, size.y, size.z, radius}, [&] {
    Vector3 core = size * 0.5f - Vector3::One() * radius;
    // False for spheres and capsules, whose core is a point or a line. They get all the steps,
    // while a cube of size 1 with radius 0.1 gets 5 / 2 = 2.
    bool isBox = std::min({core.x + core.y, core.y + core.z, core.z + core.x}) > radius;
    int steps = radius < 0.08f ? 4 : radius < 0.16f ? 5 : 6;  // small edges look round with fewer steps
    auto mesh = MakeRounded(core, radius, isBox ? steps / 2 : steps);
    if (isBox && radius < 0.06f)
      mesh->SetCoarse(MakeBox(size * 0.5f));
    else
      mesh->SetCoarse(MakeRounded(core, radius, isBox ? 1 : 2));
    return mesh;
  });
}

std::shared_ptr<const Mesh> Mesh::Sphere(float radius) { return RoundedBox(Vector3::One() * (2 * radius), radius); }

// A height below the diameter is raised to it, which gives the same mesh as Sphere.
std::shared_ptr<const Mesh> Mesh::Capsule(float radius, float height) {
  return RoundedBox({2 * radius, std::max(height, 2 * radius), 2 * radius}, radius);
}

std::shared_ptr<const Mesh> Mesh::Cylinder(float radius, float height, float topRadius) {
  // Settled before the key is made, so that leaving out the top radius and repeating the radius
  // lead to the same mesh.
  if (topRadius < 0) topRadius = radius;
  return Find({Shape::Cylinder, radius, height, topRadius, 0}, [&] {
    auto mesh = MakeCylinder(radius, height, topRadius, std::max(radius, topRadius) < 2 ? 24 : 72);
    mesh->SetCoarse(MakeCylinder(radius, height, topRadius, 8));
    return mesh;
  });
}

std::shared_ptr<const Mesh> Mesh::Ring(float radius, float thickness) {
  // With radius 0.5 and thickness 0.1, the tube's radius is 0.05 and its middle runs at 0.45, so
  // the outer edge is at 0.5.
  float tube = std::min(thickness, radius) / 2;
  return Find({Shape::Ring, radius, tube, 0, 0}, [&] {
    auto mesh = MakeRing(radius - tube, tube, 32, 10);
    mesh->SetCoarse(MakeRing(radius - tube, tube, 12, 6));
    return mesh;
  });
}

std::shared_ptr<const Mesh> Mesh::Gable(const Vector3& size) {
  return Find({Shape::Gable, size.x, size.y, size.z, 0}, [&] {
    Builder builder;
    Vector3 x{size.x / 2, 0, 0}, y{0, size.y / 2, 0}, z{0, 0, size.z / 2};
    // The centre lies halfway up the slope. Adding `up` leads to the ridge at x = 0, subtracting
    // it to the lower edge at size.x / 2.
    builder.Face(x * 0.5f, z, y - x * 0.5f);
    builder.Face(x * -0.5f, -z, y + x * 0.5f);
    builder.Face(-y, x, -z);
    for (const Vector3& end : {z, -z}) {
      Vector3 normal = end.Normalized();
      std::uint32_t left = builder.Add(end - x - y, normal, {0, 0}), right = builder.Add(end + x - y, normal, {1, 0});
      // Left and right swap sides between the two ends, and Triangle puts the corners in order for
      // both.
      builder.Triangle(left, right, builder.Add(end + y, normal, {0.5f, 1}));
    }
    return builder.Finish();
  });
}

std::shared_ptr<const Mesh> Mesh::Plane(Vector2 size, float bulge) {
  return Find({Shape::Plane, size.x, size.y, bulge, 0}, [&] {
    Builder builder;
    // A flat plane needs just one quad, while a curved one is split into 6 by 6.
    int steps = bulge > 0 ? 6 : 1;
    for (int row = 0; row <= steps; ++row)
      for (int column = 0; column <= steps; ++column) {
        Vector2 uv{float(column) / float(steps), float(row) / float(steps)};
        float x = 2 * uv.x - 1, z = 2 * uv.y - 1;
        // The height falls from 0 in the middle to -bulge at the middles of the edges and -2 *
        // bulge at the corners. The normal follows from the slope of this curve, -4 * bulge * x /
        // size.x along x.
        builder.Add({x * size.x / 2, -bulge * (x * x + z * z), z * size.y / 2},
                    Vector3(4 * bulge * x / size.x, 1, 4 * bulge * z / size.y).Normalized(), uv);
      }
    // Must match the order in which the loops above add the vertices, row by row.
    auto at = [&](int column, int row) { return std::uint32_t(row * (steps + 1) + column); };
    for (int row = 0; row < steps; ++row)
      for (int column = 0; column < steps; ++column)
        builder.Quad(at(column, row), at(column, row + 1), at(column + 1, row + 1), at(column + 1, row));
    return builder.Finish();
  });
}

}  // namespace Engine
