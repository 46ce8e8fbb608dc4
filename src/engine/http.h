#pragma once
#include <atomic>
#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <vector>

namespace Engine {

struct HttpRequest {
  std::string method = "GET", url{}, body{};
  std::vector<std::string> headers{};  // "Name: value"
  double timeout = 30;                 // seconds for the whole request; 0 waits as long as data keeps coming
  // If set, the answer's body is written to this file. A download that broke off is continued.
  std::filesystem::path toFile{};
};

enum class HttpOutcome {
  Running,
  Success,
  ConnectionError,      // no connection, or it broke
  DataProcessingError,  // the URL is invalid, or the answer couldn't be read or stored
  ProtocolError,        // the server answered with an error status
  Aborted
};

// A request under way. The main thread polls it; a thread in the background does the work.
class HttpOperation {
 public:
  // Call this in each frame, since it also ends requests that take too long. The phone's sleep doesn't count as
  // waiting.
  bool IsDone();
  HttpOutcome Outcome() const { return outcome.load(std::memory_order_acquire); }
  std::int64_t Downloaded() const { return downloaded; }
  void Abort() { aborted = true; }

  // Only valid once the request is done.
  long Status() const { return status; }
  const std::string& Body() const { return body; }
  const std::string& ErrorText() const { return errorText; }

 private:
  friend class Http;
  friend class Transfer;
  std::atomic<HttpOutcome> outcome = HttpOutcome::Running;
  std::atomic<std::int64_t> downloaded = 0;
  std::atomic<bool> isSent = false, aborted = false, isLate = false;
  double timeout = 0, waitingSince = 0;
  std::int64_t downloadedBefore = 0;
  long status = 0;
  std::string body, errorText;
};

class Http {
 public:
  // Only a few requests run at the same time for each host. The others wait for their turn.
  static std::shared_ptr<HttpOperation> Send(HttpRequest request);
  // Whether any request is under way.
  static bool IsBusy();
};

}  // namespace Engine
