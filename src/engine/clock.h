#pragma once
#include <functional>

namespace Engine {

// Three clocks in seconds, fed by one source. Tests replace the source and so drive them all.
class Clock {
 public:
  Clock();

  // Since the app's start, unscaled; moves on within a frame.
  double RealTime() const { return source() - start; }
  // Scaled, and fixed within a frame.
  double Time() const { return time; }
  // Unscaled, without what the phone has slept through; fixed within a frame.
  double AwakeTime() const { return awakeTime; }
  // Moves in steps of `PhysicsStep`; can be read between steps.
  double PhysicsTime() const { return physicsTime; }
  float DeltaTime() const { return deltaTime; }
  float UnscaledDeltaTime() const { return unscaledDeltaTime; }
  long FrameCount() const { return frameCount; }

  void SetTimeScale(float scale) { timeScale = scale; }
  // Absolute seconds from any origin, never running backwards.
  void SetSource(std::function<double()> seconds);

  static constexpr double PhysicsStep = 0.02;
  static constexpr double LongestFrame = 1;

  // The frame loop's part.
  void BeginFrame();
  bool TakePhysicsStep();

  static Clock& Current();

 private:
  std::function<double()> source;
  double start = 0, last = 0;
  double time = 0, awakeTime = 0, physicsTime = 0;
  float deltaTime = 0, unscaledDeltaTime = 0, timeScale = 1;
  long frameCount = 0;
};

}  // namespace Engine
