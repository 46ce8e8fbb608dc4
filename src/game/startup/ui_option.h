#pragma once
#include "engine/canvas/text.h"
#include "ui/ui.h"

namespace Game {

// The options. Each page is a panel of its own.
class UIOption : public Tavi::UIUser {
 public:
  FIELDS(UIUser, textVersion)
  std::string GetVersionText() const { return ""; }
  void OnStart() override {
    UI::OnStart();
    textVersion->SetText(GetVersionText());
  }

 private:
  Engine::Child<Engine::Text> textVersion;
};

}  // namespace Game
