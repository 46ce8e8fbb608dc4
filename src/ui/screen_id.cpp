/*
 * Translates between screen ids and names with a table that is built from the enums themselves on
 * first use, so no separate list of strings has to be kept in step.
 */
#include "ui/screen_id.h"

#include <stdexcept>
#include <utility>
#include <vector>

#include "ui/ui_ids.h"

namespace Tavi {

namespace {

using Names = std::vector<std::pair<ScreenId, std::string_view>>;

// The name of an enum value, cut out of this function's own signature, in which the compiler spells it.
template <auto Value>
constexpr std::string_view Spelling() {
  // For UISystemType::Waiting, the signature contains "Value = Tavi::UISystemType::Waiting", and
  // the cuts below leave "Waiting".
  std::string_view text = __PRETTY_FUNCTION__;
  text.remove_prefix(text.find("Value = "));
  text = text.substr(0, text.find_first_of(";]"));
  return text.substr(text.find_last_of(':') + 1);
}

template <auto First, int... Offsets>
void Add(Names& names, std::integer_sequence<int, Offsets...>) {
  using Ids = decltype(First);
  (names.emplace_back(Ids(Offsets + int(First)), Spelling<Ids(Offsets + int(First))>()), ...);
}

const Names& AllNames() {
  static const Names names = [] {
    Names all;
    Add<UIUserType::Begin>(all, std::make_integer_sequence<int, int(UIUserType::End) - int(UIUserType::Begin)>());
    // The numbers are offsets from Waiting with wide gaps, so they are listed one by one. For a
    // system id that isn't listed, Name() returns the number and OfClass throws.
    Add<UISystemType::Waiting>(all, std::integer_sequence<int, 0, 1, 2, 3, 9000, 9100, 9900>());
    return all;
  }();
  return names;
}

}  // namespace

std::string ScreenId::Name() const {
  for (auto& [id, name] : AllNames())
    if (id == *this) return std::string(name);
  return std::to_string(number);
}

ScreenId ScreenId::OfClass(std::string_view className) {
  for (auto& [id, name] : AllNames())
    if (className == name || (className.starts_with("UI") && className.substr(2) == name)) return id;
  throw std::invalid_argument(std::string(className) + " has no number in ui_ids.h");
}

}  // namespace Tavi
