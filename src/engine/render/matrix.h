#pragma once
#include "engine/maths.h"

namespace Engine {

// Holds its values column by column, as the graphics card reads them.
struct Matrix4 {
  float m[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

  // Applies b first.
  Matrix4 operator*(const Matrix4& b) const;
  Vector3 Point(const Vector3& p) const;
  Vector3 Direction(const Vector3& d) const;
  Vector3 Translation() const { return {m[12], m[13], m[14]}; }
  // The scale along the axis that is stretched the most.
  float LargestScale() const;
  Matrix4 Inverse() const;

  static Matrix4 At(const Vector3& position, const Quaternion& rotation = {}, const Vector3& scale = {1, 1, 1});
  // Converts from world space to the space of a camera.
  static Matrix4 View(const Vector3& position, const Quaternion& rotation);
  static Matrix4 Perspective(float verticalDegrees, float aspect, float nearClip, float farClip);
  static Matrix4 Orthographic(float halfHeight, float aspect, float nearClip, float farClip);
};

// Rotates, scales and moves in two dimensions.
struct Transform2D {
  Vector2 xAxis{1, 0}, yAxis{0, 1}, origin;

  constexpr Vector2 Vector(Vector2 v) const { return xAxis * v.x + yAxis * v.y; }
  constexpr Vector2 Point(Vector2 p) const { return Vector(p) + origin; }
  // Applies b first.
  constexpr Transform2D operator*(const Transform2D& b) const {
    return {Vector(b.xAxis), Vector(b.yAxis), Point(b.origin)};
  }
  float Scale() const { return std::sqrt(std::fabs(xAxis.x * yAxis.y - xAxis.y * yAxis.x)); }

  static Transform2D At(Vector2 position, float degrees = 0, Vector2 scale = {1, 1});
};

}  // namespace Engine
