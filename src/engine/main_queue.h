#pragma once
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

namespace Engine {

// Work that other threads hand to the main thread, or that follows at once on other such work. It runs at the start of
// a frame, in posting order, each to its end.
class MainQueue {
 public:
  // Safe from any thread, also after the app has ended: threads keep the queue, not the app.
  void Post(std::function<void()> work);
  // Runs what was posted, and what is posted meanwhile, as long as that takes no noticeable part of a frame.
  void Run();
  bool IsEmpty() const;

  // The running app's queue. Main thread only: hand it to the threads that need it.
  static const std::shared_ptr<MainQueue>& Current();

 private:
  std::vector<std::function<void()>> Take();

  mutable std::mutex mutex;
  std::vector<std::function<void()>> posted;
};

}  // namespace Engine
