#include "engine/physics/way_finder.h"

#include <algorithm>
#include <map>
#include <queue>
#include <utility>

namespace Engine {

namespace {

constexpr float StepLength = 0.5f;

Vector3 Level(const Vector3& way) { return {way.x, 0, way.z}; }

}  // namespace

// A cell of the search, half a metre wide and one storey high.
struct WayFinder::Cell {
  int x = 0, z = 0, storey = 0;
  auto operator<=>(const Cell&) const = default;
};

struct WayFinder::Reached {
  Vector3 at{};
  Cell before{};
  float length = INFINITY;
  bool isDone = false;
};

WayFinder::WayFinder(PhysicsWorld& world, const Collider& walker, float slopeLimit)
    : world(world),
      body(world.Create({.shape = walker.shape, .at = walker.at, .layer = walker.layer, .group = walker.group})),
      mover(world, body) {
  mover.slopeLimit = slopeLimit;
}

// Lowers the capsule to the ground. Empty if there is no ground within `depth`, or if something pushes it aside.
std::optional<Vector3> WayFinder::Land(const Vector3& above, float depth) {
  constexpr float aside = 0.05f;
  bool hasGround = mover.Move({0, -depth, 0}).below;
  auto& at = body->at.position;
  return hasGround && Level(at - above).Length() < aside ? std::optional(at) : std::nullopt;
}

std::optional<Vector3> WayFinder::FindPlace(const Vector3& near, float radius) {
  std::vector<Vector3> candidates;
  int reach = int(radius / StepLength);
  for (int x = -reach; x <= reach; ++x)
    for (int z = -reach; z <= reach; ++z) candidates.push_back(Vector3(float(x), 0, float(z)) * StepLength);
  std::ranges::sort(candidates, {}, &Vector3::SquaredLength);
  for (auto& offset : candidates) {
    auto above = near + offset + Vector3::Up() * StepLength;
    world.Place(body, {above, {}});
    auto place = Land(above, radius + StepLength);
    bool isFree = place && place->y < above.y;  // a capsule that starts inside something can't sink
    if (isFree && Distance(*place, near) <= radius) return place;
  }
  return std::nullopt;
}

// Walks one step, and then down as far as the steepest slope can lead. Empty if the step isn't possible.
std::optional<Vector3> WayFinder::Step(const Vector3& from, const Vector3& to) {
  world.Place(body, {from, {}});
  mover.Move(Level(to - from));
  return Land({to.x, 0, to.z}, StepLength * std::tan(mover.slopeLimit * DegToRad) + mover.skin);
}

// The state of an A* search: `next` begins with the place from which the whole path promises to be shortest: the path
// so far, plus the straight distance to the target.
struct WayFinder::Search {
  Vector3 from, to;
  std::map<Cell, Reached> places{{{}, {from, {}, 0}}};
  std::priority_queue<std::pair<float, Cell>, std::vector<std::pair<float, Cell>>, std::greater<>> next{};
};

std::vector<Vector3> WayFinder::FindWay(const Vector3& from, const Vector3& to) {
  constexpr std::size_t mostPlaces = 20'000;
  Search search{from, to};
  search.next.push({0, {}});
  while (!search.next.empty() && search.places.size() < mostPlaces) {
    auto cell = search.next.top().second;
    search.next.pop();
    auto& here = search.places.at(cell);
    if (std::exchange(here.isDone, true)) continue;
    if (Distance(here.at, to) <= 2 * StepLength && IsStraight(here.at, to)) return CornersUpTo(search, cell);
    for (int x : {-1, 0, 1})
      for (int z : {-1, 0, 1}) TryStep(search, cell, {cell.x + x, cell.z + z, cell.storey});
  }
  return {};
}

void WayFinder::TryStep(Search& search, const Cell& cell, Cell there) {
  constexpr float storey = 2, longestDetour = 4;
  auto& here = search.places.at(cell);
  auto target = search.from + Vector3(float(there.x), 0, float(there.z)) * StepLength;
  float length = here.length + Level(target - here.at).Length();
  auto known = search.places.find(there);
  if (known != search.places.end() && known->second.length <= length) return;
  auto at = Step(here.at, target);
  if (!at || length > longestDetour * (Distance(search.from, search.to) + storey)) return;
  there.storey = int(std::round((at->y - search.from.y) / storey));
  auto& reached = search.places[there];
  if (reached.length <= length) return;
  reached = {*at, cell, length};
  search.next.push({length + Distance(*at, search.to), there});
}

bool WayFinder::IsStraight(Vector3 from, const Vector3& to) {
  for (;;) {
    auto way = Level(to - from);
    float length = way.Length();
    if (length < 0.1f) return std::abs(to.y - from.y) < StepLength;
    auto at = Step(from, from + way * std::min(StepLength / length, 1.f));
    if (!at) return false;
    from = *at;
  }
}

// Leaves out all steps that the capsule can skip by walking straight.
std::vector<Vector3> WayFinder::CornersUpTo(const Search& search, Cell cell) {
  std::vector<Vector3> steps{search.to};
  for (; cell != Cell(); cell = search.places.at(cell).before) steps.push_back(search.places.at(cell).at);
  std::ranges::reverse(steps);
  std::vector<Vector3> corners;
  auto last = search.from;
  for (std::size_t i = 0; i < steps.size(); ++i)
    if (i + 1 == steps.size() || !IsStraight(last, steps[i + 1])) corners.push_back(last = steps[i]);
  return corners;
}

}  // namespace Engine
