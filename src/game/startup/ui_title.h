/*
 * Gives the startup steps a small set of calls to drive the title screen: the loading image, the
 * start button and the choice of login. The way back runs through Begin, which a click on the
 * start button triggers.
 */
#pragma once
#include "engine/canvas/button.h"
#include "engine/canvas/text.h"
#include "engine/scene_object.h"
#include "game/startup/panel_login_select.h"
#include "ui/ui.h"

namespace Game {

// The title screen, the first one that a player sees.
class UITitle : public Tavi::UIUser {
 public:
  FIELDS(UIUser, panelLoginSelect, imageLoading, buttonStart, textBuild)

  void SetActiveImageLoading(bool active) { imageLoading->SetActive(active); }
  // Replaces the loading image with the start button, which OnCreate has hidden.
  void ShowStart();
  auto ShowLoginSelect() { return panelLoginSelect->Show(); }

  void OnCreate() override;
  void OnStart() override;

 private:
  void Begin();

  Engine::Child<PanelLoginSelect> panelLoginSelect;
  Engine::Child<Engine::SceneObject> imageLoading;
  Engine::Child<Engine::Button> buttonStart;
  Engine::Child<Engine::Text> textBuild;
};

}  // namespace Game
