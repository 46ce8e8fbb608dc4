#pragma once
#include "engine/observable.h"

namespace Engine {

namespace Detail {

// Those who listen to a subject, in the order in which they came.
class Listeners : public std::enable_shared_from_this<Listeners> {
 public:
  Subscription Add(const SinkPtr& sink);
  // With `guarded`, what one throws is logged and the others hear the value too; otherwise it travels to the caller.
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

// A stream that is fed by hand. It has no memory; what an observer throws travels back to the one who emits.
template <class T>
class Subject {
 public:
  Subject() = default;
  Subject(const Subject&) = delete;

  void OnNext(const T& value) const { Keep()->Next(&value); }
  // For the engine's own events: what an observer throws is logged, and the others hear the value too.
  void Tell(const T& value) const { Keep()->Next(&value, true); }
  void OnError(std::exception_ptr error) const { Keep()->Error(error); }
  void OnCompleted() const { Keep()->Complete(); }
  // Lets all subscribers go without a word.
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
  // An observer may destroy the subject.
  std::shared_ptr<Detail::Listeners> Keep() const { return listeners; }
  std::shared_ptr<Detail::Listeners> listeners = std::make_shared<Detail::Listeners>();
};

}  // namespace Engine
