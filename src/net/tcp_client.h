#pragma once
#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "engine/subject.h"
#include "engine/tcp_socket.h"
#include "net/payload.h"

namespace Tavi {

// What a connection asks of, and tells, those who know the packets.
class ITcpClientHandler {
 public:
  virtual ~ITcpClientHandler() = default;
  virtual void OnConnect() = 0;
  // The reply to a reconnection stands outside the count of frames.
  virtual bool IsReconnectPacket(const Payload& payload) = 0;
  // Handles a push and says so; otherwise the code tells which request the packet answers. None: it can't be read.
  virtual bool OnPacket(const Payload& payload, std::optional<int>& packetCode) = 0;
  virtual void OnClose(bool silently) = 0;
};

// One connection to a game server. Frames are numbered on both sides; those that the server hasn't acknowledged are
// kept and written again after a reconnection.
class TcpClient : public std::enable_shared_from_this<TcpClient> {
 public:
  static constexpr int SizePrefixLength = 4, SequencePrefixLength = 8;

  TcpClient(std::string host, int port, std::shared_ptr<ITcpClientHandler> handler);
  ~TcpClient();

  // One attempt for each subscription. Disposal doesn't cancel it.
  Engine::Observable<Engine::Unit> Connect(float timeoutSec);
  // Until its loss is told, after all that has come before: what is said meanwhile is written again.
  bool IsConnected() const { return connection != nullptr; }

  // A frame that expects no reply. Without a connection it is lost.
  void Write(std::span<const std::uint8_t> payload, bool reconnect = false);
  // A frame, and the reply that comes with a code. A later request for the same code ends the wait with an error. If
  // the wait is cancelled, the subscriber hears nothing, only `onCancelled` is called.
  Engine::Observable<Payload> WriteAndWait(std::vector<std::uint8_t> payload, int resultCode, bool reconnect = false,
                                           std::function<void()> onCancelled = nullptr);

  // Whoever handles a packet may say that it was much work: what came after it is read from the next frame on.
  void RestUntilNextFrame();

  void Close(bool silently, bool cancelWaitingResponse);
  // Those who wait hear nothing more.
  void CancelWaitingResponseAll();

  // After a reconnection: forgets what the server has, writes the rest again as it was.
  void RewriteSavedWritePacket(int lastSeq);
  void ResetSequenceForChattingReconnect();

  bool IsVerified = false;
  int LastReadSequence = 0, LastWriteSequence = 0;
  double LastReadTime = 0;  // real time

  // For the connection's own thread, through the main queue.
  void OnFrame(int connectionNumber, const std::shared_ptr<const std::vector<std::uint8_t>>& frame);
  void OnLost(int connectionNumber, const std::string& reason);

 private:
  class Reader;
  struct Waiting {
    Engine::Subject<Payload> reply;
    std::function<void()> onCancelled;
  };

  void Use(std::shared_ptr<Engine::TcpSocket> socket, int number);
  std::string Name() const { return host + ":" + std::to_string(port); }
  void ReadOn();
  void ReadNext();
  bool AcceptSequence(int sequence, bool reconnect);
  void Dispatch(const Payload& payload);
  void Deliver(int code, const Payload& payload);
  void RemoveSavedWritePacket(int lastSeq);

  std::string host;
  int port;
  std::shared_ptr<ITcpClientHandler> handler;
  std::shared_ptr<Engine::TcpSocket> connection;
  int attempts = 0, connectionNumber = 0;
  std::vector<std::pair<int, std::shared_ptr<const Engine::Bytes>>> savedWritePackets;
  std::deque<std::shared_ptr<const Engine::Bytes>> unread;
  bool isResting = false;
  std::map<int, std::shared_ptr<Waiting>> waitingResponse;
};

}  // namespace Tavi
