/*
 * Fills the pages of the options screen from stored values and acts on what the player does there.
 * The game and graphics pages first show what SaveDataConfig holds, then pass later changes to its
 * setters and save at once. The service page opens links, and the account page copies ids and logs
 * out. Changing the language and logging out both end in a restart of the game.
 */
#include "game/startup/option_panels.h"

#include "core/localization_manager.h"
#include "core/scene_startup.h"
#include "core/ui_events.h"
#include "engine/application.h"
#include "engine/saved_files.h"
#include "engine/scene_object.h"
#include "engine/timers.h"
#include "game/data/model/cbt_event_model.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/user_model.h"
#include "game/screens/ui_manager_extension.h"
#include "game/startup/account_manager.h"
#include "game/startup/save_data_config.h"
#include "net/url_text.h"
#include "rules/design/client_config.h"
#include "ui/ui_manager.h"

namespace Game {

using Tavi::LanguageIsoCode;
using Tavi::LocalizationManager;
using Tavi::ToggleCustom;
using Toggles = std::vector<Engine::Ref<ToggleCustom>>;

// Emits the player's changes, but not the value that the toggle begins with.
static Engine::Observable<bool> Changes(const ToggleCustom& toggle) {
  // A toggle needs its stored value before this is subscribed to. Set later, that value would pass
  // for a change by the player.
  return toggle.OnValueChangedAsObservable().Skip(1);
}

static void SaveConfig() {
  if (!SaveDataConfig::SaveIfPossible()) UIManagerExtension::ShowToast("", GetString("system_error_download_disk"));
}

// Switches on the toggle with the number `value`. Calls `onChosen` with the number of each one switched on later.
template <class F>
static void Choose(Engine::Component& panel, const Toggles& toggles, int value, F onChosen) {
  // With value 2 and four toggles, number 2 is switched on and all four are watched. If the player
  // then switches on number 0, onChosen(0) runs. A value outside the list switches none on.
  for (int i = 0; i < int(toggles.size()); ++i) {
    if (i == value) toggles[std::size_t(i)]->SetIsOn(true);
    Changes(*toggles[std::size_t(i)])
        .Subscribe([=](bool on) {
          // A toggle that goes off emits too. Without this check, the number that was just left
          // would be stored as the choice.
          if (on) onChosen(i);
        })
        .AddTo(&panel);
  }
}

void PanelOptionGame::OnStart() {
  bool isEnglish = LocalizationManager::Instance().Code() == LanguageIsoCode::EN;
  (isEnglish ? m_langugeToggle : toggleKorean)->SetIsOnWithoutNotify(true);
  // This one toggle tells both directions, as it is on for English. With Korean in use, isEnglish
  // is false, so only a true passes the filter. Returning to the present language does nothing.
  Changes(*m_langugeToggle)
      .Filter([=](bool english) { return english != isEnglish; })
      .First()  // changing the language restarts the game
      .Subscribe([this](bool english) { ChangeLanguage(english); })
      .AddTo(this);
  Choose(*this, m_nameVisibilityToggles, int(SaveDataConfig::Content()->UserNameVisibility), [](int chosen) {
    SaveDataConfig::Content()->SetUserNameVisibility(Tavi::UserNameVisibilityType(chosen));
    SaveConfig();
  });
}

// The restart would remove a toast at once.
static Engine::Observable<Engine::Unit> WarnOfFullDevice() {
  // With the files written, the chain goes straight on to the restart. Otherwise it goes on when
  // the notice emits.
  if (Engine::SavedFiles::Current().AreWritten()) return Engine::Observable<Engine::Unit>::Return({});
  return Tavi::UIManager::Instance().ShowPopupNotice("", GetString("system_error_download_disk"));
}

void PanelOptionGame::ChangeLanguage(bool english) {
  LocalizationManager::Instance()
      .Refresh(english ? LanguageIsoCode::EN : LanguageIsoCode::KO)
      .Then(WarnOfFullDevice)
      .Subscribe([] {
        // Removed before the restart, so that the restarted game doesn't go on with this instance.
        Tavi::SingletonManager::RemoveAndDestroy(&LocalizationManager::Instance());
        Tavi::SceneStartup::RestartGame();
      })
      .AddTo(this);
}

void PanelOptionGraphic::OnStart() {
  auto& config = *SaveDataConfig::Content();
  Choose(*this, toggleResolution, int(config.GraphicResolution), [](int chosen) {
    SaveDataConfig::Content()->SetGraphicResolution(SaveDataConfig::GraphicResolutionType(chosen));
    SaveConfig();
  });
  // Does for a single switch what Choose does for a row. The setter is passed as a member pointer
  // and called on the content that is current at the time of the change, not on `config`.
  auto bind = [this](ToggleCustom& toggle, bool stored, void (SaveDataConfig::*set)(bool)) {
    toggle.SetIsOn(stored);
    Changes(toggle)
        .Subscribe([set](bool on) {
          (SaveDataConfig::Content()->*set)(on);
          SaveConfig();
        })
        .AddTo(this);
  };
  bind(*toggleLowFrameRate, config.GraphicLowFrameRate, &SaveDataConfig::SetGraphicLowFrameRate);
  bind(*toggleAntiAliasing, config.GraphicAntiAliasing, &SaveDataConfig::SetGraphicAntiAliasing);
  bind(*toggleBloom, config.GraphicBloom, &SaveDataConfig::SetGraphicBloom);
  bind(*toggleSoftShadow, config.GraphicSoftShadow, &SaveDataConfig::SetGraphicSoftShadow);
}

static std::string CsMail() {
  static constexpr const char* body =
      "Hellow, this is the Vornel team.\nPlease fill out the details below for your inquiry.\n"
      "(안녕하세요, Vornel 팀입니다.\n문의사항의 빠른 답변을 위해 자세한 설명과 함께 회신해 주시기 바랍니다.)\n\n"
      "Date of occurance(문제가 발생한 날짜):\n\nVornel app login email address(보르넬 앱 로그인 이메일 주소):\n\n"
      "Username(닉네임):\n\nYour inquiry(문의사항):\n\n"
      "※ Please allow at least 2 - 3 business days for a response. Thank you.\n"
      "(※ 답변까지는 영업일 기준 최소 2 - 3일이 소요될 수 있습니다.감사합니다.)\n";
  std::string escaped;
  // Each plus in the escaped text becomes %20, because a mailto link takes a plus literally:
  // "Thank+you" turns into "Thank%20you".
  for (char c : Tavi::EscapeUrl(body)) escaped += c == '+' ? "%20" : std::string(1, c);
  return "mailto:" + DesignManager::ClientConfig().CSemail + "?subject=&body=" + escaped;
}

void PanelOptionService::OnStart() {
  // The handler keeps its own copy of the url, since CsMail returns a temporary and the click
  // comes after OnStart has ended.
  auto opens = [this](Engine::Button& button, std::string url) {
    button.Clicked().Subscribe([url] { Engine::Application::Current().OpenUrl(url); }).AddTo(this);
  };
  auto& config = DesignManager::ClientConfig();
  opens(*m_termsButton, config.TemrsPrivacyUrl);
  opens(*m_discordButton, config.DiscordUrl);
  opens(*m_homepageButton, config.HomeUrl);
  opens(*m_csMailButton, CsMail());
}

// Warns guests, since they can't sign in to the same account again.
static Engine::Observable<bool> AskToLeave() {
  // Others get an immediate yes, so the caller can treat both cases as one stream of answers.
  if (AccountManager::Instance().LoginType != Packet::SocialType::Guest) return Engine::Observable<bool>::Return(true);
  return Tavi::UIManager::Instance().ShowPopupYesOrNo(GetString("ui_option_logout"),
                                                      GetString("system_login_guest_warn"),
                                                      GetString("ui_option_logout"), GetString("system_cancel"));
}

void PanelOptionAccount::OnStart() {
  auto& models = ModelManager::Instance();
  HideToast();
  m_uidText->SetText(std::to_string(models.GetUserModel().UserIdx));
  m_referalCodeText->SetText(models.CBTEvent.referralCode);
  // An empty code leaves nothing to copy.
  m_referalCodeCopyButton->SetInteractable(!models.CBTEvent.referralCode.empty());
  m_uidCopyButton->Clicked().Subscribe([this] { Copy(m_uidText->GetText()); }).AddTo(this);
  m_referalCodeCopyButton->Clicked().Subscribe([this] { Copy(m_referalCodeText->GetText()); }).AddTo(this);
  // SwitchMap follows only the newest click: a second click before the answer replaces the first
  // question's stream. A no stops at the filter, and the button goes on working.
  m_logoutButton->Clicked()
      .SwitchMap([](Engine::Unit) { return AskToLeave(); })
      .Filter([](bool yes) { return yes; })
      .SwitchMap([](bool) { return AccountManager::Instance().Logout(true); })
      .Subscribe([] { Tavi::SceneStartup::RestartGame(); })
      .AddTo(this);
  Tavi::OnUIHideAsObservable(&Object()).Subscribe([this] { HideToast(); }).AddTo(this);
}

void PanelOptionAccount::Copy(const std::string& text) {
  Engine::Application::Current().SetClipboard(text);
  m_copiedToastPanel->SetActive(true);
  // Assigning to the serial subscription drops the previous timer, so another copy starts the time
  // afresh. With a lifetime of 2 and copies at 0 and 1.5, the toast goes at 3.5, not at 2.
  toastTimer = Engine::After(DesignManager::ClientConfig().EventToastPopupLifeTime).Subscribe([this] { HideToast(); });
}

void PanelOptionAccount::HideToast() {
  toastTimer.Dispose();
  // OnDisable calls this as well, when the toast's object may already be gone.
  if (m_copiedToastPanel) m_copiedToastPanel->SetActive(false);
}

}  // namespace Game
