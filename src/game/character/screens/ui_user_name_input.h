#pragma once
#include <string>
#include <string_view>

#include "engine/canvas/button.h"
#include "engine/canvas/input_field.h"
#include "engine/subject.h"
#include "ui/ui.h"

namespace Game {

// Where a new player says what they are called.
class UIUserNameInput : public Tavi::UIUser {
 public:
  FIELDS(UIUser, inputField, buttonConfirm)

  // Each name that the player confirms and that may be used. The screen stays: somebody else may have it already.
  Engine::Observable<std::string> Set();
  // Korean, Japanese, Chinese and plain Latin letters and signs.
  static bool IsValidLanguage(std::string_view username);
  void OnStart() override;

 private:
  bool IsConfirmable() const;
  void Confirm();

  Engine::Child<Engine::InputField> inputField;
  Engine::Child<Engine::Button> buttonConfirm;
  Engine::Subject<std::string> names;
};

}  // namespace Game
