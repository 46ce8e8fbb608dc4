#pragma once
#include "engine/observable.h"

namespace Engine {

namespace Detail {

// The subscribers of a subject, in the order in which they came.
class Listeners : public std::enable_shared_from_this<Listeners> {
 public:
  Subscription Add(const SinkPtr& sink);
  // With `guarded`, an exception of a subscriber is logged, and the others still get the value. Otherwise, it travels
  // to the caller.
  void Next(const void* value, bool guarded = false);
  void Error(std::exception_ptr error);
  void Complete();

 private:
  class Walk;
  void Remove(const Sink* sink);

  std::vector<SinkPtr> sinks;
  std::exception_ptr error;
  int walks = 0;
  bool ended = false, holes = false;
};

}  // namespace Detail

// A stream that delivers what is passed to `OnNext`. Subscribers don't get earlier values. An exception of an observer
// travels back to the caller of `OnNext`.
template <class T>
class Subject {
 public:
  Subject() = default;
  Subject(const Subject&) = delete;

  void OnNext(const T& value) const { Keep()->Next(&value); }
  // For the engine's own events: an exception of an observer is logged, and the others still get the value.
  void Tell(const T& value) const { Keep()->Next(&value, true); }
  void OnError(std::exception_ptr error) const { Keep()->Error(error); }
  void OnCompleted() const { Keep()->Complete(); }
  // Drops all subscribers, without completing their streams.
  void Dispose() { listeners = std::make_shared<Detail::Listeners>(); }

  Observable<T> AsObservable() const {
    return Observable<T>(Detail::MakeSource([weak = std::weak_ptr(listeners)](const Detail::SinkPtr& sink) {
      auto all = weak.lock();
      return all ? all->Add(sink) : Subscription();
    }));
  }
  template <class... F>
  Subscription Subscribe(F... callbacks) const {
    return AsObservable().Subscribe(std::move(callbacks)...);
  }

 private:
  // Keeps the list alive during a call, since an observer may destroy the subject.
  std::shared_ptr<Detail::Listeners> Keep() const { return listeners; }
  std::shared_ptr<Detail::Listeners> listeners = std::make_shared<Detail::Listeners>();
};

}  // namespace Engine
