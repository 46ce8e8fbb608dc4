#include "ui/screen_id.h"

#include <string_view>
#include <utility>

namespace Tavi {

namespace {

// As the source spells it: the compiler puts it into the function's own name.
template <auto Value>
constexpr std::string_view Spelling() {
  std::string_view text = __PRETTY_FUNCTION__;
  text.remove_prefix(text.find("Value = "));
  text = text.substr(0, text.find_first_of(";]"));
  return text.substr(text.find_last_of(':') + 1);
}

template <class Ids, int... Numbers>
std::string Find(int number, std::integer_sequence<int, Numbers...>) {
  std::string name = std::to_string(number);
  ((number == Numbers ? void(name = Spelling<Ids(Numbers)>()) : void()), ...);
  return name;
}

template <int... Offsets>
auto UserIds(std::integer_sequence<int, Offsets...>) {
  return std::integer_sequence<int, int(UIUserType::Begin) + Offsets...>();
}

}  // namespace

std::string ScreenId::Name() const {
  constexpr int users = int(UIUserType::End) - int(UIUserType::Begin);
  if (!isSystem) return Find<UIUserType>(number, UserIds(std::make_integer_sequence<int, users>()));
  return Find<UISystemType>(number, std::integer_sequence<int, 0, 1, 2, 3, 9000, 9100, 9900>());
}

}  // namespace Tavi
