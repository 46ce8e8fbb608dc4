#include "server/features/racing_driver.h"

#include <algorithm>
#include <cmath>

#include "net/packet_extension.h"
#include "net/schema/character.h"

namespace Server {

using Engine::Quaternion;
using Engine::Vector3;

struct RacingDriver::Manner {
  float grip;          // the higher, the faster in bends
  float lead;          // how many metres ahead of a player the car wants to be
  float patience;      // the share of its speed that a car gives up to wait for players
  bool isWithTheLast;  // whether that player is the last one, not the first
};
constexpr RacingDriver::Manner RacingDriver::manners[] = {{7.65f, 60, 0.06f, false},
                                                          {7.5f, 45, 0.06f, false},
                                                          {7.15f, 30, 0.08f, false},
                                                          {6.6f, 15, 0.25f, true},
                                                          {6.4f, 5, 0.3f, true}};

RacingDriver::RacingDriver(const RacingTrack& track, std::shared_ptr<Person> person, const Engine::Pose& slot,
                           int number)
    : track(track), person(std::move(person)), manner(manners[std::min<std::size_t>(number, std::size(manners) - 1)]) {
  spot.driven = track.Way(0, slot.position);
  spot.aside = lane = track.Aside(spot.driven, slot.position);
}

// How far the car is ahead of where it wants to be among the players. Negative if it is behind.
float RacingDriver::Ahead(const std::vector<RacingSpot>& players) const {
  auto [last, first] = std::ranges::minmax(players, {}, &RacingSpot::driven);
  return spot.driven - (manner.isWithTheLast ? last : first).driven - manner.lead;
}

void RacingDriver::UpdateNitro(float seconds, bool isInAHurry) {
  constexpr float secondsPerDegree = 0.015f, enough = 0.7f;
  nitro += std::abs(track.BendAt(spot.driven)) * spot.speed * seconds * secondsPerDegree;
  if (isBoosting) nitro -= seconds;
  isBoosting = isInAHurry && nitro > (isBoosting ? 0 : enough);
}

// The highest speed from which the car can still brake for the bends ahead.
float RacingDriver::GoodSpeed() const {
  constexpr float braking = 9, lookAhead = 160, step = 10;
  float good = track.Car().GetTopSpeed(isBoosting);
  for (float ahead = 0; ahead <= lookAhead; ahead += step) {
    float bend = std::abs(track.BendAt(spot.driven + ahead)) * Engine::DegToRad;
    if (bend < 1e-3f) continue;
    float inBend = manner.grip * std::sqrt(1 / bend);
    good = std::min(good, std::sqrt(inBend * inBend + 2 * braking * ahead));
  }
  return good;
}

// The car's own lane, or one beside a player whom it would touch.
float RacingDriver::GoodLane(const std::vector<RacingSpot>& players) const {
  constexpr float near = 25, room = 3.3f, edge = 9;
  float good = lane;
  for (auto& player : players) {
    if (std::abs(player.driven - spot.driven) > near || std::abs(player.aside - good) > room) continue;
    float side = spot.aside > player.aside ? room : -room;
    good = player.aside + (std::abs(player.aside + side) < edge ? side : -side);
  }
  return good;
}

void RacingDriver::Drive(float seconds, const std::vector<RacingSpot>& players, std::int64_t now) {
  constexpr float braking = 20, farAhead = 120, sideways = 8;
  float ahead = Ahead(players);
  UpdateNitro(seconds, ahead < 0);
  float wanted = GoodSpeed() * (1 - manner.patience * Engine::Clamp01(ahead / farAhead));
  // A player's boost gains a little more, but sets in gradually.
  float gain = isBoosting ? track.Car().BoostAccelerationAdd : track.Car().GripAcceleration;
  spot.speed = std::clamp(wanted, spot.speed - braking * seconds, spot.speed + gain * seconds);
  spot.driven += spot.speed * seconds;
  spot.aside = std::clamp(GoodLane(players), spot.aside - sideways * seconds, spot.aside + sideways * seconds);
  Report(now);
}

void RacingDriver::Report(std::int64_t now) const {
  constexpr float noseInwards = 22;  // the nose points as far inwards as the road turns in this many metres
  constexpr int onTheWay = 50;       // milliseconds until a report arrives, as with players' reports
  auto place = track.At(spot.driven - spot.speed * onTheWay / 1000);
  auto position = place.position + Cross(place.up, place.forward) * spot.aside;
  auto rotation = Quaternion::LookRotation(place.forward, place.up) *
                  Quaternion::FromEuler(0, track.BendAt(spot.driven) * noseInwards, 0);
  person->Do([&](Tavi::PacketBuilder& builder) {
    using namespace Tavi::PacketExtension;
    auto at = CreatePacketVector3(position), velocity = CreatePacketVector3(place.forward * spot.speed);
    auto turn = CreatePacketVector4(rotation);
    return Packet::CreateMoveClientNotify(builder, User(), now - onTheWay, &at, false, &velocity, &turn, 1,
                                          Packet::MoveState::Ground);
  });
}

}  // namespace Server
