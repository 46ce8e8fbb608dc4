#include "engine/maths.h"

#include <gtest/gtest.h>

#include <ostream>

using namespace Engine;

namespace Engine {
static void PrintTo(const Vector3& v, std::ostream* out) { *out << v.x << ", " << v.y << ", " << v.z; }
}  // namespace Engine

static void ExpectNear(const Vector3& a, const Vector3& b, float within = 1e-3f) {
  EXPECT_LT(Distance(a, b), within) << testing::PrintToString(a) << " against " << testing::PrintToString(b);
}

TEST(Maths, TurnsAreLeftHanded) {
  ExpectNear(Quaternion::FromEuler(0, 90, 0) * Vector3::Forward(), Vector3::Right());
  ExpectNear(Quaternion::FromEuler(90, 0, 0) * Vector3::Forward(), -Vector3::Up());
  ExpectNear(Quaternion::FromEuler(0, 0, 90) * Vector3::Right(), Vector3::Up());
  // z first, then x, then y
  ExpectNear(Quaternion::FromEuler(90, 90, 90) * Vector3::Right(), Vector3::Right());
  ExpectNear(Quaternion::FromEuler(0, 90, 90) * Vector3::Up(), Vector3::Forward());
}

TEST(Maths, EulerAnglesComeBackWithinAFullTurn) {
  for (Vector3 angles : {Vector3{10, 20, 30}, Vector3{350, 200, 90}, Vector3{271, 359, 1}, Vector3{0, 180, 0}}) {
    Vector3 back = Quaternion::FromEuler(angles).Euler();
    ExpectNear(back, angles, 0.02f);
  }
  ExpectNear(Quaternion::FromEuler(-10, -20, -30).Euler(), {350, 340, 330}, 0.01f);
  ExpectNear(Quaternion::FromEuler(90, 40, 0).Euler(), {90, 40, 0}, 0.1f);
}

TEST(Maths, LookingAndTurningTowards) {
  for (Vector3 way : {Vector3{1, 0, 0}, Vector3{-1, 2, -3}, Vector3{0, 0, -1}, Vector3{0, 1, 0}, Vector3{0, -5, 0}}) {
    ExpectNear(Quaternion::LookRotation(way) * Vector3::Forward(), way.Normalized());
    ExpectNear(Quaternion::FromTo({0, 0, -2}, way) * Vector3{0, 0, -1}, way.Normalized());
  }
  EXPECT_GT((Quaternion::LookRotation({3, 0, 1}) * Vector3::Up()).y, 0.999f);
  EXPECT_EQ(Quaternion::LookRotation({}), Quaternion());
  EXPECT_NEAR(Angle(Quaternion::FromEuler(0, 10, 0), Quaternion::FromEuler(0, 350, 0)), 20, 1e-4);
}

TEST(Maths, Interpolation) {
  auto a = Quaternion::FromEuler(0, 0, 0), b = Quaternion::FromEuler(0, 80, 0);
  EXPECT_NEAR(Slerp(a, b, 0.25f).Euler().y, 20, 1e-3);
  EXPECT_NEAR(Slerp(a, b, 1.5f).Euler().y, 80, 1e-3);
  EXPECT_NEAR(SlerpUnclamped(a, b, 1.5f).Euler().y, 120, 1e-3);
  EXPECT_NEAR(Lerp(a, b, 0.25f).Euler().y, 19.35f, 0.1);
  EXPECT_NEAR(RotateTowards(a, b, 30).Euler().y, 30, 1e-3);
  EXPECT_EQ(MoveTowards(Vector3{}, {10, 0, 0}, 3), Vector3(3, 0, 0));
}

TEST(Maths, AnglesRoundingAndEquality) {
  EXPECT_FLOAT_EQ(SignedAngle(Vector3::Forward(), Vector3::Right(), Vector3::Up()), 90);
  EXPECT_FLOAT_EQ(SignedAngle(Vector3::Forward(), -Vector3::Right(), Vector3::Up()), -90);
  EXPECT_EQ(Angle(Vector3{}, Vector3::Up()), 0);
  EXPECT_EQ(DeltaAngle(350, 10), 20);
  EXPECT_EQ(DeltaAngle(10, 350), -20);
  int expected[] = {-2, -2, 0, 0, 2, 2, 4};
  float halves[] = {-2.5f, -1.5f, -0.5f, 0.5f, 1.5f, 2.5f, 3.5f};
  for (int i = 0; i < 7; ++i) EXPECT_EQ(RoundToInt(halves[i]), expected[i]) << halves[i];
  EXPECT_EQ(Vector3(1e-5f, 0, 0).Normalized(), Vector3());
  EXPECT_EQ(Vector3(2e-5f, 0, 0).Normalized(), Vector3(1, 0, 0));
  EXPECT_EQ(Vector3(1, 2, 3), Vector3(1.000009f, 2, 3));
  EXPECT_NE(Vector3(1, 2, 3), Vector3(1.00002f, 2, 3));
}
