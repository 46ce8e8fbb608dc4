// What the servers send unasked. Features take the packets that are theirs, at start-up, with `OnPush<Table>`.
#pragma once
#include <functional>
#include <map>
#include <span>

#include "net/connection_info.h"
#include "net/packet.h"

namespace Tavi {

using PushHandler = std::function<void(const Payload&)>;

struct PushRoute {
  int code;
  ConnectionType connection;
  const char* feature;
};
// Every push there is, and who handles it.
std::span<const PushRoute> PushRoutes();

class PushHandlers {
 public:
  static PushHandlers& Current();
  // Once for each code.
  void Fill(int code, PushHandler handler);
  // Logs, once for each code, what its feature doesn't handle.
  void Handle(const PushRoute& route, const Payload& payload);

 private:
  std::map<int, PushHandler> handlers;
};

template <class T, class F>
void OnPush(F handler) {
  PushHandlers::Current().Fill(PacketCodeOf<T>(), [handler](const Payload& payload) {
    const auto packet = Body<T>(payload);
    handler(packet);
  });
}

}  // namespace Tavi
