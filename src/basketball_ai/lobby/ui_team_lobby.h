#pragma once
#include "basketball_ai/lobby/panel_matching_mode.h"
#include "character/screens/panel_character_preview.h"
#include "core/ui_events.h"
#include "ui/ui.h"

namespace Game {

// Where players choose with how many others they play, for all that needs no team.
class UITeamLobby : public Tavi::UIUser, public Tavi::IUIHideHandler {
 public:
  FIELDS(UIUser, panelCharacterPreview, buttonPlay, buttonBack, textMatchName, panelMatchingMode)
  Tavi::ScreenId GetId() const override { return Tavi::UIUserType::TeamLobby; }
  // From now on the player is who they are in that game, until the lobby closes.
  void Set(Packet::ContentsType contentsType);
  void OnStart() override;
  void OnUIHide() override;

 private:
  void Match(TypeDesign::MatchingMode mode);

  Engine::Child<PanelCharacterPreview> panelCharacterPreview;
  Engine::Child<Engine::Button> buttonPlay, buttonBack;
  Engine::Child<Engine::Text> textMatchName;
  Engine::Child<PanelMatchingMode> panelMatchingMode;
};

}  // namespace Game
