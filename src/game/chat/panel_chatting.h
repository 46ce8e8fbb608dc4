// The input field for chat messages, and the speech balloons above the characters.
#pragma once
#include <deque>
#include <map>

#include "engine/canvas/button.h"
#include "engine/canvas/input_field.h"
#include "engine/canvas/text.h"
#include "game/chat/chatting_manager.h"

namespace Game {

class PanelChattingBasic : public Engine::Component {
 public:
  FIELDS(Engine::Component, inputField, panelSpinner)
  static constexpr int CharacterLimit = 100;

  // Without a connection, the message is sent as soon as there is one.
  void SendChattingMessage(const std::string& message);
  void OnStart() override;
  void OnDestroy() override;

 private:
  void SendNext();
  void OnConnection();
  // With a delay, only slow messages show the spinner.
  void ShowPanelSpinner(double delaySec);
  void HidePanelSpinner();

  Engine::Child<Engine::InputField> inputField;
  Engine::Ref<Engine::SceneObject> panelSpinner;
  Engine::SerialSubscription sending, spinnerDelay;
  std::deque<std::string> unsent;  // the first one may be on its way
  int tries = 0;                   // how often the first one was sent
};

// The chat panel with a button for gestures.
class PanelChatting : public PanelChattingBasic {
 public:
  FIELDS(PanelChattingBasic, buttonSocialMotion)
  void OnStart() override;

 private:
  Engine::Child<Engine::Button> buttonSocialMotion;
};

class PanelSpeechBalloon : public Engine::Component {
 public:
  FIELDS(Engine::Component, pool, positionOffset)
  void OnStart() override;
  void OnLateUpdate() override;

 private:
  struct Balloon {
    Engine::Ref<Engine::SceneObject> speaker, shown;
  };
  void Add(Engine::SceneObject& speaker, const std::string& text);
  void Remove(Engine::SceneObject* speaker);

  Engine::Ref<Engine::SceneObject> pool;  // copied for each balloon
  float positionOffset = 2.2f;            // in metres above the speaker's feet
  std::map<Engine::SceneObject*, Balloon> elements;
};

}  // namespace Game
