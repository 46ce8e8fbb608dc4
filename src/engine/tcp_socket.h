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

// Receives what happens to a connection. All calls come on the app's I/O thread, and should be passed on to the main
// thread's queue.
class TcpListener {
 public:
  virtual ~TcpListener() = default;
  // Returns how many bytes to read first.
  virtual std::size_t OnConnected() = 0;
  virtual void OnConnectFailed(const std::string& reason) = 0;
  // Gets exactly as many bytes as were asked for, which only exist during the call. Returns how many to read next, or 0
  // to stop reading.
  virtual std::size_t OnRead(std::span<const std::uint8_t> bytes) = 0;
  // The other side has closed the connection, or reading or writing failed. Called once at most, and not because of
  // `Close`.
  virtual void OnLost(const std::string& reason) = 0;
};

// One connection. All calls return at once. Data is sent in the order in which it was written.
class TcpSocket {
 public:
  static std::shared_ptr<TcpSocket> Connect(const std::string& host, int port, std::shared_ptr<TcpListener> listener);
  virtual ~TcpSocket() = default;
  virtual void Write(std::shared_ptr<const Bytes> bytes) = 0;
  virtual void Close() = 0;

  // Waits until all data that is ready has been written and read. For tests, whose clock runs faster than the network.
  static void Settle();
};

}  // namespace Engine
