/*
 * Reads JSON numbers into integer fields and expects an exception for values outside the field's
 * range, whether they are written as integers or as decimals.
 */
#include "engine/json_fields.h"

#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

using namespace Engine;

TEST(JsonFields, NumbersMustFit) {
  struct Reply : Record {
    FIELDS(Record, small, large)
    std::int8_t small = 0;
    std::uint64_t large = 0;
  } reply;
  auto read = [&](const char* text) { ReadJson(nlohmann::json::parse(text), FieldsOf(reply)); };
  read(R"({"small": -128.0, "large": 1e18})");
  EXPECT_EQ(reply.small, -128);
  EXPECT_EQ(reply.large, 1000000000000000000u);
  // An int8 ends at 127 and -128, and the unsigned field takes nothing below zero. The huge values
  // must be refused before they are converted, as such a conversion is undefined in C++.
  for (auto* text : {R"({"small": 128.0})", R"({"small": -1e300})", R"({"large": 1e52})", R"({"large": -1.5})",
                     R"({"small": 300})", R"({"small": -129})", R"({"large": -1})"})
    EXPECT_THROW(read(text), std::out_of_range) << text;
  read(R"({"small": null})");
  EXPECT_EQ(reply.small, -128) << "null is a field that isn't there";
}
