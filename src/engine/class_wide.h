// Class-wide state lives in slots of the running app: a test gets a fresh app with fresh state, and two apps can run
// in one process.
#pragma once
#include <atomic>
#include <cstddef>
#include <memory>
#include <mutex>
#include <utility>
#include <vector>

namespace Engine {

class Slots {
 public:
  Slots();
  Slots(const Slots&) = delete;
  ~Slots() { Clear(); }

  template <class T>
  T& Get(std::size_t index) {
    if (void* made = slots[index].load(std::memory_order_acquire)) return *static_cast<T*>(made);
    return *static_cast<T*>(Make(index, []() -> std::shared_ptr<void> { return std::make_shared<T>(); }));
  }

  // Destroys the objects in reverse order, so that each may use those made before it until its end.
  void Clear();

  static Slots& Current() { return own ? *own : *current; }
  static Slots* current;
  // If set, all class-wide state on this thread is its own, and not the app's. For threads like that of the local
  // server.
  static constinit thread_local Slots* own;
  static std::size_t Next();

 private:
  void* Make(std::size_t index, std::shared_ptr<void> (*make)());

  std::unique_ptr<std::atomic<void*>[]> slots;
  std::vector<std::pair<std::size_t, std::shared_ptr<void>>> made;
  std::recursive_mutex mutex;
};

// The app's only T for this tag, made at first use. Any thread may call this, but only the main thread may use the T,
// unless T says otherwise.
template <class T, class Tag = T>
T& ClassWide() {
  static const std::size_t slot = Slots::Next();
  return Slots::Current().Get<T>(slot);
}

}  // namespace Engine
