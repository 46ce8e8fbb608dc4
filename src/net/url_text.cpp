/*
 * Encodes text byte by byte for use in URLs and file names, and decodes it again.
 */
#include "net/url_text.h"

#include <cctype>

namespace Tavi {

std::string EscapeUrl(std::string_view text) {
  static constexpr std::string_view escaped = "@&;:<>=?\"'/\\!#%+$,{}|^[]`";
  static constexpr char digits[] = "0123456789abcdef";
  std::string result;
  // Unsigned, so that bytes from 0x80 up give valid digit indices: 0xE9 becomes "%e9".
  for (unsigned char c : text) {
    if (c == ' ')
      result += '+';
    else if (c < 0x20 || c > 0x7E || escaped.find(char(c)) != escaped.npos)
      result += {'%', digits[c >> 4], digits[c & 15]};
    else
      result += char(c);
  }
  return result;
}

std::string UnescapeUrl(std::string_view text) {
  std::string result;
  for (std::size_t i = 0; i < text.size(); ++i) {
    // A "%" without two hex digits after it is kept as it is, so "5%" stays "5%".
    bool hex = text[i] == '%' && i + 2 < text.size() && std::isxdigit(static_cast<unsigned char>(text[i + 1])) &&
               std::isxdigit(static_cast<unsigned char>(text[i + 2]));
    if (hex) {
      result += char(std::stoi(std::string(text.substr(i + 1, 2)), nullptr, 16));
      i += 2;
    } else {
      result += text[i] == '+' ? ' ' : text[i];
    }
  }
  return result;
}

}  // namespace Tavi
