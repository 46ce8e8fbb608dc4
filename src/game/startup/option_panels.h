// The pages of the options screen.
#pragma once
#include <string>
#include <vector>

#include "engine/canvas/button.h"
#include "engine/canvas/text.h"
#include "ui/widgets/toggle_custom.h"

namespace Game {

// The language, and whose names are shown.
class PanelOptionGame : public Engine::Component {
 public:
  FIELDS(Engine::Component, m_nameVisibilityToggles, m_langugeToggle, toggleKorean)
  void OnStart() override;

 private:
  void ChangeLanguage(bool english);

  std::vector<Engine::Ref<Tavi::ToggleCustom>> m_nameVisibilityToggles;  // in the order of the setting's values
  Engine::Ref<Tavi::ToggleCustom> m_langugeToggle, toggleKorean;         // the first is on for English
};

class PanelOptionGraphic : public Engine::Component {
 public:
  FIELDS(Engine::Component, toggleResolution, toggleLowFrameRate, toggleAntiAliasing, toggleBloom, toggleSoftShadow)
  void OnStart() override;

 private:
  std::vector<Engine::Ref<Tavi::ToggleCustom>> toggleResolution;  // from low to very high
  Engine::Ref<Tavi::ToggleCustom> toggleLowFrameRate, toggleAntiAliasing, toggleBloom, toggleSoftShadow;
};

// Links to the terms, the community, the support and the homepage.
class PanelOptionService : public Engine::Component {
 public:
  FIELDS(Engine::Component, m_termsButton, m_discordButton, m_csMailButton, m_homepageButton)
  void OnStart() override;

 private:
  Engine::Ref<Engine::Button> m_termsButton, m_discordButton, m_csMailButton, m_homepageButton;
};

class PanelOptionAccount : public Engine::Component {
 public:
  FIELDS(Engine::Component, m_logoutButton, m_uidText, m_uidCopyButton, m_referalCodeText, m_referalCodeCopyButton,
         m_copiedToastPanel)
  void OnStart() override;
  void OnDisable() override { HideToast(); }

 private:
  void Copy(const std::string& text);
  void HideToast();

  Engine::Ref<Engine::Button> m_logoutButton, m_uidCopyButton, m_referalCodeCopyButton;
  Engine::Ref<Engine::Text> m_uidText, m_referalCodeText;
  Engine::Ref<Engine::SceneObject> m_copiedToastPanel;
  Engine::SerialSubscription toastTimer;
};

}  // namespace Game
