#pragma once
#include <functional>

namespace Engine {

// The date and time of day that the device shows.
struct LocalTime {
  int year = 1970, month = 1, day = 1, hour = 0, minute = 0, second = 0, millisecond = 0;

  int MillisecondsSinceMidnight() const { return ((hour * 60 + minute) * 60 + second) * 1000 + millisecond; }

  static LocalTime Now();
  // For tests. An empty function goes back to the device's clock.
  static void SetSource(std::function<LocalTime()> source);
};

}  // namespace Engine
