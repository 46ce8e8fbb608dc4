#pragma once
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>

#include "engine/local_time.h"

namespace Engine {

// An argument of a formatted text.
class FormatValue {
 public:
  FormatValue(std::string_view text) : kind(Kind::Text), text(text) {}
  FormatValue(const std::string& text) : FormatValue(std::string_view(text)) {}
  FormatValue(const char* text) : FormatValue(std::string_view(text)) {}
  FormatValue(const LocalTime& time) : kind(Kind::Time), time(time) {}
  template <class T>
  requires std::is_arithmetic_v<T> FormatValue(T number)
      : kind(std::is_integral_v<T> ? Kind::Whole : Kind::Fraction), number(double(number)) {}

  // Standard formats: D2 (at least two digits), F1 and N0 (decimals, N with groups), P (percent). Patterns: 0.00, "0,0"
  // (at least two digits, in groups), hh:mm. Other characters are copied.
  std::string ToText(std::string_view format) const;

 private:
  std::string ToText() const;
  std::string ByPattern(std::string_view pattern) const;

  enum class Kind { Text, Whole, Fraction, Time } kind;
  std::string_view text;
  double number = 0;
  LocalTime time;
};

// "{0} of {1:0.0}" with numbered arguments; "{{" is a brace. An argument that is missing throws.
std::string FormatList(std::string_view format, std::initializer_list<FormatValue> arguments);

template <class... A>
std::string Format(std::string_view format, const A&... arguments) {
  return FormatList(format, {FormatValue(arguments)...});
}

}  // namespace Engine
