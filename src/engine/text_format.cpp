/*
 * Formats numbers, times and texts by short format strings. `FormatList` copies the text and hands
 * what follows the colon in each brace to `FormatValue::ToText`, which chooses between a standard
 * format, a pattern and the plain form. Except for fractions without a format, numbers end up in
 * `ToDigits`, which alone decides on rounding, padding, grouping and the sign.
 */
#include "engine/text_format.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <stdexcept>

namespace Engine {

namespace {

std::string WithGroups(std::string digits) {
  // Goes from right to left, so that an inserted comma doesn't shift the places still to come:
  // 1234567 becomes 1234,567 and then 1,234,567. Three digits or fewer stay as they are.
  for (int at = int(digits.size()) - 3; at > 0; at -= 3) digits.insert(std::size_t(at), ",");
  return digits;
}

// Halves are rounded away from zero.
std::string Rounded(double number, int decimals) {
  double scale = std::pow(10., decimals);
  char buffer[400];
  // `snprintf` alone usually rounds an exact half to even, giving 0.12 for 0.125 with two
  // decimals. Rounding 12.5 to 13 first gives 0.13.
  std::snprintf(buffer, sizeof buffer, "%.*f", decimals, std::round(number * scale) / scale);
  return buffer;
}

std::string TwoDigits(int value) { return (value < 10 ? "0" : "") + std::to_string(value); }

}  // namespace

// Works on the number without its sign, split at the point. For -1234.5 with two decimals and
// groups, `digits` is 1234 and `rest` is .50, which gives -1,234.50.
std::string FormatValue::ToDigits(int decimals, int minDigits, bool grouped) const {
  std::string digits = kind == Kind::Whole ? std::to_string(whole) : Rounded(std::fabs(fraction), decimals), rest;
  if (kind == Kind::Whole && decimals > 0) rest = "." + std::string(std::size_t(decimals), '0');
  if (auto point = digits.find('.'); point != digits.npos) {
    rest = digits.substr(point);
    digits.resize(point);
  }
  // Judged after rounding, so that -0.04 with one decimal gives 0.0 and not -0.0.
  bool isZero = (digits + rest).find_first_not_of("0.") == digits.npos;
  // Padding comes before grouping, so that the added zeros are grouped too: 12 with four digits
  // becomes 0,012.
  if (int(digits.size()) < minDigits) digits.insert(0, std::size_t(minDigits) - digits.size(), '0');
  if (grouped) digits = WithGroups(digits);
  return ((negative || fraction < 0) && !isZero ? "-" : "") + digits + rest;
}

std::string FormatValue::ToText() const {
  if (kind == Kind::Text) return std::string(text);
  if (kind == Kind::Time) return TimeByPattern("HH:mm:ss");
  if (kind == Kind::Whole) return ToDigits(0, 1, false);
  char buffer[1100];  // long enough for the smallest double
  auto end = buffer + sizeof buffer;
  // Writes the fewest digits that identify the value in its own type. A float of 0.1 treated as a
  // double would show many more.
  end = (kind == Kind::Single ? std::to_chars(buffer, end, float(fraction), std::chars_format::fixed)
                              : std::to_chars(buffer, end, fraction, std::chars_format::fixed))
            .ptr;
  return {buffer, end};
}

std::string FormatValue::ToText(std::string_view format) const {
  if (format.empty() || kind == Kind::Text) return ToText();
  // One letter, alone or followed by a digit. Anything else, such as "0.0", is a pattern.
  bool standard = std::isalpha(format[0]) && (format.size() == 1 || std::isdigit(format[1]));
  if (kind == Kind::Time) return TimeByPattern(format);
  if (!standard) return ByPattern(format);
  // -1 means that the format gives no number of digits, and each case then takes its own default.
  int digits = format.size() > 1 ? std::stoi(std::string(format.substr(1))) : -1;
  switch (std::tolower(format[0])) {
    case 'd':
      return ToDigits(0, std::max(digits, 1), false);
    case 'f':
      return ToDigits(digits < 0 ? 2 : digits, 1, false);
    case 'n':
      return ToDigits(digits < 0 ? 2 : digits, 1, true);
    case 'p':
      // 0.256 with P1 becomes 25.6 %. A whole number is stored without its sign, which is put back
      // here.
      return FormatValue(100 * (kind == Kind::Whole ? double(whole) * (negative ? -1 : 1) : fraction))
                 .ToDigits(digits < 0 ? 2 : digits, 1, true) +
             " %";
  }
  throw std::invalid_argument("there is no number format " + std::string(format));
}

std::string FormatValue::TimeByPattern(std::string_view pattern) const {
  std::string result(pattern);
  auto replace = [&](const char* sign, int value) {
    // Replaces only the first place where the sign occurs.
    if (auto at = result.find(sign); at != result.npos) result.replace(at, 2, TwoDigits(value));
  };
  // Hours 0 and 12 both give 12, and 13 gives 1.
  replace("hh", (time.hour + 11) % 12 + 1);
  replace("HH", time.hour);
  replace("mm", time.minute);
  replace("ss", time.second);
  return result;
}

// The part from the first to the last zero describes the number, and the text around it is kept.
// "0,0.00 km" means two decimals, at least two whole digits and groups, so 1234.5 becomes
// "1,234.50 km". A pattern without a zero is returned as it is, without the number.
std::string FormatValue::ByPattern(std::string_view pattern) const {
  auto first = pattern.find('0');
  if (first == pattern.npos) return std::string(pattern);
  auto last = pattern.rfind('0');
  auto digits = pattern.substr(first, last - first + 1);
  auto point = digits.find('.');
  int decimals = point == digits.npos ? 0 : int(digits.size() - point - 1);
  auto whole = digits.substr(0, point);
  int minDigits = int(std::count(whole.begin(), whole.end(), '0'));
  // A comma before the digits has no meaning, and isn't shown.
  std::string before(pattern.substr(0, first));
  std::erase(before, ',');
  return before + ToDigits(decimals, minDigits, whole.find(',') != whole.npos) + std::string(pattern.substr(last + 1));
}

std::string FormatList(std::string_view format, std::initializer_list<FormatValue> arguments) {
  std::string result;
  for (std::size_t i = 0; i < format.size(); ++i) {
    char c = format[i];
    // A doubled brace stands for one. A single closing brace outside an item is copied.
    if ((c == '{' || c == '}') && i + 1 < format.size() && format[i + 1] == c) {
      result += c;
      ++i;
    } else if (c == '{') {
      auto end = format.find('}', i);
      if (end == format.npos) throw std::invalid_argument("a brace is not closed in \"" + std::string(format) + "\"");
      auto item = format.substr(i + 1, end - i - 1);
      auto colon = item.find(':');
      std::size_t index = 0;
      auto number = item.substr(0, colon);
      auto [stop, error] = std::from_chars(number.data(), number.data() + number.size(), index);
      // The index must be all digits up to the colon, so "{}" and "{0 }" throw just like an index
      // that is too high.
      if (error != std::errc() || stop != number.data() + number.size() || index >= arguments.size())
        throw std::invalid_argument("no argument for {" + std::string(item) + "} in \"" + std::string(format) + "\"");
      result += arguments.begin()[index].ToText(colon == item.npos ? "" : item.substr(colon + 1));
      // The loop's own step then moves past the closing brace.
      i = end;
    } else {
      result += c;
    }
  }
  return result;
}

}  // namespace Engine
