// Small parts of the festival that appear on other screens.
#pragma once
#include <string>

#include "engine/canvas/button.h"
#include "engine/canvas/input_field.h"
#include "engine/canvas/text.h"
#include "engine/subject.h"
#include "ui/ui.h"

namespace Game {

// Shows the way to the basketball court. It is hidden while the player is already shown the way somewhere.
class CbtBasketballNaviButton : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void OnStart() override;
};

// Tells the player after a match how many points it has brought.
class PanelEventNotification : public Engine::Component {
 public:
  FIELDS(Engine::Component, m_textMessage, m_notificationObject)

  void Show();
  void OnCreate() override;

 private:
  Engine::Child<Engine::SceneObject> m_notificationObject;
  Engine::Child<Engine::Text> m_textMessage;
  Engine::SerialSubscription disposable;
};

// Asks new players for the code of the friend who invited them.
class UIPopupCodeEvent : public Tavi::UIUser {
 public:
  FIELDS(UIUser, m_skipButton, m_confirmButton, m_inputFeld)

  // Emits the entered code when the player confirms, and an empty text when they skip.
  Engine::Observable<std::string> Set();

 private:
  void OnStart() override;

  Engine::Child<Engine::Button> m_skipButton, m_confirmButton;
  Engine::Child<Engine::InputField> m_inputFeld;
  Engine::Subject<std::string> codes;
  Engine::SubscriptionSet m_disposables;
};

}  // namespace Game
