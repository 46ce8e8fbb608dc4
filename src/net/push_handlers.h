// Pushes are packets that servers send unasked. At start-up, each feature registers handlers for its own with
// `OnPush<Table>`.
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
// All pushes that features handle. `PacketHandler` itself handles those that every connection has.
std::span<const PushRoute> PushRoutes();

class PushHandlers {
 public:
  static PushHandlers& Current();
  // Sets the handler of a code. Throws if it has one already.
  void Fill(int code, PushHandler handler);
  // Calls the push's handler. If there is none, logs a warning the first time.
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
