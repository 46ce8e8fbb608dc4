#pragma once
#include <stdexcept>
#include <string>

namespace Tavi {

// The server wasn't reached, or didn't answer in time.
struct ConnectionException : std::runtime_error {
  using std::runtime_error::runtime_error;
};
// An answer came, but couldn't be processed.
struct DataProcessingException : std::runtime_error {
  using std::runtime_error::runtime_error;
};
// The server answered with an error status.
struct ProtocolException : std::runtime_error {
  ProtocolException(const std::string& message, long long statusCode)
      : std::runtime_error(message), StatusCode(statusCode) {}
  long long StatusCode;
  std::string Body;
};

}  // namespace Tavi
