#pragma once
#include "game/startup/panel_terms_popup.h"
#include "ui/ui.h"
#include "ui/widgets/toggle_custom.h"

namespace Game {

// Asks the player to agree to the terms before the first sign-in.
class UIPopupTerms : public Tavi::UIUser, public Tavi::IInitableUI {
 public:
  FIELDS(UIUser, toggleService, toggleTerms, toggleMarketing, toggleNightPush, buttonAgreeAll, buttonOK, buttonService,
         buttonPrivacy, panelService, panelPrivacy)

  void Init() override;
  void OnStart() override;
  // Emits when the player agrees. The popup is closed by then.
  Engine::Observable<Engine::Unit> ObserveButtonOK();

 private:
  void Back();

  Engine::Child<Tavi::ToggleCustom> toggleService, toggleTerms, toggleMarketing, toggleNightPush;
  Engine::Child<Engine::Button> buttonAgreeAll, buttonOK, buttonService, buttonPrivacy;
  Engine::Ref<PanelTermsPopup> panelService, panelPrivacy;
};

}  // namespace Game
