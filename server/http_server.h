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

// Answers HTTP requests on loopback. Each goes to the handler with the longest matching beginning of the path.
class HttpServer {
 public:
  using Handler = std::function<HttpAnswer(const HttpMessage&)>;

  // Port 0 picks a free one.
  HttpServer(IoThread& io, std::uint16_t port = 0);
  ~HttpServer();

  std::uint16_t Port() const { return port; }
  std::string Url() const { return "http://127.0.0.1:" + std::to_string(port); }
  // Call this before the first request. Handlers run on the server's thread.
  void Handle(const std::string& pathStart, Handler handler) { handlers[pathStart] = std::move(handler); }
  // Answers with a file below the folder. If the request has a range, it gets the file from there to its end.
  static HttpAnswer AnswerFile(const HttpMessage& message, const std::filesystem::path& folder,
                               const std::string& pathInside);

  // For tests: the next answer, or the one after `others` more, stops after so many bytes of its body. Then the
  // connection closes, or it stays open and silent.
  void BreakNextAfter(std::int64_t bytes, int others = 0) { SetCut({bytes, others, true}); }
  void StallNextAfter(std::int64_t bytes, int others = 0) { SetCut({bytes, others, false}); }
  bool HasStalled() const { return hasStalled; }
  // For tests: the next answer only consists of this status.
  void AnswerNextWith(int status) { nextStatus = status; }
  // For tests: `change` gets each answer before it is sent, so that it can answer as other web servers do.
  void ChangeAnswers(std::function<void(const HttpMessage&, HttpAnswer&)> change);
  int RequestCount() const { return requests; }
  int MostConnections() const { return mostConnections; }  // at the same time
  std::int64_t BytesSent() const { return bytesSent; }     // without headers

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
  std::function<void(const HttpMessage&, HttpAnswer&)> changeAnswer;
  std::atomic<bool> hasStalled = false;
  std::atomic<int> nextStatus = 0, requests = 0, connections = 0, mostConnections = 0;
  std::uint16_t port = 0;
  std::shared_ptr<Listener> listener;
};

}  // namespace Server
