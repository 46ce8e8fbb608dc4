/*
 * Plays a player without a connection. Packets that the person sends go from `Do` through `Act`
 * straight to the room, and packets sent to them arrive in `SendPayload`, which passes them to a
 * script. Movement is a timer that moves `at` along `way` with `Step` and tells the room with
 * `Report`.
 */
#include "server/person.h"

#include <algorithm>
#include <cmath>

#include "net/packet_extension.h"
#include "net/schema/character.h"
#include "net/schema/connection.h"

namespace Server {

using Tavi::PacketBuilder;
using Tavi::PacketExtension::CreatePacketVector3;
using Tavi::PacketExtension::CreatePacketVector4;

std::shared_ptr<Person> Person::Enter(Room& room, std::shared_ptr<Account> account, Way way, Stand at) {
  // `Arrive` needs `shared_from_this`, which only works once a shared pointer owns the person, so
  // the constructor can't do this.
  auto person = std::make_shared<Person>(room, Accounts::Ticket{std::move(account), way});
  person->Arrive(at);
  return person;
}

void Person::Arrive(Stand where) {
  at = where;
  room.Join(shared_from_this());
  Do([&](PacketBuilder& builder) {
    auto position = CreatePacketVector3(at.position);
    auto rotation = CreatePacketVector4(Engine::Quaternion::FromEuler(0, at.yaw, 0));
    return Packet::CreateUserInitPositionClientNotify(builder, &position, &rotation);
  });
  Do([](PacketBuilder& builder) { return Packet::CreateUserConnectDoneClient(builder); });
}

void Person::Turn(float yaw) {
  // Ends a walk as well, so that its next tick can't overwrite the new direction.
  walking.Dispose();
  at.yaw = yaw;
  Report(0);
}

void Person::Walk(std::vector<Engine::Vector3> points, float speed, std::function<void()> then) {
  constexpr double reportSeconds = 0.1;
  Redirect(std::move(points));
  // At 1.5 metres per second, each tick moves the person by 0.15 metres. An empty list of points
  // ends the walk on the first tick, and `then` is still called.
  walking = room.Every(reportSeconds, [=, this] {
    Step(speed * float(reportSeconds));
    if (!way.empty()) return Report(speed);
    Turn(at.yaw);
    then();  // called last, since it may begin a new walk
  });
}

void Person::Redirect(std::vector<Engine::Vector3> points) {
  std::ranges::reverse(points);
  way = std::move(points);
}

void Person::Step(float distance) {
  // Distance left over at one point is spent on the way to the next. With 0.5 to go and a point
  // 0.2 away, the person reaches it and goes 0.3 further in the same step.
  while (!way.empty() && distance > 0) {
    auto rest = way.back() - at.position;
    float length = rest.Length();
    // Yaw 0 looks along z and 90 along x. A point at the current position has no direction, so the
    // yaw stays.
    if (length > 0) at.yaw = std::atan2(rest.x, rest.z) * Engine::RadToDeg;
    at.position += length > distance ? rest * (distance / length) : rest;
    if (length <= distance) way.pop_back();
    distance -= length;
  }
}

// Sends the same report as a client does for its player.
void Person::Report(float speed) {
  constexpr float animationSpeed = 1;
  Do([&](PacketBuilder& builder) {
    auto rotation = Engine::Quaternion::FromEuler(0, at.yaw, 0);
    auto place = CreatePacketVector3(at.position),
         velocity = CreatePacketVector3(rotation * Engine::Vector3(0, 0, speed));
    auto turn = CreatePacketVector4(rotation);
    return Packet::CreateMoveClientNotify(builder, UserIndex(), room.Now(), &place, speed == 0, &velocity, &turn,
                                          animationSpeed, Packet::MoveState::Ground);
  });
}

void Person::Leave() { room.Leave(shared_from_this()); }

void Person::Act(Bytes packet) {
  // Skips `Room::Dispatch`, so the ordered delay and `ignoreNext` don't apply here, and nothing is
  // saved at this point. `refuseNext` still applies.
  room.Answer(*this, Tavi::Payload(std::make_shared<const Bytes>(std::move(packet)), 0));
}

void Person::SendPayload(Bytes bytes) {
  Tavi::Payload payload(std::make_shared<const Bytes>(std::move(bytes)), 0);
  int code = Tavi::ReadPacketCode(payload);
  // A packet without a script is dropped.
  if (!scripts.contains(code)) return;
  // The weak pointer lets the person be destroyed before the task runs. `at` finds the script,
  // since scripts are replaced but not removed.
  room.After(0, [self = weak_from_this(), code, payload] {
    if (auto person = std::static_pointer_cast<Person>(self.lock())) person->scripts.at(code)(payload);
  });
}

}  // namespace Server
