/*
 * Checks rotations, angles, rounding and vector arithmetic, mostly with tables of hand-worked
 * cases that a loop feeds to one function. Rotations are judged by where they send the axes or by
 * the Euler angles read back, since a quaternion and its negative are the same turn. Comparisons
 * through `ExpectNear` and `EXPECT_NEAR` allow for rounding, while the last test demands exact
 * float results.
 */
#include "engine/maths.h"

#include <gtest/gtest.h>

#include <bit>
#include <cstdint>
#include <ostream>

using namespace Engine;

namespace Engine {
// It stands in the namespace of `Vector3` because googletest finds `PrintTo` by argument-dependent
// lookup; elsewhere, failures would not show the three components.
static void PrintTo(const Vector3& v, std::ostream* out) { *out << v.x << ", " << v.y << ", " << v.z; }
}  // namespace Engine

// A NaN in either vector fails too, because no comparison with NaN is true.
static void ExpectNear(const Vector3& a, const Vector3& b, float within = 1e-6f) {
  EXPECT_LT(Distance(a, b), within) << testing::PrintToString(a) << " against " << testing::PrintToString(b);
}

constexpr Vector3 Right{1, 0, 0}, Left{-1, 0, 0}, Up{0, 1, 0}, Down{0, -1, 0}, Forward{0, 0, 1}, Back{0, 0, -1};

// In the case {90, 90, 0}, the turn about X leaves Right alone and the one about Y then sends it
// to Back; Forward goes to Down about X and stays there about Y. Another order of the axes would
// give other rows.
TEST(Maths, EulerAnglesTurnAboutZThenXThenY) {
  struct {
    Vector3 angles, right, up, forward;  // where the axes go
  } cases[] = {
      {{0, 90, 0}, Back, Up, Right},        {{90, 0, 0}, Right, Forward, Down}, {{0, 0, 90}, Up, Left, Forward},
      {{90, 90, 0}, Back, Right, Down},     {{0, 90, 90}, Up, Forward, Right},  {{90, 0, 90}, Forward, Left, Down},
      {{90, 90, 90}, Right, Forward, Down}, {{-90, 180, 0}, Left, Forward, Up},
  };
  for (auto& c : cases) {
    SCOPED_TRACE(testing::PrintToString(c.angles));
    auto turn = Quaternion::FromEuler(c.angles);
    ExpectNear(turn * Vector3::Right(), c.right);
    ExpectNear(turn * Vector3::Up(), c.up);
    ExpectNear(turn * Vector3::Forward(), c.forward);
  }
}

// A pitch beyond 90 comes back as another triple for the same turn: {100, 0, 0} is {80, 180, 180}.
// At a pitch of 90 or 270, yaw and roll turn about the same axis, so roll becomes 0 and yaw takes
// both: 40 - 30 = 10 at 90, and 40 + 30 = 70 at 270. A yaw just below 0 must give 0, not 360.
TEST(Maths, EulerAnglesComeBackWithinAFullTurn) {
  struct {
    Vector3 angles, back;
  } cases[] = {
      {{10, 20, 30}, {10, 20, 30}},  {{-10, -20, -30}, {350, 340, 330}}, {{350, 200, 90}, {350, 200, 90}},
      {{0, 180, 0}, {0, 180, 0}},    {{0, 360, 0}, {0, 0, 0}},           {{89.9f, 300, 10}, {89.9f, 300, 10}},
      {{100, 0, 0}, {80, 180, 180}}, {{90, 40, 0}, {90, 40, 0}},         {{90, 40, 30}, {90, 10, 0}},
      {{270, 40, 30}, {270, 70, 0}}, {{0, -1e-6f, 0}, {0, 0, 0}},
  };
  for (auto& c : cases) ExpectNear(Quaternion::FromEuler(c.angles).Euler(), c.back, 1e-3f);
  for (int pitch = 0; pitch < 360; pitch += 15)
    for (int yaw = 0; yaw < 360; yaw += 15)
      for (int roll = 0; roll < 360; roll += 15) {
        auto turn = Quaternion::FromEuler(pitch, yaw, roll);
        Vector3 back = turn.Euler();
        for (int axis : {0, 1, 2}) ASSERT_TRUE(back[axis] >= 0 && back[axis] < 360);
        auto again = Quaternion::FromEuler(back);
        // The angles may differ from those put in, so the turns are compared instead. Forward and
        // Up together fix a rotation, which makes a check of Right needless.
        ExpectNear(again * Vector3::Forward(), turn * Vector3::Forward(), 2e-6f);
        ExpectNear(again * Vector3::Up(), turn * Vector3::Up(), 2e-6f);
      }
}

