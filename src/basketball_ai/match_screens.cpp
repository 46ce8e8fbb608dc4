/*
 * Starts a match notice with the back button off and the localized text of its key.
 */
#include "basketball_ai/match_screens.h"

#include "core/localization_manager.h"

namespace Game {

static std::string Text(const char* key) { return Tavi::LocalizationManager::Instance().GetString(key); }

void MatchNotice::OnStart() {
  UI::OnStart();
  DisableAndroidBackButton();
  // Without a key the text is left for a Set to fill.
  if (auto key = Key(); !key.empty()) textMessage->SetText(Text(key.c_str()));
}

void UILoadingBasketBall::Init() {
  DisableAndroidBackButton();
  SetRate(0);
}

void UILoadingBasketBall::SetRate(float value) {
  currentValue = value;
  m_panelProgress->SetRate(value);
}

}  // namespace Game
