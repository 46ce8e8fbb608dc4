/*
 * Makes the confirm button of the maintenance popup quit the game.
 */
#include "game/startup/front_end_screens.h"

#include "core/scene_startup.h"

namespace Game {

void UIPopupMaintenance::OnStart() {
  UI::OnStart();
  buttonConfirm->Clicked().Subscribe(Tavi::SceneStartup::ExitGame).AddTo(this);
}

}  // namespace Game
