#include "engine/main_queue.h"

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

void MainQueue::Run() {
  std::vector<std::function<void()>> taken;
  {
    std::lock_guard lock(mutex);
    taken.swap(posted);
  }
  for (auto& work : taken) {
    try {
      work();
    } catch (const std::exception& error) {
      Log::Exception(error);
    }
  }
}

bool MainQueue::IsEmpty() const {
  std::lock_guard lock(mutex);
  return posted.empty();
}

}  // namespace Engine
