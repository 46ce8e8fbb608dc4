// The part of `PacketHandler` that opens a connection, keeps it alive and restores it.
#include <string>
#include <utility>

#include "core/debugger.h"
#include "engine/clock.h"
#include "engine/log.h"
#include "engine/timers.h"
#include "net/connection_manager.h"
#include "net/error_code.h"
#include "net/packet_handler.h"
#include "net/schema/connection.h"
#include "net/upward_calls.h"

namespace Tavi {

using Engine::Observable;
using Engine::Unit;

// CheckSilence runs on each tick and sorts the silence into bands: below 1 s it does nothing, from
// 1 s it sends heart beats, and from 3 s it closes the connection. The 30 s only decide whether
// that close is logged as an error or as a warning.
constexpr double TickSec = 0.1, HeartBeatAfterSec = 1, DeadAfterSec = 3, CriticalAfterSec = 30;

Observable<Unit> PacketHandler::UserConnectVerifyClient(ConnectionType type, const std::string& accessToken) {
  return Send<Packet::UserConnectVerifyServer>(type,
                                               [&](PacketBuilder& builder) {
                                                 // `accessToken` is captured by reference. That holds
                                                 // because Send builds the packet before it returns,
                                                 // not on subscription.
                                                 return Packet::CreateUserConnectVerifyClientDirect(
                                                     builder, accessToken.c_str());
                                               })
      .Map([](const auto& reply) {
        auto& above = UpwardCalls::Current();
        auto* chat = reply->ChattingConnectInfo();
        above.SetNextChatConnection(chat ? std::make_shared<const ConnectionInfo>(*chat) : nullptr);
        above.SetIsGm(reply->IsGm());
        return Unit();
      })
      .TapError(LogError);
}

Observable<Unit> PacketHandler::UserConnectDoneClient(ConnectionType type) {
  return Send<Packet::UserConnectDoneServer>(type, Packet::CreateUserConnectDoneClient)
      .Map([type](const auto& reply) {
        // From here on, VerifiedClient lets every packet through, and CheckSilence begins to act
        // on silence.
        ConnectionManager::Instance().Get(type)->IsVerified = true;
        UpwardCalls::Current().StartServerTime(reply->CurrentTimeMsec());
        return Unit();
      })
      .TapError(LogError);
}

// Both sides tell how far they have read: the request carries the phone's last sequence, and the
// reply's LastSeqIndex is handed to the client for its saved packets. No overlay blocks input for
// this request.
Observable<Unit> PacketHandler::UserReconnectClient(ConnectionType type, const std::string& accessToken,
                                                    int lastReadSequence) {
  Engine::Log::Info("UserReconnectClient: -> " + std::to_string(lastReadSequence));
  auto build = [&](PacketBuilder& builder) {
    return Packet::CreateUserReconnectClientDirect(builder, accessToken.c_str(), lastReadSequence);
  };
  return SendNoBlocking<Packet::UserReconnectServer>(type, build, true)
      .Map([type](const auto& reply) {
        auto client = ConnectionManager::Instance().Get(type);
        client->IsVerified = true;
        Engine::Log::Info("UserReconnectClient: <- " + std::to_string(reply->LastSeqIndex()));
        client->RewriteSavedWritePacket(reply->LastSeqIndex());
        return Unit();
      })
      .TapError(LogError);
}

void PacketHandler::UserHeartBeatClient(ConnectionType type) {
  // The lambda needs no null check, because PostPacket calls it only after VerifiedClient has
  // found a verified client.
  Post(type, [type](PacketBuilder& builder) {
    return Packet::CreateUserHeartBeatClient(builder, ConnectionManager::Instance().Get(type)->LastReadSequence);
  });
}

void PacketHandler::ScheduleHeartBeat() {
  // The timer holds `this`, so it must not outlive the handler. OnClose disposes it.
  heartBeat = Engine::Every(TickSec, Engine::TimeKind::Real).Subscribe([this] { CheckSilence(); });
}

void PacketHandler::CheckSilence() {
  double now = Engine::Clock::Current().RealTime();
  // Checks normally lie 0.1 s apart, so a gap of 1 s or more means that the timer stood still:
  // 50.0 after 49.9 is no sleep, 62.0 after 50.0 is one. The time is stored before the early
  // return below, so that a spell without a verified client isn't taken for sleep.
  bool hasSlept = now - std::exchange(lastCheck, now) >= HeartBeatAfterSec;
  auto client = ConnectionManager::Instance().Get(connectionType);
  if (!client || !client->IsVerified) return;
  // Closing the connection during a change of worlds would restart the game. So after the phone's own sleep, the server
  // first gets the time to answer.
  if (hasSlept && UpwardCalls::Current().IsChangingWorld()) client->LastReadTime = now;
  double silence = now - client->LastReadTime;
  if (silence < HeartBeatAfterSec) return;
  // This repeats at each tick while the silence lasts, until it reaches 3 s.
  if (silence < DeadAfterSec) return UserHeartBeatClient(connectionType);
  auto text = [silence](const char* kind) {
    return std::string("PacketHandler.ScheduleHeartBeat: ") + kind + "(" + std::to_string(float(silence)) + ")";
  };
  if (silence >= CriticalAfterSec)
    Engine::Log::Error(text("critical timeout"));
  else
    Engine::Log::Warning(text("timeout"));
  ConnectionManager::Instance().Close(connectionType, false);
}

void PacketHandler::UserErrorCloseServerNotify(const Packet::UserErrorCloseServerNotify& packet) {
  ConnectionManager::Instance().CloseAll();
  auto& above = UpwardCalls::Current();
  above.BackWaiting(true);
  // Any code but ReconnectFail ends in the same popup, with the number 102.
  if (packet.ErrorCodeIndex() == Packet::PacketErrorCode::ReconnectFail)
    above.ShowAuthError();
  else
    above.ShowServerError(true, int(ErrorCode::World_ForcelyClose));
}

}  // namespace Tavi
