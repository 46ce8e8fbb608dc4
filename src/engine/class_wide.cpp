#include "engine/class_wide.h"

#include <atomic>

namespace Engine {

Slots* Slots::current = nullptr;

std::size_t Slots::Next() {
  static std::atomic<std::size_t> next = 0;
  return next++;
}

}  // namespace Engine
