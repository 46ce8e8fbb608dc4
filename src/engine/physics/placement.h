#pragma once
#include "engine/maths.h"

namespace Engine {

// A pose with precomputed axes, since every test against a collider needs them.
struct Placement {
  Vector3 position;
  Quaternion rotation;
  Vector3 axes[3] = {Vector3::Right(), Vector3::Up(), Vector3::Forward()};

  Placement() = default;
  Placement(const Pose& pose)
      : position(pose.position),
        rotation(pose.rotation),
        axes{rotation * Vector3::Right(), rotation * Vector3::Up(), rotation * Vector3::Forward()} {}

  Vector3 DirectionToWorld(const Vector3& v) const { return axes[0] * v.x + axes[1] * v.y + axes[2] * v.z; }
  Vector3 DirectionToLocal(const Vector3& v) const { return {Dot(axes[0], v), Dot(axes[1], v), Dot(axes[2], v)}; }
  Vector3 ToWorld(const Vector3& point) const { return DirectionToWorld(point) + position; }
  Vector3 ToLocal(const Vector3& point) const { return DirectionToLocal(point - position); }
  // Converts a placement from world space to the space of this one.
  Placement ToLocal(const Placement& inner) const {
    return Pose{ToLocal(inner.position), rotation.Inverse() * inner.rotation};
  }
};

inline Vector3 Min(const Vector3& a, const Vector3& b) {
  return {std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)};
}
inline Vector3 Max(const Vector3& a, const Vector3& b) {
  return {std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z)};
}
inline Vector3 Abs(const Vector3& v) { return {std::fabs(v.x), std::fabs(v.y), std::fabs(v.z)}; }

inline Bounds Around(const Vector3& a, const Vector3& b) { return {Min(a, b), Max(a, b)}; }
inline Bounds Around(const Bounds& a, const Bounds& b) { return {Min(a.min, b.min), Max(a.max, b.max)}; }
inline Bounds Grown(const Bounds& b, float margin) {
  Vector3 m{margin, margin, margin};
  return {b.min - m, b.max + m};
}
// The bounds of the whole path of a body that moves by `travel`.
inline Bounds Swept(const Bounds& b, const Vector3& travel) {
  return Around(b, Bounds{b.min + travel, b.max + travel});
}
// Touching counts, since this only preselects candidates for exact tests.
inline bool Meet(const Bounds& a, const Bounds& b) {
  return a.min.x <= b.max.x && a.max.x >= b.min.x && a.min.y <= b.max.y && a.max.y >= b.min.y && a.min.z <= b.max.z &&
         a.max.z >= b.min.z;
}
// The part of a ray that lies inside bounds, as distances along the ray. `from` > `to` if the ray misses them.
struct RaySpan {
  float from, to;

  bool IsEmpty() const { return !(from <= to); }
};
RaySpan Clip(const Ray& ray, float length, const Bounds& bounds);

}  // namespace Engine
