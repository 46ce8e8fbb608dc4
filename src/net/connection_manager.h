#pragma once
#include <map>
#include <memory>
#include <optional>

#include "core/changed_subject.h"
#include "core/singletons.h"
#include "net/connection_info.h"
#include "net/tcp_client.h"

namespace Tavi {

// The connections to the game servers, one of each type. Features name the type and never hold a client.
class ConnectionManager : public PersistentSingleton<ConnectionManager> {
 public:
  // Replaces the type's client by a new one, which connects on subscription.
  Engine::Observable<Engine::Unit> Connect(ConnectionType type, const ConnectionInfo& info);
  // Connects the same client again. Packets that a world server hasn't received are then sent again.
  void Reconnect(ConnectionType type);
  void Close(ConnectionType type, bool silently);
  void CloseAll();

  std::shared_ptr<TcpClient> Get(ConnectionType type) const;
  bool IsVerified(ConnectionType type) const;
  std::optional<ConnectionInfo> GetLastConnectionInfo(ConnectionType type) const;

  // Fires when the connection to a world has been restored.
  ChangedSubject Changed;

  void OnDestroy() override;

 private:
  Engine::Observable<Engine::Unit> ReconnectVerify(ConnectionType type, const ConnectionInfo& info,
                                                   const std::shared_ptr<TcpClient>& client);
  void OnReconnectFailed(ConnectionType type);

  std::map<ConnectionType, std::shared_ptr<TcpClient>> clients;
  std::map<ConnectionType, ConnectionInfo> lastConnectionInfo;
  std::map<ConnectionType, Engine::SerialSubscription> reconnections;
  std::map<ConnectionType, double> reconnectUntil;  // when to give up, in `Clock::AwakeTime`
};

}  // namespace Tavi
