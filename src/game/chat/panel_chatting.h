// Where players write, and what they read over each other's heads.
#pragma once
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

  void SendChattingMessage(const std::string& message);
  void OnStart() override;
  void OnDestroy() override;

 private:
  // At once, or when it has taken too long.
  void ShowPanelSpinner(double delaySec);
  void HidePanelSpinner();

  Engine::Child<Engine::InputField> inputField;
  Engine::Ref<Engine::SceneObject> panelSpinner;
  Engine::SerialSubscription sending, spinnerDelay;
};

// With a way to say it without words.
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

  Engine::Ref<Engine::SceneObject> pool;  // what each balloon is a copy of
  float positionOffset = 2.2f;            // above the feet
  std::map<Engine::SceneObject*, Balloon> elements;
};

}  // namespace Game
