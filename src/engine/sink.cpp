#include "engine/sink.h"

#include <utility>

namespace Engine::Detail {

std::vector<Subscription> Sink::End() {
  ended = true;
  return std::exchange(held, {});
}

// Ends what the sink holds, even if the observer throws. The exception then travels on to the emitter.
template <class Tell>
void Sink::Finish(Tell tell) {
  if (ended) return;
  auto keep = shared_from_this();
  auto ending = End();
  std::exception_ptr thrown;
  try {
    tell();
  } catch (...) {
    thrown = std::current_exception();
  }
  for (auto& subscription : ending) subscription.Dispose();
  OnEnd();
  if (thrown) std::rethrow_exception(thrown);
}

void Sink::Error(std::exception_ptr error) {
  Finish([&] { OnError(error); });
}

void Sink::Complete() {
  Finish([this] { OnComplete(); });
}

void Sink::Dispose() {
  if (ended) return;
  auto keep = shared_from_this();
  for (auto& subscription : End()) subscription.Dispose();
  OnEnd();
}

void Sink::Hold(Subscription subscription) {
  if (ended) return subscription.Dispose();
  if (subscription.IsDisposed()) return;
  // A stream that runs for hours holds many subscriptions one after the other, so those that have ended are removed.
  if (held.size() == held.capacity()) {
    std::erase_if(held, [](auto& each) { return each.IsDisposed(); });
    held.reserve(held.size() * 2);
  }
  held.push_back(std::move(subscription));
}

Subscription Sink::Connect(const Source& source) {
  auto self = shared_from_this();
  Hold(source(self));
  return Subscription(self);
}

}  // namespace Engine::Detail
