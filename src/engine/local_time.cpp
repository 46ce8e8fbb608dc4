#include "engine/local_time.h"

#include <chrono>
#include <ctime>

#include "engine/class_wide.h"

namespace Engine {

namespace {
struct Source {
  std::function<LocalTime()> now;
};
}  // namespace

void LocalTime::SetSource(std::function<LocalTime()> source) { ClassWide<Source>().now = std::move(source); }

LocalTime LocalTime::Now() {
  if (auto& now = ClassWide<Source>().now) return now();
  auto moment = std::chrono::system_clock::now();
  std::time_t seconds = std::chrono::system_clock::to_time_t(moment);
  auto since = std::chrono::duration_cast<std::chrono::milliseconds>(moment.time_since_epoch()).count();
  std::tm parts{};
  ::tzset();  // notices when the phone has changed its time zone
  localtime_r(&seconds, &parts);
  return {parts.tm_year + 1900, parts.tm_mon + 1, parts.tm_mday,    parts.tm_hour,
          parts.tm_min,         parts.tm_sec,     int(since % 1000)};
}

}  // namespace Engine
