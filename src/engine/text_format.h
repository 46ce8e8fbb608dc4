#pragma once
#include <cstdint>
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
  requires std::is_integral_v<T> FormatValue(T number)
      : kind(Kind::Whole), negative(number < 0), whole(negative ? 0 - std::uint64_t(number) : std::uint64_t(number)) {}
  FormatValue(float number) : kind(Kind::Single), fraction(number) {}
  FormatValue(double number) : kind(Kind::Double), fraction(number) {}

  // Standard formats: D2 (at least two digits), F1 (one decimal), N1 (also with thousands separators), P (percent).
  // Patterns: 0.00, "0,0" (at least two digits, with thousands separators), hh:mm. Other characters are copied.
  std::string ToText(std::string_view format) const;

 private:
  std::string ToText() const;
  std::string ToDigits(int decimals, int minDigits, bool grouped) const;
  std::string ByPattern(std::string_view pattern) const;
  std::string TimeByPattern(std::string_view pattern) const;

  enum class Kind { Text, Whole, Single, Double, Time } kind;
  bool negative = false;
  std::uint64_t whole = 0;  // without its sign
  double fraction = 0;
  std::string_view text;
  LocalTime time;
};

// Fills in numbered arguments, as in "{0} of {1:0.0}". "{{" stands for a brace. Throws if an argument is missing.
std::string FormatList(std::string_view format, std::initializer_list<FormatValue> arguments);

template <class... A>
std::string Format(std::string_view format, const A&... arguments) {
  return FormatList(format, {FormatValue(arguments)...});
}

}  // namespace Engine
