// Timers that need no updates: each call reads the clock and computes the result.
#pragma once

namespace Tavi {

// Counts down. A new one has expired already.
class Timer {
 public:
  // Real time passes even while the game's time stands still.
  explicit Timer(bool realtime) : realtime(realtime) {}

  float RemainingSec() const;
  float RemainingSecClamp() const;
  bool IsExpired() const { return RemainingSec() <= 0; }
  bool IsPaused() const { return isPaused; }
  Timer& SetRemainingTimeSec(float seconds);
  void Pause();
  void Resume();
  float GetCurrentTime() const;

 private:
  bool realtime;
  float expiredSec = 0;
  bool isPaused = false;
  float pausedRemainingSec = 0;
};

// Counts up. Once paused, only a new start lets it run again.
class StopWatch {
 public:
  explicit StopWatch(bool realtime) : realtime(realtime) {}
  virtual ~StopWatch() = default;

  void Start();
  void Pause();
  float DeltaTime() const { return (isPaused ? pausedTime : GetCurrentTime()) - startTime; }
  // `Set` and `Add` change the time at which the stopwatch was started, or, while it is paused, the time of the pause.
  void Set(float value) { Moved() = value; }
  void Add(float value) { Moved() += value; }
  bool IsPaused() const { return isPaused; }
  virtual float GetCurrentTime() const;

 private:
  float& Moved() { return isPaused ? pausedTime : startTime; }

  bool realtime;
  float startTime = 0, pausedTime = 0;
  bool isPaused = false;
};

class StopWatchPhysics : public StopWatch {
 public:
  StopWatchPhysics() : StopWatch(false) {}
  float GetCurrentTime() const override;
};

}  // namespace Tavi
