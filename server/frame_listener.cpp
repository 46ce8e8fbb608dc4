/*
 * Accepts TCP clients on loopback and cuts their bytes into frames, each with a header of three
 * little-endian 32-bit numbers: payload size, sequence and ack. The acceptor starts a connection
 * for each client, and a connection has one read and at most one write under way, whose completion
 * starts the next. The handlers hold shared pointers, so acceptors and connections live as long as
 * an operation is pending on them. Nothing is locked, so buffers and queues may only be touched on
 * the thread that runs the io_context.
 */
#include "server/frame_listener.h"

#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/post.hpp>
#include <asio/read.hpp>
#include <asio/write.hpp>
#include <deque>
#include <optional>

#include "server/io_thread.h"

namespace Server {

using asio::ip::tcp;

namespace {

// The bytes 2C 01 00 00 give 44 + 256 = 300, whatever the machine's byte order or the alignment of
// `at`. The shifts are unsigned so that a high last byte doesn't overflow an int.
std::int32_t ReadInt(const std::uint8_t* at) {
  return std::int32_t(std::uint32_t(at[0]) | std::uint32_t(at[1]) << 8 | std::uint32_t(at[2]) << 16 |
                      std::uint32_t(at[3]) << 24);
}

constexpr int HeaderSize = 12, LargestFrame = 16 << 20;

class Connection : public Peer, public std::enable_shared_from_this<Connection> {
 public:
  Connection(tcp::socket socket, std::shared_ptr<const FrameListener::Events> events)
      : socket(std::move(socket)), events(std::move(events)) {}

  // Reads whatever has arrived, and passes on the complete frames in it.
  void Read() {
    // Completes as soon as anything arrives. A frame that is still incomplete stays in `buffer`
    // until later reads add the rest.
    asio::async_read(socket, asio::dynamic_buffer(buffer), asio::transfer_at_least(1),
                     [self = shared_from_this()](asio::error_code error, std::size_t) {
                       // The only place that reports a closed connection. After Close the pending
                       // or next read fails, so closing from this side is reported here too.
                       if (error) return self->events->onClosed(self);
                       while (auto frame = self->NextFrame()) self->events->onFrame(self, std::move(*frame));
                       self->Read();
                     });
  }

  // The bytes are only sent after the current task of the server's thread, which also saves the accounts.
  void Send(Bytes bytes) override {
    writes.push_back(std::move(bytes));
    // Only the first entry starts a write; WriteNext picks up those that are added meanwhile.
    // Adding to the end of a deque leaves its first element in place, so the bytes being sent stay
    // valid.
    if (writes.size() == 1) asio::post(socket.get_executor(), [self = shared_from_this()] { self->WriteNext(); });
  }

  void SetPieceSize(std::size_t bytes) override { pieceSize = bytes; }

  void Close() override {
    asio::error_code ignored;
    socket.shutdown(tcp::socket::shutdown_both, ignored);
    socket.close(ignored);
  }

 private:
  std::optional<Frame> NextFrame() {
    // `onFrame` may have closed the connection during the previous frame. The frames left in the
    // buffer are then dropped.
    if (!socket.is_open() || buffer.size() < HeaderSize) return {};
    auto size = ReadInt(buffer.data());
    // A negative size has to be caught before the conversion to an unsigned type below. Close
    // makes the next check return, so `end` isn't used then.
    if (size < 0 || size > LargestFrame) Close();
    auto end = HeaderSize + std::size_t(size);
    if (!socket.is_open() || buffer.size() < end) return {};
    auto payload = buffer.begin() + HeaderSize, rest = buffer.begin() + std::ptrdiff_t(end);
    // The payload is copied out before the erase, which invalidates both iterators. With a size of
    // 5, it is the bytes 12 to 16, and the next frame starts at 17.
    Frame frame{ReadInt(&buffer[4]), ReadInt(&buffer[8]), {payload, rest}};
    buffer.erase(buffer.begin(), rest);
    return frame;
  }

  void WriteNext() {
    // Needs a queue that isn't empty. With a piece size of 4, an entry of 10 bytes leaves as 4, 4
    // and 2, since the buffer is cut to what remains.
    auto rest = asio::buffer(writes.front()) + written;
    asio::async_write(socket, pieceSize ? asio::buffer(rest, pieceSize) : rest,
                      [self = shared_from_this()](asio::error_code error, std::size_t count) {
                        if (error) return self->writes.clear();
                        self->written += count;
                        if (self->written < self->writes.front().size()) return self->WriteNext();
                        self->written = 0;
                        self->writes.pop_front();
                        if (!self->writes.empty()) self->WriteNext();
                      });
  }

  tcp::socket socket;
  std::shared_ptr<const FrameListener::Events> events;
  Bytes buffer;
  std::deque<Bytes> writes;
  std::size_t written = 0, pieceSize = 0;  // `written`: how many bytes of `writes.front()` have been sent
};

}  // namespace

// The counterpart of NextFrame: a payload of 3 bytes gives 15 bytes that start with 03 00 00 00.
Bytes Encode(const Frame& frame) {
  Bytes bytes;
  for (std::int32_t value : {std::int32_t(frame.payload.size()), frame.sequence, frame.ack})
    for (int shift = 0; shift < 32; shift += 8) bytes.push_back(std::uint8_t(std::uint32_t(value) >> shift));
  bytes.insert(bytes.end(), frame.payload.begin(), frame.payload.end());
  return bytes;
}

struct FrameListener::Acceptor : std::enable_shared_from_this<Acceptor> {
  Acceptor(asio::io_context& io, std::uint16_t port, std::shared_ptr<const Events> events)
      : acceptor(io, tcp::endpoint(asio::ip::address_v4::loopback(), port)), events(std::move(events)) {}
  void Accept() {
    acceptor.async_accept([self = shared_from_this()](asio::error_code error, tcp::socket socket) {
      if (error) return;
      asio::error_code ignored;
      // Without this, the system may hold back small frames to join them with later ones.
      socket.set_option(tcp::no_delay(true), ignored);
      std::make_shared<Connection>(std::move(socket), self->events)->Read();
      self->Accept();
    });
  }
  tcp::acceptor acceptor;
  std::shared_ptr<const Events> events;
};

FrameListener::FrameListener(IoThread& io, std::uint16_t wanted, Events events)
    : io(io),
      acceptor(std::make_shared<Acceptor>(io.Context(), wanted, std::make_shared<const Events>(std::move(events)))) {
  // Asks the socket for the port, since `wanted` may be 0. SetOpen binds this same port again, so
  // clients find the server where it was.
  port = acceptor->acceptor.local_endpoint().port();
  acceptor->Accept();
}

FrameListener::~FrameListener() { SetOpen(false); }

// The old acceptor is closed in either case, as its port must be free before a new one can bind
// it. The close ends the pending accept with an error, and so its loop. Throws if another program
// has taken the port in between.
void FrameListener::SetOpen(bool value) {
  asio::error_code ignored;
  acceptor->acceptor.close(ignored);
  if (!value) return;
  acceptor = std::make_shared<Acceptor>(io.Context(), port, acceptor->events);
  acceptor->Accept();
}

}  // namespace Server
