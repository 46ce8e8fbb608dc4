#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

namespace Server {

class IoThread;

using Bytes = std::vector<std::uint8_t>;

struct Frame {
  int sequence = 0, ack = 0;
  Bytes payload;
};
Bytes Encode(const Frame& frame);

// The connection to a client. Only for use on the server's thread.
class Peer {
 public:
  virtual ~Peer() = default;
  virtual void Send(Bytes bytes) = 0;
  virtual void Close() = 0;
  // For tests: sends everything in pieces of this many bytes. 0 sends it whole.
  virtual void SetPieceSize(std::size_t bytes) = 0;
};

// Accepts clients on loopback, and cuts what they send into frames.
class FrameListener {
 public:
  struct Events {
    std::function<void(const std::shared_ptr<Peer>&, Frame)> onFrame;
    std::function<void(const std::shared_ptr<Peer>&)> onClosed;
  };
  // Port 0 picks a free one.
  FrameListener(IoThread& io, std::uint16_t port, Events events);
  ~FrameListener();
  std::uint16_t Port() const { return port; }
  // False refuses new clients, and keeps those that are connected.
  void SetOpen(bool value);

 private:
  struct Acceptor;
  IoThread& io;
  std::shared_ptr<Acceptor> acceptor;
  std::uint16_t port = 0;
};

}  // namespace Server
