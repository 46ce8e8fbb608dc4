/*
 * Keeps at most one client for each connection type and restores broken connections. `Connect`
 * makes a new client, whereas `Reconnect` revives the old one in a stream: wait, knock, verify
 * again. `reconnections` holds that stream for each type and `reconnectUntil` its deadline, which
 * survives a restarted attempt. If the time runs out, chat starts anew, while a lost world closes
 * everything and shows an error.
 */
#include "net/connection_manager.h"

#include <stdexcept>

#include "core/debugger.h"
#include "engine/clock.h"
#include "engine/timers.h"
#include "net/chatting_packet_handler.h"
#include "net/error_code.h"
#include "net/waiting_overlay.h"
#include "net/world_packet_handler.h"

namespace Tavi {

using Engine::Observable;
using Engine::Unit;

namespace {

constexpr float ConnectTimeoutSec = 10;
constexpr double ReconnectDelaySec = 0.1;

std::shared_ptr<PacketHandler> CreateHandler(ConnectionType type) {
  switch (type) {
    case ConnectionType::World:
      return std::make_shared<WorldPacketHandler>();
    case ConnectionType::Chatting:
      return std::make_shared<ChattingPacketHandler>();
  }
  throw std::invalid_argument("ConnectionManager.CreateHandler: invalid type");
}

}  // namespace

// Tries to connect until the time is up. A phone without any network, as in a lift, fails immediately each time.
static Observable<Unit> KnockUntil(double end, const std::shared_ptr<TcpClient>& client) {
  constexpr double pause = 0.5;
  // The time left shrinks with each round: with 10 s at first and a failure after 2 s, the next
  // attempt gets 7.5 s, after the pause. The pause also keeps immediate failures from following
  // each other without a break.
  auto left = [end] { return end - Engine::Clock::Current().AwakeTime(); };
  if (left() <= 0) return Observable<Unit>::Throw(std::runtime_error("TcpClient.Connect: the time is up"));
  return client->Connect(float(left())).Catch([=](std::exception_ptr) {
    return Engine::After(pause, Engine::TimeKind::Real).Then([=] { return KnockUntil(end, client); });
  });
}

Observable<Unit> ConnectionManager::Connect(ConnectionType type, const ConnectionInfo& info) {
  // A pending attempt would go on with the old client, so it ends before that client is replaced.
  reconnections[type].Dispose();
  reconnectUntil.erase(type);
  if (auto old = Get(type)) old->Close(true, true);
  clients[type] = std::make_shared<TcpClient>(info.Host, info.Port, CreateHandler(type));
  // `ConnectionInfo` has no default constructor, so `operator[]` wouldn't compile here.
  lastConnectionInfo.insert_or_assign(type, info);
  return clients[type]->Connect(ConnectTimeoutSec);
}

void ConnectionManager::Close(ConnectionType type, bool silently) {
  if (auto client = Get(type)) client->Close(silently, false);
}

void ConnectionManager::CloseAll() {
  for (auto& [type, pending] : reconnections) pending.Dispose();
  // Works on a copy, so the loop stays valid even if closing a client changes `clients`.
  auto closing = clients;
  for (auto& [type, client] : closing) client->Close(true, true);
}

std::shared_ptr<TcpClient> ConnectionManager::Get(ConnectionType type) const {
  auto found = clients.find(type);
  return found == clients.end() ? nullptr : found->second;
}

bool ConnectionManager::IsVerified(ConnectionType type) const {
  auto client = Get(type);
  return client && client->IsVerified;
}

std::optional<ConnectionInfo> ConnectionManager::GetLastConnectionInfo(ConnectionType type) const {
  auto found = lastConnectionInfo.find(type);
  return found == lastConnectionInfo.end() ? std::nullopt : std::optional(found->second);
}

void ConnectionManager::Reconnect(ConnectionType type) {
  auto client = Get(type);
  auto info = GetLastConnectionInfo(type);
  if (!client || !info) return;
  bool isWorld = type == ConnectionType::World;
  auto& pending = reconnections[type];
  pending.Dispose();
  // Further attempts share the time limit of the first, until the connection is restored or given up.
  double end = reconnectUntil.try_emplace(type, Engine::Clock::Current().AwakeTime() + ConnectTimeoutSec).first->second;
  // Only a lost world gets an overlay; chat comes back in the background.
  auto overlay = isWorld ? std::make_shared<WaitingOverlay>() : nullptr;
  pending = Engine::After(ReconnectDelaySec, Engine::TimeKind::Real)
                .Then([=] { return KnockUntil(end, client); })
                .Then([=, this] { return ReconnectVerify(type, *info, client); })
                .Catch([=, this](std::exception_ptr error) {
                  Debugger::LogException(error);
                  // `OnReconnectFailed` also disposes of this stream, so the subscriber below is only called after a
                  // success.
                  return Engine::AfterFrames(1).Tap([=, this] { OnReconnectFailed(type); });
                })
                .Finally([overlay] {
                  if (overlay) overlay->Back();
                })
                .Subscribe([=, this] {
                  // The next break gets the full 10 seconds again.
                  reconnectUntil.erase(type);
                  if (!isWorld) UpwardCalls::Current().AddChatReconnectMessage();
                });
}

Observable<Unit> ConnectionManager::ReconnectVerify(ConnectionType type, const ConnectionInfo& info,
                                                    const std::shared_ptr<TcpClient>& client) {
  // The world resumes where it stopped, from the last sequence read. Chat instead resets its
  // sequence and sends its token as at the first login.
  if (type == ConnectionType::World)
    return PacketHandler::UserReconnectClient(type, info.AccessToken, client->LastReadSequence).Tap([this] {
      Changed.OnNext();
    });
  client->ResetSequenceForChattingReconnect();
  return PacketHandlerChatting::UserChatConnectVerifyClient(info.AccessToken);
}

// Erasing the deadline first matters for chat: `Reconnect` would otherwise find the expired one,
// and the new attempt would fail without knocking. So chat keeps trying, in rounds of 10 seconds.
void ConnectionManager::OnReconnectFailed(ConnectionType type) {
  reconnectUntil.erase(type);
  if (type == ConnectionType::Chatting) return Reconnect(type);
  CloseAll();
  UpwardCalls::Current().ShowNetworkError(int(ErrorCode::NetWork_Reconnect));
}

void ConnectionManager::OnDestroy() {
  CloseAll();
  clients.clear();
}

}  // namespace Tavi
