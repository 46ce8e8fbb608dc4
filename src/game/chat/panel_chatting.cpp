#include "game/chat/panel_chatting.h"

#include "engine/camera.h"
#include "engine/rect_transform.h"
#include "engine/render/rich_text.h"
#include "engine/scene_object.h"
#include "engine/timers.h"
#include "game/character/character_object_default.h"
#include "net/chatting_packet_handler.h"
#include "net/connection_manager.h"
#include "ui/ui_ids.h"
#include "ui/ui_manager.h"

namespace Game {

static bool IsConnected() { return Tavi::ConnectionManager::Instance().IsVerified(Tavi::ConnectionType::Chatting); }

void PanelChattingBasic::OnStart() {
  inputField->SetCharacterLimit(CharacterLimit);
  inputField->Focused().Subscribe([this] { inputField->SetText(""); }).AddTo(this);
  inputField->Submitted()
      .Subscribe([this](const std::string& text) {
        if (text.find_first_not_of(' ') != text.npos) SendChattingMessage(text);
        inputField->SetText("");
      })
      .AddTo(this);
  ChattingManager::Instance().ChangedConnection.Observe().Subscribe([this] { OnConnection(); }).AddTo(this);
}

void PanelChattingBasic::OnDestroy() {
  sending.Dispose();
  spinnerDelay.Dispose();
}

void PanelChattingBasic::SendChattingMessage(const std::string& message) {
  unsent.push_back(message);
  if (unsent.size() == 1) SendNext();
}

// Each message waits for the answer to the one before, since answers don't say which message they belong to. But one
// that the server never answers, or at which it closes the connection each time, doesn't hold up the others for long.
void PanelChattingBasic::SendNext() {
  constexpr double patience = 0.5, longest = 5;
  constexpr int mostTries = 3;
  if (unsent.empty() || !IsConnected()) return;
  ShowPanelSpinner(patience);
  auto goOn = [this] {
    HidePanelSpinner();
    unsent.pop_front();
    tries = 0;
    SendNext();
  };
  if (tries++ == mostTries) return goOn();
  auto answer = Tavi::PacketHandlerChatting::UserChatClient(unsent.front());
  sending.Follow(Engine::Race<Engine::Unit>({answer, Engine::After(longest)}), goOn,
                 [goOn](std::exception_ptr) { goOn(); });
}

// A message that was on its way when the connection broke is sent again. It may have arrived before, but others rather
// read it twice than not at all.
void PanelChattingBasic::OnConnection() {
  sending.Dispose();
  if (!IsConnected()) return ShowPanelSpinner(0);
  HidePanelSpinner();
  SendNext();
}

void PanelChattingBasic::ShowPanelSpinner(double delaySec) {
  auto show = [this] {
    if (panelSpinner) panelSpinner->SetActive(true);
  };
  spinnerDelay.Dispose();
  if (delaySec > 0)
    spinnerDelay = Engine::After(delaySec).Subscribe(show);
  else
    show();
}

void PanelChattingBasic::HidePanelSpinner() {
  spinnerDelay.Dispose();
  if (panelSpinner) panelSpinner->SetActive(false);
}

void PanelChatting::OnStart() {
  PanelChattingBasic::OnStart();
  buttonSocialMotion->Clicked()
      .Subscribe([] { Tavi::UIManager::Instance().Push(Tavi::UIUserType::SocialMotion, true); })
      .AddTo(this);
  auto* player = Player();
  if (!player) return;
  player->Action()
      .CurrentAction()
      .Subscribe([this](auto action) {
        buttonSocialMotion->SetInteractable(action != Packet::CharacterActionType::InteractionFurniture);
      })
      .AddTo(this);
}

void PanelSpeechBalloon::OnStart() {
  auto& chat = ChattingManager::Instance();
  if (pool) pool->SetActive(false);
  chat.ObserveSpeechBalloonShow()
      .Subscribe([this](const ChattingManager::Balloon& balloon) { Add(*balloon.first, balloon.second); })
      .AddTo(this);
  chat.ObserveSpeechBalloonHide().Subscribe([this](Engine::SceneObject* speaker) { Remove(speaker); }).AddTo(this);
}

void PanelSpeechBalloon::Add(Engine::SceneObject& speaker, const std::string& text) {
  constexpr float widest = 500;
  Remove(&speaker);
  auto& balloon = pool->Copy(&Object());
  auto& label = *balloon.GetInTree<Engine::Text>();
  auto margin = balloon.Rect()->Size() - label.Object().Rect()->Size();
  label.SetText(Engine::WithoutTags(text));
  balloon.Rect()->SetSize(label.PreferredValues(widest) + margin);
  // The text may have wrapped into lines that are all shorter than the limit, so the balloon shrinks to them.
  balloon.Rect()->SetSize(label.Layout().Rendered().size + Engine::Vector2(1, 0) + margin);
  balloon.SetActive(true);
  elements[&speaker] = {speaker, balloon};
}

void PanelSpeechBalloon::Remove(Engine::SceneObject* speaker) {
  auto found = elements.find(speaker);
  if (found == elements.end()) return;
  if (found->second.shown) found->second.shown->Destroy();
  elements.erase(found);
}

void PanelSpeechBalloon::OnLateUpdate() {
  auto* camera = Engine::Camera::Main();
  for (auto& [key, balloon] : std::map(elements)) {
    if (!balloon.speaker) Remove(key);  // the speaker has left the world
    if (!balloon.speaker || !balloon.shown || !camera) continue;
    auto place = camera->WorldToScreen(balloon.speaker->Position() + Engine::Vector3{0, positionOffset, 0});
    balloon.shown->SetActive(place.z > 0);  // a place behind the camera would be projected in front of it
    balloon.shown->SetPosition(place);
  }
}

}  // namespace Game
