#pragma once
#include <map>
#include <string>

#include "engine/observable.h"
#include "net/connection_info.h"
#include "net/packet.h"
#include "net/push_handlers.h"
#include "net/tcp_client.h"

namespace Packet {
struct UserErrorCloseServerNotify;
}

namespace Tavi {

enum class Waiting { Blocking, NoBlocking };

// Handles the packets of a connection: passes pushes to their features, keeps the connection alive, and restores it
// when it breaks. All packets are sent by its static functions.
class PacketHandler : public ITcpClientHandler {
 public:
  explicit PacketHandler(ConnectionType type);

  void OnConnect() override { ScheduleHeartBeat(); }
  bool IsReconnectPacket(const Payload& payload) final;
  bool OnPacket(const Payload& payload, std::optional<int>& packetCode) final;
  void OnClose(bool silently) override;

  // Sends a packet that needs no answer. If it can't be sent now, this only logs an error.
  template <class F>
  static void Post(ConnectionType type, F build) {
    PostPacket(type, PacketCodeOf<BodyBuiltBy<F>>(), [build] { return BuildPacket(build); });
  }
  // A request that is answered by a `T`. It is built now, and sent on subscription. By default, input is blocked until
  // the answer arrives.
  template <class T, class F>
  static Engine::Observable<std::shared_ptr<const T>> Send(ConnectionType type, F build,
                                                           Waiting waiting = Waiting::Blocking,
                                                           bool reconnect = false) {
    return SendPacket(
               type, PacketCodeOf<BodyBuiltBy<F>>(), PacketCodeOf<T>(), [build] { return BuildPacket(build); }, waiting,
               reconnect)
        .Map([](const Payload& payload) { return Body<T>(payload); });
  }
  template <class T, class F>
  static Engine::Observable<std::shared_ptr<const T>> SendNoBlocking(ConnectionType type, F build,
                                                                     bool reconnect = false) {
    return Send<T>(type, build, Waiting::NoBlocking, reconnect);
  }

  // The two steps of the handshake. After the second, all packets may be sent.
  static Engine::Observable<Engine::Unit> UserConnectVerifyClient(ConnectionType type, const std::string& accessToken);
  static Engine::Observable<Engine::Unit> UserConnectDoneClient(ConnectionType type);
  static Engine::Observable<Engine::Unit> UserReconnectClient(ConnectionType type, const std::string& accessToken,
                                                              int lastReadSequence);
  static void UserHeartBeatClient(ConnectionType type);

 protected:
  // Sets the handler of a code. Throws if it has one already.
  void Register(int code, PushHandler handler);

 private:
  using Build = std::function<std::vector<std::uint8_t>()>;
  static void PostPacket(ConnectionType type, int code, const Build& build);
  static Engine::Observable<Payload> SendPacket(ConnectionType type, int code, int responseCode, const Build& build,
                                                Waiting waiting, bool reconnect);

  void ScheduleHeartBeat();
  void CheckSilence();
  void UserErrorCloseServerNotify(const Packet::UserErrorCloseServerNotify& packet);

  ConnectionType connectionType;
  std::map<int, PushHandler> handlers;
  Engine::SerialSubscription heartBeat;
  double lastCheck = 0;  // of the connection's silence, in real time
};

}  // namespace Tavi
