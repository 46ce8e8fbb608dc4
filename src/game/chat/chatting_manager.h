#pragma once
#include <deque>
#include <map>
#include <memory>
#include <string>
#include <utility>

#include "core/changed_subject.h"
#include "core/singletons.h"
#include "net/connection_info.h"

namespace Packet {
struct UserChatNotifyServer;
}

namespace Game {

enum class ChattingMessageType { Normal, GM, Reconnect, BasketBallTeamOut };

// A message of the chat, as it is shown.
struct ChattingMessageElement {
  ChattingMessageType Type;
  std::string UserName, Message;

  // The name and the colon always stay on one line.
  std::string ToMessageString() const;
  Engine::Color GetMessageColor() const;
};
using ChattingMessagePtr = std::shared_ptr<const ChattingMessageElement>;

// The chat of a world: its latest messages, and speech balloons above the characters.
class ChattingManager : public Tavi::SceneSingleton<ChattingManager> {
 public:
  FIELDS(SceneSingleton<ChattingManager>, balloonLifetimeSec)
  static constexpr std::size_t MessageAmountMaximum = 100;
  using Balloon = std::pair<Engine::SceneObject*, std::string>;

  Tavi::ChangedSubject Changed, ChangedConnection;

  // The chat server for the next world, or null if that has no chat.
  static std::shared_ptr<const Tavi::ConnectionInfo>& NextConnectionInfo();
  void ChangeChatting();

  void AddUserMessage(const Packet::UserChatNotifyServer& packet);
  void AddMessage(ChattingMessageType type, const std::string& userName, const std::string& message);
  void AddReconnetMessage();
  // The oldest message comes first.
  const std::deque<ChattingMessagePtr>& Get() const { return elements; }

  Engine::Observable<Balloon> ObserveSpeechBalloonShow() const { return balloonShow.AsObservable(); }
  Engine::Observable<Engine::SceneObject*> ObserveSpeechBalloonHide() const { return balloonHide.AsObservable(); }
  // Shows a balloon above the speaker, unless the speaker is behind the camera.
  void Show(Engine::SceneObject& speaker, const std::string& message);
  void Hide(Engine::SceneObject* speaker);

  static std::string GetCensoredMessage(std::string message);

 private:
  float balloonLifetimeSec = 5;
  std::deque<ChattingMessagePtr> elements;
  Engine::SerialSubscription connecting;
  Engine::Subject<Balloon> balloonShow;
  Engine::Subject<Engine::SceneObject*> balloonHide;
  std::map<Engine::SceneObject*, Engine::SerialSubscription> balloonTimers;
};

// Called once, when the app starts.
void HandleChat();

}  // namespace Game
