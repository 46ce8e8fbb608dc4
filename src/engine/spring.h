#pragma once

namespace Engine {

// Moves towards the target like a critically damped spring that takes about `time` seconds, and stops there.
float SpringTowards(float position, float target, float& velocity, float time, float deltaTime);

}  // namespace Engine
