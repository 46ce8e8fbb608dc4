/*
 * Keeps the log of the chat, connects to the chat server and announces speech balloons. HandleChat
 * links the network to the manager: a pushed message is censored, logged and, if its speaker is in
 * the current world, shown as a balloon. Listeners learn of new messages through Changed and then
 * read the log with Get. The information for the next connection must be set before
 * ChangeChatting, which reads it once per call.
 */
#include "game/chat/chatting_manager.h"

#include "core/debugger.h"
#include "engine/camera.h"
#include "engine/render/rich_text.h"
#include "engine/scene_object.h"
#include "engine/timers.h"
#include "engine/utf8.h"
#include "game/screens/ui_manager_extension.h"
#include "game/world/world_manager.h"
#include "game/world/world_object.h"
#include "net/chatting_packet_handler.h"
#include "net/connection_manager.h"
#include "net/push_handlers.h"
#include "net/schema/social.h"
#include "net/upward_calls.h"
#include "rules/design/banned_words.h"
#include "rules/design/design_table.h"

namespace Game {

using Tavi::ConnectionManager;
using Tavi::ConnectionType;
using InfoPtr = std::shared_ptr<const Tavi::ConnectionInfo>;

std::string ChattingMessageElement::ToMessageString() const {
  if (Type != ChattingMessageType::Normal) return Message;
  using Engine::WithoutTags;
  // Tags are removed from the name and the text, so the markup added here is all that a player's
  // line contains. Other types return above with their markup intact.
  return "<nobr>" + WithoutTags(UserName) + "<space=0.2em>:<space=0.2em></nobr>" + WithoutTags(Message);
}

Engine::Color ChattingMessageElement::GetMessageColor() const {
  if (Type == ChattingMessageType::BasketBallTeamOut) return {1, 235 / 255.0f, 4 / 255.0f};
  return Engine::Color::White();
}

// The value belongs to the class and not to an instance, so the network can set it while no
// manager exists. Callers assign through the returned reference.
InfoPtr& ChattingManager::NextConnectionInfo() {
  struct Next {
    InfoPtr info;
  };
  return Engine::ClassWide<Next>().info;
}

void ChattingManager::ChangeChatting() {
  // Comes before the check for null, so an attempt for the previous world also ends when the next
  // one has no chat.
  connecting.Dispose();
  auto info = NextConnectionInfo();
  if (!info) return;
  connecting = ConnectionManager::Instance()
                   .Connect(ConnectionType::Chatting, *info)
                   .Then([info] { return Tavi::PacketHandlerChatting::UserChatConnectVerifyClient(info->AccessToken); })
                   .Subscribe([] {},
                              [](std::exception_ptr) {
                                // Treats a failed attempt like a lost connection, so that it is repeated until the
                                // server answers.
                                ConnectionManager::Instance().Close(ConnectionType::Chatting, true);
                                ConnectionManager::Instance().Reconnect(ConnectionType::Chatting);
                              });
}

// ---------- the log ----------

std::string ChattingManager::GetCensoredMessage(std::string message) {
  for (auto& word : DesignManager::GetForbiddenWordsInChattingMessage(message)) {
    // Counts letters and not bytes, so a word of two letters that takes four bytes in UTF-8
    // becomes XX.
    std::string hidden(std::size_t(Engine::LetterCount(word)), 'X');
    // The search goes on behind the replacement. Starting at the same place again would never end
    // for a forbidden word that itself consists of X.
    for (auto at = message.find(word); at != message.npos; at = message.find(word, at + hidden.size()))
      message.replace(at, word.size(), hidden);
  }
  return message;
}

void ChattingManager::AddUserMessage(const Packet::UserChatNotifyServer& packet) {
  // A string that is absent from a FlatBuffers packet arrives as a null pointer, and is treated as
  // empty.
  auto text = [](const flatbuffers::String* value) { return value ? value->str() : ""; };
  auto message = GetCensoredMessage(text(packet.Message()));
  AddMessage(ChattingMessageType(packet.Type()), text(packet.Name()), message);
  auto* world = WorldManager::Instance().CurrentWorld();
  if (auto* speaker = world ? world->GetCharacterIncludePlayer(packet.UserIndex()) : nullptr)
    Show(speaker->Object(), message);
}

void ChattingManager::AddMessage(ChattingMessageType type, const std::string& userName, const std::string& message) {
  elements.push_back(std::make_shared<const ChattingMessageElement>(type, userName, message));
  // One message is added per call, so removing a single one is enough to keep to the maximum.
  if (elements.size() > MessageAmountMaximum) elements.pop_front();
  if (type == ChattingMessageType::GM) UIManagerExtension::ShowToast("", message);
  // Comes after the log is complete, because listeners read it again on this signal.
  Changed.OnNext();
}

void ChattingManager::AddReconnetMessage() {
  AddMessage(ChattingMessageType::Reconnect, "", GetString("ui_chatting_reconnect"));
}

// ---------- balloons ----------

void ChattingManager::Show(Engine::SceneObject& speaker, const std::string& message) {
  auto* camera = Engine::Camera::Main();
  // The product is the speaker's distance along the view. Two units behind the camera gives -2 and
  // no balloon, and exactly beside it gives 0 and none either.
  if (!camera || Dot(speaker.Position() - camera->Object().Position(), camera->Object().Forward()) <= 0) return;
  balloonShow.OnNext({&speaker, message});
  // Timers are stored by speaker, so a newer message replaces the timer of the older one and stays
  // for its full time. The pointer serves as a key and isn't dereferenced when the time is up.
  balloonTimers[&speaker] = Engine::After(balloonLifetimeSec).Subscribe([this, key = &speaker] { Hide(key); });
}

void ChattingManager::Hide(Engine::SceneObject* speaker) {
  // Hide can also be called before the time is up. Removing the timer then keeps it from hiding a
  // later balloon of the same speaker.
  balloonTimers.erase(speaker);
  balloonHide.OnNext(speaker);
}

// ---------- the network ----------

void HandleChat() {
  auto& calls = Tavi::UpwardCalls::Current();
  calls.SetNextChatConnection = [](InfoPtr info) { ChattingManager::NextConnectionInfo() = std::move(info); };
  calls.ChatConnectionChanged = [] {
    // The connection can change while there is no manager, and then nobody needs to be told.
    if (ChattingManager::IsInstantiated()) ChattingManager::Instance().ChangedConnection.OnNext();
  };
  calls.AddChatReconnectMessage = [] { ChattingManager::Instance().AddReconnetMessage(); };
  Tavi::OnPush<Packet::UserChatNotifyServer>([](auto& packet) { ChattingManager::Instance().AddUserMessage(*packet); });
}

}  // namespace Game
