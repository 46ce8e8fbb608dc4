/*
 * Trims the text and passes it to from_chars, which ignores the locale, for whole numbers and
 * fractions alike. Text that can't be read ends as an empty result.
 */
#include "core/parse_number.h"

#include <charconv>
#include <locale>
#include <sstream>
#include <string>
#include <version>

namespace Tavi {

static std::string_view Trim(std::string_view text) {
  constexpr std::string_view space = " \t\n\v\f\r";
  auto first = text.find_first_not_of(space);
  if (first == text.npos) return {};
  text = text.substr(first, text.find_last_not_of(space) - first + 1);
  // from_chars refuses a plus, so +5 becomes 5. The plus stays in +-5, which therefore fails.
  if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
  return text;
}

#ifndef __cpp_lib_to_chars
// The standard libraries of some phones only have `from_chars` for whole numbers.
static std::from_chars_result from_chars(const char* begin, const char* end, float& number) {
  std::istringstream text(std::string(begin, end));
  text.imbue(std::locale::classic());
  // A stream would accept a leading plus, but the standard from_chars doesn't, so it is refused
  // here too.
  bool read = begin != end && *begin != '+' && text >> number;
  return {read && text.eof() ? end : begin, read ? std::errc() : std::errc::invalid_argument};
}
#endif
using std::from_chars;

template <class T>
static std::optional<T> Parse(std::string_view text) {
  T number;
  auto end = text.data() + text.size();
  auto [stop, error] = from_chars(text.data(), end, number);
  // Text left over, as in 12px, counts as a failure.
  if (error != std::errc() || stop != end) return {};
  return number;
}

std::optional<int> ParseInt(std::string_view text) { return Parse<int>(Trim(text)); }

std::optional<float> ParseFloat(std::string_view text) {
  text = Trim(text);
  // The library would also read "inf" and "nan".
  if (text.find_first_not_of("0123456789+-.,eE") != text.npos || text.starts_with(',')) return {};
  if (text.find(',') == text.npos) return Parse<float>(text);
  // Commas go only from the part before the point or exponent: 1,234.5 becomes 1234.5, while 1.2,3
  // keeps its comma and fails.
  auto whole = text.substr(0, text.find_first_of(".eE"));
  std::string digits(whole);
  std::erase(digits, ',');
  return Parse<float>(digits.append(text.substr(whole.size())));
}

}  // namespace Tavi
