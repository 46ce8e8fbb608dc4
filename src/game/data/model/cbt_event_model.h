#pragma once
#include <optional>
#include <string>
#include <utility>

#include "core/timers.h"
#include "engine/reactive_property.h"

namespace Game {

// The points of the closed-beta event: today's, for matches and for time in the game, and those that can be collected.
class CBTEventModel {
 public:
  // `serverTime` is in seconds since 1970, and tells when the day ends.
  void Set(int newContentsPoint, int newPlayTimePoint, int newRemainReceivePoint, int remainSec, double serverTime);
  // Adds points for time in the game when they are due, and resets today's points at midnight.
  void UpdateTimer(double serverTime);
  // The seconds until midnight in Seoul.
  static float GetDailyRewardLimitResetTime(double serverTime);

  // Keeps the points for a match until they are shown: those received, and today's sum.
  void OnNotification(int receivePoint, int todayPoint) { notification = {receivePoint, todayPoint}; }
  // Empty if nothing was received.
  std::optional<std::pair<int, int>> TakeContentsGetResponse();

  std::string referralCode;
  Engine::ReactiveProperty<int> contentsPoint, playTimePoint, remainReceivePoint;
  Tavi::Timer connectionRewardTimer{true}, dailyRewardLimitResetTimer{true};

 private:
  std::optional<std::pair<int, int>> notification;
};

}  // namespace Game
