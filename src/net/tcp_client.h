#pragma once
#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "engine/subject.h"
#include "engine/tcp_socket.h"
#include "net/payload.h"

namespace Tavi {

// Handles the packets of a TcpClient, which itself only knows frames.
class ITcpClientHandler {
 public:
  virtual ~ITcpClientHandler() = default;
  virtual void OnConnect() = 0;
  // The reply to a reconnection doesn't count in the numbering of frames.
  virtual bool IsReconnectPacket(const Payload& payload) = 0;
  // Handles a push, and returns true. Otherwise, `packetCode` tells which request the packet answers. It stays empty if
  // the packet can't be read.
  virtual bool OnPacket(const Payload& payload, std::optional<int>& packetCode) = 0;
  virtual void OnClose(bool silently) = 0;
};

// A connection to a game server. Both sides number their frames. Those that the server hasn't acknowledged are kept,
// and sent again after a reconnection.
class TcpClient : public std::enable_shared_from_this<TcpClient> {
 public:
  static constexpr int SizePrefixLength = 4, SequencePrefixLength = 8;

  TcpClient(std::string host, int port, std::shared_ptr<ITcpClientHandler> handler);
  ~TcpClient();

  // Each subscription makes one attempt, which goes on after unsubscribing.
  Engine::Observable<Engine::Unit> Connect(float timeoutSec);
  // Stays true until the loss of the connection is handled, which happens after all frames that came before it. What is
  // written in between is sent again after the reconnection.
  bool IsConnected() const { return connection != nullptr; }

  // Sends a frame that expects no reply. Without a connection, the frame is lost.
  void Write(std::span<const std::uint8_t> payload, bool reconnect = false);
  // Sends a frame, and gives the reply with the code `resultCode`. A later request for the same code ends the wait with
  // an error. If the wait is cancelled, only `onCancelled` is called, and the subscriber gets nothing.
  Engine::Observable<Payload> WriteAndWait(std::vector<std::uint8_t> payload, int resultCode, bool reconnect = false,
                                           std::function<void()> onCancelled = nullptr);

  // Fails the request that awaits the reply `resultCode`. Replies have no numbers, so if this one still comes, a later
  // request may take it for its own. `onLate` is called if such a reply then finds nobody waiting.
  void GiveUp(int resultCode, const std::string& reason, std::function<void()> onLate);

  // Leaves all further packets for the next frame of the game. For handlers that take long.
  void RestUntilNextFrame();

  void Close(bool silently, bool cancelWaitingResponse);
  // Ends all waits for replies, without an error for the subscribers.
  void CancelWaitingResponseAll();

  // For use after a reconnection: forgets the frames that the server has received, and sends the others again
  // unchanged.
  void RewriteSavedWritePacket(int lastSeq);
  void ResetSequenceForChattingReconnect();

  bool IsVerified = false;
  int LastReadSequence = 0, LastWriteSequence = 0;
  int LastAcknowledgedSequence = 0;  // the newest of this client's frames that the server says it has read
  double LastReadTime = 0;           // real time

  // Called on the main thread, after the I/O thread has received a frame, a part of one, or lost the connection.
  void OnFrame(int connectionNumber, const std::shared_ptr<const std::vector<std::uint8_t>>& frame);
  void OnPart(int connectionNumber);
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
  std::set<int> repeated;  // responses that two requests have awaited at once, so that the second one finds nobody
  std::map<int, std::function<void()>> givenUp;  // what to do if such a response finds nobody
};

}  // namespace Tavi