TEST(Maths, TurnsFromOneDirectionToAnother) {
  // The list holds exact opposites, for which the axis of the turn is not determined, a pair that
  // is nearly opposite, and lengths other than 1.
  Vector3 ways[] = {Right, Left, Up, Down, Forward, Back, {-1, 2, -3}, {1, -2, 3}, {1e-3f, 0, -1}};
  for (auto& from : ways)
    for (auto& to : ways) ExpectNear(Quaternion::FromTo(from, to) * from.Normalized(), to.Normalized(), 1e-3f);
  EXPECT_EQ(Quaternion::FromTo(Forward, Right), Quaternion::FromEuler(0, 90, 0));
  // A zero vector has no direction, and the result is then no turn at all.
  EXPECT_EQ(Quaternion::FromTo({}, Right), Quaternion());
}

// Looking down is a positive pitch: {0, -1, 1} gives 45. Rolling by 90 takes Up to Left, so having
// Right on top needs 270. Where the direction is parallel to `up`, `up` has no influence, and a
// zero direction gives no turn.
TEST(Maths, LooksAlongADirection) {
  struct {
    Vector3 forward, up, angles;
  } cases[] = {
      {{3, 0, 0}, Up, {0, 90, 0}},    {Back, Up, {0, 180, 0}},      {{0, -1, 1}, Up, {45, 0, 0}},
      {Forward, Right, {0, 0, 270}},  {Forward, Down, {0, 0, 180}}, {Up, Up, {270, 0, 0}},
      {Down, Up, {90, 0, 0}},  // no direction is upright here, so the turn is fixed
      {{0, 2, 0}, Down, {270, 0, 0}}, {{}, Up, {0, 0, 0}},
  };
  for (auto& c : cases) ExpectNear(Quaternion::LookRotation(c.forward, c.up).Euler(), c.angles, 1e-3f);
  ExpectNear(Quaternion::LookRotation({1, 2, -3}) * Forward, Vector3{1, 2, -3}.Normalized());
}

TEST(Maths, InterpolatesRotations) {
  // The short way from 350 to 70 is 80 degrees through 0, so a quarter of it ends at 350 + 20 =
  // 10, and 1.5 of it, unclamped, at 350 + 120 = 110. `Lerp` lags at a quarter because it follows
  // the chord between the quaternions, not the arc; halfway both agree.
  auto a = Quaternion::FromEuler(0, 350, 0), b = Quaternion::FromEuler(0, 70, 0);
  Quaternion minusB{-b.x, -b.y, -b.z, -b.w};  // the same rotation, to be reached by the same short way
  struct {
    float t, clamped, unclamped, linear;
  } cases[] = {
      {0, 350, 350, 350}, {0.25f, 10, 10, 9.3718f}, {0.5f, 30, 30, 30},
      {1, 70, 70, 70},    {1.5f, 70, 110, 70},      {-0.5f, 350, 310, 350},
  };
  for (auto& c : cases)
    for (auto& end : {b, minusB}) {
      EXPECT_NEAR(Slerp(a, end, c.t).Euler().y, c.clamped, 1e-3) << c.t;
      EXPECT_NEAR(SlerpUnclamped(a, end, c.t).Euler().y, c.unclamped, 1e-3) << c.t;
      EXPECT_NEAR(Lerp(a, end, c.t).Euler().y, c.linear, 1e-3) << c.t;
    }
  // The sign of a quaternion must not matter here either, or the long way of 280 would come out.
  EXPECT_NEAR(Angle(a, minusB), 80, 1e-4);
}

