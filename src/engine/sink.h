// The untyped half of streams. Every operator is compiled once, in the .cpp files; Observable<T> is a thin shell.
#pragma once
#include <exception>
#include <functional>
#include <memory>
#include <vector>

#include "engine/subscription.h"

namespace Engine::Detail {

class Sink;
using SinkPtr = std::shared_ptr<Sink>;

// What a stream does for each new subscriber. Returns what ends it early.
using Source = std::function<Subscription(const SinkPtr&)>;
using SourcePtr = std::shared_ptr<const Source>;

// Receives one subscription's values until it ends: once, by completion, error or disposal.
class Sink : public Disposable, public std::enable_shared_from_this<Sink> {
 public:
  void Next(const void* value) {
    if (!ended) OnNext(value);
  }
  void Error(std::exception_ptr error);
  void Complete();
  void Dispose() override;
  bool IsDisposed() const override { return ended; }

  // Subscribes to the source; what the sink then holds ends with it.
  Subscription Connect(const Source& source);
  // Also ends with the sink.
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

// Hands on to the next sink what it doesn't treat itself.
class Through : public Sink {
 public:
  explicit Through(SinkPtr down) : down(std::move(down)) {}

 protected:
  void OnNext(const void* value) override { down->Next(value); }
  void OnError(std::exception_ptr error) override { down->Error(error); }
  void OnComplete() override { down->Complete(); }

  SinkPtr down;
};

// A value kept for later.
using Kept = std::shared_ptr<const void>;
using Keeper = Kept (*)(const void*);

// Callbacks by the address of a value.
using OnValue = std::function<void(const void*)>;

}  // namespace Engine::Detail
