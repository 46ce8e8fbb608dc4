#pragma once
#include <vector>

#include "engine/canvas/button.h"
#include "engine/canvas/text.h"
#include "engine/subscription.h"
#include "game/character/screens/panel_character_preview.h"
#include "ui/ui.h"
#include "ui/widgets/panel_progress.h"
#include "ui/widgets/toggle_custom.h"

namespace Game {

class BasketBallStatElement : public Engine::Component {
 public:
  FIELDS(Engine::Component, textName, textvalue, panelProgress)
  void Set(TypeDesign::CharacterStatType type, int value);

 private:
  Engine::Child<Engine::Text> textName, textvalue;
  Engine::Child<Tavi::PanelProgress> panelProgress;
};

// Shows what each position is good at, and the player in the one that they have chosen.
class UIBasketBallPositionSelect : public Tavi::UIUser {
 public:
  FIELDS(UIUser, panelCharacterPreview, buttonBack)
  void Set(int position);
  void OnStart() override;

 private:
  void Choose(int position);
  void Back();

  Engine::Child<PanelCharacterPreview> panelCharacterPreview;
  Engine::Child<Engine::Button> buttonBack;
  int prevPosition = 0, chosen = 0;
  bool hasAsked = false;  // for another position, which the team may have now
  Engine::SubscriptionSet disposables;
  Engine::SerialSubscription asking;
};

}  // namespace Game
