#include "engine/text_format.h"

#include <gtest/gtest.h>

#include <stdexcept>

using Engine::Format;

TEST(TextFormat, Formats) {
  struct {
    std::string made, expected;
  } cases[] = {
      {Format("{1} and {0}", "a", 2), "2 and a"},
      {Format("{0:D2}:{1:d2}.{2:D3}", 5, 123, 7), "05:123.007"},
      {Format("{0:f1} {1:n0} {2:0.0} {3:0.00}", 1.25, 1234567, 0.05, -2.345), "1.3 1,234,567 0.1 -2.35"},
      {Format("{0:0,0}|{1:0,0}|{2: 0,0}", 1234567, 5, 1000), "1,234,567|05| 1,000"},
      {Format("{0: ,0}", 1234567), " 1234567"},
      {Format("{0:P}", 0.256), "25.60 %"},
      {Format("{0:hh:mm} {1:hh:mm}", Engine::LocalTime{2026, 1, 1, 15, 7}, Engine::LocalTime{2026, 1, 1, 0, 30}),
       "03:07 12:30"},
      {Format("{0} {1} {{0}}", 0.1f, -3), "0.1 -3 {0}"},
  };
  for (auto& each : cases) EXPECT_EQ(each.made, each.expected);
  EXPECT_THROW(Format("{1}", 1), std::invalid_argument);
  EXPECT_THROW(Format("{", 1), std::invalid_argument);
}
