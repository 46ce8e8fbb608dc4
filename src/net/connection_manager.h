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
  // A new client in place of the old one; the attempt starts at subscription.
  Engine::Observable<Engine::Unit> Connect(ConnectionType type, const ConnectionInfo& info);
  // The same client again, with what it has not yet delivered.
  void Reconnect(ConnectionType type);
  void Close(ConnectionType type, bool silently);
  void CloseAll();

  std::shared_ptr<TcpClient> Get(ConnectionType type) const;
  bool IsVerified(ConnectionType type) const;
  std::optional<ConnectionInfo> GetLastConnectionInfo(ConnectionType type) const;

  // A reconnected world has taken up its work again.
  ChangedSubject Changed;

  void OnDestroy() override;

 private:
  Engine::Observable<Engine::Unit> ReconnectVerify(ConnectionType type, const ConnectionInfo& info,
                                                   const std::shared_ptr<TcpClient>& client);
  void OnReconnectFailed(ConnectionType type);

  std::map<ConnectionType, std::shared_ptr<TcpClient>> clients;
  std::map<ConnectionType, ConnectionInfo> lastConnectionInfo;
  std::map<ConnectionType, Engine::SerialSubscription> reconnections;
  std::map<ConnectionType, double> reconnectUntil;  // by the time awake
};

}  // namespace Tavi
