// Small operations on vectors, angles, colours and numbers, and the texts that show times and sizes.
#pragma once
#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>

#include "core/vector2_int.h"
#include "engine/maths.h"

namespace Tavi::ValueEx {

using Engine::Color, Engine::Vector3;

constexpr Vector3 SetX(const Vector3& value, float x) { return {x, value.y, value.z}; }
constexpr Vector3 SetY(const Vector3& value, float y) { return {value.x, y, value.z}; }
constexpr Vector3 SetZ(const Vector3& value, float z) { return {value.x, value.y, z}; }
// Onto the ground plane.
constexpr Vector3 SetZeroY(const Vector3& value) { return SetY(value, 0); }
constexpr Vector3 AddY(const Vector3& value, float y) { return SetY(value, value.y + y); }
// On the ground plane.
float DistancePlane(const Vector3& a, const Vector3& b);
// Of the path through all points.
float Distance(std::span<const Vector3> values);
// By `angle` degrees about each axis, in Euler order.
Vector3 Rotate(const Vector3& point, const Vector3& axis, float angle);
// Into [0, 360).
float NormalizeAngle(float value);

// Both ends included.
constexpr bool IsBetween(int value, int min, int max) { return min <= value && value <= max; }
constexpr bool IsBetween(float value, float min, float max) { return min <= value && value <= max; }
template <class T, class... V>
constexpr bool In(const T& val, const V&... values) {
  return ((val == values) || ...);
}

constexpr Color SetAlpha(const Color& color, float alpha) { return color.WithAlpha(alpha); }
// 0xRRGGBBAA; each channel is cut, not rounded.
std::uint32_t ToUnsignedInt(const Color& color);
Color FromUnsignedInt(std::uint32_t value);
// 0xRRGGBB, rounded.
int ColorToDecimal(const Color& color);
// Its reverse. Numbers of eight hexadecimal digits hold an alpha too; none for those of seven.
std::optional<Color> TryDecimalToRGB(int value);
// Moves the hue by degrees, saturation and value by percent. The result is opaque.
Color AddColorHSV(const Color& colorMax, float h, float s, float v);

std::string AddColoring(std::string_view text, const Color& color);
std::string RemoveColoring(std::string_view text);

// Whole days are not shown. Seconds are rounded up.
std::string ToStringFormatTimeHMS(double seconds);
std::string ToStringFormatTimeMS(double seconds);
// Minutes, seconds and milliseconds.
std::string ToStringFormatTimerMSM(double seconds);
// The number and its unit.
std::pair<std::string, std::string> ToStringByteSize(std::int64_t value);

// Two 16-bit numbers, high byte first. Coordinates keep their low 16 bits.
constexpr std::array<std::uint8_t, 4> GetBytes(Vector2Int point) {
  return {std::uint8_t(point.x >> 8), std::uint8_t(point.x), std::uint8_t(point.y >> 8), std::uint8_t(point.y)};
}
constexpr Vector2Int FromBytes(std::span<const std::uint8_t> bytes, std::size_t offset) {
  return {bytes[offset] << 8 | bytes[offset + 1], bytes[offset + 2] << 8 | bytes[offset + 3]};
}

}  // namespace Tavi::ValueEx