TEST(Maths, AnglesBetweenDirections) {
  struct {
    Vector3 from, to;
    float aboutUp;
  } cases[] = {
      {Forward, Right, 90}, {Forward, Left, -90},  {Right, Forward, -90}, {{0, 0, 5}, {2, 0, 2}, 45},
      {Forward, Back, 180}, {Forward, Forward, 0}, {{}, Forward, 0},      {{0, 0, 1e-8f}, {1e-8f, 0, 0}, 0},
  };
  for (auto& c : cases) {
    // The sign follows yaw, so Forward to Right is positive. Vectors as short as 1e-8 count as
    // having no direction and give 0, although these two stand at a right angle.
    EXPECT_NEAR(SignedAngle(c.from, c.to, Up), c.aboutUp, 1e-4);
    EXPECT_NEAR(Angle(c.from, c.to), std::fabs(c.aboutUp), 1e-4);
  }
  EXPECT_EQ(Repeat(-90, 360), 270);
  // In float, 360 - 1e-9 rounds to 360, which lies outside the half-open range, so the result has
  // to be 0.
  EXPECT_EQ(Repeat(-1e-9f, 360), 0);
}

TEST(Maths, RoundsTiesToEven) {
  struct {
    float value;
    int rounded;
  } cases[] = {{-2.5f, -2}, {-1.5f, -2}, {-0.5f, 0}, {0.5f, 0}, {1.5f, 2}, {2.5f, 2}, {2.500001f, 3}, {3.49f, 3}};
  for (auto& c : cases) EXPECT_EQ(RoundToInt(c.value), c.rounded) << c.value;
}

// Pins down the tolerances from both sides: a vector of length 1e-5 normalises to zero, one of
// 2e-5 to length 1. Since quaternions 0.1 degrees apart still count as equal, `EXPECT_EQ` on them
// cannot show smaller errors.
TEST(Maths, EqualityAndNormalising) {
  EXPECT_EQ(Vector3(1e-5f, 0, 0).Normalized().x, 0);
  EXPECT_EQ(Vector3(2e-5f, 0, 0).Normalized().x, 1);
  EXPECT_EQ(Vector2(0, 1e-5f).Normalized().y, 0);
  EXPECT_EQ(Vector3(1, 2, 3), Vector3(1.000009f, 2, 3));
  EXPECT_NE(Vector3(1, 2, 3), Vector3(1.00002f, 2, 3));
  EXPECT_EQ(Color(0, 0, 0, 0.5f), Color(0, 0, 0, 0.500009f));
  EXPECT_NE(Color(0, 0, 0, 0.5f), Color(0, 0, 0, 0.50002f));
  EXPECT_EQ(Quaternion(), Quaternion::FromEuler(0, 0.1f, 0));
  EXPECT_NE(Quaternion(), Quaternion::FromEuler(0, 0.2f, 0));
}

// Players on different phones must come to the same result.
TEST(Maths, SumsAreTakenAsWritten) {
  // `volatile` keeps the compiler from working out the sums beforehand, so the arithmetic of the
  // running program is tested.
  volatile float one = 1, big = 1e8f, a = 1 + 1.f / 4096;
  // The small number only survives if the big ones cancel each other out first.
  EXPECT_EQ(Dot(Vector3(big, -big, one), Vector3(one, one, one)), 1);
  // Near 1e8 neighbouring floats are 8 apart, so 1 + 1e8 is 1e8 again and the 1 is lost.
  EXPECT_EQ(Dot(Vector3(one, big, -big), Vector3(one, one, one)), 0);
  // A fused multiply-add would keep 2^-24 of the square.
  EXPECT_EQ(Dot(Vector2(a, 1 + 1.f / 2048), Vector2(a, -one)), 0);
  // Comparing the bits makes a difference of one last place fail.
  EXPECT_EQ(std::bit_cast<std::uint32_t>(Vector3(0.1f * one, 0.2f, 0.3f).SquaredLength()), 0x3e0f5c2au);
}
