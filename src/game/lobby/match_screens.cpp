#include "game/lobby/match_screens.h"

#include "rules/design/design_table.h"

namespace Game {

void MatchNotice::OnStart() {
  UI::OnStart();
  DisableAndroidBackButton();
  if (auto key = Key(); !key.empty()) textMessage->SetText(GetString(key));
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
