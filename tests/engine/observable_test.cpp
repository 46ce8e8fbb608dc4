/*
 * Checks event streams and what is built on them: subjects, properties, timers, tweens and
 * routines. `Watch` writes what a stream delivers into `seen`, and `Seen` hands the text over and
 * empties it, so a comparison covers what came since the previous one. Dropping the subscription
 * that `Watch` returns does not end it, so earlier streams of a test go on writing. Time moves
 * when a test runs frames through `game`.
 */
#include "engine/observable.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <string>

#include "engine/clock.h"
#include "engine/reactive_property.h"
#include "engine/routine.h"
#include "engine/scene_object.h"
#include "engine/subject.h"
#include "engine/ticks.h"
#include "engine/tween.h"
#include "support/test_app.h"

using namespace Engine;

namespace {

using Ints = Observable<int>;

// `seen` is declared before the subjects and so outlives them, as their observers write to it.
struct StreamTest : testing::Test {
  // Subscribes, and notes each value, an error as `!` and the end as `.`.
  template <class T>
  Subscription Watch(const Observable<T>& stream) {
    return stream.Subscribe([this](const T& value) { Write(value); }, [this](std::exception_ptr) { seen += "!"; },
                            [this] { seen += "."; });
  }
  void Write(int value) { seen += std::to_string(value); }
  void Write(Unit) { seen += "u"; }
  void Write(const std::string& value) { seen += value; }
  void Write(const std::vector<int>& values) {
    seen += "[";
    for (int value : values) Write(value);
    seen += "]";
  }
  std::string Seen() { return std::exchange(seen, ""); }

  TestApp game;
  std::string seen;
  Subject<int> a, b;
};

Ints Two(int first) { return Ints::Return(first).Concat(Ints::Return(first + 1)); }

}  // namespace

TEST_F(StreamTest, OperatorsOnFiniteStreams) {
  auto fail = Ints::Throw(std::runtime_error("x"));
  auto odd = [](int value) { return value % 2 == 1; };
  // `FlatMap` turns 1 into 3, 4 and 2 into 6, 7, while `Then` waits for the end and uses just the
  // last value, 2. An exception from a mapping function or from `Defer` becomes an error of the
  // stream. An error also keeps `Concat` from going on to the next stream.
  struct {
    const char* name;
    Ints stream;
    const char* expected;
  } cases[] = {
      {"map", Two(1).Map([](int v) { return v * 2; }), "24."},
      {"map throws", Two(1).Map([](int) -> int { throw std::runtime_error("x"); }), "!"},
      {"filter", Two(1).Filter(odd), "1."},
      {"flat-map", Two(1).FlatMap([](int v) { return Two(v * 3); }), "3467."},
      {"then uses the last", Two(1).Then([](int v) { return Two(v * 3); }), "67."},
      {"then of nothing", Ints::Empty().Then([] { return Two(1); }), "."},
      {"merge", Two(1).Merge(Two(5)), "1256."},
      {"concat stops at an error", Two(1).Concat(fail).Concat(Two(3)), "12!"},
      {"start-with", Two(1).StartWith(0), "012."},
      {"first", Two(1).First(), "1."},
      {"skip", Two(1).Skip(1), "2."},
      {"catch", Two(1).Concat(fail).Catch([](auto) { return Two(7); }), "1278."},
      {"race", Race<int>({Two(1), Two(5)}), "12."},
      {"defer throws", Ints::Defer([]() -> Ints { throw std::runtime_error("x"); }), "!"},
  };
  // These streams end while they are being subscribed to, so the text is complete without running
  // a frame.
  for (auto& each : cases) {
    Watch(each.stream);
    EXPECT_EQ(Seen(), each.expected) << each.name;
  }
  Watch(WhenAll<int>({}));
  // The list takes the last value of each stream, 2 and 5; the empty stream adds nothing to it and
  // does not stop it.
  Watch(WhenAll<int>({Two(1), Ints::Empty(), Two(4)}));
  EXPECT_EQ(Seen(), "[].[25].");
}

TEST_F(StreamTest, LiveStreams) {
  // Nothing comes until both sides have a value: 1 alone is silent, then 2 gives 12 and 3 gives
  // 32.
  Watch(CombineLatest([](int x, int y) { return x * 10 + y; }, a.AsObservable(), b.AsObservable()));
  a.OnNext(1);
  b.OnNext(2);
  a.OnNext(3);
  EXPECT_EQ(Seen(), "1232");
  Subject<int> outer;
  auto inner = [this](int which) { return which ? b.AsObservable() : a.AsObservable(); };
  // 0 selects `a`, 1 selects `b`, and 2 ends the whole stream through `TakeUntil`.
  Watch(outer.AsObservable().SwitchMap(inner).TakeUntil(outer.AsObservable().Filter([](int v) { return v > 1; })));
  outer.OnNext(0);
  a.OnNext(4);
  outer.OnNext(1);
  Seen();
  a.OnNext(5);
  EXPECT_EQ(Seen(), "52");  // only received by `CombineLatest`
  b.OnNext(6);
  // `CombineLatest` writes 56 and the switched stream, now on `b`, writes 6.
  EXPECT_EQ(Seen(), "566");
  outer.OnNext(2);
  EXPECT_EQ(Seen(), ".");
}

