#include "engine/tcp_socket.h"

#include <asio/connect.hpp>
#include <asio/executor_work_guard.hpp>
#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/post.hpp>
#include <asio/read.hpp>
#include <asio/write.hpp>
#include <atomic>
#include <deque>
#include <future>
#include <thread>

#include "engine/class_wide.h"

namespace Engine {

using asio::ip::tcp;

namespace {

// The app's one thread for sockets.
class IoThread {
 public:
  ~IoThread() {
    context.stop();
    thread.join();
  }
  asio::io_context context{1};

 private:
  asio::executor_work_guard<asio::io_context::executor_type> keep{context.get_executor()};
  std::thread thread{[this] { context.run(); }};
};

class Connection : public TcpSocket, public std::enable_shared_from_this<Connection> {
 public:
  Connection(asio::io_context& io, std::shared_ptr<TcpListener> listener)
      : io(io), resolver(io), socket(io), listener(std::move(listener)) {}

  void Start(const std::string& host, int port) {
    resolver.async_resolve(host, std::to_string(port),
                           [self = shared_from_this()](asio::error_code error, tcp::resolver::results_type addresses) {
                             if (error) return self->FailToConnect(error);
                             self->TryAll(addresses);
                           });
  }

  void Write(std::shared_ptr<const Bytes> bytes) override {
    asio::post(io, [self = shared_from_this(), bytes] {
      self->writes.push_back(bytes);
      if (self->writes.size() == 1) self->WriteNext();
    });
  }

  void Close() override {
    connected = false;
    asio::post(io, [self = shared_from_this()] {
      self->listener = nullptr;
      self->CloseSocket();
    });
  }

  bool IsConnected() const override { return connected; }

 private:
  // Each address in turn, whichever family it is of.
  void TryAll(const tcp::resolver::results_type& addresses) {
    asio::async_connect(socket, addresses, [self = shared_from_this()](asio::error_code error, const tcp::endpoint&) {
      if (error) return self->FailToConnect(error);
      if (!self->listener) return self->CloseSocket();
      asio::error_code ignored;
      self->socket.set_option(tcp::no_delay(true), ignored);
      self->connected = true;
      self->Read(self->listener->OnConnected());
    });
  }

  void FailToConnect(const asio::error_code& error) {
    if (auto told = std::exchange(listener, nullptr)) told->OnConnectFailed(error.message());
  }

  void Read(std::size_t count) {
    if (count == 0) return;
    buffer.resize(count);
    asio::async_read(socket, asio::buffer(buffer), [self = shared_from_this()](asio::error_code error, std::size_t) {
      if (error) return self->Lose(error);
      if (self->listener) self->Read(self->listener->OnRead(std::move(self->buffer)));
    });
  }

  void WriteNext() {
    asio::async_write(socket, asio::buffer(*writes.front()),
                      [self = shared_from_this()](asio::error_code error, std::size_t) {
                        if (error) return self->Lose(error);
                        self->writes.pop_front();
                        if (!self->writes.empty()) self->WriteNext();
                      });
  }

  void Lose(const asio::error_code& error) {
    connected = false;
    CloseSocket();
    if (auto told = std::exchange(listener, nullptr)) told->OnLost(error == asio::error::eof ? "" : error.message());
  }

  void CloseSocket() {
    asio::error_code ignored;
    socket.close(ignored);
  }

  asio::io_context& io;
  tcp::resolver resolver;
  tcp::socket socket;
  std::shared_ptr<TcpListener> listener;
  std::deque<std::shared_ptr<const Bytes>> writes;
  Bytes buffer;
  std::atomic<bool> connected = false;
};

}  // namespace

std::shared_ptr<TcpSocket> TcpSocket::Connect(const std::string& host, int port,
                                              std::shared_ptr<TcpListener> listener) {
  auto connection = std::make_shared<Connection>(ClassWide<IoThread>().context, std::move(listener));
  connection->Start(host, port);
  return connection;
}

void TcpSocket::Settle() {
  auto& context = ClassWide<IoThread>().context;
  std::packaged_task<void()> task([&] {
    while (context.poll()) continue;
  });
  asio::post(context, [&task] { task(); });
  task.get_future().get();
}

}  // namespace Engine
