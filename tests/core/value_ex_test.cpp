#include "core/value_ex.h"

#include <gtest/gtest.h>

#include "core/file_system.h"
#include "core/math_physics.h"
#include "core/sequence_ex.h"

using namespace Tavi;
using Engine::Color, Engine::Vector3;

namespace {

TEST(ValueEx, Geometry) {
  for (auto [angle, normal] : {std::pair{370.f, 10.f}, {-10, 350}, {720, 0}, {0, 0}, {360, 0}, {-360, 0}})
    EXPECT_EQ(ValueEx::NormalizeAngle(angle), normal) << angle;
  EXPECT_EQ(ValueEx::DistancePlane({0, 9, 0}, {3, -9, 4}), 5);
  EXPECT_EQ(ValueEx::Distance(std::vector<Vector3>{{0, 0, 0}, {0, 2, 0}, {3, 2, 0}}), 5);
  EXPECT_EQ(ValueEx::Distance({}), 0);
  EXPECT_LT(Engine::Distance(ValueEx::Rotate({0, 0, 1}, {0, 1, 0}, 90), {1, 0, 0}), 1e-6f);
}

TEST(ValueEx, Colours) {
  Color color(0.999f, 0.5f, 0.2f, 0.999f);
  EXPECT_EQ(ValueEx::ToUnsignedInt(color), 0xFE7F33FEu);  // rounded down
  EXPECT_EQ(ValueEx::ColorToDecimal(color), 0xFF8033);    // rounded
  EXPECT_EQ(ValueEx::FromUnsignedInt(0xFF003380), Color(1, 0, 0.2f, 128 / 255.f));
  EXPECT_EQ(ValueEx::TryDecimalToRGB(0x0A0A0A), Color(10 / 255.f, 10 / 255.f, 10 / 255.f));
  EXPECT_EQ(ValueEx::TryDecimalToRGB(-1), Color(1, 1, 1, 1));
  EXPECT_EQ(ValueEx::TryDecimalToRGB(0x1000000), std::nullopt);

  auto shifted = [](const Color& from, float h, float s, float v) {
    return ValueEx::ColorToDecimal(ValueEx::AddColorHSV(from, h, s, v));
  };
  EXPECT_EQ(shifted({1, 0, 0, 0.5f}, 0, 0, 0), 0xFF0000);
  EXPECT_EQ(shifted({1, 0, 0}, 120, 0, 0), 0x00FF00);
  EXPECT_EQ(shifted({1, 0, 0}, -60, 0, 0), 0xFF00FF);
  EXPECT_EQ(shifted({0, 0, 1}, 180, 0, 0), 0xFFFF00);
  EXPECT_EQ(shifted({1, 0, 0}, 0, -50, -20), 0xCC6666);
  EXPECT_EQ(shifted({0.2f, 0.4f, 0.6f}, 0, 0, 0), 0x336699);
  EXPECT_EQ(ValueEx::AddColorHSV({1, 0, 0, 0.5f}, 0, 0, 0).a, 1);
}

TEST(ValueEx, ColourTags) {
  EXPECT_EQ(ValueEx::AddColoring("gold", {1, 0.8f, 0, 0.5f}), "<#FFCC00>gold</color>");
  for (auto [text, plain] : {std::pair{"<#FFCC00>gold</color> and <#1>more</color>", "gold and more"},
                             {"<#1>a<b></color>", "<#1>a<b></color>"},
                             {"<#<#1>a</color>", "a"},
                             {"<#1>a<#2>b</color></color>", "<#1>ab</color>"},
                             {"1 <#2", "1 <#2"},
                             {"", ""}})
    EXPECT_EQ(ValueEx::RemoveColoring(text), plain) << text;
}

TEST(ValueEx, TimesAndSizes) {
  EXPECT_EQ(ValueEx::ToStringFormatTimeHMS(59.2), "00:01:00");
  EXPECT_EQ(ValueEx::ToStringFormatTimeHMS(86400 + 3661), "01:01:01");
  EXPECT_EQ(ValueEx::ToStringFormatTimeMS(3661), "61:01");
  EXPECT_EQ(ValueEx::ToStringFormatTimerMSM(3661.0456), "61:01.046");

  using Size = std::pair<std::string, std::string>;
  for (auto& [bytes, text] : std::initializer_list<std::pair<std::int64_t, Size>>{{0, {"0", "B"}},
                                                                                  {1023, {"1023", "B"}},
                                                                                  {1024, {"1.0", "KB"}},
                                                                                  {1536, {"1.5", "KB"}},
                                                                                  {1 << 20, {"1.0", "MB"}},
                                                                                  {5ll << 29, {"2.5", "GB"}},
                                                                                  {1ll << 40, {"1099511627776", ""}}})
    EXPECT_EQ(ValueEx::ToStringByteSize(bytes), text) << bytes;
}

TEST(SequenceEx, ASecondKeyBreaksTiesOnly) {
  struct Item {
    int grade;
    float price;
    char name;
  };
  const std::vector<Item> items = {{2, 5, 'a'}, {1, 5, 'b'}, {2, 7, 'c'}, {1, 5, 'd'}, {1, 9, 'e'}};
  auto names = [](const std::vector<Item>& list) {
    std::string text;
    for (auto& item : list) text += item.name;
    return text;
  };
  auto byGrade = SequenceEx::SortBy(items, &Item::grade);
  EXPECT_EQ(names(byGrade), "bdeac");
  EXPECT_EQ(names(SequenceEx::SortByDescending(byGrade, &Item::price)), "ebdca");
  EXPECT_EQ(names(SequenceEx::SortBy(items, &Item::price, true)), "ecabd");
}

TEST(FileSystem, Paths) {
  EXPECT_EQ(FileSystem::CombinePath("a/", "/b/", "c"), "a/b/c");
  EXPECT_EQ(FileSystem::CombinePath("\\\\a\\b\\", "c\\d/"), "//a/b/c/d");
  EXPECT_EQ(FileSystem::CombinePath("a", "", "b"), "a//b");
  EXPECT_EQ(FileSystem::CombinePath(), "");
  EXPECT_EQ(FileSystem::GetDirectoryName("a/b/c.csv"), "a/b");
  EXPECT_EQ(FileSystem::GetDirectoryName("c.csv"), "");
}

TEST(MathPhysics, ThrownUpAndBack) {
  // Up at 10 m/s under -10 m/s²: 3.75 m high after half a second, and again a second later.
  EXPECT_EQ(MathPhysics::CalculateTime(10, -10, 3.75f, false), 0.5f);
  EXPECT_EQ(MathPhysics::CalculateTime(10, -10, 3.75f, true), 1.5f);
  EXPECT_EQ(MathPhysics::CalculatePosition({2, 10, 0}, {0, -10, 0}, 0.5f), Vector3(1, 3.75f, 0));
}

}  // namespace
