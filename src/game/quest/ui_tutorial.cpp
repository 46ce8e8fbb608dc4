/*
 * Shows the panel that fits the tutorial's type, and closes the screen when that panel reports its
 * end. A tutorial that the model already knows as completed closes without a request; otherwise
 * closing waits for the server's answer or an error.
 */
#include "game/quest/ui_tutorial.h"

#include "engine/scene_object.h"
#include "game/data/model/model_manager.h"
#include "game/data/model/quest_models.h"
#include "game/quest/quest_requests.h"
#include "ui/ui_manager.h"

namespace Game {

void UITutorial::OnStart() {
  UI::OnStart();
  DisableAndroidBackButton();
}

void UITutorial::Set(const DesignPtr<TutorialDesign>& design) {
  bool isDialogue = design->Type == TypeDesign::TutorialUIType::Dialogue;
  panelDialogue->Object().SetActive(isDialogue);
  panelImageTutorial->Object().SetActive(!isDialogue);
  // The subscription has to exist before the panel's Set runs below: a design without parts
  // reports its end from within Set, and the screen would miss it and stay open.
  completed =
      (isDialogue ? panelDialogue->OnComplete() : panelImageTutorial->OnComplete()).Subscribe([this, id = design->Id] {
        CompleteTutorial(id);
      });
  if (isDialogue)
    panelDialogue->Set(design->Dialogue);
  else
    panelImageTutorial->Set(design);
}

void UITutorial::CompleteTutorial(int id) {
  auto close = [this] { Tavi::UIManager::Instance().Close(GetId()); };
  if (ModelManager::Instance().Tutorials().IsCompleted(id)) return close();
  // If the server doesn't accept this, the player goes on, and sees the tutorial again next time.
  PacketHandlerWorld::TutorialDoneClient(id).Subscribe(close, [close](std::exception_ptr) { close(); }).AddTo(this);
}

}  // namespace Game
