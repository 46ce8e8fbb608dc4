/*
 * Counts today's event points against a daily cap. `Set` loads the server's values and starts two
 * countdowns, and `UpdateTimer`, called repeatedly, moves them on: the day's reset comes first, so
 * that a time reward due in the same call counts towards the new day. Match results wait
 * separately and don't change the totals.
 */
#include "game/data/model/cbt_event_model.h"

#include <algorithm>
#include <cmath>

#include "rules/design/client_config.h"

namespace Game {

void CBTEventModel::Set(int newContentsPoint, int newPlayTimePoint, int newRemainReceivePoint, int remainSec,
                        double serverTime) {
  contentsPoint.Set(newContentsPoint);
  playTimePoint.Set(newPlayTimePoint);
  remainReceivePoint.Set(newRemainReceivePoint);
  connectionRewardTimer.SetRemainingTimeSec(float(remainSec));
  dailyRewardLimitResetTimer.SetRemainingTimeSec(GetDailyRewardLimitResetTime(serverTime));
}

float CBTEventModel::GetDailyRewardLimitResetTime(double serverTime) {
  constexpr double day = 86400, offset = 9 * 3600;
  double local = serverTime + offset;
  // With `serverTime` 0 the local time is 32400, which leaves 54000 seconds. At midnight itself
  // this gives 86400, not 0.
  return float(day - std::fmod(local, day));
}

std::optional<std::pair<int, int>> CBTEventModel::TakeContentsGetResponse() {
  auto taken = std::exchange(notification, std::nullopt);
  return taken && taken->first != 0 ? taken : std::nullopt;
}

void CBTEventModel::UpdateTimer(double serverTime) {
  if (dailyRewardLimitResetTimer.IsExpired()) {
    // If this call comes late, the next reset comes early by the same time.
    dailyRewardLimitResetTimer.SetRemainingTimeSec(GetDailyRewardLimitResetTime(serverTime) +
                                                   dailyRewardLimitResetTimer.RemainingSec());
    playTimePoint.Set(0);
    contentsPoint.Set(0);
  }
  if (!connectionRewardTimer.IsExpired()) return;
  auto& design = DesignManager::CBTEvent();
  connectionRewardTimer.SetRemainingTimeSec(connectionRewardTimer.RemainingSec() + float(design.accessTimeSec));
  // Match and time points share one cap: with a cap of 100, 60 and 35 leave 5, so a reward of 10
  // adds only 5.
  int free = design.dailyCap - contentsPoint.Value() - playTimePoint.Value();
  int earned = std::min(free, design.accessTimeRewardCount);
  if (earned <= 0) return;
  playTimePoint.Set(playTimePoint.Value() + earned);
  remainReceivePoint.Set(remainReceivePoint.Value() + earned);
}

}  // namespace Game
