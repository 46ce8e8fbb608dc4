/*
 * Delivers values, errors and completion to the sinks of a subject, in the order of the list. Each
 * delivery makes a Walk, which keeps the list alive even if a sink drops it. Once ended, the list
 * takes no more sinks, and Add tells latecomers at once how it ended.
 */
#include "engine/subject.h"

#include <algorithm>

#include "engine/log.h"

namespace Engine::Detail {

// Walks a list that may change meanwhile. Subscribers who leave become null, and are removed after the last walk.
class Listeners::Walk {
 public:
  // The count is fixed here, so sinks added during a delivery aren't part of it.
  explicit Walk(Listeners& list) : keep(list.shared_from_this()), count(list.sinks.size()) { ++list.walks; }
  ~Walk() {
    if (--keep->walks == 0 && keep->holes) {
      std::erase(keep->sinks, nullptr);
      keep->holes = false;
    }
  }
  SinkPtr Next() {
    while (index < std::min(count, keep->sinks.size()))
      if (auto sink = keep->sinks[index++]) return sink;
    return nullptr;
  }

 private:
  std::shared_ptr<Listeners> keep;
  std::size_t index = 0, count;
};

Subscription Listeners::Add(const SinkPtr& sink) {
  if (ended) {
    error ? sink->Error(error) : sink->Complete();
    return {};
  }
  sinks.push_back(sink);
  // The raw pointer only serves for comparison, and the weak one doesn't keep the list alive.
  return Subscription([weak = weak_from_this(), raw = sink.get()] {
    if (auto list = weak.lock()) list->Remove(raw);
  });
}

void Listeners::Remove(const Sink* sink) {
  auto found = std::find_if(sinks.begin(), sinks.end(), [&](auto& each) { return each.get() == sink; });
  if (found == sinks.end()) return;
  // Erasing during a walk would shift the later sinks, and the walk would skip one.
  if (walks == 0) {
    sinks.erase(found);
  } else {
    *found = nullptr;
    holes = true;
  }
}

void Listeners::Next(const void* value, bool guarded) {
  Walk walk(*this);
  while (auto sink = walk.Next()) {
    if (!guarded) {
      sink->Next(value);
      continue;
    }
    try {
      sink->Next(value);
    } catch (const std::exception& thrown) {
      Log::Exception(thrown);
    }
  }
}

void Listeners::Error(std::exception_ptr newError) {
  if (ended) return;
  // Set before the walk, so that a nested call returns at once.
  ended = true;
  error = newError;
  Walk walk(*this);
  while (auto sink = walk.Next()) sink->Error(error);
}

void Listeners::Complete() {
  if (ended) return;
  ended = true;
  Walk walk(*this);
  while (auto sink = walk.Next()) sink->Complete();
}

}  // namespace Engine::Detail
