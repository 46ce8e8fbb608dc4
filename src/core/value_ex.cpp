/*
 * Measures paths and angles, converts and shifts colours, and formats times and sizes. The
 * functions share no state, so they can be called in any order. Colours are packed into integers
 * for storage and text tags, and turned into hue, saturation and value only while `AddColorHSV`
 * shifts them. The time texts first reduce the seconds to whole units within one day and then
 * print them through `Clock`.
 */
#include "core/value_ex.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

namespace Tavi::ValueEx {

float DistancePlane(const Vector3& a, const Vector3& b) { return Engine::Distance(SetZeroY(a), SetZeroY(b)); }

float Distance(std::span<const Vector3> values) {
  float sum = 0;
  // Starting at 1 gives a sum of 0 for an empty list or a single point.
  for (std::size_t i = 1; i < values.size(); ++i) sum += Engine::Distance(values[i - 1], values[i]);
  return sum;
}

Vector3 Rotate(const Vector3& point, const Vector3& axis, float angle) {
  return Engine::Quaternion::FromEuler(axis * angle) * point;
}

float NormalizeAngle(float value) {
  // Leaves a value above -360 and up to 0, which the next line lifts if it is negative: 370
  // becomes -350 and then 10, -90 becomes 270, and 360 becomes 0.
  value -= 360 * std::ceil(value / 360);
  return value < 0 ? value + 360 : value;
}

std::uint32_t ToUnsignedInt(const Color& color) {
  // Unsigned, because a red of 128 or more, shifted by 24 bits, doesn't fit into a signed int.
  auto byte = [](float part) { return std::uint32_t(Engine::Clamp01(part) * 255); };
  return byte(color.r) << 24 | byte(color.g) << 16 | byte(color.b) << 8 | byte(color.a);
}

Color FromUnsignedInt(std::uint32_t value) { return Color::FromHex(value >> 8, float(value & 255) / 255); }

int ColorToDecimal(const Color& color) {
  auto byte = [](float part) { return Engine::RoundToInt(Engine::Clamp01(part) * 255); };
  return byte(color.r) << 16 | byte(color.g) << 8 | byte(color.b);
}

std::optional<Color> TryDecimalToRGB(int value) {
  // An eight-digit colour with a red of 128 or more arrives as a negative int. The cast brings its
  // digits back: -1 is 0xFFFFFFFF, opaque white.
  auto digits = std::uint32_t(value);
  if (digits <= 0xFFFFFF) return Color::FromHex(digits);
  if (digits <= 0xFFFFFFF) return std::nullopt;
  return FromUnsignedInt(digits);
}

namespace {

// Each 0 to 1.
struct Hsv {
  float h, s, v;
};

Hsv ToHsv(const Color& color) {
  float max = std::max({color.r, color.g, color.b}), range = max - std::min({color.r, color.g, color.b});
  // Grey has no hue, and the divisions below would be by zero.
  if (range == 0) return {0, 0, max};
  // The hue in sixths of the circle, counted from the strongest channel: red at 0, green at 2,
  // blue at 4. Only the red case can be negative: (1, 0, 0.5) gives -0.5, which wraps to about
  // 0.917.
  float sixth = max == color.r   ? (color.g - color.b) / range
                : max == color.g ? 2 + (color.b - color.r) / range
                                 : 4 + (color.r - color.g) / range;
  return {sixth < 0 ? sixth / 6 + 1 : sixth / 6, range / max, max};
}

Color ToColor(const Hsv& hsv) {
  // Each channel falls from `v` towards `v * (1 - s)` depending on its distance from the hue. For
  // pure red, offset 5 gives 1, while 3 and 1 give 0.
  auto channel = [&](float offset) {
    float k = std::fmod(offset + hsv.h * 6, 6.f);
    return hsv.v - hsv.v * hsv.s * Engine::Clamp01(std::min(k, 4 - k));
  };
  return {channel(5), channel(3), channel(1)};
}

std::string Clock(const char* format, std::int64_t a, std::int64_t b, std::int64_t c = 0) {
  char text[80];
  std::snprintf(text, sizeof text, format, int(a), int(b), int(c));
  return text;
}

constexpr int daySeconds = 24 * 60 * 60;

}  // namespace

Color AddColorHSV(const Color& colorMax, float h, float s, float v) {
  auto hsv = ToHsv(colorMax);
  hsv.h += h / 360;
  // One correction is enough for shifts of up to a full turn: 350 degrees plus 20 becomes 10.
  if (hsv.h < 0)
    hsv.h += 1;
  else if (hsv.h > 1)
    hsv.h -= 1;
  return ToColor({hsv.h, Engine::Clamp01(hsv.s + s / 100), Engine::Clamp01(hsv.v + v / 100)});
}

std::string AddColoring(std::string_view text, const Color& color) {
  char tag[16];
  // Padding to six digits keeps dark colours valid: pure blue is 0000FF.
  std::snprintf(tag, sizeof tag, "<#%06X>", unsigned(ColorToDecimal(color)));
  return tag + std::string(text) + "</color>";
}

std::string RemoveColoring(std::string_view text) {
  constexpr std::string_view close = "</color>";
  std::string result;
  for (std::size_t open; (open = text.find("<#")) != text.npos;) {
    result += text.substr(0, open);
    text.remove_prefix(open);
    // Without a closing `>`, `inner` is empty and the tag is kept as text.
    auto inner = text.substr(std::min(text.find('>'), text.size() - 1) + 1);
    auto length = std::min(inner.find('<'), inner.size());
    // Only a pair with no other tag inside is removed: `<#FF0000>Hi</color>` becomes `Hi`.
    if (inner.substr(length).starts_with(close)) {
      result += inner.substr(0, length);
      text = inner.substr(length + close.size());
    } else {
      // Steps over one character, so the loop moves on and can still find a pair further inside.
      result += '<';
      text.remove_prefix(1);
    }
  }
  return result.append(text);
}

std::string ToStringFormatTimeHMS(double seconds) {
  auto whole = std::int64_t(std::ceil(seconds)) % daySeconds;
  return Clock("%02d:%02d:%02d", whole / 3600, whole / 60 % 60, whole % 60);
}

std::string ToStringFormatTimeMS(double seconds) {
  auto whole = std::int64_t(std::ceil(seconds)) % daySeconds;
  // Minutes run past 59, since there is no hour field: 3600 seconds give 60:00.
  return Clock("%02d:%02d", whole / 60, whole % 60);
}

std::string ToStringFormatTimerMSM(double seconds) {
  std::int64_t thousandths = std::llround(seconds * 1000) % (daySeconds * 1000);
  return Clock("%02d:%02d.%03d", thousandths / 60000, thousandths / 1000 % 60, thousandths % 1000);
}

std::pair<std::string, std::string> ToStringByteSize(std::int64_t value) {
  if (value < 1024) return {std::to_string(value), "B"};
  std::int64_t unit = 1024;
  for (auto name : {"KB", "MB", "GB"}) {
    if (value < unit * 1024) {
      // Adding half a unit rounds to the nearest tenth: 1536 bytes give 15 tenths, shown as 1.5
      // KB.
      auto tenths = (value * 10 + unit / 2) / unit;
      return {std::to_string(tenths / 10) + "." + std::to_string(tenths % 10), name};
    }
    unit *= 1024;
  }
  // From 1024 GB on, the plain number of bytes is returned without a unit.
  return {std::to_string(value), ""};
}

}  // namespace Tavi::ValueEx
