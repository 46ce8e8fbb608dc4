// Motion under constant acceleration.
#pragma once
#include <algorithm>
#include <cmath>

#include "engine/maths.h"

namespace Tavi::MathPhysics {

// When the distance is covered; no number when it never is, or without acceleration.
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
