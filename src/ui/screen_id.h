#pragma once
#include <compare>
#include <string>
#include <string_view>

namespace Tavi {

enum class UISystemType;
enum class UIUserType;

// A system id and a user id with the same number are different screens.
struct ScreenId {
  constexpr ScreenId(UISystemType id) : isSystem(true), number(int(id)) {}
  constexpr ScreenId(UIUserType id) : isSystem(false), number(int(id)) {}
  constexpr auto operator<=>(const ScreenId&) const = default;

  std::string Name() const;
  // Finds the id that is named like the class, with or without its "UI".
  static ScreenId OfClass(std::string_view name);

  bool isSystem;
  int number;
};

}  // namespace Tavi
