#pragma once
#include <compare>
#include <string>

#include "ui/ui_ids.h"

namespace Tavi {

// A system id and a user id with the same number are different screens.
struct ScreenId {
  constexpr ScreenId(UISystemType id) : isSystem(true), number(int(id)) {}
  constexpr ScreenId(UIUserType id) : isSystem(false), number(int(id)) {}
  constexpr auto operator<=>(const ScreenId&) const = default;

  std::string Name() const;

  bool isSystem;
  int number;
};

}  // namespace Tavi
