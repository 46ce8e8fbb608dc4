#include "engine/sink.h"

#include <utility>

namespace Engine::Detail {

std::vector<Subscription> Sink::End() {
  ended = true;
  return std::exchange(held, {});
}

void Sink::Error(std::exception_ptr error) {
  if (ended) return;
  auto keep = shared_from_this();
  auto ending = End();
  OnError(error);
  for (auto& subscription : ending) subscription.Dispose();
  OnEnd();
}

void Sink::Complete() {
  if (ended) return;
  auto keep = shared_from_this();
  auto ending = End();
  OnComplete();
  for (auto& subscription : ending) subscription.Dispose();
  OnEnd();
}

void Sink::Dispose() {
  if (ended) return;
  auto keep = shared_from_this();
  for (auto& subscription : End()) subscription.Dispose();
  OnEnd();
}

void Sink::Hold(Subscription subscription) {
  if (ended)
    subscription.Dispose();
  else if (!subscription.IsDisposed())
    held.push_back(std::move(subscription));
}

Subscription Sink::Connect(const Source& source) {
  auto self = shared_from_this();
  Hold(source(self));
  return Subscription(self);
}

}  // namespace Engine::Detail
