/*
 * Advances a damped spring by one time step, with a polynomial in place of the exponential decay.
 */
#include "engine/spring.h"

#include <algorithm>

namespace Engine {

float SpringTowards(float position, float target, float& velocity, float time, float deltaTime) {
  if (deltaTime <= 0) return position;
  float omega = 2 / std::max(time, 0.0001f), x = omega * deltaTime;
  float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
  float away = position - target, step = (velocity + omega * away) * deltaTime;
  velocity = (velocity - omega * step) * decay;
  float moved = target + (away + step) * decay;
  // A step that crosses the target ends there: from 0 towards 10, a result of 10.2 becomes 10.
  if ((target > position) != (moved > target)) return moved;
  velocity = 0;
  return target;
}

}  // namespace Engine
