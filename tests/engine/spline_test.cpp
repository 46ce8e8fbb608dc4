/*
 * Checks places on splines against curves that are easy to calculate, and then an object that
 * rides on one. A place is asked for by its share of the length, with 0 at the start and 1 at the
 * end, and shares beyond these continue in a straight line.
 */
#include "engine/spline.h"

#include <gtest/gtest.h>

#include "engine/register.h"
#include "engine/scene_object.h"
#include "engine/template.h"
#include "engine/world/spline_animate.h"
#include "support/test_app.h"

using namespace Engine;

namespace {

// Tangents are given as lengths along the knot's own z axis, backwards for the one coming in, and
// the heading then turns them.
SplineKnot Knot(Vector3 position, float heading, float in, float out, float roll = 0) {
  SplineKnot knot;
  knot.position = position;
  knot.tangentIn = {0, 0, -in};
  knot.tangentOut = {0, 0, out};
  knot.rotation = Quaternion::FromEuler(0, heading, roll);
  return knot;
}

// A quarter of a circle, to the right.
const float Handle = 0.5522848f * 100;
// The circle has its centre at (100, 0, 0) and a radius of 100, so the length is close to 157.08.
// The roll of -20 at the end affects only the up direction.
const Spline Bend({Knot({}, 0, 0, Handle), Knot({100, 0, 100}, 90, Handle, 1, -20)});

void ExpectNear(const Vector3& seen, const Vector3& expected, float distance) {
  EXPECT_LT((seen - expected).Length(), distance) << seen.x << " " << seen.y << " " << seen.z;
}

}  // namespace

TEST(Spline, ItsPlacesLieEvenlyAndLookAhead) {
  EXPECT_NEAR(Bend.Length(), 157.1f, 0.1f);
  for (float share : {0.f, 0.25f, 0.5f, 0.9f, 1.f}) {
    auto place = Bend.At(share);
    // A quarter turn in radians times the share: 0.5 gives 45 degrees and a place near (29.3, 0,
    // 70.7).
    float turn = share * 1.5707963f;
    ExpectNear(place.position, {100 - 100 * std::cos(turn), 0, 100 * std::sin(turn)}, 0.1f);
    ExpectNear(place.forward, {std::sin(turn), 0, std::cos(turn)}, 0.01f);
    EXPECT_NEAR(Dot(place.up, place.forward), 0, 1e-5);
  }
  ExpectNear(Bend.At(1).up, Quaternion::FromEuler(0, 90, -20) * Vector3::Up(), 1e-4f);

  // Long tangents on one side make the curve's parameter uneven, but not the places along it.
  Spline uneven({Knot({}, 0, 0, 90), Knot({0, 0, 100}, 0, 5, 1), Knot({0, 0, 130}, 0, 5, 1)});
  // The whole is 130 long, so 0.5 has to be at 65, though the first piece alone is 100.
  for (float share : {0.1f, 0.5f, 0.8f}) ExpectNear(uneven.At(share).position, {0, 0, 130 * share}, 0.1f);
}

TEST(Spline, PastItsEndsItGoesStraightOn) {
  ExpectNear(Bend.At(1.1f).position, {100 + Bend.Length() * 0.1f, 0, 100}, 0.01f);
  ExpectNear(Bend.At(-0.1f).position, {0, 0, -Bend.Length() * 0.1f}, 0.01f);
  // A single knot has no length to go on along, so every share gives the knot itself.
  ExpectNear(Spline({Knot({1, 2, 3}, 90, 0, 0)}).At(0.5f).position, {1, 2, 3}, 1e-6f);
  Spline bare({Knot({}, 0, 0, 0), Knot({0, 0, 10}, 0, 0, 0)});
  // Without tangents the direction has to come from the knots: half a length past 10 is 15.
  ExpectNear(bare.At(1.5f).position, {0, 0, 15}, 1e-3f);
  EXPECT_EQ(Spline().Length(), 0);
}

TEST(Spline, AnObjectFollowsIt) {
  TestApp game;
  RegisterEngine();
  auto& rails = Template::Parse(R"({ "name": "rails", "position": [0, 5, 0], "components": [{ "is": "SplineContainer",
    "knots": [{ "position": [0, 0, 0] }, { "position": [10, 0, 0] }] }], "children": [{ "name": "tram", "components": [
    { "is": "SplineAnimate", "container": "rails", "duration": 2, "playsAtStart": true }] }] })")
                    ->Instantiate();
  auto& tram = *rails.Find("tram");
  game.Pass(1);
  // Half of the two seconds is half of the 10 units. The height of 5 comes from the rails, as the
  // spline lies in their space.
  ExpectNear(tram.Position(), {5, 5, 0}, 0.3f);
  ExpectNear(tram.Forward(), Vector3::Right(), 1e-4f);
  game.Pass(2);
  // Time has run past the duration, but the tram stops at the last knot instead of going straight
  // on.
  ExpectNear(tram.Position(), {10, 5, 0}, 1e-3f);
  EXPECT_FALSE(tram.Get<SplineAnimate>()->IsPlaying());
}
