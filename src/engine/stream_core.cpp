/*
 * Implements the stream operators as sources that, for each subscriber, put a sink of their own in
 * front of the given one. Subscribing runs up the chain to the first source, and values run back
 * down through the sinks. Counters and kept values are created inside the source function, so that
 * two subscribers to the same stream don't disturb each other. Inner streams and timers are held
 * by the sink further down, so they end together with it.
 */
#include "engine/stream_core.h"

#include <utility>

#include "engine/class_wide.h"
#include "engine/log.h"
#include "engine/main_queue.h"
#include "engine/ticks.h"
#include "engine/timers.h"

namespace Engine::Detail {

namespace {

// ---------- the end of every chain ----------

// The observer at the end of a chain. The app has a list of them, so that none outlives it.
class Subscriber : public Sink {
 public:
  // New subscribers go to the head of the list. It consists of raw pointers and keeps nobody
  // alive, so each subscriber has to take itself out again.
  explicit Subscriber(Callbacks callbacks) : callbacks(std::make_shared<const Callbacks>(std::move(callbacks))) {
    next = First();
    if (next) next->previous = this;
    First() = this;
  }
  ~Subscriber() override { Unlink(); }

  // Returns a reference, so that the constructor and Unlink can replace the head.
  static Subscriber*& First() {
    struct List {
      Subscriber* first = nullptr;
    };
    return ClassWide<List>().first;
  }

 protected:
  // Each call holds on to the callbacks, since they may end their own subscription.
  void OnNext(const void* value) override {
    if (auto keep = callbacks; keep->next) keep->next(value);
  }
  void OnError(std::exception_ptr error) override {
    if (auto keep = callbacks; keep->error)
      keep->error(error);
    else
      LogError(error);
  }
  void OnComplete() override {
    if (auto keep = callbacks; keep->complete) keep->complete();
  }
  void OnEnd() override {
    // Releases what the callbacks capture as soon as the stream ends, even if a subscription keeps
    // this object for longer.
    callbacks = nullptr;
    Unlink();
  }

 private:
  static void LogError(std::exception_ptr error) {
    try {
      // An exception_ptr doesn't reveal its type, so the error is thrown again to sort it by the
      // catch clauses.
      std::rethrow_exception(error);
    } catch (const std::exception& caught) {
      Log::Exception(caught);
    } catch (...) {
      Log::Error("a stream ended with an error that nobody handles");
    }
  }
  // Called at the end of the stream and again by the destructor, which also covers a subscriber
  // that never ended. The flag makes the second call do nothing.
  void Unlink() {
    if (!linked) return;
    linked = false;
    (previous ? previous->next : First()) = next;
    if (next) next->previous = previous;
  }

  std::shared_ptr<const Callbacks> callbacks;
  Subscriber *previous = nullptr, *next = nullptr;
  bool linked = true;
};

// ---------- sinks in between ----------

class Stepping : public Through {
 public:
  Stepping(SinkPtr down, const Step& step) : Through(std::move(down)), step(step) {}
  // The step gets the next sink and decides itself what to send there: nothing, one value or
  // several. Errors and completion pass through unchanged.
  void OnNext(const void* value) override { step(value, *down); }

 private:
  Step step;
};

// What an operator does with values, errors and completion. Whatever it leaves out is passed on unchanged.
struct Actions {
  OnValue next = nullptr;
  std::function<void(std::exception_ptr)> error = nullptr;
  std::function<void()> complete = nullptr;
  std::function<void()> end = nullptr;  // after completion, an error or disposal
};

// The actions take the place of the default behaviour. One that replaces an error or completion
// must therefore call the next sink itself if that is still to hear of it.
class Acting : public Through {
 public:
  Acting(SinkPtr down, Actions actions)
      : Through(std::move(down)), actions(std::make_shared<const Actions>(std::move(actions))) {}

 protected:
  // Holds on to the actions, since they may end this sink, which would destroy them and what they capture.
  void OnNext(const void* value) override {
    auto keep = actions;
    keep->next ? keep->next(value) : Through::OnNext(value);
  }
  // No copy of the pointer is needed here or in OnComplete. The sink has already been marked as
  // ended, so OnEnd, which clears the actions, can't run before this returns.
  void OnError(std::exception_ptr error) override { actions->error ? actions->error(error) : Through::OnError(error); }
  void OnComplete() override { actions->complete ? actions->complete() : Through::OnComplete(); }
  void OnEnd() override {
    // Moves the actions out first, so that they and what they capture are released when this
    // function is left.
    auto last = std::exchange(actions, nullptr);
    if (last->end) last->end();
  }

