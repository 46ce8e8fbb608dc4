// Motion under constant acceleration.
#pragma once
#include <algorithm>
#include <cmath>

#include "engine/maths.h"

namespace Tavi::MathPhysics {

// The time at which the distance is covered. If there are two, `larger` chooses the later one. NaN if there is none.
// `acceleration` must not be 0.
inline float CalculateTime(float startSpeed, float acceleration, float distance, bool larger) {
  float root = std::sqrt(startSpeed * startSpeed + 2 * acceleration * distance);
  float a = (-startSpeed + root) / acceleration, b = (-startSpeed - root) / acceleration;
  return larger ? std::max(a, b) : std::min(a, b);
}

constexpr Engine::Vector3 CalculatePosition(const Engine::Vector3& startSpeed, const Engine::Vector3& acceleration,
                                            float time) {
  return startSpeed * time + acceleration * (0.5f * time * time);
}

}  // namespace Tavi::MathPhysics
