#pragma once
#include <optional>
#include <string>

#include "engine/observable.h"
#include "ui/ui.h"

namespace Engine {
class Button;
class Text;
}  // namespace Engine

namespace Tavi {

using PopupLabel = std::optional<std::string>;

// A popup with a title, a text and a button. Like the popups below, it answers once: immediately when a button is
// pressed, or a frame later when the popup is closed in another way.
class UIPopupNotice : public UISystem {
 public:
  FIELDS(UISystem, textTitle, textContent, textOk, buttonOk)

  Engine::Observable<Engine::Unit> Set(PopupLabel title, std::string content, PopupLabel ok);

 private:
  Engine::Child<Engine::Text> textTitle, textContent;
  Engine::Ref<Engine::Text> textOk;
  Engine::Child<Engine::Button> buttonOk;
};

// The same notice, for another layout.
class UIPopupItemNotice : public UIPopupNotice {
 public:
  FIELDS(UIPopupNotice)
};

class UIPopupYesOrNo : public UISystem {
 public:
  FIELDS(UISystem, textTitle, textContent, textYes, textNo, buttonYes, buttonNo)

  Engine::Observable<bool> Set(PopupLabel title, std::string content, PopupLabel yes, PopupLabel no);

 private:
  Engine::Child<Engine::Text> textTitle, textContent;
  Engine::Ref<Engine::Text> textYes, textNo;
  Engine::Child<Engine::Button> buttonYes, buttonNo;
};

class UIPopupYesOrExtra : public UISystem {
 public:
  FIELDS(UISystem, textTitle, textContent, textYes, textExtra, buttonYes, buttonExtra)

  Engine::Observable<std::optional<bool>> Set(PopupLabel title, std::string content, PopupLabel yes, PopupLabel extra);

 private:
  Engine::Child<Engine::Text> textTitle, textContent;
  Engine::Ref<Engine::Text> textYes, textExtra;
  Engine::Child<Engine::Button> buttonYes, buttonExtra;
};

}  // namespace Tavi
