#include "engine/main_queue.h"

#include <chrono>

#include "engine/class_wide.h"
#include "engine/log.h"

namespace Engine {

const std::shared_ptr<MainQueue>& MainQueue::Current() {
  struct Holder {
    std::shared_ptr<MainQueue> queue = std::make_shared<MainQueue>();
  };
  return ClassWide<Holder>().queue;
}

void MainQueue::Post(std::function<void()> work) {
  std::lock_guard lock(mutex);
  posted.push_back(std::move(work));
}

std::vector<std::function<void()>> MainQueue::Take() {
  std::lock_guard lock(mutex);
  return std::exchange(posted, {});
}

void MainQueue::Run() {
  using Clock = std::chrono::steady_clock;
  for (auto end = Clock::now() + std::chrono::milliseconds(4);;) {
    auto taken = Take();
    for (auto& work : taken) {
      try {
        work();
      } catch (const std::exception& error) {
        Log::Exception(error);
      }
    }
    if (taken.empty() || Clock::now() >= end) return;
  }
}

bool MainQueue::IsEmpty() const {
  std::lock_guard lock(mutex);
  return posted.empty();
}

}  // namespace Engine
