#pragma once
#include "engine/subject.h"

namespace Engine {

// A value with change notices. Subscribers get the current value at once, and then each change.
template <class T>
class ReactiveProperty {
 public:
  ReactiveProperty() = default;
  explicit ReactiveProperty(T value) : value(std::move(value)) {}

  const T& Value() const { return value; }
  void Set(T newValue) {
    if (newValue == value) return;
    value = std::move(newValue);
    changed.OnNext(T(value));
  }
  // Sends the value to all subscribers again, even if it hasn't changed.
  void Repeat() { changed.OnNext(T(value)); }

  Observable<T> AsObservable() const {
    return Observable<T>::Defer([this, later = changed.AsObservable()] { return later.StartWith(value); });
  }
  template <class... F>
  Subscription Subscribe(F... callbacks) const {
    return AsObservable().Subscribe(std::move(callbacks)...);
  }

 private:
  T value{};
  Subject<T> changed;
};

}  // namespace Engine
