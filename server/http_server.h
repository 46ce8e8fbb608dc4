#pragma once
#include <atomic>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Server {

class IoThread;

struct HttpMessage {
  std::string method, path, body;
  std::map<std::string, std::string> headers;  // names in lower case
};

struct HttpAnswer {
  int status = 200;
  std::string body{}, type = "application/json";
  std::vector<std::string> headers{};
};

// Answers HTTP on loopback: handlers by the beginning of the path, the longest first.
class HttpServer {
 public:
  using Handler = std::function<HttpAnswer(const HttpMessage&)>;

  // Port 0 takes a free one.
  HttpServer(IoThread& io, std::uint16_t port = 0);
  ~HttpServer();

  std::uint16_t Port() const { return port; }
  std::string Url() const { return "http://127.0.0.1:" + std::to_string(port); }
  // Before the first request. Handlers run on the server's thread.
  void Handle(const std::string& pathStart, Handler handler) { handlers[pathStart] = std::move(handler); }
  // What lies below the folder, in parts if asked to.
  static HttpAnswer AnswerFile(const HttpMessage& message, const std::filesystem::path& folder,
                               const std::string& pathInside);

  // Orders for the next answer, or for one after so many others: break off after so many bytes of the body, or say
  // nothing more from there on.
  void BreakNextAfter(std::int64_t bytes, int others = 0) { SetCut({bytes, others, true}); }
  void StallNextAfter(std::int64_t bytes, int others = 0) { SetCut({bytes, others, false}); }
  bool HasStalled() const { return hasStalled; }
  // The next answer is only this status.
  void AnswerNextWith(int status) { nextStatus = status; }
  int RequestCount() const { return requests; }
  int MostConnections() const { return mostConnections; }  // at once
  std::int64_t BytesSent() const { return bytesSent; }     // of bodies

 private:
  class Connection;
  struct Listener;
  struct Cut {
    std::int64_t after;
    int others;
    bool closes;
  };
  void SetCut(Cut order);
  std::optional<Cut> TakeCut(const HttpAnswer& answer);
  HttpAnswer Answer(const HttpMessage& message);

  std::map<std::string, Handler> handlers;
  std::atomic<std::int64_t> bytesSent = 0;
  std::optional<Cut> cut;
  std::atomic<bool> hasStalled = false;
  std::atomic<int> nextStatus = 0, requests = 0, connections = 0, mostConnections = 0;
  std::uint16_t port = 0;
  std::shared_ptr<Listener> listener;
};

}  // namespace Server