 private:
  std::shared_ptr<const Actions> actions;
};

// Puts a new sink with these actions between the source and `down`. The returned subscription ends
// that new sink, but not `down`.
Subscription Attach(const SourcePtr& source, const SinkPtr& down, Actions actions) {
  return std::make_shared<Acting>(down, std::move(actions))->Connect(*source);
}

// Builds the next stream. If that throws, passes the error on and returns null.
SourcePtr Build(const Next& next, const void* value, Sink& down) {
  try {
    return next(value);
  } catch (...) {
    down.Error(std::current_exception());
    return nullptr;
  }
}

// Counts running streams, and completes the sink when the last of them has completed.
struct Count {
  int running = 0;
  void Done(Sink& down) {
    if (--running == 0) down.Complete();
  }
};

// Subscribes to one of several parallel streams. The sink completes when all of them have.
void AttachCounted(const SourcePtr& source, const SinkPtr& down, const std::shared_ptr<Count>& count) {
  // Counts before subscribing, since a stream may complete inside Attach. With only the outer
  // stream counted, such a completion would bring 1 down to 0 and end the sink too early.
  ++count->running;
  // Errors have no action here, so the first one goes straight to `down` and ends all the other
  // streams that it holds.
  down->Hold(Attach(source, down, {.complete = [down, count] { count->Done(*down); }}));
}

}  // namespace

// The subscriber is on the list before the source runs, so EndAllSubscriptions also reaches a
// stream that is still being connected.
Subscription Subscribe(const SourcePtr& source, Callbacks callbacks) {
  return std::make_shared<Subscriber>(std::move(callbacks))->Connect(*source);
}

// Starts from the head each time. Disposing one subscriber unlinks it and may end others too, so a
// saved pointer to the next one could be stale.
void EndAllSubscriptions() {
  while (auto* subscriber = Subscriber::First()) subscriber->Dispose();
}

// ---------- simple sources ----------

SourcePtr Just(Kept value) {
  return MakeSource([value](const SinkPtr& sink) {
    // If this value makes the receiver dispose itself, the sink has ended and the completion below
    // has no effect.
    sink->Next(value.get());
    sink->Complete();
    return Subscription();
  });
}

SourcePtr Empty() {
  return MakeSource([](const SinkPtr& sink) {
    sink->Complete();
    return Subscription();
  });
}

SourcePtr Fail(std::exception_ptr error) {
  return MakeSource([error](const SinkPtr& sink) {
    sink->Error(error);
    return Subscription();
  });
}

SourcePtr Transform(SourcePtr source, Step step) {
  return MakeSource(
      [source, step](const SinkPtr& down) { return std::make_shared<Stepping>(down, step)->Connect(*source); });
}

// ---------- streams of streams ----------

SourcePtr FlatMap(SourcePtr source, Next next) {
  return MakeSource([source, next](const SinkPtr& down) {
    auto count = std::make_shared<Count>();
    // The outer stream counts as one, so that the result stays open between inner streams. With
    // two inner streams running, the count is 3, and the last of the three to complete ends the
    // sink.
    ++count->running;
    return Attach(source, down,
                  {.next =
                       [down, next, count](const void* value) {
                         if (auto inner = Build(next, value, *down)) AttachCounted(inner, down, count);
                       },
                   .complete = [down, count] { count->Done(*down); }});
  });
}

// Follows only the newest inner stream. The result completes when both the outer stream and the
// newest inner one have completed, in whichever order.
SourcePtr SwitchMap(SourcePtr source, Next next) {
  return MakeSource([source, next](const SinkPtr& down) {
    struct State {
      SerialSubscription inner;
      int turn = 0;
      // `innerDone` starts as true, so that an outer stream without any values can complete the
      // sink.
      bool outerDone = false, innerDone = true;
    };
    auto state = std::make_shared<State>();
    // Ends the inner stream when the sink ends.
    down->Hold(Subscription([state] { state->inner.Dispose(); }));
    auto begin = [down, next, state](const void* value) {
      // The turn identifies the inner stream. It rises before the old stream is disposed, so that
      // a completion of the old one no longer counts.
      int turn = ++state->turn;
      state->inner.Dispose();
      auto inner = Build(next, value, *down);
      if (!inner) return;
      // Must come before Attach: an inner stream that completes at once sets this back to true
      // during that call.
      state->innerDone = false;
      auto done = [down, state, turn] {
        if (turn != state->turn) return;
        state->innerDone = true;
        if (state->outerDone) down->Complete();
      };
      auto running = Attach(inner, down, {.complete = done});
      // The inner stream may have delivered values at once, and these may have led to the next outer value.
      if (turn != state->turn)
        running.Dispose();
      else if (!running.IsDisposed())
        state->inner = running;
    };
    auto outerDone = [down, state] {
      state->outerDone = true;
      if (state->innerDone) down->Complete();
    };
    return Attach(source, down, {.next = begin, .complete = outerDone});
  });
}

// Remembers the last value and builds the following stream from it on completion. If there was no
// value, the result completes without a call of `next`.
SourcePtr Then(SourcePtr source, Next next, Keeper keeper) {
  return MakeSource([source, next, keeper](const SinkPtr& down) {
    auto last = std::make_shared<Kept>();
    auto goOn = [down, next, last] {
      if (!*last) return down->Complete();
      // The following stream is connected to `down` itself, so its values, error and completion
      // need no sink in between.
      if (auto following = Build(next, last->get(), *down)) down->Hold((*following)(down));
    };
    return Attach(source, down,
                  {.next = [last, keeper](const void* value) { *last = keeper(value); }, .complete = goOn});
  });
}

SourcePtr Merge(std::vector<SourcePtr> sources) {
  return MakeSource([sources](const SinkPtr& down) {
    auto count = std::make_shared<Count>();
    // Stands for the loop below. Without it, a first source that completes at once would end the
    // sink before the second is attached.
    ++count->running;
    for (auto& source : sources)
      if (!down->IsDisposed()) AttachCounted(source, down, count);
    // Takes back the count of the loop. With an empty list, this completes the sink.
    count->Done(*down);
    return Subscription();
  });
}

// Subscribes to one source, and moves on to the next index when it completes. An error goes to
// `down` instead, so the remaining sources aren't started.
static void ConcatFrom(std::shared_ptr<const std::vector<SourcePtr>> sources, std::size_t index, const SinkPtr& down) {
  if (index == sources->size()) return down->Complete();
  auto next = [sources, index, down] { ConcatFrom(sources, index + 1, down); };
  down->Hold(Attach((*sources)[index], down, {.complete = next}));
}

SourcePtr Concat(std::vector<SourcePtr> sources) {
  auto shared = std::make_shared<const std::vector<SourcePtr>>(std::move(sources));
  return MakeSource([shared](const SinkPtr& down) {
    ConcatFrom(shared, 0, down);
    return Subscription();
  });
}

// The first source to deliver anything wins, even if that is an error or completion. From then on,
// `wins` is true for its index alone.
SourcePtr Race(std::vector<SourcePtr> sources) {
  return MakeSource([sources](const SinkPtr& down) {
    struct State {
      int winner = -1;
      std::vector<Subscription> runners;
    };
    auto state = std::make_shared<State>();
    auto wins = [state](int index) {
      if (state->winner < 0) {
        state->winner = index;
        for (std::size_t i = 0; i < state->runners.size(); ++i)
          if (int(i) != index) state->runners[i].Dispose();
      }
      return state->winner == index;
    };
    // A source may win while it is being attached. The later ones are then not started at all.
    for (int i = 0; i < int(sources.size()) && state->winner < 0; ++i) {
      // Makes the place before attaching, because `wins` may run inside Attach. If source 2
      // delivers at once, runners 0 and 1 are disposed, while place 2 is still empty.
      state->runners.emplace_back();
      auto runner = Attach(sources[i], down,
                           {.next = [=](const void* value) { wins(i) ? down->Next(value) : void(); },
                            .error = [=](std::exception_ptr error) { wins(i) ? down->Error(error) : void(); },
                            .complete = [=] { wins(i) ? down->Complete() : void(); }});
      state->runners[i] = runner;
      down->Hold(runner);
    }
    return Subscription();
  });
}

SourcePtr CombineLatest(std::vector<SourcePtr> sources, std::vector<Keeper> keepers, Combine combine) {
  return MakeSource([=](const SinkPtr& down) {
    // A null entry marks a source that has not delivered yet. If one source gives 1 and 2 before
    // the other gives 5, the only combination is 2 with 5.
    auto latest = std::make_shared<std::vector<Kept>>(sources.size());
    auto count = std::make_shared<Count>();
    // Set in full before the loop, so that sources that complete while being attached can't bring
    // it to 0 before the last one.
    count->running = int(sources.size());
    for (std::size_t i = 0; i < sources.size(); ++i) {
      auto take = [=, keeper = keepers[i]](const void* value) {
        (*latest)[i] = keeper(value);
        for (auto& each : *latest)
          if (!each) return;
        // Passes a copy, since the receiver may cause another value, which would change the
        // entries while they are still in use.
        combine(std::vector(*latest), *down);
      };
      down->Hold(Attach(sources[i], down, {.next = take, .complete = [=] { count->Done(*down); }}));
    }
    return Subscription();
  });
}

SourcePtr WhenAll(std::vector<SourcePtr> sources, Keeper keeper, Combine combine) {
  return MakeSource([=](const SinkPtr& down) {
    auto last = std::make_shared<std::vector<Kept>>(sources.size());
    // One more than there are sources, for the loop itself: three sources start at 4. The call of
    // `done` after the loop takes it back, so nothing is combined before all are attached.
    auto running = std::make_shared<int>(int(sources.size()) + 1);
    auto done = [=] {
      if (--*running) return;
      // Sources that completed without a value are left out. The combined list can thus be shorter
      // than the list of sources, and its indices may differ.
      std::erase(*last, nullptr);
      combine(*last, *down);
      down->Complete();
    };
    for (std::size_t i = 0; i < sources.size(); ++i)
      down->Hold(
          Attach(sources[i], down, {.next = [=](const void* value) { (*last)[i] = keeper(value); }, .complete = done}));
    // Without any sources, this goes from 1 to 0 and combines an empty list.
    done();
    return Subscription();
  });
}

// ---------- limits and repetition ----------

SourcePtr First(SourcePtr source, int count) {
  return MakeSource([source, count](const SinkPtr& down) {
    if (count <= 0) {
      down->Complete();
      return Subscription();
    }
    auto left = std::make_shared<int>(count);
    return Attach(source, down, {.next = [down, left](const void* value) {
                    // Counts before passing the value on, since that may bring the next value
                    // before it returns. With a count of 1, such a nested value makes `left` -1
                    // and is dropped. `last` remembers the result from before.
                    bool last = --*left == 0;
                    if (*left >= 0) down->Next(value);
                    if (last) down->Complete();
                  }});
  });
}

// With a count of 2, the third value is the first to pass. With 0 or less, all pass.
SourcePtr Skip(SourcePtr source, int count) {
  return MakeSource([source, count](const SinkPtr& down) {
    auto left = std::make_shared<int>(count);
    return Attach(source, down, {.next = [down, left](const void* value) {
                    if (*left > 0)
                      --*left;
                    else
                      down->Next(value);
                  }});
  });
}

SourcePtr TakeUntil(SourcePtr source, SourcePtr end) {
  return MakeSource([source, end](const SinkPtr& down) {
    // Comes before the source, so that an `end` that delivers at once keeps it from starting. The
    // empty completion action lets the source go on if `end` completes without a value.
    down->Hold(Attach(end, down, {.next = [down](const void*) { down->Complete(); }, .complete = [] {}}));
    return down->IsDisposed() ? Subscription() : Attach(source, down, {});
  });
}

static void RepeatFrom(const SourcePtr& source, const SinkPtr& down) {
  // Without waiting for the next frame, a stream that completes at once would block the game.
  auto again = [source, down] {
    // Held by `down`, so that ending the sink also ends the wait for the next round.
    down->Hold(Timers::Current().StartFrames(1, [source, down] { RepeatFrom(source, down); }));
  };
  down->Hold(Attach(source, down, {.complete = again}));
}

SourcePtr Repeat(SourcePtr source) {
  return MakeSource([source](const SinkPtr& down) {
    RepeatFrom(source, down);
    return Subscription();
  });
}

// ---------- time ----------

SourcePtr Delay(SourcePtr source, Keeper keeper, std::function<SourcePtr()> wait) {
  return MakeSource([=](const SinkPtr& down) {
    // Starts a new wait for each value and for the completion. Errors don't wait: they go to
    // `down` at once, and values still waiting are lost.
    auto later = [=](std::function<void()> action) {
      down->Hold(Attach(wait(), down, {.next = [=](const void*) { action(); }, .complete = [] {}}));
    };
    return Attach(source, down,
                  {.next =
                       [=](const void* value) {
                         // The caller's value may be gone when the wait is over, so a copy is
                         // kept.
                         auto kept = keeper(value);
                         later([=] { down->Next(kept.get()); });
                       },
                   .complete = [=] { later([=] { down->Complete(); }); }});
  });
}

SourcePtr ThrottleFirst(SourcePtr source, float seconds) {
  return MakeSource([source, seconds](const SinkPtr& down) {
    auto closed = std::make_shared<bool>(false);
    return Attach(source, down, {.next = [=](const void* value) {
                    if (*closed) return;
                    *closed = true;
                    // The gate closes before the value is passed on, so that a value caused by
                    // this one is dropped as well. The timer opens it again.
                    down->Hold(Timers::Current().Start(seconds, 0, TimeKind::Scaled, [closed] { *closed = false; }));
                    down->Next(value);
                  }});
  });
}

SourcePtr Batch(SourcePtr source, SourcePtr tick, Keeper keeper, Combine combine) {
  return MakeSource([=](const SinkPtr& down) {
    auto values = std::make_shared<std::vector<Kept>>();
    auto flush = [=] {
      // Empties the list before combining, so that values that arrive meanwhile begin the next
      // batch. Without values, nothing is sent.
      if (!values->empty()) combine(std::exchange(*values, {}), *down);
    };
    down->Hold(Attach(tick, down, {.next = [=](const void*) { flush(); }, .complete = [] {}}));
    return Attach(source, down,
                  {.next = [=](const void* value) { values->push_back(keeper(value)); },
                   .complete =
                       [=] {
                         // The unfinished batch must go out first, since `down` ignores values
                         // after its completion.
                         flush();
                         down->Complete();
                       }});
  });
}

SourcePtr OnMainThread(SourcePtr source, Keeper keeper) {
  return MakeSource([=](const SinkPtr& down) {
    // Fetched while subscribing, so that the actions only need to post. Errors and completion are
    // posted too: passed on directly, they would end the sink while values still wait in the
    // queue.
    auto queue = MainQueue::Current();
    return Attach(
        source, down,
        {.next = [=](const void* value) { queue->Post([down, kept = keeper(value)] { down->Next(kept.get()); }); },
         .error = [=](std::exception_ptr error) { queue->Post([=] { down->Error(error); }); },
         .complete = [=] { queue->Post([=] { down->Complete(); }); }});
  });
}

// ---------- errors and ends ----------

SourcePtr TapError(SourcePtr source, std::function<void(std::exception_ptr)> action) {
  return MakeSource([=](const SinkPtr& down) {
    return Attach(source, down, {.error = [=](std::exception_ptr error) {
                    action(error);
                    // The action replaces the default behaviour, so the error has to be passed on
                    // here.
                    down->Error(error);
                  }});
  });
}

SourcePtr Catch(SourcePtr source, std::function<SourcePtr(std::exception_ptr)> next) {
  return MakeSource([=](const SinkPtr& down) {
    return Attach(source, down, {.error = [=](std::exception_ptr error) {
                    SourcePtr following;
                    try {
                      following = next(error);
                    } catch (...) {
                      // An exception thrown by `next` takes the place of the original error.
                      return down->Error(std::current_exception());
                    }
                    // `down` hasn't seen the error and is still open, so it can receive the
                    // following stream. Errors of that stream aren't caught again.
                    down->Hold((*following)(down));
                  }});
  });
}

SourcePtr Finally(SourcePtr source, std::function<void()> action) {
  // Runs when this sink ends, which is after `down` has been told of an error or completion.
  return MakeSource([=](const SinkPtr& down) { return Attach(source, down, {.end = action}); });
}

}  // namespace Engine::Detail
