#pragma once
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

namespace Engine {

// Work that other threads hand to the main thread. It runs near the start of each frame, in the order in which it was
// posted. Work on the main thread may post more.
class MainQueue {
 public:
  // Any thread may call this, even after the app has ended, since threads hold the queue and not the app.
  void Post(std::function<void()> work);
  // Runs all that was posted. Work that is posted meanwhile also runs, until all this takes a noticeable part of the
  // frame.
  void Run();
  bool IsEmpty() const;

  // The running app's queue. Only the main thread may call this, and hands the queue to the threads that need it.
  static const std::shared_ptr<MainQueue>& Current();

 private:
  std::vector<std::function<void()>> Take();

  mutable std::mutex mutex;
  std::vector<std::function<void()>> posted;
};

}  // namespace Engine
