/*
 * Answers HTTP requests on loopback, one after the other on each connection. A connection goes
 * round from ReadHead through ParseHead, ReadBody and SendAnswer, and back to ReadHead until an
 * error or a cut ends it. Connections share the listener, which can outlive the server: its mutex
 * guards the pointer to the server, which the destructor clears. The same mutex guards the orders
 * that tests give from another thread, while the counters they read are atomic.
 */
#include "server/http_server.h"

#include <algorithm>
#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/read.hpp>
#include <asio/read_until.hpp>
#include <asio/streambuf.hpp>
#include <asio/write.hpp>
#include <istream>
#include <mutex>
#include <sstream>

#include "engine/files.h"
#include "engine/log.h"
#include "server/io_thread.h"

namespace Server {

using asio::ip::tcp;

struct HttpServer::Listener : std::enable_shared_from_this<Listener> {
  // Called with 1 for an accepted client and with -1 when its connection is destroyed, which can
  // be after the server is gone. Then there is nothing left to count.
  void Count(int change) {
    std::lock_guard lock(mutex);
    if (!server) return;
    server->connections += change;
    server->mostConnections = std::max(server->mostConnections.load(), server->connections.load());
  }
  Listener(HttpServer* server, asio::io_context& io, std::uint16_t port)
      : server(server), acceptor(io, tcp::endpoint(asio::ip::address_v4::loopback(), port)) {}
  void Accept();

  std::mutex mutex;  // the server isn't destroyed while it answers
  HttpServer* server;
  tcp::acceptor acceptor;
};

class HttpServer::Connection : public std::enable_shared_from_this<Connection> {
 public:
  Connection(std::shared_ptr<Listener> listener, tcp::socket socket)
      : listener(std::move(listener)), socket(std::move(socket)) {}
  ~Connection() { listener->Count(-1); }

  void ReadHead() {
    // This may read past the blank line. The surplus stays in `buffer`, where ReadBody or the next
    // head finds it.
    asio::async_read_until(socket, buffer, "\r\n\r\n",
                           [self = shared_from_this()](asio::error_code error, std::size_t) {
                             if (!error) return self->ParseHead();
                             // The client has given up a connection that an answer left silent.
                             // The lock ends before `self` is released, which matters because the
                             // connection's destructor takes the same mutex.
                             std::lock_guard lock(self->listener->mutex);
                             if (self->hasStalled && self->listener->server) self->listener->server->hasStalled = false;
                           });
  }

 private:
  void ParseHead() {
    message = {};
    std::istream stream(&buffer);
    std::string line;
    std::getline(stream, line);
    std::istringstream(line) >> message.method >> message.path;
    // getline only removes the line feed, so the blank line that ends the head is a lone carriage
    // return.
    while (std::getline(stream, line) && line != "\r") {
      auto colon = line.find(':');
      if (colon == line.npos) continue;
      std::string name = line.substr(0, colon), value = line.substr(colon + 1);
      std::transform(name.begin(), name.end(), name.begin(), [](unsigned char c) { return char(std::tolower(c)); });
      // "Range: bytes=5-" ends up as the name "range" and the value "bytes=5-". If the value has
      // only spaces, nothing is found below, and npos + 1 is 0, which empties it. Of headers with
      // the same name, the last one counts.
      value.erase(0, value.find_first_not_of(' '));
      value.erase(value.find_last_not_of("\r ") + 1);
      message.headers[name] = value;
    }
    ReadBody();
  }

  void ReadBody() {
    // The body is empty if the header is absent or isn't a number, and at most 16 MiB are taken.
    std::size_t length = 0;
    if (auto found = message.headers.find("content-length"); found != message.headers.end())
      length = std::min<std::size_t>(std::strtoul(found->second.c_str(), nullptr, 10), 16 << 20);
    // Part of the body may have come with the head: of 100 bytes with 30 already here, 70 are
    // read. If all are here, the read completes with 0 bytes.
    std::size_t missing = length > buffer.size() ? length - buffer.size() : 0;
    asio::async_read(socket, buffer, asio::transfer_exactly(missing),
                     [self = shared_from_this(), length](asio::error_code error, std::size_t) {
                       if (error) return;
                       self->message.body.resize(length);
                       std::istream(&self->buffer).read(self->message.body.data(), std::streamsize(length));
                       self->SendAnswer();
                     });
  }

