#include "server/features/racing_driver.h"

#include <algorithm>
#include <cmath>

#include "net/packet_extension.h"
#include "net/schema/character.h"

namespace Server {

using Engine::Quaternion;
using Engine::Vector3;

RacingDriver::RacingDriver(const RacingTrack& track, std::shared_ptr<Person> person, const Engine::Pose& slot,
                           int number)
    : track(track), person(std::move(person)), number(std::min(number, 4)), driven(track.Way(0, slot.position)) {
  auto middle = track.At(driven);
  lane = Dot(slot.position - middle.position, Cross(middle.up, middle.forward));
}

// Slow enough for the bends ahead.
float RacingDriver::GoodSpeed() const {
  constexpr float topSpeed = 65, braking = 9, lookAhead = 160, step = 10, grip = 6.6f;
  float speed = topSpeed;
  for (float ahead = 0; ahead <= lookAhead; ahead += step) {
    float bend = std::abs(track.BendAt(driven + ahead)) * Engine::DegToRad;
    if (bend < 1e-3f) continue;
    float inBend = grip * std::sqrt(1 / bend);
    speed = std::min(speed, std::sqrt(inBend * inBend + 2 * braking * ahead));
  }
  return speed;
}

void RacingDriver::Drive(float seconds, float first, float last, std::int64_t now) {
  constexpr float acceleration = 7, braking = 20;
  // How far before a player they like to be, and how much slower they will go for it. Those from the back of the grid
  // keep the last one company.
  constexpr float wishes[] = {45, 25, 5, -40, -120}, patience[] = {0.05f, 0.06f, 0.08f, 0.16f, 0.3f};
  constexpr float haste = 0.12f, soon = 120;
  constexpr int atTheBack = 3;
  float player = number < atTheBack ? first : last;
  float behind = std::clamp((player + wishes[number] - driven) / soon, -1.f, 1.f);
  float wanted = GoodSpeed() * (1 + behind * (behind > 0 ? haste : patience[number]));
  speed = std::clamp(wanted, speed - braking * seconds, speed + acceleration * seconds);
  driven += speed * seconds;
  Report(now);
}

void RacingDriver::Report(std::int64_t now) const {
  constexpr float noseInwards = 22;  // metres of the bend
  constexpr int onTheWay = 50;       // milliseconds, as with everybody's reports
  auto place = track.At(driven);
  auto position = place.position + Cross(place.up, place.forward) * lane;
  auto rotation = Quaternion::LookRotation(place.forward, place.up) *
                  Quaternion::FromEuler(0, track.BendAt(driven) * noseInwards, 0);
  person->Do([&](Tavi::PacketBuilder& builder) {
    using namespace Tavi::PacketExtension;
    auto at = CreatePacketVector3(position), velocity = CreatePacketVector3(place.forward * speed);
    auto turn = CreatePacketVector4(rotation);
    return Packet::CreateMoveClientNotify(builder, User(), now - onTheWay, &at, false, &velocity, &turn, 1,
                                          Packet::MoveState::Ground);
  });
}

}  // namespace Server
