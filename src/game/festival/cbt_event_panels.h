// Small parts of the festival on other screens.
#pragma once
#include <string>

#include "engine/canvas/button.h"
#include "engine/canvas/input_field.h"
#include "engine/canvas/text.h"
#include "engine/subject.h"
#include "ui/ui.h"

namespace Game {

// The way to the court, unless the guide leads somewhere already.
class CbtBasketballNaviButton : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  void OnStart() override;
};

// Tells after a match what it has brought, once.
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

// Asks newcomers for the code of the friend who brought them.
class UIPopupCodeEvent : public Tavi::UIUser {
 public:
  FIELDS(UIUser, m_skipButton, m_confirmButton, m_inputFeld)

  // The code, or nothing, each time the player answers.
  Engine::Observable<std::string> Set();

 private:
  Engine::Child<Engine::Button> m_skipButton, m_confirmButton;
  Engine::Child<Engine::InputField> m_inputFeld;
  Engine::Subject<std::string> codes;
  Engine::SubscriptionSet m_disposables;
};

}  // namespace Game
