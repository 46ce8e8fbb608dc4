/*
 * Keeps the points of an event up to date between server messages. `Set` takes over the given
 * state, and `UpdateTimer` then resets the daily points and credits those for time played.
 */
#include "data/model/cbt_event_model.h"

#include <algorithm>
#include <cmath>

#include "data/design/client_config.h"
#include "flow/world/world_manager.h"

namespace Game {

void CBTEventModel::Set(int newContentsPoint, int newPlayTimePoint, int newRemainReceivePoint, int remainSec) {
  contentsPoint.Set(newContentsPoint);
  playTimePoint.Set(newPlayTimePoint);
  remainReceivePoint.Set(newRemainReceivePoint);
  connectionRewardTimer.SetRemainingTimeSec(float(remainSec));
  dailyRewardLimitResetTimer.SetRemainingTimeSec(GetDailyRewardLimitResetTime());
}

float CBTEventModel::GetDailyRewardLimitResetTime() const {
  constexpr double day = 86400, offset = 9 * 3600;
  // Shifts the day by nine hours: at 50000 seconds into an unshifted day, 82400 have passed here
  // and 4000 remain.
  double local = WorldManager::Instance().ServerTime.CurrentTime() + offset;
  return float(day - std::fmod(local, day));
}

std::optional<std::pair<int, int>> CBTEventModel::TakeContentsGetResponse() {
  // Taking clears the notification, so it is reported once. One whose first number is 0 is
  // dropped.
  auto taken = std::exchange(notification, std::nullopt);
  return taken && taken->first != 0 ? taken : std::nullopt;
}

void CBTEventModel::UpdateTimer() {
  if (dailyRewardLimitResetTimer.IsExpired()) {
    // A late step shortens the next day, so that it ends on time.
    dailyRewardLimitResetTimer.SetRemainingTimeSec(GetDailyRewardLimitResetTime() +
                                                   dailyRewardLimitResetTimer.RemainingSec());
    playTimePoint.Set(0);
    contentsPoint.Set(0);
  }
  if (!connectionRewardTimer.IsExpired()) return;
  auto& design = DesignManager::CBTEvent();
  // Restarts even when the cap is reached. An overrun shortens the next interval.
  connectionRewardTimer.SetRemainingTimeSec(connectionRewardTimer.RemainingSec() + float(design.accessTimeSec));
  // Both kinds of points share the cap: with a cap of 100 and 95 used, a reward of 10 is cut to 5.
  int free = design.dailyCap - contentsPoint.Value() - playTimePoint.Value();
  int earned = std::min(free, design.accessTimeRewardCount);
  if (earned <= 0) return;
  playTimePoint.Set(playTimePoint.Value() + earned);
  remainReceivePoint.Set(remainReceivePoint.Value() + earned);
}

}  // namespace Game
