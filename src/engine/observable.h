#pragma once
#include <optional>
#include <type_traits>

#include "engine/stream_core.h"

namespace Engine {

// The value of streams that only tell when something happens.
struct Unit {};

template <class T>
class Observable;

namespace Detail {

// Calls the function with the value, or without it if it takes none.
template <class T, class F>
decltype(auto) Call(const F& function, const void* value) {
  if constexpr (std::is_invocable_v<const F&, const T&>)
    return function(*static_cast<const T*>(value));
  else
    return function();
}
template <class T, class F>
using ResultOf = std::decay_t<decltype(Call<T>(std::declval<const F&>(), nullptr))>;

template <class T>
Kept Keep(const void* value) {
  return std::make_shared<const T>(*static_cast<const T*>(value));
}

template <class T>
const T& Read(const Kept& kept) {
  return *static_cast<const T*>(kept.get());
}

// An exception of a stream's own function becomes the stream's error. An exception of an observer isn't caught here,
// and travels back to the emitter.
template <class F>
auto ResultOrError(Sink& down, F function) -> std::optional<std::decay_t<decltype(function())>> {
  try {
    return function();
  } catch (...) {
    down.Error(std::current_exception());
    return std::nullopt;
  }
}

}  // namespace Detail

// Receives the values of a stream that is made by `Observable::Create`.
template <class T>
class Observer {
 public:
  explicit Observer(Detail::SinkPtr sink) : sink(std::move(sink)) {}
  void OnNext(const T& value) const { sink->Next(&value); }
  void OnError(std::exception_ptr error) const { sink->Error(error); }
  void OnCompleted() const { sink->Complete(); }
  // Delivers one value and completes.
  void Finish(const T& value) const {
    OnNext(value);
    OnCompleted();
  }
  bool IsDisposed() const { return sink->IsDisposed(); }

 private:
  Detail::SinkPtr sink;
};

// A stream of values, which may end by completion or by an error. Each subscription starts the work anew. Values are
// delivered on the main thread, inside the call that emits them. All callbacks may leave out the value parameter.
template <class T>
class Observable {
 public:
  using Value = T;
  explicit Observable(Detail::SourcePtr source) : source(std::move(source)) {}

  // `subscribe` gets an Observer. It may return a Subscription that ends the work early.
  template <class F>
  static Observable Create(F subscribe) {
    return Observable(Detail::MakeSource([subscribe](const Detail::SinkPtr& sink) -> Subscription {
      if constexpr (std::is_void_v<decltype(subscribe(Observer<T>(sink)))>) {
        subscribe(Observer<T>(sink));
        return {};
      } else {
        return subscribe(Observer<T>(sink));
      }
    }));
  }
  // Builds the stream anew for each subscription.
  template <class F>
  static Observable Defer(F build) {
    return Observable(Detail::MakeSource([build](const Detail::SinkPtr& sink) -> Subscription {
      auto built = Detail::ResultOrError(*sink, build);
      return built ? (*built->source)(sink) : Subscription();
    }));
  }
  static Observable Return(T value) { return Observable(Detail::Just(std::make_shared<const T>(std::move(value)))); }
  static Observable Empty() { return Observable(Detail::Empty()); }
  static Observable Never() {
    return Observable(Detail::MakeSource([](const Detail::SinkPtr&) { return Subscription(); }));
  }
  template <class E>
  static Observable Throw(E error) {
    if constexpr (std::is_same_v<E, std::exception_ptr>)
      return Observable(Detail::Fail(error));
    else
      return Observable(Detail::Fail(std::make_exception_ptr(std::move(error))));
  }

  Subscription Subscribe() const { return Detail::Subscribe(source, {}); }
  template <class F>
  Subscription Subscribe(F onNext) const {
    return Detail::Subscribe(source, {Each(std::move(onNext)), nullptr, nullptr});
  }
  template <class F>
  Subscription Subscribe(F onNext, std::function<void(std::exception_ptr)> onError,
                         std::function<void()> onCompleted = nullptr) const {
    return Detail::Subscribe(source, {Each(std::move(onNext)), std::move(onError), std::move(onCompleted)});
  }

  template <class F>
  auto Map(F function) const {
    using U = Detail::ResultOf<T, F>;
    return Observable<U>(Detail::Transform(source, [function](const void* value, Detail::Sink& down) {
      if (auto result = Detail::ResultOrError(down, [&]() -> U { return Detail::Call<T>(function, value); }))
        down.Next(&*result);
    }));
  }
  template <class U>
  Observable<U> MapTo(U constant) const {
    return Map([constant] { return constant; });
  }
  Observable<Unit> AsUnit() const {
    return Map([] { return Unit(); });
  }
  template <class F>
  Observable Filter(F fits) const {
    return Observable(Detail::Transform(source, [fits](const void* value, Detail::Sink& down) {
      auto result = Detail::ResultOrError(down, [&] { return bool(Detail::Call<T>(fits, value)); });
      if (result && *result) down.Next(value);
    }));
  }
  template <class F>
  Observable Tap(F action) const {
    return Observable(Detail::Transform(source, [action](const void* value, Detail::Sink& down) {
      auto done = [&] {
        Detail::Call<T>(action, value);
        return true;
      };
      if (Detail::ResultOrError(down, done)) down.Next(value);
    }));
  }
  Observable TapError(std::function<void(std::exception_ptr)> action) const {
    return Observable(Detail::TapError(source, std::move(action)));
  }
  // Runs once, when the stream completes, fails or is disposed of. In the last case, it runs inside the call of
  // `Dispose`.
  Observable Finally(std::function<void()> action) const {
    return Observable(Detail::Finally(source, std::move(action)));
  }
  // Goes on with another stream after an error.
  Observable Catch(std::function<Observable(std::exception_ptr)> next) const {
    return Observable(Detail::Catch(source, [next](std::exception_ptr error) { return next(error).source; }));
  }

