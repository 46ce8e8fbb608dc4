/*
 * Runs an io_context on one thread of its own, and lets other threads hand it work and wait for
 * the result.
 */
#include "server/io_thread.h"

#include <asio/executor_work_guard.hpp>
#include <asio/io_context.hpp>
#include <asio/post.hpp>
#include <future>
#include <thread>

namespace Server {

struct IoThread::Running {
  // The guard exists before the thread starts, so `run` doesn't return when there is nothing to
  // do.
  explicit Running(asio::io_context& context)
      : keep(asio::make_work_guard(context)), thread([&context] { context.run(); }) {}
  asio::executor_work_guard<asio::io_context::executor_type> keep;
  std::thread thread;
};

IoThread::IoThread() : context(std::make_unique<asio::io_context>(1)), running(std::make_unique<Running>(*context)) {}

IoThread::~IoThread() { Stop(); }

// Blocks for ever if called on the thread itself or after Stop. An exception from the action is
// thrown again in the caller.
void IoThread::Do(const std::function<void()>& action) {
  std::packaged_task<void()> task(action);
  asio::post(*context, [&task] { task(); });
  task.get_future().get();
}

void IoThread::Settle() {
  // Handlers can make further ones ready, so this polls until a round runs none.
  Do([this] {
    while (context->poll()) continue;
  });
}

void IoThread::Stop() {
  if (!running) return;
  context->stop();
  running->thread.join();
  running = nullptr;
}

}  // namespace Server
