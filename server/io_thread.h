#pragma once
#include <functional>
#include <memory>

namespace asio {
class io_context;
}

namespace Server {

// The one thread on which all rooms of the local server run.
class IoThread {
 public:
  IoThread();
  // Stops the thread; what runs on it must live until then.
  ~IoThread();
  asio::io_context& Context() { return *context; }
  void Stop();
  // Runs it between the rooms' own steps, and waits for its end.
  void Do(const std::function<void()>& action);
  // Waits until all that has arrived is answered.
  void Settle();

 private:
  struct Running;
  std::unique_ptr<asio::io_context> context;
  std::unique_ptr<Running> running;
};

}  // namespace Server
