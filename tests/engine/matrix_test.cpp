/*
 * Checks placing, nesting, inverting and projecting with points worked out by hand. `Clip`
 * completes a projection by the division that the graphics card would do, so that the expected
 * values lie between -1 and 1.
 */
#include "engine/render/matrix.h"

#include <gtest/gtest.h>

using namespace Engine;

// Where the graphics card puts a point of camera space, in normalised device coordinates.
static Vector3 Clip(const Matrix4& projection, const Vector3& p) {
  // Stored by columns, elements 3, 7, 11 and 15 are the bottom row, which gives the w to divide
  // by.
  auto& m = projection.m;
  return projection.Point(p) / (m[3] * p.x + m[7] * p.y + m[11] * p.z + m[15]);
}

static void ExpectNear(const Vector3& a, const Vector3& b) {
  EXPECT_LT(Distance(a, b), 2e-5f) << a.x << ", " << a.y << ", " << a.z;
}

TEST(Matrix, ScalesThenTurnsThenMoves) {
  // (1, 1, 1) is scaled to (2, 3, 4), turned to (4, 3, -2) and moved to (5, 5, 1).
  auto matrix = Matrix4::At({1, 2, 3}, Quaternion::FromEuler(0, 90, 0), {2, 3, 4});
  ExpectNear(matrix.Point({1, 1, 1}), {5, 5, 1});
  ExpectNear(matrix.Direction({0, 0, 1}), {4, 0, 0});
  EXPECT_FLOAT_EQ(matrix.LargestScale(), 4);
  ExpectNear(matrix.Inverse().Point({5, 5, 1}), {1, 1, 1});
  auto child = matrix * Matrix4::At({0, 0, 1});
  ExpectNear(child.Point({}), {5, 2, 3});
  ExpectNear((child.Inverse() * child).Point({7, 8, 9}), {7, 8, 9});
  ExpectNear(Matrix4::View({1, 2, 3}, Quaternion::FromEuler(0, 90, 0)).Point({5, 2, 3}), {0, 0, 4});
}

TEST(Matrix, ProjectsIntoClipSpace) {
  // At depth 100 a 90 degree view is 100 high either way from the middle and, with aspect 2, 200
  // wide.
  auto perspective = Matrix4::Perspective(90, 2, 1, 100);
  ExpectNear(Clip(perspective, {0, 0, 1}), {0, 0, -1});
  ExpectNear(Clip(perspective, {200, 100, 100}), {1, 1, 1});
  ExpectNear(Clip(perspective, {-10, 5, 10}), {-0.5f, 0.5f, 0.8181818f});  // 101/99 - 200/99/10
  auto orthographic = Matrix4::Orthographic(5, 2, 1, 11);
  ExpectNear(Clip(orthographic, {10, -5, 1}), {1, -1, -1});
  ExpectNear(Clip(orthographic, {0, 0, 6}), {0, 0, 0});
}

TEST(Matrix, TransformsInTwoDimensions) {
  // For `both`, (1, 1) becomes (4, 1) by the inner transform, then (8, 2), (-2, 8) and (8, 28) by
  // the outer.
  auto outer = Transform2D::At({10, 20}, 90, {2, 2}), both = outer * Transform2D::At({1, 0}, 0, {3, 1});
  ExpectNear(outer.Point({1, 0}), {10, 22});
  ExpectNear(both.Point({1, 1}), {8, 28});
  ExpectNear(both.Vector({1, 0}), {0, 6});
  EXPECT_FLOAT_EQ(outer.Scale(), 2);
}
