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
  double timeout = 30;                 // seconds for the whole of it; 0: as long as bytes keep coming
  // Writes the body here instead, and goes on where an earlier download broke off.
  std::filesystem::path toFile{};
};

enum class HttpOutcome {
  Running,
  Success,
  ConnectionError,      // no connection, or it broke
  DataProcessingError,  // the answer couldn't be read or stored
  ProtocolError,        // the server answered with an error status
  Aborted
};

// A request under way. The main thread polls it; a thread in the background does the work.
class HttpOperation {
 public:
  // Asked in each frame. It also ends what takes too long, by the game's clock: while the phone sleeps, nobody waits.
  bool IsDone();
  HttpOutcome Outcome() const { return outcome.load(std::memory_order_acquire); }
  std::int64_t Downloaded() const { return downloaded; }
  void Abort() { aborted = true; }

  // Once it is done.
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
  // A few at once go to each host; the others wait for their turn.
  static std::shared_ptr<HttpOperation> Send(HttpRequest request);
  // Whether any is under way.
  static bool IsBusy();
};

}  // namespace Engine
