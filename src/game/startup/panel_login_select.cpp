/*
 * Lets the player pick a way to sign in, or answers with the stored one. Show either returns the
 * remembered type, marked as silent, and keeps the panel hidden, or opens the panel and waits for
 * the first value of `chosen`. The buttons feed that subject through Choose, the guest button only
 * after the player has accepted a warning.
 */
#include "game/startup/panel_login_select.h"

#include "core/localization_manager.h"
#include "engine/canvas/text.h"
#include "engine/scene_object.h"
#include "game/startup/account_manager.h"
#include "game/startup/apple_login_manager.h"
#include "game/startup/google_login.h"
#include "rules/design/design_table.h"
#include "ui/ui_manager.h"

namespace Game {

using Packet::SocialType;

void PanelLoginSelect::OnCreate() {
  buttonGuest->Clicked().Subscribe([this] { AskGuest(); }).AddTo(this);
  buttonGoogle->Clicked().Subscribe([this] { Choose(SocialType::Google); }).AddTo(this);
  buttonApple->Clicked().Subscribe([this] { Choose(SocialType::Apple); }).AddTo(this);
  Object().SetActive(false);
}

// Disables the button for a sign-in that this platform doesn't have, and says so on it.
void PanelLoginSelect::ShowAvailable(Engine::Button& button, const char* textKey, bool available) {
  button.SetInteractable(available);
  auto label = GetString(textKey);
  if (!available) label = Tavi::LocalizationManager::Instance().GetStringFormat("system_login_not_available", label);
  if (auto* caption = button.Object().GetInTree<Engine::Text>()) caption->SetText(label);
}

static bool IsAvailable(SocialType type) {
  if (type == SocialType::Google) return GoogleLogin::IsAvailable();
  if (type == SocialType::Apple) return AppleLoginManager::IsAvailable();
  // None and unknown numbers count as not available, which makes Show open the panel.
  return type == SocialType::Guest;
}

// A stored choice may come from another phone, or from a later version of the game. If this phone lacks it, the player
// chooses again.
Engine::Observable<LoginChoice> PanelLoginSelect::Show() {
  using Choice = Engine::Observable<LoginChoice>;
  auto known = AccountManager::Instance().LoginType;
  if (IsAvailable(known)) {
    Object().SetActive(false);
    return Choice::Return({known, true}).DelayFrames();
  }
  Object().SetActive(true);
  ShowAvailable(*buttonGuest, "system_login_guest", true);
  ShowAvailable(*buttonGoogle, "system_login_google", GoogleLogin::IsAvailable());
  // Passed as available without a check, because the next line hides the whole button where
  // Apple's sign-in is missing.
  ShowAvailable(*buttonApple, "system_login_apple", true);
  buttonApple->Object().SetActive(AppleLoginManager::IsAvailable());
  // First ends the stream after one choice, so a later Show waits for a new one.
  return chosen.AsObservable().First().DelayFrames();
}

void PanelLoginSelect::Choose(SocialType type) {
  Object().SetActive(false);
  chosen.OnNext({type, false});
}

void PanelLoginSelect::AskGuest() {
  // Assigning to `asking` drops the subscription to an earlier question, so only the latest one
  // can choose.
  asking = Tavi::UIManager::Instance()
               .ShowPopupYesOrNo(GetString("system_notice"), GetString("system_login_guest_warn"),
                                 GetString("system_ok"), GetString("system_cancel"))
               .Subscribe([this](bool yes) {
                 if (yes) Choose(SocialType::Guest);
               });
}

}  // namespace Game
