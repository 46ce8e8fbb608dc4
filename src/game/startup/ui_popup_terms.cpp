/*
 * Links the toggles, buttons and text panels of the terms popup. The two required toggles control
 * the OK button, while the two optional ones write straight to the account manager.
 */
#include "game/startup/ui_popup_terms.h"

#include "game/startup/account_manager.h"
#include "ui/ui_manager.h"

namespace Game {

void UIPopupTerms::Init() {
  DisableAndroidBackButton();
  SetCustomBackButtonHandler([this] { Back(); });
}

void UIPopupTerms::OnStart() {
  UI::OnStart();
  auto mayGoOn = [](bool service, bool terms) { return service && terms; };
  // Both must be on: service on and terms off leaves the OK button disabled.
  Engine::CombineLatest(mayGoOn, toggleService->OnValueChangedAsObservable(), toggleTerms->OnValueChangedAsObservable())
      .Subscribe([this](bool both) { buttonOK->SetInteractable(both); })
      .AddTo(this);
  // Stored at each change and not when OK is pressed. The choice has no influence on the OK
  // button.
  toggleMarketing->OnValueChangedAsObservable()
      .Subscribe([](bool on) { AccountManager::Instance().marketingInfo = on; })
      .AddTo(this);
  toggleNightPush->OnValueChangedAsObservable()
      .Subscribe([](bool on) { AccountManager::Instance().nightPush = on; })
      .AddTo(this);
  buttonAgreeAll->Clicked()
      .Subscribe([this] {
        // Only sets the toggles. The player still has to press OK.
        for (auto* toggle : {&toggleService, &toggleTerms, &toggleMarketing, &toggleNightPush})
          (*toggle)->SetIsOn(true);
      })
      .AddTo(this);
  if (panelService) buttonService->Clicked().Subscribe([this] { panelService->Set(); }).AddTo(this);
  if (panelPrivacy) buttonPrivacy->Clicked().Subscribe([this] { panelPrivacy->Set(); }).AddTo(this);
}

Engine::Observable<Engine::Unit> UIPopupTerms::ObserveButtonOK() {
  return buttonOK->Clicked().Tap([] { Tavi::UIManager::Instance().Back(); });
}

void UIPopupTerms::Back() {
  // Closes one open panel per press, the service panel first. Only when neither is open does the
  // press go on to leaving the app.
  for (auto* panel : {&panelService, &panelPrivacy})
    if (*panel && (*panel)->Object().IsActive()) return (*panel)->Object().SetActive(false);
  Tavi::UIManager::Instance().TryExitByAndroidBackButton();
}

}  // namespace Game
