#pragma once
#include <cstdint>
#include <string_view>

namespace Engine {

// The hash of a name, such as that of an animator parameter. A name has the same hash in every run.
using NameId = std::uint32_t;

constexpr NameId IdOf(std::string_view name) {
  NameId id = 2166136261u;
  for (char c : name) id = (id ^ std::uint8_t(c)) * 16777619u;
  return id;
}

}  // namespace Engine
