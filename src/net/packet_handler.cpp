#include "net/packet_handler.h"

#include <algorithm>
#include <stdexcept>

#include "core/debugger.h"
#include "engine/clock.h"
#include "engine/log.h"
#include "engine/timers.h"
#include "net/connection_manager.h"
#include "net/error_code.h"
#include "net/schema/packet.h"
#include "net/upward_calls.h"
#include "net/waiting_overlay.h"

namespace Tavi {

using Engine::Observable;
using Engine::Unit;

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

// Whether the answer can come too late without harm: it only tells something, matters for a moment, or the game learns
// the same in another way.
bool MayComeLate(int code) {
  using enum Packet::PacketCode;
  static constexpr Packet::PacketCode harmless[] = {
      LandOwnedCheckClient,
      LandSpecInfoClient,
      RankingPreviewClient,
      RankingClient,
      MyRankingClient,
      BetaReferralCodeClient,
      BetaEventPointInfoClient,
      TutorialDoneClient,
      PictureDrawingClient,
      PictureDrawingLookStartClient,
      PictureDrawingLookClient,
      MatchingWaitingCancelClient,
      BasketballInterceptClient,
      BasketballMatchingPositionChangeClient,
      BasketballMatchingReadyClient,
  };
  return MayComeBeforeVerification(code) || std::ranges::count(harmless, Packet::PacketCode(code)) > 0;
}

// Fires if the server should have answered the next request by now. Without a limit, input could stay blocked for ever:
// a server that goes on sending other packets may still have no answer to this one.
Observable<Unit> Overdue(std::shared_ptr<TcpClient> client) {
  constexpr double onTheWayIn = 10, usual = 20, onceRead = 5, longest = 120, tick = 0.1, quiet = 1;
  if (!client->IsVerified) return Engine::After(onTheWayIn, Engine::TimeKind::Real);
  int sequence = client->LastWriteSequence + 1;
  struct Times {
    double sent = Engine::Clock::Current().AwakeTime();
    double unread = sent;  // when the request was last known to be unread
  };
  return Engine::Every(tick, Engine::TimeKind::Real).Filter([=, times = std::make_shared<Times>()] {
    auto& clock = Engine::Clock::Current();
    double now = clock.AwakeTime();
    // What was on its way when the connection broke is sent again afterwards, so the time begins anew.
    if (!client->IsVerified) times->sent = now;
    // On a slow connection, the answer comes after all that the server has sent before. Some servers never tell what
    // they have read.
    int read = client->LastAcknowledgedSequence;
    if (read > 0 && read < sequence) times->unread = now;
    double limit = std::min(std::max(times->sent + usual, times->unread + onceRead), times->sent + longest);
    // If the server is quiet, the connection may be broken.
    return now >= limit && clock.RealTime() - client->LastReadTime < quiet;
  });
}

void Restart(ErrorCode code) {
  ConnectionManager::Instance().CloseAll();
  UpwardCalls::Current().ShowUnknownError(int(code));
}

// The player can make the request again. But if the server has carried out this one, it knows other data than the
// phone, so an answer that comes after all restarts the game.
void GiveUp(ConnectionType type, TcpClient& client, int code, int responseCode) {
  // The server may have sent the player away already.
  if (code == int(Packet::PacketCode::ServerMoveClient)) return Restart(ErrorCode::World_ErrorInChangeWorld);
  bool isHarmless = type != ConnectionType::World || MayComeLate(code);
  client.GiveUp(responseCode, std::string("The server doesn't answer ") + PacketName(code), [isHarmless] {
    if (!isHarmless) Restart(ErrorCode::World_Error);
  });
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
    auto limit = std::make_shared<Engine::SerialSubscription>();
    auto end = [=] {
      limit->Dispose();
      if (overlay) overlay->Back();
    };
    // Finding other players may take any time.
    if (code != int(Packet::PacketCode::MatchingRequestClient))
      *limit = Overdue(client).Subscribe([=] { GiveUp(type, *client, code, responseCode); });
    return client->WriteAndWait(packet, responseCode, reconnect, end).Finally(end);
  });
}

}  // namespace Tavi
