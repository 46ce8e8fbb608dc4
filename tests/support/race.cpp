/*
 * Enters a race and drives the player's car with touches. Steer decides on stick and brake from
 * the road ahead, queues the decision, and carries it out after the driver's reaction time; it
 * counts that time in calls, one for each Step. The decision takes into account those still
 * waiting in the queue. RoadPlace turns positions in the world into places on the road, for aiming
 * as well as for comparing cars. Finish keeps driving until the car's stopwatch pauses, and swipes
 * for a boost when it can.
 */
#include "support/race.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "engine/clock.h"
#include "engine/input/played_events.h"
#include "engine/rect_transform.h"
#include "engine/scene.h"
#include "game/character/character_movement_base.h"
#include "game/lobby/panel_matching_mode.h"
#include "game/racing/racing_circuit_generator.h"
#include "game/world/world_manager.h"

using namespace Game;
using Engine::Vector3;
using Kind = Engine::WindowEventKind;
namespace Played = Engine::Played;

PlayedRace::PlayedRace(std::shared_ptr<Device> device) : PlayedGame(std::move(device)) {}

void PlayedRace::GoToLobby() {
  See("Player").Get<CharacterObjectBase>()->GetMovement()->MoveSimpleByPosition(See("Gate_Racing").Position());
  WaitUntil([&] { return CanTap("m_buttonEnter"); });
  Tap("m_buttonEnter");
  WaitUntil([&] { return CanTap("buttonPlay"); });
}

void PlayedRace::EnterRace() {
  constexpr auto all = TypeDesign::MatchingMode::Solo_6;
  EnterCity();
  GoToLobby();
  See("panelMatchingMode").Get<PanelMatchingMode>()->SelectMode(all);
  Tap("buttonPlay");
  WaitUntil([] { return Race() && Race()->GetPlayer(); }, 60);
}

WorldObjectRacing* PlayedRace::Race() { return WorldManager::Instance().CurrentWorld<WorldObjectRacing>(); }

// Nothing is checked on the way, so the race and its player must exist, as they do after
// EnterRace.
CharacterControllerPlayerRacingCar& PlayedRace::Car() {
  return *Race()->GetPlayer()->GetMovement()->GetController<CharacterControllerPlayerRacingCar>();
}

// ---------- thumbs ----------

static const Engine::SplineContainer& Road() {
  return Engine::Scenes::Current().FindFirst<RacingCircuitGenerator>()->Way();
}

RoadPlace RoadPlace::Of(const Engine::SceneObject& object) {
  constexpr int places = 1000;
  auto& road = Road();
  Vector3 at = object.Position();
  int nearest = 0;
  float best = 1e9f;
  // The road is a loop, so the samples stop before 1, which is the same place as 0.
  for (int i = 0; i < places; ++i)
    if (float distance = (road.At(float(i) / places).position - at).Length(); distance < best)
      nearest = i, best = distance;
  auto place = road.At(float(nearest) / places);
  Vector3 way = at - place.position;
  // The nearest sample is refined by the way from it: on a road of length 500, sample 200 lies at
  // 100, and an object 0.3 further on is at 100.3. The second value is the offset to the side,
  // positive towards +x where the road runs along +z.
  return {float(nearest) / places * road.Way().Length() + Dot(way, place.forward),
          Dot(way, Cross(place.up, place.forward))};
}

static Vector3 Flat(const Vector3& v) { return {v.x, 0, v.z}; }

