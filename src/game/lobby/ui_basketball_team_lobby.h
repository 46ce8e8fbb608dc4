// The lobby, in which a basketball team comes together.
#pragma once
#include <vector>

#include "core/ui_events.h"
#include "engine/canvas/button.h"
#include "engine/canvas/text.h"
#include "engine/subscription.h"
#include "game/character/screens/panel_character_preview.h"
#include "game/lobby/basketball_team.h"
#include "ui/ui.h"
#include "ui/widgets/image_dynamic.h"

namespace Game {

// A member of the team, in the pose of their position.
class PanelCharacterPreviewBasketBallTeamLobby : public Engine::Component {
 public:
  FIELDS(Engine::Component, panelCharacterPreview, ImageReady, ImagePosition, textUserName, missing, figure)
  // Null leaves the place empty.
  void Set(BasketBallTeamMemeber* member);
  // Hides the character until the next call of `Set`.
  void HideFigure();

 private:
  Engine::Child<PanelCharacterPreview> panelCharacterPreview;
  Engine::Ref<Engine::SceneObject> ImageReady, missing, figure;
  Engine::Child<Tavi::ImageDynamic> ImagePosition;
  Engine::Child<Engine::Text> textUserName;
  Engine::SerialSubscription disposable;
};

class PanelBasketballMatchingWating : public Engine::Component {
 public:
  FIELDS(Engine::Component, buttonCancel)
  // Cancels the search for a team.
  void Back();
  void OnStart() override;
  void OnEnable() override { buttonCancel->SetInteractable(true); }

 private:
  Engine::Child<Engine::Button> buttonCancel;
  Engine::SerialSubscription cancelling;
};

class PanelBasketBallStartCountDown : public Engine::Component {
 public:
  FIELDS(Engine::Component, effectScaleRatio, effectStartTime, textTimer, imageBackgound)
  void OnStart() override;

 private:
  void Show(int seconds);

  float effectScaleRatio = 1.2f;
  int effectStartTime = 9;
  Engine::Child<Engine::Text> textTimer;
  Engine::Ref<Engine::SceneObject> imageBackgound;
  Engine::SerialSubscription disposableEffectScale;
};

class UIBasketBallTeamLobby : public Tavi::UIUser,
                              public Tavi::IUIHideHandler,
                              public Tavi::IUIFocusHandler,
                              public Tavi::IUIBlurHandler {
 public:
  FIELDS(UIUser, panelPreviews, buttonPlay, buttonReady, buttonCancel, buttonCharacterView, buttonBack, textMatchName,
         buttonTeamPosition, panelMatchingWaiting)
  // Called each time the lobby opens.
  void Set();
  void OnStart() override;
  void OnUIHide() override;
  void OnUIFocus() override;
  void OnUIBlur() override;

 private:
  void InitButtons();
  void CreatePreview();
  void Apply(MatchingState state);
  void CallBack(MatchingState state);
  void FindTeam();
  void ReadyForMatch(bool isReady);
  void Back();

  std::vector<Engine::Ref<PanelCharacterPreviewBasketBallTeamLobby>> panelPreviews;
  Engine::Child<Engine::Button> buttonPlay, buttonReady, buttonCancel, buttonCharacterView, buttonBack,
      buttonTeamPosition;
  Engine::Child<Engine::Text> textMatchName;
  Engine::Child<PanelBasketballMatchingWating> panelMatchingWaiting;
  Engine::SubscriptionSet disposables;
  Engine::SerialSubscription asking;  // the last request; the next one replaces it
  bool wasSearching = false, isCovered = false;
};

}  // namespace Game
