// Measures the physics of one frame in a full city: 2,000 static boxes, 100 walking capsules and 100 triggers. The
// floor is one pass over the bounds of the boxes.
#include <benchmark/benchmark.h>

#include <random>

#include "bench/floor.h"
#include "engine/physics/capsule_mover.h"

using namespace Engine;

namespace {

// Builds a reproducible city and a long row of triggers, then times how the physics world handles
// movement and overlaps. City's constructor fills the world and keeps the bounds of the houses for
// Floor, and one way per walker for Frame. Each Frame moves the walkers first and updates the
// triggers afterwards, so the triggers see the new positions. RestingTriggers has no floor: only
// its car moves, while thousands of overlaps stay as they are.
struct City {
  PhysicsWorld world;
  std::vector<Bounds> houses;
  std::vector<std::unique_ptr<CapsuleMover>> walkers;
  std::vector<Vector3> ways;
  std::mt19937 random{7};

  float Between(float low, float high) { return std::uniform_real_distribution<float>(low, high)(random); }
  // Braces evaluate from left to right, so x is drawn before z and the order of random draws is
  // fixed.
  Vector3 Spot(float height) { return {Between(-100, 100), height, Between(-100, 100)}; }

  City() {
    // One unit high and centred at -0.5, so its top lies at 0, where the houses stand.
    world.Create({.shape = Shape::Box({400, 1, 400}), .at = Pose{{0, -0.5f, 0}, {}}});
    for (int i = 0; i < 2000; ++i) {
      Vector3 size{Between(0.3f, 4), Between(0.5f, 6), Between(0.3f, 4)};
      Pose at{Spot(size.y / 2), Quaternion::FromEuler(0, Between(0, 360), 0)};
      houses.push_back(world.Create({.shape = Shape::Box(size), .at = at})->bounds);
    }
    for (int i = 0; i < 100; ++i) {
      world.Create({.shape = Shape::Box({4, 3, 4}), .at = Pose{Spot(1.5f), {}}, .isTrigger = true});
      Collider* body = world.Create({.shape = Shape::Capsule(0.3f, 1.8f), .at = Pose{Spot(0.95f), {}}});
      walkers.push_back(std::make_unique<CapsuleMover>(world, body));
      ways.push_back(Vector3{Between(-1, 1), 0, Between(-1, 1)}.Normalized() * 5);
    }
  }

  void Frame() {
    constexpr float seconds = 1 / 60.f;
    // A walker goes 5 / 60 = 0.083 sideways per frame. The downward speed is a constant 20 / 60,
    // so it doesn't build up, and presses the walker down by about 0.006. One that hits something
    // at its side turns back.
    for (size_t i = 0; i < walkers.size(); ++i)
      if (walkers[i]->Move((ways[i] + Vector3{0, -20 * seconds, 0}) * seconds).sides) ways[i] = -ways[i];
    benchmark::DoNotOptimize(world.UpdateTriggers().size());
  }

  void Floor() const {
    int near = 0;
    for (const Bounds& house : houses) near += Meet(house, houses[0]);
    benchmark::DoNotOptimize(near);
  }
};

void CityFrame(benchmark::State& state) {
  City city;
  AgainstFloor(
      state, [&] { city.Frame(); }, [&] { city.Floor(); });
}
BENCHMARK(CityFrame)->UseManualTime()->Unit(benchmark::kMillisecond);

// The walls of a race track: 4,000 triggers that touch the ground and each other, and a car that passes them.
void RestingTriggers(benchmark::State& state) {
  PhysicsWorld world;
  // The ground's top is at -0.4 + 0.5 = 0.1 and the triggers start at 0, so they overlap it. Along
  // z they are 2.2 deep but 2 apart, so neighbours overlap by 0.2. The car reaches x = 19, and the
  // right row begins at 18.
  world.Create({.shape = Shape::Box({60, 1, 4100}), .at = Pose{{0, -0.4f, 2000}, {}}});
  for (int i = 0; i < 4000; ++i)
    world.Create({.shape = Shape::Box({4, 20, 2.2f}),
                  .at = Pose{{i % 2 ? 20.f : -20.f, 10, float(i / 2) * 2}, {}},
                  .isTrigger = true});
  Collider* car = world.Create({.shape = Shape::Box({2, 1, 4})});
  float way = 0;
  for (auto _ : state) {
    world.Place(car, {{18, 1, way += 1.3f}, {}});
    benchmark::DoNotOptimize(world.UpdateTriggers().size());
  }
}
BENCHMARK(RestingTriggers)->Unit(benchmark::kMillisecond);

}  // namespace