  // Starts a stream for each value. They run side by side.
  template <class F>
  auto FlatMap(F next) const {
    return Detail::ResultOf<T, F>(Detail::FlatMap(source, Building(std::move(next))));
  }
  // Starts a stream for each value, and ends the one before.
  template <class F>
  auto SwitchMap(F next) const {
    return Detail::ResultOf<T, F>(Detail::SwitchMap(source, Building(std::move(next))));
  }
  // Goes on with another stream once this one has completed. `next` builds it from the last value. Without a value, the
  // sequence ends here.
  template <class F>
  auto Then(F next) const {
    return Detail::ResultOf<T, F>(Detail::Then(source, Building(std::move(next)), &Detail::Keep<T>));
  }

  Observable Merge(const Observable& other) const { return Observable(Detail::Merge({source, other.source})); }
  Observable Concat(const Observable& next) const { return Observable(Detail::Concat({source, next.source})); }
  Observable StartWith(T value) const { return Return(std::move(value)).Concat(*this); }
  Observable First(int count = 1) const { return Observable(Detail::First(source, count)); }
  Observable Skip(int count) const { return Observable(Detail::Skip(source, count)); }
  template <class U>
  Observable TakeUntil(const Observable<U>& end) const {
    return Observable(Detail::TakeUntil(source, end.source));
  }
  // Subscribes again in the frame after each completion.
  Observable Repeat() const { return Observable(Detail::Repeat(source)); }

  // Delays values and completion, but not errors, in scaled time.
  Observable Delay(float seconds) const;
  Observable DelayFrames(int count = 1) const;
  // After each value that it delivers, drops all others for the given time.
  Observable ThrottleFirst(float seconds) const { return Observable(Detail::ThrottleFirst(source, seconds)); }
  // Delivers all values since the last tick as one list. Ticks without values are skipped.
  template <class U>
  Observable<std::vector<T>> Batch(const Observable<U>& tick) const {
    return Observable<std::vector<T>>(Detail::Batch(source, tick.source, &Detail::Keep<T>, &AsList));
  }
  // Delivers on the main thread what other threads emit.
  Observable OnMainThread() const { return Observable(Detail::OnMainThread(source, &Detail::Keep<T>)); }

  // Delivers kept values as one vector.
  static void AsList(const std::vector<Detail::Kept>& values, Detail::Sink& down) {
    std::vector<T> list;
    for (auto& value : values) list.push_back(Detail::Read<T>(value));
    down.Next(&list);
  }

  Detail::SourcePtr source;

 private:
  template <class F>
  static Detail::OnValue Each(F onNext) {
    return [onNext = std::move(onNext)](const void* value) { Detail::Call<T>(onNext, value); };
  }
  template <class F>
  static Detail::Next Building(F next) {
    return [next = std::move(next)](const void* value) { return Detail::Call<T>(next, value).source; };
  }
};

template <class T>
Observable<T> Merge(const std::vector<Observable<T>>& streams) {
  std::vector<Detail::SourcePtr> sources;
  for (auto& stream : streams) sources.push_back(stream.source);
  return Observable<T>(Detail::Merge(std::move(sources)));
}

// Runs the streams one after the other.
template <class T>
Observable<T> Concat(const std::vector<Observable<T>>& streams) {
  std::vector<Detail::SourcePtr> sources;
  for (auto& stream : streams) sources.push_back(stream.source);
  return Observable<T>(Detail::Concat(std::move(sources)));
}

// Follows the stream that is the first to deliver, complete or fail. The others are disposed of.
template <class T>
Observable<T> Race(const std::vector<Observable<T>>& streams) {
  std::vector<Detail::SourcePtr> sources;
  for (auto& stream : streams) sources.push_back(stream.source);
  return Observable<T>(Detail::Race(std::move(sources)));
}

// Once all streams have completed, delivers the last value of each that had one. An empty list delivers at once.
template <class T>
Observable<std::vector<T>> WhenAll(const std::vector<Observable<T>>& streams) {
  std::vector<Detail::SourcePtr> sources;
  for (auto& stream : streams) sources.push_back(stream.source);
  return Observable<std::vector<T>>(Detail::WhenAll(std::move(sources), &Detail::Keep<T>, &Observable<T>::AsList));
}

// Once each stream has delivered a value, passes the latest value of each to `combine`, at every new value.
template <class F, class... T>
auto CombineLatest(F combine, const Observable<T>&... streams) {
  using U = std::decay_t<std::invoke_result_t<F, const T&...>>;
  auto call = [combine]<std::size_t... I>(const std::vector<Detail::Kept>& latest, std::index_sequence<I...>)->U {
    return combine(Detail::Read<T>(latest[I])...);
  };
  return Observable<U>(Detail::CombineLatest(
      {streams.source...}, {&Detail::Keep<T>...}, [call](const std::vector<Detail::Kept>& latest, Detail::Sink& down) {
        auto result = Detail::ResultOrError(down, [&] { return call(latest, std::index_sequence_for<T...>()); });
        if (result) down.Next(&*result);
      }));
}

}  // namespace Engine

#include "engine/timers.h"
