#pragma once
#include "game/startup/panel_terms_popup.h"
#include "ui/ui.h"
#include "ui/widgets/toggle_custom.h"

namespace Game {

// What a player agrees to before the first login.
class UIPopupTerms : public Tavi::UIUser, public Tavi::IInitableUI {
 public:
  FIELDS(UIUser, toggleService, toggleTerms, toggleMarketing, toggleNightPush, buttonAgreeAll, buttonOK, buttonService,
         buttonPrivacy, panelService, panelPrivacy)

  void Init() override;
  void OnStart() override;
  // Each click first closes the popup.
  Engine::Observable<Engine::Unit> ObserveButtonOK();

 private:
  void Back();

  Engine::Child<Tavi::ToggleCustom> toggleService, toggleTerms, toggleMarketing, toggleNightPush;
  Engine::Child<Engine::Button> buttonAgreeAll, buttonOK, buttonService, buttonPrivacy;
  Engine::Ref<PanelTermsPopup> panelService, panelPrivacy;
};

}  // namespace Game
