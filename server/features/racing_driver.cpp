#include "server/features/racing_driver.h"

#include <algorithm>
#include <cmath>

#include "net/packet_extension.h"
#include "net/schema/character.h"

namespace Server {

using Engine::Quaternion;
using Engine::Vector3;

struct RacingDriver::Manner {
  float grip;      // the faster in bends
  float lead;      // metres before a player that are enough
  float patience;  // the share of their speed that they give up for company
  bool isWithTheLast;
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

// Before those they keep company; less than nothing is behind.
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

// Slow enough for the bends ahead.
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

// Their own, but for players whom they would touch.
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
  constexpr float noseInwards = 22;  // metres of the bend
  constexpr int onTheWay = 50;       // milliseconds, as with everybody's reports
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
