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
  for (int at = int(digits.size()) - 3; at > 0; at -= 3) digits.insert(std::size_t(at), ",");
  return digits;
}

// Halves are rounded away from zero.
std::string ToDigits(double number, int decimals, int minDigits, bool grouped) {
  double scale = std::pow(10., decimals), rounded = std::round(std::fabs(number) * scale) / scale;
  char buffer[400];
  std::snprintf(buffer, sizeof buffer, "%.*f", decimals, rounded);
  std::string text = buffer, fraction;
  if (auto point = text.find('.'); point != text.npos) {
    fraction = text.substr(point);
    text.resize(point);
  }
  if (int(text.size()) < minDigits) text.insert(0, std::size_t(minDigits) - text.size(), '0');
  if (grouped) text = WithGroups(text);
  return (number < 0 && rounded > 0 ? "-" : "") + text + fraction;
}

std::string TwoDigits(int value) { return (value < 10 ? "0" : "") + std::to_string(value); }

}  // namespace

std::string FormatValue::ToText() const {
  if (kind == Kind::Text) return std::string(text);
  if (kind == Kind::Time) return TwoDigits(time.hour) + ":" + TwoDigits(time.minute) + ":" + TwoDigits(time.second);
  if (kind == Kind::Whole) return ToDigits(number, 0, 1, false);
  char buffer[64];
  auto [end, error] = std::to_chars(buffer, buffer + sizeof buffer, float(number));
  return {buffer, end};
}

std::string FormatValue::ToText(std::string_view format) const {
  if (format.empty() || kind == Kind::Text) return ToText();
  bool standard = std::isalpha(format[0]) && (format.size() == 1 || std::isdigit(format[1]));
  if (!standard || kind == Kind::Time) return ByPattern(format);
  int digits = format.size() > 1 ? std::stoi(std::string(format.substr(1))) : -1;
  switch (std::tolower(format[0])) {
    case 'd':
      return ToDigits(number, 0, std::max(digits, 1), false);
    case 'f':
      return ToDigits(number, digits < 0 ? 2 : digits, 1, false);
    case 'n':
      return ToDigits(number, digits < 0 ? 2 : digits, 1, true);
    case 'p':
      return ToDigits(number * 100, digits < 0 ? 2 : digits, 1, true) + " %";
  }
  throw std::invalid_argument("there is no number format " + std::string(format));
}

std::string FormatValue::ByPattern(std::string_view pattern) const {
  if (kind == Kind::Time) {
    std::string result(pattern);
    auto replace = [&](const char* sign, int value) {
      if (auto at = result.find(sign); at != result.npos) result.replace(at, 2, TwoDigits(value));
    };
    replace("hh", (time.hour + 11) % 12 + 1);
    replace("HH", time.hour);
    replace("mm", time.minute);
    replace("ss", time.second);
    return result;
  }
  auto first = pattern.find('0');
  if (first == pattern.npos) return std::string(pattern);
  auto last = pattern.rfind('0');
  auto digits = pattern.substr(first, last - first + 1);
  auto point = digits.find('.');
  int decimals = point == digits.npos ? 0 : int(digits.size() - point - 1);
  auto whole = digits.substr(0, point);
  int minDigits = int(std::count(whole.begin(), whole.end(), '0'));
  // A comma before the digits groups nothing, and isn't shown.
  std::string before(pattern.substr(0, first));
  std::erase(before, ',');
  return before + ToDigits(number, decimals, minDigits, whole.find(',') != whole.npos) +
         std::string(pattern.substr(last + 1));
}

std::string FormatList(std::string_view format, std::initializer_list<FormatValue> arguments) {
  std::string result;
  for (std::size_t i = 0; i < format.size(); ++i) {
    char c = format[i];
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
      if (error != std::errc() || stop != number.data() + number.size() || index >= arguments.size())
        throw std::invalid_argument("no argument for {" + std::string(item) + "} in \"" + std::string(format) + "\"");
      result += arguments.begin()[index].ToText(colon == item.npos ? "" : item.substr(colon + 1));
      i = end;
    } else {
      result += c;
    }
  }
  return result;
}

}  // namespace Engine
