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
// Projects the point onto the ground plane.
constexpr Vector3 SetZeroY(const Vector3& value) { return SetY(value, 0); }
constexpr Vector3 AddY(const Vector3& value, float y) { return SetY(value, value.y + y); }
// The distance on the ground plane.
float DistancePlane(const Vector3& a, const Vector3& b);
// The length of the path through all points.
float Distance(std::span<const Vector3> values);
// Turns the point by `axis` times `angle`, as Euler angles in degrees.
Vector3 Rotate(const Vector3& point, const Vector3& axis, float angle);
// The same angle, from 0 to 360.
float NormalizeAngle(float value);

// `min` and `max` themselves are included.
constexpr bool IsBetween(int value, int min, int max) { return min <= value && value <= max; }
constexpr bool IsBetween(float value, float min, float max) { return min <= value && value <= max; }
template <class T, class... V>
constexpr bool In(const T& val, const V&... values) {
  return ((val == values) || ...);
}

constexpr Color SetAlpha(const Color& color, float alpha) { return color.WithAlpha(alpha); }
// The colour as 0xRRGGBBAA. Each channel is rounded down.
std::uint32_t ToUnsignedInt(const Color& color);
Color FromUnsignedInt(std::uint32_t value);
// The colour as 0xRRGGBB. Each channel is rounded to the nearest number.
int ColorToDecimal(const Color& color);
// The reverse of `ColorToDecimal`. A number of eight hexadecimal digits has an alpha, too. One of seven is invalid.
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

// Two 16-bit numbers, high byte first. Only the low 16 bits of each coordinate are kept.
constexpr std::array<std::uint8_t, 4> GetBytes(Vector2Int point) {
  return {std::uint8_t(point.x >> 8), std::uint8_t(point.x), std::uint8_t(point.y >> 8), std::uint8_t(point.y)};
}
constexpr Vector2Int FromBytes(std::span<const std::uint8_t> bytes, std::size_t offset) {
  return {bytes[offset] << 8 | bytes[offset + 1], bytes[offset + 2] << 8 | bytes[offset + 3]};
}

}  // namespace Tavi::ValueEx
