/*
 * Multiplies, inverts and applies matrices, and builds them for objects, cameras and projections.
 * The element at a column and row is m[column * 4 + row], so the images of the three axes start at
 * m[0], m[4] and m[8], and the translation at m[12]. View reuses At with the inverted rotation,
 * and the projections take +z as forward.
 */
#include "engine/render/matrix.h"

namespace Engine {

Matrix4 Matrix4::operator*(const Matrix4& b) const {
  Matrix4 product;
  for (int column = 0; column < 4; ++column)
    for (int row = 0; row < 4; ++row) {
      float sum = 0;
      for (int i = 0; i < 4; ++i) sum += m[i * 4 + row] * b.m[column * 4 + i];
      product.m[column * 4 + row] = sum;
    }
  return product;
}

Vector3 Matrix4::Direction(const Vector3& d) const {
  return {m[0] * d.x + m[4] * d.y + m[8] * d.z, m[1] * d.x + m[5] * d.y + m[9] * d.z,
          m[2] * d.x + m[6] * d.y + m[10] * d.z};
}

// Needs a matrix whose bottom row is 0, 0, 0, 1, since nothing is divided by w.
Vector3 Matrix4::Point(const Vector3& p) const { return Direction(p) + Translation(); }

float Matrix4::LargestScale() const {
  Vector3 x{m[0], m[1], m[2]}, y{m[4], m[5], m[6]}, z{m[8], m[9], m[10]};
  return std::sqrt(std::max({x.SquaredLength(), y.SquaredLength(), z.SquaredLength()}));
}

// By Gauss-Jordan elimination, with the largest pivot.
Matrix4 Matrix4::Inverse() const {
  // `right` starts as the identity matrix. Each step on the columns of `left` is repeated on
  // `right`, so once `left` has become the identity, `right` holds the inverse.
  Matrix4 left = *this, right;
  for (int i = 0; i < 4; ++i) {
    int pivot = i;
    for (int c = i + 1; c < 4; ++c)
      if (std::fabs(left.m[c * 4 + i]) > std::fabs(left.m[pivot * 4 + i])) pivot = c;
    float divisor = left.m[pivot * 4 + i];
    // A matrix without an inverse yields the identity matrix.
    if (divisor == 0) return {};
    for (int row = 0; row < 4; ++row) {
      std::swap(left.m[i * 4 + row], left.m[pivot * 4 + row]);
      std::swap(right.m[i * 4 + row], right.m[pivot * 4 + row]);
      left.m[i * 4 + row] /= divisor;
      right.m[i * 4 + row] /= divisor;
    }
    for (int c = 0; c < 4; ++c) {
      // Copied first, since the loop overwrites this element.
      float factor = left.m[c * 4 + i];
      for (int row = 0; c != i && row < 4; ++row) {
        left.m[c * 4 + row] -= factor * left.m[i * 4 + row];
        right.m[c * 4 + row] -= factor * right.m[i * 4 + row];
      }
    }
  }
  return right;
}

Matrix4 Matrix4::At(const Vector3& position, const Quaternion& rotation, const Vector3& scale) {
  Vector3 x = rotation * Vector3(scale.x, 0, 0), y = rotation * Vector3(0, scale.y, 0),
          z = rotation * Vector3(0, 0, scale.z);
  return {{x.x, x.y, x.z, 0, y.x, y.y, y.z, 0, z.x, z.y, z.z, 0, position.x, position.y, position.z, 1}};
}

Matrix4 Matrix4::View(const Vector3& position, const Quaternion& rotation) {
  Quaternion back = rotation.Inverse();
  // A point p has to become back * (p - position), which is back * p + back * -position.
  return At(back * -position, back);
}

Matrix4 Matrix4::Perspective(float verticalDegrees, float aspect, float nearClip, float farClip) {
  // With clips at 1 and 3, z = 1 gives (2 * 1 - 3) / 1 = -1 and z = 3 gives (2 * 3 - 3) / 3 = 1,
  // as w is z.
  float y = 1 / std::tan(verticalDegrees * 0.5f * DegToRad), depth = farClip - nearClip;
  return {{y / aspect, 0, 0, 0, 0, y, 0, 0, 0, 0, (farClip + nearClip) / depth, 1, 0, 0,
           -2 * farClip * nearClip / depth, 0}};
}

Matrix4 Matrix4::Orthographic(float halfHeight, float aspect, float nearClip, float farClip) {
  // Here w stays 1, so size does not depend on depth. With clips at 0 and 110, z = 55 lands at 0.
  float y = 1 / halfHeight, depth = farClip - nearClip;
  return {{y / aspect, 0, 0, 0, 0, y, 0, 0, 0, 0, 2 / depth, 0, 0, 0, -(farClip + nearClip) / depth, 1}};
}

Transform2D Transform2D::At(Vector2 position, float degrees, Vector2 scale) {
  float c = std::cos(degrees * DegToRad), s = std::sin(degrees * DegToRad);
  return {Vector2(c, s) * scale.x, Vector2(-s, c) * scale.y, position};
}

}  // namespace Engine