TEST_F(StreamTest, AnObserversExceptionReachesTheEmitter) {
  // Unlike an exception from the mapping function, one from the observer does not become an error
  // of the stream: it passes through `Map` to the caller of `OnNext`.
  a.AsObservable().Map([](int v) { return v; }).Subscribe([](int) { throw std::runtime_error("x"); });
  EXPECT_THROW(a.OnNext(1), std::runtime_error);
}

TEST_F(StreamTest, FinallyRunsOnceWhateverEndsTheStream) {
  int ends = 0;
  auto counted = a.AsObservable().Finally([&] { ++ends; });
  auto subscription = counted.Subscribe();
  subscription.Dispose();
  EXPECT_EQ(ends, 1);
  subscription.Dispose();
  // `First` ends the stream at the first value, which counts once; the second value finds nobody
  // listening.
  counted.First().Subscribe();
  a.OnNext(1);
  a.OnNext(1);
  EXPECT_EQ(ends, 2);
  auto left = counted.Subscribe();
  // Disposing of the subject does not end its subscriptions, so the action waits until `left` is
  // disposed of.
  a.Dispose();
  EXPECT_EQ(ends, 2);
  left.Dispose();
  EXPECT_EQ(ends, 3);
}

TEST_F(StreamTest, ListenersMayComeAndGoWhileTheyAreCalled) {
  SubscriptionSet set;
  // The first listener removes itself and the second, which must then miss even the value being
  // delivered. The listener added meanwhile gets the next value, not this one.
  a.Subscribe([&] {
     seen += "x";
     set.Clear();
     a.Subscribe([&] { seen += "new"; });
   }).AddTo(set);
  a.Subscribe([&] { seen += "y"; }).AddTo(set);
  a.OnNext(1);
  EXPECT_EQ(Seen(), "x");
  a.OnNext(1);
  EXPECT_EQ(Seen(), "new");
  auto owner = std::make_unique<Subject<int>>();
  // The subject is destroyed in the middle of its own `OnNext`, which must not touch it
  // afterwards.
  owner->Subscribe([&] { owner.reset(); });
  owner->OnNext(1);
  EXPECT_EQ(owner, nullptr);
}

TEST_F(StreamTest, APropertyTellsOnlyChanges) {
  ReactiveProperty<int> property(3);
  // Subscribing delivers the current value at once, hence the 3; setting the same value again is
  // silent.
  Watch(property.AsObservable());
  property.Set(3);
  property.Set(4);
  EXPECT_EQ(Seen(), "34");
}

TEST_F(StreamTest, TimeMovesWithTheFrames) {
  Watch(After(0.05).MapTo(1));
  Watch(Every(0.02).MapTo(2));
  Watch(AfterFrames(2).MapTo(3));
  game.Frame(0.01);
  EXPECT_EQ(Seen(), "");
  game.Frame(0.01);
  EXPECT_EQ(Seen(), "23.");
  game.Frame(0.5);  // a stall gives one tick, not 25
  EXPECT_EQ(Seen(), "1.2");
  // The frame falls short of the period by 5e-7, and the tick still comes rather than slipping by
  // a whole frame.
  game.Frame(0.02 - 5e-7);
  EXPECT_EQ(Seen(), "2");
  game.Frame(0.01);
  EXPECT_EQ(Seen(), "") << "although the last tick came a bit early";
  // Scaled time now stands still, so the 0.02 timer is silent while the real one runs on.
  Clock::Current().SetTimeScale(0);
  Watch(After(0.1, TimeKind::Real).MapTo(4));
  game.Pass(0.2);
  EXPECT_EQ(Seen(), "4.");
}

TEST_F(StreamTest, AWaitOfAFrameEndsInTheNextOne) {
  a.Subscribe([&] { Watch(AfterFrames()); });
  // The wait starts in the middle of a frame, and that frame must not count as the one awaited.
  Every(0.001).First().Subscribe([&] { a.OnNext(1); });  // inside the timer stage
  game.Frame();
  EXPECT_EQ(Seen(), "");
  game.Frame();
  EXPECT_EQ(Seen(), "u.");
}

