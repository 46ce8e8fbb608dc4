// Class-wide state lives in slots of the running app: a test gets a fresh app with fresh state, and two apps can run
// in one process.
#pragma once
#include <cstddef>
#include <memory>
#include <vector>

namespace Engine {

class Slots {
 public:
  Slots() = default;
  Slots(const Slots&) = delete;
  ~Slots() { Clear(); }

  template <class T>
  T& Get(std::size_t index) {
    if (index >= slots.size()) slots.resize(index + 1);
    if (!slots[index]) {
      auto made = std::make_shared<T>();
      slots[index] = made;  // the constructor may have made others
      order.push_back(index);
    }
    return *static_cast<T*>(slots[index].get());
  }

  // Later slots may use earlier ones until their own end.
  void Clear() {
    while (!order.empty()) {
      auto last = std::move(slots[order.back()]);
      order.pop_back();
    }
  }

  static Slots& Current() { return *current; }
  static Slots* current;
  static std::size_t Next();

 private:
  std::vector<std::shared_ptr<void>> slots;
  std::vector<std::size_t> order;
};

// One T for each tag and app, made at first use. Main thread only.
template <class T, class Tag = T>
T& ClassWide() {
  static const std::size_t slot = Slots::Next();
  return Slots::Current().Get<T>(slot);
}

}  // namespace Engine
