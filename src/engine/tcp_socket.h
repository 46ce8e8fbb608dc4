#pragma once
#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <vector>

namespace Engine {

using Bytes = std::vector<std::uint8_t>;

// What a connection tells, on the app's I/O thread: hand it to the main thread's queue.
class TcpListener {
 public:
  virtual ~TcpListener() = default;
  // The number of bytes to read first.
  virtual std::size_t OnConnected() = 0;
  virtual void OnConnectFailed(const std::string& reason) = 0;
  // Exactly the bytes asked for, to be copied; says how many to read next, 0 for no more.
  virtual std::size_t OnRead(std::span<const std::uint8_t> bytes) = 0;
  // The other side has closed, or reading or writing failed. Told once, and not after `Close`.
  virtual void OnLost(const std::string& reason) = 0;
};

// One connection. All calls return at once; writes go out in their order.
class TcpSocket {
 public:
  static std::shared_ptr<TcpSocket> Connect(const std::string& host, int port, std::shared_ptr<TcpListener> listener);
  virtual ~TcpSocket() = default;
  virtual void Write(std::shared_ptr<const Bytes> bytes) = 0;
  virtual void Close() = 0;

  // Waits until all that is ready has been written and read: for a clock that runs faster than the network.
  static void Settle();
};

}  // namespace Engine
