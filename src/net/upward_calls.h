#pragma once
#include <functional>
#include <memory>
#include <string>

namespace Tavi {

struct ConnectionInfo;

// What the network tells those above it. They fill this in at start-up; until then nothing happens.
struct UpwardCalls {
  static UpwardCalls& Current();

  // The overlay that blocks input while somebody waits.
  std::function<void()> ShowWaiting = [] {};
  std::function<void(bool all)> BackWaiting = [](bool) {};
  std::function<void(int code)> ShowNetworkError = [](int) {};
  std::function<void(bool restart, int code)> ShowServerError = [](bool, int) {};
  std::function<void()> ShowAuthError = [] {};

  std::function<bool()> IsChangingWorld = [] { return false; };
  std::function<void(bool)> SetIsGm = [](bool) {};
  std::function<void(long long milliseconds)> StartServerTime = [](long long) {};
  // The player's character may sit, or ride: it can't without a connection.
  std::function<void()> ActionWhenClosedSocket = [] {};

  // Where the chat server is; none when there is no chat.
  std::function<void(std::shared_ptr<const ConnectionInfo>)> SetNextChatConnection = [](auto) {};
  std::function<void()> ChatConnectionChanged = [] {};
  std::function<void()> AddChatReconnectMessage = [] {};
};

}  // namespace Tavi
