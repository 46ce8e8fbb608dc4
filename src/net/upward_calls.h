#pragma once
#include <functional>
#include <memory>
#include <string>

namespace Tavi {

struct ConnectionInfo;

// Functions of higher layers, which the network code calls. Those layers set them at start-up. Until then, they do
// nothing.
struct UpwardCalls {
  static UpwardCalls& Current();

  // Show and hide the overlay that blocks input while a request is pending.
  std::function<void()> ShowWaiting = [] {};
  std::function<void(bool all)> BackWaiting = [](bool) {};
  std::function<void(int code)> ShowNetworkError = [](int) {};
  std::function<void(bool restart, int code)> ShowServerError = [](bool, int) {};
  std::function<void()> ShowAuthError = [] {};
  // Shows an error without a known cause. Then the game restarts, and gets all data anew.
  std::function<void(int code)> ShowUnknownError = [](int) {};

  std::function<bool()> IsChangingWorld = [] { return false; };
  std::function<void(bool)> SetIsGm = [](bool) {};
  std::function<void(long long milliseconds)> StartServerTime = [](long long) {};
  // Called when the connection to the world has closed: a character that sits stands up.
  std::function<void()> ActionWhenClosedSocket = [] {};

  // Null if there is no chat.
  std::function<void(std::shared_ptr<const ConnectionInfo>)> SetNextChatConnection = [](auto) {};
  std::function<void()> ChatConnectionChanged = [] {};
  std::function<void()> AddChatReconnectMessage = [] {};
};

}  // namespace Tavi
