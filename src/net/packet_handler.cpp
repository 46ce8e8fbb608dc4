#include "net/packet_handler.h"

#include <algorithm>
#include <stdexcept>

#include "core/debugger.h"
#include "engine/log.h"
#include "engine/timers.h"
#include "net/connection_manager.h"
#include "net/schema/packet.h"
#include "net/waiting_overlay.h"

namespace Tavi {

using Engine::Observable;

namespace {

// Packets that open a connection or lead into a world may be sent before the connection is verified.
bool MayComeBeforeVerification(int code) {
  using enum Packet::PacketCode;
  static constexpr Packet::PacketCode allowed[] = {
      UserConnectVerifyClient, UserConnectDoneClient,        UserReconnectClient,
      UserInfoClient,          UserInitPositionClientNotify, BuildingInfoClient,
      HouseInfoClient,         UserChatConnectVerifyClient,  ServerMoveClient,
      LandListInfoClient,      BetaReferralCodeCheckClient,
  };
  return std::ranges::count(allowed, Packet::PacketCode(code)) > 0;
}

// The type's client. Throws if this packet can't be sent on it now.
std::shared_ptr<TcpClient> VerifiedClient(ConnectionType type, int code) {
  auto client = ConnectionManager::Instance().Get(type);
  if (!client) throw std::runtime_error(std::string("There is no connection: ") + NameOf(type));
  if (!client->IsVerified && !MayComeBeforeVerification(code))
    throw std::runtime_error(std::string("The connnection is not verified: ") + NameOf(type) + " " + PacketName(code));
  return client;
}

// Fails if the answer takes too long. Only needed until the connection is verified: from then on, the heartbeat notices
// a server that is silent. Without either, input could stay blocked for ever.
Observable<Payload> WithinLimit(const Observable<Payload>& answer, int code, std::shared_ptr<const bool> isCancelled) {
  constexpr double limit = 10;
  auto late = Engine::After(limit, Engine::TimeKind::Real).Then([=] {
    if (*isCancelled) return Observable<Payload>::Empty();
    auto text = std::string("The server doesn't answer ") + PacketName(code);
    return Observable<Payload>::Throw(std::runtime_error(text));
  });
  return Engine::Race<Payload>({answer, late});
}

}  // namespace

PacketHandler::PacketHandler(ConnectionType type) : connectionType(type) {
  Register(int(Packet::PacketCode::UserHeartBeatServer), [](const Payload&) {});
  Register(int(Packet::PacketCode::UserErrorCloseServerNotify), [this](const Payload& payload) {
    UserErrorCloseServerNotify(*Body<Packet::UserErrorCloseServerNotify>(payload));
  });
  for (auto& route : PushRoutes())
    if (route.connection == type)
      Register(route.code, [&route](const Payload& payload) { PushHandlers::Current().Handle(route, payload); });
}

void PacketHandler::Register(int code, PushHandler handler) {
  if (!handlers.emplace(code, std::move(handler)).second)
    throw std::logic_error(std::string(PacketName(code)) + " is registered already");
}

bool PacketHandler::IsReconnectPacket(const Payload& payload) {
  try {
    return ReadPacketCode(payload) == int(Packet::PacketCode::UserReconnectServer);
  } catch (const DamagedPacket&) {
    return false;
  }
}

bool PacketHandler::OnPacket(const Payload& payload, std::optional<int>& packetCode) {
  packetCode = ReadPacketCode(payload);
  auto found = handlers.find(*packetCode);
  if (found == handlers.end()) return false;
  found->second(payload);
  return true;
}

void PacketHandler::OnClose(bool silently) {
  Engine::Log::Info(std::string("PacketHandler.OnClose: ") + NameOf(connectionType));
  heartBeat.Dispose();
  if (!silently) ConnectionManager::Instance().Reconnect(connectionType);
}

void PacketHandler::PostPacket(ConnectionType type, int code, const Build& build) {
  try {
    VerifiedClient(type, code)->Write(build());
  } catch (const std::exception& error) {
    Debugger::LogException(error);
  }
}

Observable<Payload> PacketHandler::SendPacket(ConnectionType type, int code, int responseCode, const Build& build,
                                              Waiting waiting, bool reconnect) {
  std::shared_ptr<TcpClient> client;
  try {
    client = VerifiedClient(type, code);
  } catch (const std::exception&) {
    return Observable<Payload>::Throw(std::current_exception());
  }
  return Observable<Payload>::Defer([=, packet = build()] {
    auto overlay = waiting == Waiting::Blocking ? std::make_shared<WaitingOverlay>() : nullptr;
    auto giveBack = [overlay] {
      if (overlay) overlay->Back();
    };
    auto isCancelled = std::make_shared<bool>(false);
    auto answer = client->WriteAndWait(packet, responseCode, reconnect, [=] {
      *isCancelled = true;
      giveBack();
    });
    return (client->IsVerified ? answer : WithinLimit(answer, code, isCancelled)).Finally(giveBack);
  });
}

}  // namespace Tavi