TEST_F(StreamTest, DelayRepeatThrottleAndBatch) {
  Watch(Two(1).DelayFrames());
  EXPECT_EQ(Seen(), "");
  game.Frame();
  EXPECT_EQ(Seen(), "12.");
  // The first 7 comes at once and one more in each frame, so two frames make three.
  auto repeating = Watch(Ints::Return(7).Repeat());
  game.Frames(2);
  EXPECT_EQ(Seen(), "777");
  // Otherwise its 7 would turn up in the texts below.
  repeating.Dispose();
  // 1 passes and shuts out 2 and 3 until 0.1 seconds are over, while `Batch` gathers all three
  // until the frame. A frame without values gives no batch, so the last text is just 8.
  Watch(a.AsObservable().ThrottleFirst(0.1f));
  Watch(b.AsObservable().Batch(EveryFrame()));
  for (int i = 1; i < 4; ++i) {
    a.OnNext(i);
    b.OnNext(i);
  }
  game.Frame();
  EXPECT_EQ(Seen(), "1[123]");
  game.Frame(0.1);
  a.OnNext(8);
  EXPECT_EQ(Seen(), "8");
}

namespace {

// The destructor of `note` shows when the locals of the routine are destroyed, be it at its end or
// because it was stopped while waiting. The string is held by reference and must outlive the
// routine.
Routine Count(std::string& seen) {
  struct Note {
    std::string& seen;
    ~Note() { seen += "gone"; }
  } note{seen};
  seen += "a";
  co_await NextFrame();
  seen += "b";
  co_await Seconds(0.1);
  seen += "c";
}

}  // namespace

TEST_F(StreamTest, RoutinesWaitAndEndWithTheirOwner) {
  Watch(ToObservable([this] { return Count(seen); }));
  EXPECT_EQ(Seen(), "a");
  game.Frame(0.05);
  EXPECT_EQ(Seen(), "b");
  game.Frame(0.05);
  EXPECT_EQ(Seen(), "");
  game.Frame(0.05);
  // The locals are gone before the value and the end of the stream arrive.
  EXPECT_EQ(Seen(), "cgoneu.");

  struct Owner : Component {};
  auto& object = SceneObject::Create("owner");
  object.Add<Owner>().StartRoutine(Count(seen));
  // Deactivating the object destroys the waiting routine, so "b" is never written.
  object.SetActive(false);
  EXPECT_EQ(Seen(), "agone");
}

TEST_F(StreamTest, AnObserverThatThrowsAtTheEndIsReleased) {
  Subject<int> subject;
  auto held = std::make_shared<int>();
  auto subscription = subject.AsObservable().Subscribe([](int) {}, [](std::exception_ptr) {},
                                                       [held] { throw std::runtime_error("too late"); });
  EXPECT_THROW(subject.OnCompleted(), std::runtime_error);
  // The callbacks must be released although `subscription` still exists and the end callback
  // threw.
  EXPECT_EQ(held.use_count(), 1);
}

TEST_F(StreamTest, ALongStreamReleasesInnerStreamsThatHaveEnded) {
  auto once = Ints::Return(1);
  auto repeated = once.Repeat().Subscribe();
  auto mapped = a.AsObservable().FlatMap([once] { return once; }).Subscribe();
  game.Frames(500);
  for (int i = 0; i < 500; ++i) a.OnNext(i);
  // If ended inner streams were kept, 500 frames and 500 values would push the count into the
  // hundreds.
  EXPECT_LT(once.source.use_count(), 50);
  repeated.Dispose();
  mapped.Dispose();
}

TEST_F(StreamTest, SwitchingFromInsideTheStreamLeavesTheLatest) {
  Subject<int> streams[3];
  Watch(b.AsObservable().SwitchMap([&](int value) {
    return Ints::Create([&, value](Observer<int> observer) {
      // While the stream for 1 is still being created, this switches to 2. The subscription
      // returned afterwards is already out of date and must be dropped, so the 7 stays silent.
      if (value == 1) b.OnNext(2);
      return streams[value].Subscribe([observer](int inner) { observer.OnNext(inner); });
    });
  }));
  b.OnNext(1);
  streams[1].OnNext(7);
  streams[2].OnNext(8);
  EXPECT_EQ(Seen(), "8");
}

// All four end at 0.5 seconds, and neither kind may go ahead of the other.
TEST_F(StreamTest, TimersAndTweensThatEndTogetherEndInOrderOfCreation) {
  auto end = [this](const char* name) { return [this, name] { seen += name; }; };
  Tween(0.5f).Subscribe([] {}, nullptr, end("a"));
  After(0.5).Subscribe([] {}, nullptr, end("b"));
  Tween(0.5f).Subscribe([] {}, nullptr, end("c"));
  After(0.5).Subscribe([] {}, nullptr, end("d"));
  game.Pass(0.6);
  EXPECT_EQ(Seen(), "abcd");
}
