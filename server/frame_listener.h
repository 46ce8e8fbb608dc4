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

// A client at the other end. Used on the server's thread only.
class Peer {
 public:
  virtual ~Peer() = default;
  virtual void Send(Bytes bytes) = 0;
  virtual void Close() = 0;
  // By order of tests: what is sent goes out in pieces of so many bytes. 0: whole.
  virtual void SetPieceSize(std::size_t bytes) = 0;
};

// Accepts clients on loopback and cuts what they send into frames.
class FrameListener {
 public:
  struct Events {
    std::function<void(const std::shared_ptr<Peer>&, Frame)> onFrame;
    std::function<void(const std::shared_ptr<Peer>&)> onClosed;
  };
  // Port 0 takes a free one.
  FrameListener(IoThread& io, std::uint16_t port, Events events);
  ~FrameListener();
  std::uint16_t Port() const { return port; }
  // Who is connected stays so.
  void SetOpen(bool value);

 private:
  struct Acceptor;
  IoThread& io;
  std::shared_ptr<Acceptor> acceptor;
  std::uint16_t port = 0;
};

}  // namespace Server
