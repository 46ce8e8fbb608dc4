/*
 * Runs TCP connections on one I/O thread through Asio. `Connect` resolves and connects, and from
 * then on a connection reads in a loop, handing the listener pieces of the length it asked for
 * last. Writing begins on the caller's thread and falls back to a queue that the I/O thread
 * empties. The listener is only called and cleared on the I/O thread, while the mutex covers what
 * both threads touch. Each pending operation holds a shared pointer to its connection, so dropping
 * the returned pointer doesn't end it.
 */
#include "engine/tcp_socket.h"

#include <array>
#include <asio/buffer.hpp>
#include <asio/connect.hpp>
#include <asio/executor_work_guard.hpp>
#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/post.hpp>
#include <asio/read.hpp>
#include <asio/write.hpp>
#include <deque>
#include <future>
#include <mutex>
#include <thread>

#include "engine/class_wide.h"

namespace Engine {

using asio::ip::tcp;

namespace {

// The app's one thread for sockets.
class IoThread {
 public:
  ~IoThread() {
    // Makes `run` return, without which `join` would wait forever.
    context.stop();
    thread.join();
  }
  asio::io_context context{1};

 private:
  // Keeps `run` from returning while there is no work.
  asio::executor_work_guard<asio::io_context::executor_type> keep{context.get_executor()};
  // Declared last, since the thread uses the context as soon as it starts.
  std::thread thread{[this] { context.run(); }};
};

class Connection : public TcpSocket, public std::enable_shared_from_this<Connection> {
 public:
  Connection(asio::io_context& io, std::shared_ptr<TcpListener> listener)
      : io(io), resolver(io), socket(io), listener(std::move(listener)) {}

  void Start(const std::string& host, int port) {
    asio::error_code isName;
    auto address = asio::ip::make_address(host, isName);
    // A numeric address needs no lookup.
    if (!isName) return TryAll(std::array{tcp::endpoint(address, std::uint16_t(port))});
    resolver.async_resolve(host, std::to_string(port),
                           [self = shared_from_this()](asio::error_code error, tcp::resolver::results_type addresses) {
                             if (error) return self->FailToConnect(error);
                             self->TryAll(addresses);
                           });
  }

  // Writes as much as the system takes at once, which saves waking up the I/O thread. That thread writes the rest.
  void Write(std::shared_ptr<const Bytes> bytes) override {
    std::lock_guard lock(mutex);
    asio::error_code later;
    // Bytes may only go out directly when nothing is queued, or they would overtake earlier ones.
    // An error leaves `written` at 0, so the queued write meets it again and reports it through
    // `Lose`.
    std::size_t written = writes.empty() ? socket.write_some(asio::buffer(*bytes), later) : 0;
    if (written == bytes->size()) return;
    // If the system took 600 of 1000 bytes, the entry keeps 600, and `WriteNext` sends the last
    // 400.
    writes.push_back({bytes, written});
    // A longer queue means that a chain of writes is already going, which will reach this entry.
    // Two chains would mix their bytes.
    if (writes.size() > 1) return;
    // `post` never runs the function inside this call, so it can lock the mutex that is still held
    // here.
    asio::post(io, [self = shared_from_this()] {
      std::lock_guard lock(self->mutex);
      self->WriteNext();
    });
  }

  void Close() override {
    asio::post(io, [self = shared_from_this()] {
      // Cleared before the socket is closed, so that the operations this aborts find nobody to
      // tell.
      self->listener = nullptr;
      self->CloseSocket();
    });
  }

 private:
  // Tries one address after the other, both IPv4 and IPv6.
  template <class Addresses>
  void TryAll(const Addresses& addresses) {
    asio::async_connect(socket, addresses, [self = shared_from_this()](asio::error_code error, const tcp::endpoint&) {
      if (error) return self->FailToConnect(error);
      // `Close` may have run while the connection was being made.
      if (!self->listener) return self->CloseSocket();
      asio::error_code ignored;
      self->socket.set_option(tcp::no_delay(true), ignored);
      // Lets `write_some` in `Write` return at once when the system's buffer is full.
      self->socket.non_blocking(true, ignored);
      self->buffer.reserve(4096);
      self->wanted = self->listener->OnConnected();
      self->Read();
    });
  }

