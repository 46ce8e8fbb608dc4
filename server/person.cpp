#include "server/person.h"

#include "net/packet_extension.h"
#include "net/schema/connection.h"

namespace Server {

using Tavi::PacketBuilder;

std::shared_ptr<Person> Person::Enter(Room& room, std::shared_ptr<Account> account, Way way, Stand at) {
  auto person = std::make_shared<Person>(room, Accounts::Ticket{std::move(account), way});
  person->Arrive(at);
  return person;
}

void Person::Arrive(Stand at) {
  using namespace Tavi::PacketExtension;
  room.Join(shared_from_this());
  Do([&](PacketBuilder& builder) {
    auto position = CreatePacketVector3(at.position);
    auto rotation = CreatePacketVector4(Engine::Quaternion::FromEuler(0, at.yaw, 0));
    return Packet::CreateUserInitPositionClientNotify(builder, &position, &rotation);
  });
  Do([](PacketBuilder& builder) { return Packet::CreateUserConnectDoneClient(builder); });
}

void Person::Leave() { room.Leave(shared_from_this()); }

void Person::Act(Bytes packet) {
  room.Answer(*this, Tavi::Payload(std::make_shared<const Bytes>(std::move(packet)), 0));
}

void Person::SendPayload(Bytes bytes) {
  Tavi::Payload payload(std::make_shared<const Bytes>(std::move(bytes)), 0);
  int code = Tavi::ReadPacketCode(payload);
  if (!scripts.contains(code)) return;
  room.After(0, [self = weak_from_this(), code, payload] {
    if (auto person = std::static_pointer_cast<Person>(self.lock())) person->scripts.at(code)(payload);
  });
}

}  // namespace Server
