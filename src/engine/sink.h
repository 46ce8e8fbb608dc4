// The untyped half of streams. Observable<T> is only a thin shell around it, so that every operator is compiled once.
#pragma once
#include <exception>
#include <functional>
#include <memory>
#include <vector>

#include "engine/subscription.h"

namespace Engine::Detail {

class Sink;
using SinkPtr = std::shared_ptr<Sink>;

// What a stream does for each new subscriber. The returned subscription ends it early.
using Source = std::function<Subscription(const SinkPtr&)>;
using SourcePtr = std::shared_ptr<const Source>;

// Receives the values of one subscription, until that ends by completion, error or disposal.
class Sink : public Disposable, public std::enable_shared_from_this<Sink> {
 public:
  void Next(const void* value) {
    if (!ended) OnNext(value);
  }
  void Error(std::exception_ptr error);
  void Complete();
  void Dispose() override;
  bool IsDisposed() const override { return ended; }

  // Subscribes to the source. The returned subscription ends the sink, and with it everything that it holds.
  Subscription Connect(const Source& source);
  // Ends the subscription when the sink ends.
  void Hold(Subscription subscription);

 protected:
  virtual void OnNext(const void* value) = 0;
  virtual void OnError(std::exception_ptr error) = 0;
  virtual void OnComplete() = 0;
  virtual void OnEnd() {}

 private:
  std::vector<Subscription> End();
  template <class Tell>
  void Finish(Tell tell);

  std::vector<Subscription> held;
  bool ended = false;
};

// Passes everything on to the next sink. Derived classes override what they handle differently.
class Through : public Sink {
 public:
  explicit Through(SinkPtr down) : down(std::move(down)) {}

 protected:
  void OnNext(const void* value) override { down->Next(value); }
  void OnError(std::exception_ptr error) override { down->Error(error); }
  void OnComplete() override { down->Complete(); }

  SinkPtr down;
};

// A copy of a value, kept for later, and the function that makes it.
using Kept = std::shared_ptr<const void>;
using Keeper = Kept (*)(const void*);

// A callback that gets the address of a value.
using OnValue = std::function<void(const void*)>;

}  // namespace Engine::Detail