  void SendAnswer() {
    HttpAnswer answer;
    std::optional<Cut> cut;
    std::size_t length = 0;  // how many bytes of the body are sent
    {
      // Held while the handler runs, so the destructor waits for the answer. The mutex isn't
      // recursive: a handler that calls SetCut or ChangeAnswers on this server would block for
      // ever.
      std::lock_guard lock(listener->mutex);
      if (!listener->server) return;
      answer = listener->server->Answer(message);
      // The change comes before TakeCut, which compares the cut with the size of the final body.
      if (listener->server->changeAnswer) listener->server->changeAnswer(message, answer);
      cut = listener->server->TakeCut(answer);
      hasStalled = cut && !cut->closes;
      length = cut ? std::size_t(cut->after) : answer.body.size();
      listener->server->bytesSent += std::int64_t(length);
    }
    // Content-Length names the whole body even if less is sent, so the client can tell that
    // something is missing. The handler below shares the string, which must exist until the write
    // has ended.
    auto reply = std::make_shared<std::string>("HTTP/1.1 " + std::to_string(answer.status) +
                                               " -\r\nContent-Type: " + answer.type +
                                               "\r\nContent-Length: " + std::to_string(answer.body.size()) + "\r\n");
    for (auto& header : answer.headers) *reply += header + "\r\n";
    *reply += "\r\n";
    reply->append(answer.body, 0, length);
    asio::async_write(socket, asio::buffer(*reply),
                      [self = shared_from_this(), reply, cut](asio::error_code error, std::size_t) {
                        // After a closing cut nothing holds the connection any more, so its
                        // destructor closes the socket. After a stall it goes on reading, and so
                        // notices when the client leaves.
                        if (!error && !(cut && cut->closes)) self->ReadHead();
                      });
  }

  std::shared_ptr<Listener> listener;
  tcp::socket socket;
  // Leaves room for the largest body and 1 MiB more. A head that fills it without a blank line
  // ends in a read error.
  asio::streambuf buffer{17 << 20};
  HttpMessage message;
  bool hasStalled = false;
};

void HttpServer::Listener::Accept() {
  acceptor.async_accept([self = shared_from_this()](asio::error_code error, tcp::socket socket) {
    if (error) return;
    // Counted before the connection exists, because its destructor takes the 1 off again.
    self->Count(1);
    std::make_shared<Connection>(self, std::move(socket))->ReadHead();
    self->Accept();
  });
}

HttpServer::HttpServer(IoThread& io, std::uint16_t wanted)
    : listener(std::make_shared<Listener>(this, io.Context(), wanted)) {
  port = listener->acceptor.local_endpoint().port();
  listener->Accept();
}

HttpServer::~HttpServer() {
  // Waits for an answer that is being made. Connections that get to SendAnswer later find no
  // server and end.
  std::lock_guard lock(listener->mutex);
  listener->server = nullptr;
  asio::error_code ignored;
  listener->acceptor.close(ignored);
}

void HttpServer::SetCut(Cut order) {
  std::lock_guard lock(listener->mutex);
  cut = order;
}

void HttpServer::ChangeAnswers(std::function<void(const HttpMessage&, HttpAnswer&)> change) {
  std::lock_guard lock(listener->mutex);
  changeAnswer = std::move(change);
}

// Call this with the mutex held. With `others` at 2, two answers pass while it counts down to 0,
// and the third takes the order, which is then used up. That also holds if its body is too short
// to be cut.
std::optional<HttpServer::Cut> HttpServer::TakeCut(const HttpAnswer& answer) {
  if (!cut || cut->others-- > 0) return std::nullopt;
  auto order = std::exchange(cut, std::nullopt);
  if (order->after >= std::int64_t(answer.body.size())) return std::nullopt;
  hasStalled = !order->closes;
  return order;
}

HttpAnswer HttpServer::Answer(const HttpMessage& message) try {
  ++requests;
  // Reads and clears the status in one step, so it applies to one request only.
  if (int status = nextStatus.exchange(0)) return {status, "{}"};
  // A path sorts after its own beginnings, so going backwards finds the longest match first:
  // "/service/login" comes before "/service".
  for (auto handler = handlers.rbegin(); handler != handlers.rend(); ++handler)
    if (message.path.starts_with(handler->first)) return handler->second(message);
  return {404, "{}"};
} catch (const std::exception& error) {
  Engine::Log::Warning("The local server doesn't understand " + message.path + ": " + error.what());
  return {400, "{}"};
}

// The content, or only its rest if the request has a range, as when a download continues.
static HttpAnswer Part(std::string content, const std::map<std::string, std::string>& headers) {
  HttpAnswer answer{200, std::move(content), "application/octet-stream", {"Accept-Ranges: bytes"}};
  auto range = headers.find("range");
  if (range == headers.end() || !range->second.starts_with("bytes=")) return answer;
  // Only the start of the range counts. For "bytes=5-" and a file of 10 bytes, the answer is 206
  // with "bytes 5-9/10" and the last 5 bytes. A start at or past the end gives 416, as does any
  // range of an empty file.
  auto from = std::strtoull(range->second.c_str() + 6, nullptr, 10),
       size = static_cast<unsigned long long>(answer.body.size());
  if (from >= size) return {416, ""};
  answer.status = 206;
  answer.headers.push_back("Content-Range: bytes " + std::to_string(from) + "-" + std::to_string(size - 1) + "/" +
                           std::to_string(size));
  answer.body.erase(0, from);
  return answer;
}

HttpAnswer HttpServer::AnswerFile(const HttpMessage& message, const std::filesystem::path& folder,
                                  const std::string& pathInside) {
  std::filesystem::path inside = pathInside;
  // A ".." would lead out of the folder, and an absolute part would make the `/` operator below
  // discard the folder altogether.
  for (const auto& part : inside)
    if (part == ".." || part.is_absolute()) return {403, ""};
  auto content = Engine::ReadFile(folder / inside);
  return content ? Part(std::move(*content), message.headers) : HttpAnswer{404, ""};
}

}  // namespace Server
