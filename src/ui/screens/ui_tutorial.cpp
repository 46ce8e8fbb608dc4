/*
 * Steps through a tutorial's pages, starting with the first in Set, and goes back to the previous
 * screen after the last.
 */
#include "ui/screens/ui_tutorial.h"

#include "data/model/model_manager.h"
#include "flow/quest/quest_requests.h"
#include "ui/ui_manager.h"

namespace Game {

void UITutorial::OnStart() {
  UI::OnStart();
  DisableAndroidBackButton();
  buttonNext->Clicked().Subscribe([this] { Next(); }).AddTo(this);
}

void UITutorial::Set(const DesignPtr<TutorialDesign>& newDesign) {
  design = newDesign;
  page = 0;
  ShowPage(0);
}

bool UITutorial::ShowPage(int number) {
  auto* dialogue = design->Dialogue ? design->Dialogue->Get(number) : nullptr;
  auto* image = design->Get(number);
  if (dialogue) textMessage->SetText(dialogue->Message);
  // Comes second, so a page that has both texts shows this one.
  if (image) textMessage->SetText(image->Description);
  return dialogue || image;
}

void UITutorial::Next() {
  if (!design || ShowPage(++page)) return;
  auto close = [] { Tavi::UIManager::Instance().Back(); };
  if (ModelManager::Instance().Tutorials().IsCompleted(design->Id)) return close();
  // The first time through, the screen stays open until the request is answered.
  PacketHandlerWorld::TutorialDoneClient(design->Id).Subscribe(close).AddTo(this);
}

}  // namespace Game
