#pragma once
#include <string>
#include <string_view>

#include "engine/canvas/button.h"
#include "engine/canvas/input_field.h"
#include "engine/subject.h"
#include "ui/ui.h"

namespace Game {

// Asks a new player for their name.
class UIUserNameInput : public Tavi::UIUser {
 public:
  FIELDS(UIUser, inputField, buttonConfirm)

  // Gives each valid name that the player confirms. The screen stays open, since the name may already be taken.
  Engine::Observable<std::string> Set();
  // Whether the name consists of Korean, Japanese, Chinese and ASCII characters.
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
