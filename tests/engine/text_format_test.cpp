/*
 * Checks that Format puts its arguments into numbered placeholders and shapes numbers and times by
 * the pattern after the colon. The texts are made while the table is built and compared
 * afterwards.
 */
#include "engine/text_format.h"

#include <gtest/gtest.h>

#include <cstdint>
#include <stdexcept>

using Engine::Format;

TEST(TextFormat, Formats) {
  // Halves are rounded away from zero: 1.25 becomes 1.3 and -0.05 becomes -0.1. A number that
  // rounds to zero loses its sign, so -0.04 becomes 0.0.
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
      // long identifiers and prices keep all their digits
      {Format("{0} {1:n0} {2}", INT64_MAX, INT64_MIN, UINT64_MAX),
       "9223372036854775807 -9,223,372,036,854,775,808 18446744073709551615"},
      {Format("{0} {1} {2} {3:0.0} {4:P}", 100000.f, 2e7, 1e-5f, 12, -1), "100000 20000000 0.00001 12.0 -100.00 %"},
      {Format("{0:0.0} {1:D2} {2:f1}", -0.04, -5, -0.05), "0.0 -05 -0.1"},
  };
  for (auto& each : cases) EXPECT_EQ(each.made, each.expected);
  // One argument only has the index 0.
  EXPECT_THROW(Format("{1}", 1), std::invalid_argument);
  // The brace is never closed.
  EXPECT_THROW(Format("{", 1), std::invalid_argument);
}
