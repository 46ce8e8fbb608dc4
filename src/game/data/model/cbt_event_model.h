#pragma once
#include <optional>
#include <string>
#include <utility>

#include "core/timers.h"
#include "engine/reactive_property.h"

namespace Game {

// The points of the closed-beta event: today's, by play and by time, and those to be collected.
class CBTEventModel {
 public:
  // The server's time, in seconds since 1970, tells when the day ends.
  void Set(int newContentsPoint, int newPlayTimePoint, int newRemainReceivePoint, int remainSec, double serverTime);
  // Gives what the time since the last step has earned.
  void UpdateTimer(double serverTime);
  // Until midnight in Seoul.
  static float GetDailyRewardLimitResetTime(double serverTime);

  // Points for a match, to be shown once: received, and today's sum.
  void OnNotification(int receivePoint, int todayPoint) { notification = {receivePoint, todayPoint}; }
  // None when nothing was received.
  std::optional<std::pair<int, int>> TakeContentsGetResponse();

  std::string referralCode;
  Engine::ReactiveProperty<int> contentsPoint, playTimePoint, remainReceivePoint;
  Tavi::Timer connectionRewardTimer{true}, dailyRewardLimitResetTimer{true};

 private:
  std::optional<std::pair<int, int>> notification;
};

}  // namespace Game
