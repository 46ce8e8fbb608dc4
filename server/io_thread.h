#pragma once
#include <functional>
#include <memory>

namespace asio {
class io_context;
}

namespace Server {

// The server's thread. All of the local server's rooms and network connections run on it.
class IoThread {
 public:
  IoThread();
  // Stops the thread. Objects that it uses must exist until then.
  ~IoThread();
  asio::io_context& Context() { return *context; }
  void Stop();
  // Runs the action on the thread, between other tasks, and waits until it is done.
  void Do(const std::function<void()>& action);
  // Waits until everything that has arrived from clients is answered.
  void Settle();

 private:
  struct Running;
  std::unique_ptr<asio::io_context> context;
  std::unique_ptr<Running> running;
};

}  // namespace Server