  void FailToConnect(const asio::error_code& error) {
    if (auto told = std::exchange(listener, nullptr)) told->OnConnectFailed(error.message());
  }

  // Reads all that has arrived, and passes it on in pieces of the length that the listener asks for.
  void Read() {
    if (!listener || wanted == 0) return;
    // `HandOn` leaves fewer bytes than `wanted`, so the difference is at least 1. With 4 bytes
    // kept and 10 wanted, it waits for 6 or more.
    asio::async_read(socket, asio::dynamic_buffer(buffer), asio::transfer_at_least(wanted - buffer.size()),
                     [self = shared_from_this()](asio::error_code error, std::size_t) {
                       if (error) return self->Lose(error);
                       self->HandOn();
                       self->Read();
                     });
  }

  void HandOn() {
    // With 14 bytes and lengths of 4, then 8, then 5, the listener gets two pieces and 2 bytes
    // stay. Erasing waits until after the loop, because the pieces point into the buffer.
    std::span<const std::uint8_t> rest(buffer);
    while (listener && wanted > 0 && rest.size() >= wanted) {
      auto piece = rest.first(wanted);
      rest = rest.subspan(wanted);
      wanted = listener->OnRead(piece);
    }
    buffer.erase(buffer.begin(), buffer.end() - std::ptrdiff_t(rest.size()));
  }

  // Only called while `mutex` is locked.
  void WriteNext() {
    if (writes.empty()) return;
    // The entry stays in front until its write is over, since it keeps the bytes alive.
    auto& [bytes, written] = writes.front();
    asio::async_write(socket, asio::buffer(*bytes) + written,
                      [self = shared_from_this()](asio::error_code error, std::size_t) {
                        // Comes before the lock, because `Lose` locks the same mutex by way of
                        // `CloseSocket`.
                        if (error) return self->Lose(error);
                        std::lock_guard lock(self->mutex);
                        self->writes.pop_front();
                        self->WriteNext();
                      });
  }

  void Lose(const asio::error_code& error) {
    CloseSocket();
    // Reading and writing can both fail, but the exchange lets only the first failure through.
    if (auto told = std::exchange(listener, nullptr)) told->OnLost(error == asio::error::eof ? "" : error.message());
  }

  void CloseSocket() {
    std::lock_guard lock(mutex);
    asio::error_code ignored;
    socket.close(ignored);
  }

  asio::io_context& io;
  tcp::resolver resolver;
  tcp::socket socket;
  std::shared_ptr<TcpListener> listener;
  struct Rest {
    std::shared_ptr<const Bytes> bytes;
    std::size_t written;
  };
  std::mutex mutex;  // guards `writes` and the closing of the socket, since the main thread writes, too
  std::deque<Rest> writes;
  Bytes buffer;  // bytes that have arrived before the listener asked for them
  std::size_t wanted = 0;
};

}  // namespace

std::shared_ptr<TcpSocket> TcpSocket::Connect(const std::string& host, int port,
                                              std::shared_ptr<TcpListener> listener) {
  auto connection = std::make_shared<Connection>(ClassWide<IoThread>().context, std::move(listener));
  // Not done in the constructor, since `shared_from_this` needs the shared pointer to exist.
  connection->Start(host, port);
  return connection;
}

void TcpSocket::Settle() {
  auto& context = ClassWide<IoThread>().context;
  // Runs on the I/O thread and handles whatever is ready until nothing is. Calling `Settle` from
  // that thread would block forever, as it would wait for itself.
  std::packaged_task<void()> task([&] {
    while (context.poll()) continue;
  });
  asio::post(context, [&task] { task(); });
  task.get_future().get();
}

}  // namespace Engine
