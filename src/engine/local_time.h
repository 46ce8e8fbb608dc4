#pragma once
#include <functional>

namespace Engine {

// The device's clock on the wall.
struct LocalTime {
  int year = 1970, month = 1, day = 1, hour = 0, minute = 0, second = 0, millisecond = 0;

  int MillisecondsSinceMidnight() const { return ((hour * 60 + minute) * 60 + second) * 1000 + millisecond; }

  static LocalTime Now();
  // Tests set the clock; an empty function gives it back to the device.
  static void SetSource(std::function<LocalTime()> source);
};

}  // namespace Engine
