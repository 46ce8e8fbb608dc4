#pragma once
#include <functional>

namespace Engine {

// The app's clocks, in seconds. All follow one source, which tests replace to drive them.
class Clock {
 public:
  Clock();

  // Unscaled time since the app's start. Moves on within a frame, and while the phone sleeps.
  double RealTime() const { return source() - start; }
  // Scaled time. Stays the same during a frame.
  double Time() const { return time; }
  // Unscaled time without the phone's sleep. Stays the same during a frame.
  double AwakeTime() const { return awakeTime; }
  // Moves on by `PhysicsStep` before each physics step.
  double PhysicsTime() const { return physicsTime; }
  float DeltaTime() const { return deltaTime; }
  float UnscaledDeltaTime() const { return unscaledDeltaTime; }
  long FrameCount() const { return frameCount; }

  void SetTimeScale(float scale) { timeScale = scale; }
  // `seconds` may count from any moment, but must never run backwards.
  void SetSource(std::function<double()> seconds);

  static constexpr double PhysicsStep = 0.02;
  static constexpr double LongestFrame = 1;  // longer frames count as this long, as when the phone slept

  // For the frame loop.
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
