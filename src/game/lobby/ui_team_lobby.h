#pragma once
#include "core/ui_events.h"
#include "game/character/screens/panel_character_preview.h"
#include "game/lobby/panel_matching_mode.h"
#include "game/lobby/scroll_view_team_position.h"
#include "ui/ui.h"

namespace Game {

// The lobby of all games without teams. Players choose the mode, which says how many take part.
class UITeamLobby : public Tavi::UIUser, public Tavi::IUIHideHandler {
 public:
  FIELDS(UIUser, panelCharacterPreview, buttonPlay, buttonBack, buttonCharacterView, textMatchName,
         scrollViewTeamPosition, panelTeamPosition, panelMatchingMode)
  // Gives the player the position and the clothes for that game, until the lobby closes.
  void Set(Packet::ContentsType contentsType);
  void OnStart() override;
  void OnUIHide() override;

 private:
  void InitButtons();
  void ShowPositions(ContentsPair chosen);
  void PlayAs(ContentsPair pair);
  void Match(TypeDesign::MatchingMode mode);

  Engine::Child<PanelCharacterPreview> panelCharacterPreview;
  Engine::Child<Engine::Button> buttonPlay, buttonBack, buttonCharacterView;
  Engine::Child<Engine::Text> textMatchName;
  Engine::Ref<ScrollViewTeamPosition> scrollViewTeamPosition;
  Engine::Ref<Engine::SceneObject> panelTeamPosition;
  Engine::Child<PanelMatchingMode> panelMatchingMode;
  Engine::SerialSubscription choosing;
};

}  // namespace Game
