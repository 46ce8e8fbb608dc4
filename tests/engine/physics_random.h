#pragma once
#include <memory>
#include <random>

#include "engine/physics/physics_world.h"
#include "engine/physics/triangle_mesh.h"

// The same random shapes in every run.
struct RandomShapes {
  std::mt19937 source{20240611};

  float Between(float low, float high) { return std::uniform_real_distribution<float>(low, high)(source); }
  Engine::Vector3 Point(float range) {
    return {Between(-range, range), Between(-range, range), Between(-range, range)};
  }
  Engine::Vector3 Direction() {
    Engine::Vector3 v = Point(1);
    return v.Length() > 0.1f ? v.Normalized() : Engine::Vector3::Up();
  }
  // From anywhere in the range to somewhere near the middle.
  Engine::Ray RayTowards(float middle, float range) {
    Engine::Vector3 from = Point(range);
    return {from, (Point(middle) - from).Normalized()};
  }
  Engine::Vector3 Size() { return {Between(0.2f, 3), Between(0.2f, 3), Between(0.2f, 3)}; }
  Engine::Quaternion Rotation() {
    // Half of all objects in a city stand straight.
    if (Between(0, 1) < 0.5f) return {};
    return Engine::Quaternion{Between(-1, 1), Between(-1, 1), Between(-1, 1), Between(0.1f, 1)}.Normalized();
  }
  Engine::Pose Pose(float range) { return {Point(range), Rotation()}; }
  Engine::Shape Shape();
};

// The mesh of a box, whose triangles face outwards.
std::shared_ptr<Engine::TriangleMesh> BoxMesh(const Engine::Vector3& size);
