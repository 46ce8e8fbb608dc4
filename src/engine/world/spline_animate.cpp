/*
 * Moves an object along a spline, whose places the container turns from its own space into the
 * world's.
 */
#include "engine/world/spline_animate.h"

#include <algorithm>
#include <cmath>

#include "engine/clock.h"
#include "engine/scene_object.h"

namespace Engine {

Spline::Place SplineContainer::At(float share) const {
  auto place = way.At(share);
  return {Object().ToWorld(place.position), Object().Rotation() * place.up, Object().Rotation() * place.forward};
}

void SplineAnimate::OnStart() {
  if (playsAtStart) Play();
}

void SplineAnimate::Play() {
  elapsed = 0;
  playing = true;
}

void SplineAnimate::OnUpdate() {
  if (!playing || !container) return;
  elapsed += Clock::Current().DeltaTime();
  // After 5 of 4 seconds the share is 1.25: a loop goes on at 0.25, while a single run stops, with
  // its last pose at the end. Without a positive duration, a single run ends at once.
  float share = duration > 0 ? elapsed / duration : 1;
  if (loops) share -= std::floor(share);
  playing = loops || share < 1;
  auto place = container->At(std::min(share, 1.f));
  Object().SetPose(place.position, Quaternion::LookRotation(place.forward, place.up));
}

}  // namespace Engine