// Steers towards a point further along the road, and lets go of the stick as soon as the rest of the turn happens by
// itself. Bends that are too narrow for steering are driven as drifts.
RaceThumbs RaceThumbs::On(const CharacterControllerPlayerRacingCar& car, const RaceSkill& skill,
                          const std::deque<RaceThumbs>& decided) {
  constexpr float aheadSec = 0.8f, least = 12, narrow = 20, fast = 30;
  Vector3 velocity = Flat(car.Movement().Velocity);
  float length = Road().Way().Length(), speed = velocity.Length();
  // At speed 20 with a reaction of 0.2 seconds, the aim lies 20 ahead. At speed 5 that would be
  // only 5, so the least distance of 12 applies.
  float ahead = RoadPlace::Of(car.Object()).along + std::max(least, speed * (aheadSec + skill.reactionSec));
  // Past the end of the loop the place wraps around: 510 on a road of 500 becomes 10.
  Vector3 aim = Road().At(Engine::Repeat(ahead, length) / length).position - car.Object().Position();
  // A car that hardly moves has no useful direction of travel, so the way it faces is used.
  float error = Engine::SignedAngle(speed > 1 ? velocity : Flat(car.Object().Forward()), Flat(aim), Vector3::Up());

  // A copy, so trying out the future leaves the real car alone.
  auto later = car.Driving();
  RacingCarDriving::Motion body{velocity, {}, car.Object().Rotation()};
  double now = Engine::Clock::Current().PhysicsTime();
  // Decisions that are queued but not yet carried out will still turn the car. Playing them
  // through keeps that turn from being ordered twice.
  for (auto& next : decided)
    body = later.Step({next.turn, next.isBraking}, {}, body, now += PlayedRace::Step, float(PlayedRace::Step));
  // A foresight of 0 ignores the turn to come, and 1 subtracts all of it.
  error -= skill.foresight * Engine::SignedAngle(velocity, body.velocity, Vector3::Up());
  // The turn that still follows after letting go grows with the square of the steering and keeps
  // its sign: 6 gives 6, and -12 gives -24.
  float steer = later.CurrentSteer(), rest = steer * std::abs(steer) / 6;
  // With a rest of 6 and a tolerance of 2, an error of 10 steers on, 7 lets go, and 3 steers
  // against it. The brake starts a drift, only at speed and when the error exceeds 20.
  return {std::abs(error - rest) < skill.tolerance ? 0
          : error > rest                           ? 1.f
                                                   : -1.f,
          skill.drifts && !later.IsDrifting() && std::abs(error) > narrow && speed > fast};
}

void PlayedRace::Steer() {
  constexpr float reach = 100;
  if (!Sees("UIRacingMain") || !Race() || !Race()->GetPlayer()) return;
  decided.push_back(RaceThumbs::On(Car(), skill, decided));
  // The queue grows until it spans more than the reaction time, then one decision leaves for each
  // that enters. With a reaction of 0 the newest is used at once.
  if (double(decided.size()) * Step <= skill.reactionSec) return;
  auto next = decided.front();
  decided.pop_front();
  auto middle = [&](const char* name) { return See(name).Rect()->WorldRect().Center(); };
  // Touches are sent only on a change. From rest the finger goes down in the middle of the stick
  // and then moves; from left to right it only moves.
  if (next.turn != thumbs.turn) {
    auto stick = middle("stick background");
    if (thumbs.turn == 0) Played::Touch(Kind::TouchDown, stick);
    Played::Touch(next.turn == 0 ? Kind::TouchUp : Kind::TouchMove, stick + Engine::Vector2(next.turn * reach, 0));
  }
  // The brake has a finger of its own, so the stick can stay held.
  if (next.isBraking != thumbs.isBraking)
    Played::Touch(next.isBraking ? Kind::TouchDown : Kind::TouchUp, middle("brake"), 1);
  thumbs = next;
}

void PlayedRace::Swipe(Engine::Vector2 way) {
  constexpr int finger = 2, steps = 4;
  auto from = See("swipe area").Rect()->WorldRect().Center();
  Played::Touch(Kind::TouchDown, from, finger);
  for (int i = 1; i <= steps; ++i) {
    Played::Touch(Kind::TouchMove, from + way * (float(i) / steps), finger);
    // Time passes between the moves, so the swipe is spread over several steps.
    Drive(Step);
  }
  Played::Touch(Kind::TouchUp, from + way, finger);
  Drive(Step);
}

bool PlayedRace::Finish(double seconds) {
  constexpr float enough = 10;
  auto& car = Car();
  auto& driving = car.Driving();
  auto isOver = [&] { return car.StopWatch.IsPaused(); };
  auto mayBoost = [&] {
    // Waits for straight steering, so that the boost doesn't come in the middle of a turn.
    return skill.drifts && !driving.BoostOn && driving.NitroGauge > enough && driving.CurrentSteer() == 0;
  };
  // The limit is measured on the car's own stopwatch.
  double end = car.StopWatch.DeltaTime() + seconds;
  while (!isOver() && car.StopWatch.DeltaTime() < end)
    if (DriveUntil([&] { return isOver() || mayBoost(); }, end - car.StopWatch.DeltaTime()) && !isOver())
      Swipe({0, -60});
  return isOver();
}

std::vector<float> PlayedRace::Others() {
  std::vector<float> ahead;
  // Positive values are ahead of the player. Places are measured within one lap, so completed laps
  // don't count.
  float own = RoadPlace::Of(Car().Object()).along;
  for (auto* other : Race()->GetCharacters()) ahead.push_back(RoadPlace::Of(other->Object()).along - own);
  std::ranges::sort(ahead, std::greater());
  return ahead;
}
