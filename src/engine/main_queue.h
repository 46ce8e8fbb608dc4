#pragma once
#include <functional>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

namespace Engine {

// Work that other threads hand to the main thread. It runs at the start of a frame, in posting order, each to its end.
class MainQueue {
 public:
  // Safe from any thread, also after the app has ended: threads keep the queue, not the app.
  void Post(std::function<void()> work);
  // Runs what was posted before the call.
  void Run();
  bool IsEmpty() const;
  // Whether this is the thread on which the queue was made, the main thread.
  bool IsOwnedByThisThread() const { return std::this_thread::get_id() == owner; }

  // The running app's queue. Main thread only: hand it to the threads that need it.
  static const std::shared_ptr<MainQueue>& Current();

 private:
  mutable std::mutex mutex;
  std::vector<std::function<void()>> posted;
  std::thread::id owner = std::this_thread::get_id();
};

}  // namespace Engine
