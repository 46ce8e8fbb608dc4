/*
 * Turns off the Android back button on these screens and passes the loading progress to its panel.
 */
#include "game/lobby/match_screens.h"

namespace Game {

void UIMatchingWaitingReenter::OnStart() {
  UI::OnStart();
  DisableAndroidBackButton();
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
