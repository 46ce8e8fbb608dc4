// The operators of Observable<T>, on untyped values.
#pragma once
#include "engine/sink.h"

namespace Engine::Detail {

using Step = std::function<void(const void* value, Sink& down)>;
using Next = std::function<SourcePtr(const void* value)>;
using Combine = std::function<void(const std::vector<Kept>& latest, Sink& down)>;

// Each of these may be null, and what it would have received is then dropped, except for errors.
struct Callbacks {
  OnValue next;
  std::function<void(std::exception_ptr)> error;  // if null, errors are logged
  std::function<void()> complete;
};
// The source runs inside this call, so callbacks may be called before it returns.
Subscription Subscribe(const SourcePtr& source, Callbacks callbacks);
// Called when the app ends. Ends all subscriptions that are still running.
void EndAllSubscriptions();

template <class F>
SourcePtr MakeSource(F source) {
  // Shared, so that operators can capture a stream by copying a pointer.
  return std::make_shared<const Source>(std::move(source));
}

SourcePtr Transform(SourcePtr source, Step step);
SourcePtr Just(Kept value);
SourcePtr Empty();
SourcePtr Fail(std::exception_ptr error);

// An exception thrown by `next` becomes an error of the resulting stream.
SourcePtr FlatMap(SourcePtr source, Next next);
SourcePtr SwitchMap(SourcePtr source, Next next);
SourcePtr Then(SourcePtr source, Next next, Keeper keeper);
SourcePtr Merge(std::vector<SourcePtr> sources);
SourcePtr Concat(std::vector<SourcePtr> sources);
SourcePtr Race(std::vector<SourcePtr> sources);
// Needs one keeper for each source, in the same order.
SourcePtr CombineLatest(std::vector<SourcePtr> sources, std::vector<Keeper> keepers, Combine combine);
// The same keeper copies the values of all sources, so they must have one type.
SourcePtr WhenAll(std::vector<SourcePtr> sources, Keeper keeper, Combine combine);

SourcePtr First(SourcePtr source, int count);
SourcePtr Skip(SourcePtr source, int count);
SourcePtr TakeUntil(SourcePtr source, SourcePtr end);
SourcePtr Repeat(SourcePtr source);
// `wait` should give a stream of a single value, because each value that it delivers runs the
// delayed action.
SourcePtr Delay(SourcePtr source, Keeper keeper, std::function<SourcePtr()> wait);
SourcePtr ThrottleFirst(SourcePtr source, float seconds);
// What remains when the source completes is sent as a last batch. An error drops it.
SourcePtr Batch(SourcePtr source, SourcePtr tick, Keeper keeper, Combine combine);
SourcePtr OnMainThread(SourcePtr source, Keeper keeper);

SourcePtr TapError(SourcePtr source, std::function<void(std::exception_ptr)> action);
SourcePtr Catch(SourcePtr source, std::function<SourcePtr(std::exception_ptr)> next);
SourcePtr Finally(SourcePtr source, std::function<void()> action);

}  // namespace Engine::Detail
