// Small parts of the city's screens.
#pragma once
#include <string>

#include "core/singletons.h"
#include "engine/canvas/button.h"
#include "engine/canvas/input_field.h"
#include "engine/canvas/text.h"

namespace Game {

class UserProfile : public Engine::Component {
 public:
  FIELDS(Engine::Component, m_levelText)
  void OnStart() override;

 private:
  Engine::Child<Engine::Text> m_levelText;
};

class PanelLocalTime : public Engine::Component {
 public:
  FIELDS(Engine::Component, textLocalTime)
  void OnUpdate() override;

 private:
  Engine::Child<Engine::Text> textLocalTime;
};

// A tap anywhere on this panel selects the input field.
class PanelFocusInputField : public Engine::Component, public Engine::PointerClickHandler {
 public:
  FIELDS(Engine::Component, inputField)
  void OnPointerClick(Engine::PointerEvent&) override { inputField->Select(); }

 private:
  Engine::Ref<Engine::InputField> inputField;
};

// Opens the screen with the number `uiType`.
class ButtonUIUserOpen : public Engine::Component {
 public:
  FIELDS(Engine::Component, uiType, hide)
  void OnStart() override;

 private:
  int uiType = 9902;
  bool hide = true;
};

// The same, but `component` may be a button of another object.
class UserUIOpenButton : public Tavi::TRequiredBehaviour<Engine::Button> {
 public:
  FIELDS(TRequiredBehaviour<Engine::Button>, m_uiType, m_hide)
  void OnCreate() override;
  void OnStart() override { Initialze(); }
  virtual void Initialze();

 private:
  int m_uiType = 9902;
  bool m_hide = true;
};

}  // namespace Game
