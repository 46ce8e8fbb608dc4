/*
 * Hands out slot numbers for class-wide state, and makes the object of a slot when it is first
 * needed.
 */
#include "engine/class_wide.h"

#include <stdexcept>

namespace Engine {

static constexpr std::size_t Most = 2048;

Slots* Slots::current = nullptr;
constinit thread_local Slots* Slots::own = nullptr;

std::size_t Slots::Next() {
  static std::atomic<std::size_t> next = 0;
  std::size_t index = next++;
  if (index >= Most) throw std::length_error("more class-wide state than an app has slots for");
  return index;
}

Slots::Slots() : slots(std::make_unique<std::atomic<void*>[]>(Most)) {}

void* Slots::Make(std::size_t index, std::shared_ptr<void> (*make)()) {
  std::lock_guard lock(mutex);
  // Tested under the lock, so that threads asking at the same time get the same object.
  if (void* ready = slots[index]) return ready;
  auto object = make();
  slots[index].store(object.get(), std::memory_order_release);
  made.emplace_back(index, object);
  return object.get();
}

void Slots::Clear() {
  // Newest first, as later objects may use earlier ones. The list is checked again each time, so
  // objects made during the clearing go too.
  while (!made.empty()) {
    auto last = std::move(made.back());
    made.pop_back();
    last.second = nullptr;
    slots[last.first] = nullptr;
  }
}

}  // namespace Engine
