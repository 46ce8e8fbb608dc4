#pragma once
#include "engine/text_format.h"

namespace Tavi {

// Returns "01:05:09", or "2.03:00:00" from one day on.
inline std::string DurationText(int seconds) {
  auto time = Engine::Format("{0:D2}:{1:D2}:{2:D2}", seconds / 3600 % 24, seconds / 60 % 60, seconds % 60);
  int days = seconds / 86400;
  return days ? Engine::Format("{0}.{1}", days, time) : time;
}

}  // namespace Tavi
