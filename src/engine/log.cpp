#include "engine/log.h"

#include <atomic>
#include <cstdio>
#include <memory>
#include <mutex>

namespace Engine {

// All apps of the process share one log, since other threads write to it, too.
static std::atomic<bool> on = true;
static std::mutex mutex;
static std::shared_ptr<const Log::Handler> current;

static void Print(LogType type, const std::string& text) {
  static constexpr const char* names[] = {"error: ", "assert: ", "warning: ", "", "exception: "};
  std::fprintf(stderr, "%s%s\n", names[int(type)], text.c_str());
}

void Log::Write(LogType type, const std::string& text) {
  if (!on) return;
  std::shared_ptr<const Handler> handler;
  {
    std::lock_guard lock(mutex);
    handler = current;
  }
  if (handler && *handler)
    (*handler)(type, text);
  else
    Print(type, text);
}

Log::Handler Log::SetHandler(Handler handler) {
  std::lock_guard lock(mutex);
  auto before = current ? *current : Handler();
  current = std::make_shared<const Handler>(std::move(handler));
  return before;
}

void Log::SetEnabled(bool enabled) { on = enabled; }

std::string TextOf(const std::exception_ptr& error) try {
  std::rethrow_exception(error);
} catch (const std::exception& caught) {
  return caught.what();
}

}  // namespace Engine
