// Measures what the frame loop itself costs, without the work of the components.
#include "bench/floor.h"
#include "core/changed_subject.h"
#include "engine/component.h"
#include "engine/scene_object.h"
#include "support/test_app.h"

using namespace Engine;

namespace {

class Counter : public Component {
 public:
  void OnUpdate() override { ++count; }
  int count = 0;
};

class Idle : public Component {};

struct Plain {
  virtual ~Plain() = default;
  virtual void Step() { ++count; }
  int count = 0;
};

void Updating10000Components(benchmark::State& state) {
  TestApp game;
  std::vector<std::unique_ptr<Plain>> plain;
  for (int i = 0; i < 10'000; ++i) {
    SceneObject::Create("").Add<Counter>();
    plain.push_back(std::make_unique<Plain>());
  }
  game.Frame();
  AgainstFloor(
      state, [&] { game.Frame(); },
      [&] {
        for (auto& each : plain) each->Step();
      });
}
BENCHMARK(Updating10000Components)->UseManualTime()->Unit(benchmark::kMicrosecond);

// The floor is a frame without any objects.
void IdleFrameOf5000Objects(benchmark::State& state) {
  TestApp empty, full;
  for (int i = 0; i < 5'000; ++i) SceneObject::Create("").Add<Idle>();
  full.Frame();
  AgainstFloor(
      state, [&] { full.Frame(); }, [&] { empty.Frame(); });
}
BENCHMARK(IdleFrameOf5000Objects)->UseManualTime()->Unit(benchmark::kNanosecond);

// The floor calls each subscriber once: however often a model changes in a frame, its subscribers are only notified
// once.
void TenChangesFor1000Subscribers(benchmark::State& state) {
  TestApp game;
  Tavi::ChangedSubject changed;
  SubscriptionSet subscriptions;
  int notices = 0;
  std::vector<std::function<void()>> plain(1'000, [&] { ++notices; });
  for (auto& each : plain) changed.Observe().Subscribe(each).AddTo(subscriptions);
  game.Frame();
  auto frame = [&] {
    for (int i = 0; i < 10; ++i) changed.OnNext();
    game.Frame();
  };
  AgainstFloor(state, frame, [&] {
    for (auto& each : plain) each();
  });
}
BENCHMARK(TenChangesFor1000Subscribers)->UseManualTime()->Unit(benchmark::kMicrosecond);

}  // namespace
