#include "engine/layers.h"

#include <algorithm>
#include <stdexcept>

#include "engine/class_wide.h"

namespace Engine {

Layers& Layers::Current() { return ClassWide<Layers>(); }

int Layers::Number(std::string_view name) {
  auto found = std::find(names.begin(), names.end(), name);
  if (found != names.end()) return int(found - names.begin());
  if (names.size() == 32) throw std::length_error("there is no 33rd layer for " + std::string(name));
  names.emplace_back(name);
  return int(names.size()) - 1;
}

}  // namespace Engine
